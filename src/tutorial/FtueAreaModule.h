#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Ref.h"
#include "tutorial/FtueScriptedModule.h"

class CafeAreaBase;
class ScreenOverlayAreas;
class Tile;
class UpgradeSlot;

/// A lesson that leads the player to one area and through its panel. What it makes free costs money again when it ends.
class FtueAreaModule : public FtueScriptedModule {
public:
    void OnStart() override;
    void OnFinish() override;

protected:
    using EAreaType = GameDefines::EAreaType;

    /// A table, the kitchen, the bar or management.
    FtueAreaModule(EModuleType type, EAreaType areaType) : FtueScriptedModule(type), _areaType(areaType) {}

    static ScreenOverlayAreas& Panel();
    Ref<CafeAreaBase> Area() const;

    /// A table is seen from close by, the others with the usual zoom.
    Routine MoveCameraToArea();
    /// Until the player has tapped the area and its panel shows.
    Routine AskToOpenPanel();
    /// Until the panel has slid in. Meanwhile only this button works.
    Routine WaitForPanel(Ref<Button> focused);
    /// Lets the player take one step of the track for nothing. The panel may still be sliding in.
    Routine GiveFreeStep(GameDefines::EAreaUpgradeType upgradeType);
    Routine AskToClosePanel();
    /// The area's purchase and its levels.
    void SetAreaFree(bool isFree);

    EAreaType _areaType;
    /// For the lessons on tables, whose CanStart finds it.
    Ref<Tile> _tile;

private:
    bool& AreaTapBlock();
    void ListenForAreaPress();
    void SetSlotFree(bool isFree);

    Ref<UpgradeSlot> _upgradeSlot;
    bool _isAreaPressed = false;
    bool _isUpgradePanelOpen = false;
    bool _isItemPurchased = false;
};
