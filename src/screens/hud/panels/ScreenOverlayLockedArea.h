#pragma once

#include <string_view>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

class RichText;

/// Tells what a building is going to be.
class ScreenOverlayLockedArea final : public ScreenBaseProject {
public:
    static Ref<ScreenOverlayLockedArea> _pInstance() { return _instance; }
    /// Before it is shown. Areas that are not locked change nothing.
    void SetArea(GameDefines::EAreaType areaType);
    void OnPressedOk() { EndFlow(); }

    void OnCreate() override;

private:
    static constexpr std::string_view LOCALISED_PARTY_TITLE = "LOCKED_PARTY_TITLE";
    static constexpr std::string_view LOCALISED_PARTY_DESC = "LOCKED_PARTY_DESC";
    // The keys of these two buildings are crossed, and so are the texts behind them.
    static constexpr std::string_view LOCALISED_DRIVE_THROUGH_TITLE = "LOCKED_TAKE_OUT_TITLE";
    static constexpr std::string_view LOCALISED_DRIVE_THROUGH_DESC = "LOCKED_TAKE_OUT_DESC";
    static constexpr std::string_view LOCALISED_TAKE_OUT_TITLE = "LOCKED_DRIVE_THROUGH_TITLE";
    static constexpr std::string_view LOCALISED_TAKE_OUT_DESC = "LOCKED_DRIVE_THROUGH_DESC";

    static inline PerRun<Ref<ScreenOverlayLockedArea>> _instance;

    void Describe(std::string_view titleKey, std::string_view descKey, const Ref<SceneObject>& picture);

    Ref<RichText> _titleText, _descText;
    Ref<SceneObject> _partyImage, _takeoutImage, _drivethruImage;

    FIELDS(ScreenBaseProject, _titleText, _descText, _partyImage, _takeoutImage, _drivethruImage)
    HANDLERS(OnPressedOk)
};
