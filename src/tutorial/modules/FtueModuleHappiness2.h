#pragma once

#include <string_view>

#include "tutorial/FtueScriptedModule.h"

class Tile;

/// Has the player calm the first unhappy table. When its guests calm down too early, it stops without being completed,
/// and starts again with the next.
class FtueModuleHappiness2 final : public FtueScriptedModule {
public:
    FtueModuleHappiness2() : FtueScriptedModule(EModuleType::HAPPINESS_2) {}

    /// The only table whose bubbles take taps during the lesson.
    Ref<Tile> _pUnhappyTile() const { return _tileUnhappy; }

    void Initialise() override;
    bool CanStart() override;
    void OnStart() override;
    void OnFinish() override;

private:
    static constexpr std::string_view LOCALISED_NODE_1 = "FTUE_HAPPY21";
    static constexpr std::string_view LOCALISED_NODE_2 = "FTUE_HAPPY22";
    /// Sideways only: further back, a wide window has the table behind the HUD.
    static constexpr Vec3 ANGLED_TABLE_OFFSET{7, 0, 0};

    Routine FtueStage() override;
    bool IsStillUnhappy() const;
    void Cancel();
    Vec3 GetTileCameraPosition() const;

    Ref<Tile> _tileUnhappy;
};
