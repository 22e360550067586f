#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "screens/ScreenBaseProject.h"

class RichText;

/// Tells what a building is going to be.
class ScreenOverlayLockedArea final : public WithInstance<ScreenOverlayLockedArea, ScreenBaseProject> {
public:
    /// Before it is shown. Areas that are not locked change nothing.
    void SetArea(GameDefines::EAreaType areaType);
    void OnPressedOk() { EndFlow(); }

private:
    void OnShowScreen() override;

    static constexpr std::string_view LOCALISED_PARTY_TITLE = "LOCKED_PARTY_TITLE";
    static constexpr std::string_view LOCALISED_PARTY_DESC = "LOCKED_PARTY_DESC";
    // The keys of these two buildings are crossed, and so are the texts behind them.
    static constexpr std::string_view LOCALISED_DRIVE_THROUGH_TITLE = "LOCKED_TAKE_OUT_TITLE";
    static constexpr std::string_view LOCALISED_DRIVE_THROUGH_DESC = "LOCKED_TAKE_OUT_DESC";
    static constexpr std::string_view LOCALISED_TAKE_OUT_TITLE = "LOCKED_DRIVE_THROUGH_TITLE";
    static constexpr std::string_view LOCALISED_TAKE_OUT_DESC = "LOCKED_DRIVE_THROUGH_DESC";

    void Describe(std::string_view titleKey, std::string_view descKey, const Ref<SceneObject>& picture);

    Ref<RichText> _titleText, _descText;
    Ref<SceneObject> _partyImage, _takeoutImage, _drivethruImage;

    FIELDS(ScreenBaseProject, _titleText, _descText, _partyImage, _takeoutImage, _drivethruImage)
    HANDLERS(OnPressedOk)
};
