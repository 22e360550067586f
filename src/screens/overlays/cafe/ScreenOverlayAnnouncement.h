#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class Json;
class RichText;

/// What is new, shown once after an update. The remote configuration can give it headings of its own, and a gift.
class ScreenOverlayAnnouncement final : public WithInstance<ScreenOverlayAnnouncement, ScreenBaseProject> {
public:
    /// Reads the remote configuration.
    void Initialise();
    /// Answers whether a field changed.
    bool ProcessAnnouncementElementJson(const std::string& elementId, const Json& value);

    void BtnOnPressed();

private:
    static constexpr char LOCALISED_NODE_COLLECT[] = "SHARED_BTN_COLLECT";
    static constexpr char LOCALISED_NODE_OK[] = "SHARED_BTN_OK";
    static constexpr float MAIN_PANEL_HEIGHT_LARGE = 1325;
    static constexpr float MAIN_PANEL_HEIGHT_SMALL = 950;
    static constexpr float MAIN_PANEL_Y_LARGE = 45;

    void OnShowScreen() override;
    bool HasGift() const { return _goldAmount > 0; }

    Ref<UiRect> _mainPanel;
    Ref<RichText> _txtTitle, _txtSubTitle, _txtDescriptionLarge, _txtDescriptionSmall;
    Ref<RichText> _txtGoldAmount, _txtButton;
    /// With a gift, and without.
    Ref<SceneObject> _largePanelObj, _smallPanelObj;
    double _goldAmount = 0;
    std::string _title, _subTitle;
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _mainPanel, _txtTitle, _txtSubTitle, _txtDescriptionLarge, _txtDescriptionSmall,
           _txtGoldAmount, _txtButton, _largePanelObj, _smallPanelObj)
    HANDLERS(BtnOnPressed)
};
