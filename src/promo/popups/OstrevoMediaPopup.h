#pragma once

#include <string>

#include "platform/frame/Routine.h"
#include "platform/ui/ColourGradient.h"
#include "promo/popups/OstrevoPopup.h"
#include "promo/popups/OstrevoSpinner.h"

class VideoPlayer;

namespace KorvaneOstrevoSDK {

class OstrevoMediaContainer;
class OstrevoMediaPopupView;

/// The base of the popups that show a model's video, or else its picture, with a spinner until it is there. A video
/// that does not play from the cache is tried once more from its address.
class OstrevoMediaPopup : public OstrevoPopup {
public:
    /// Without a terms popup in the scene: an error line, and the callback at once.
    static void OnShowTerms(const std::string& terms, OnPopupClosed onClosed);

    using OstrevoPopup::Show;
    void Show(const OstrevoMediaContainer& mediaContainer, OnPopupClosed onClosed);
    void Hide() override;

protected:
    void OnUpdate() override;
    void OnViewClosed() override;

private:
    void ShowImage(const OstrevoMediaContainer& mediaContainer);
    void ShowVideo(const OstrevoMediaContainer& mediaContainer);
    void PlayVideo(const std::string& webURL, const std::string& fileURL, bool looping);
    void StartPreparation();
    Routine PrepareVideo();
    void OnVideoError(VideoPlayer& source, const std::string& message);
    void StopMedia();

    Ref<OstrevoMediaPopupView> landscapeMedia, portraitMedia;
    ColourGradient spinnerGradient;
    float spinRate = 0;
    float colourChangeRate = 0;

    Ref<OstrevoMediaPopupView> _activeMediaView;
    OstrevoSpinner _spinner;
    /// Counts up whenever the media asked for are not wanted any more, so that late answers are dropped.
    int _showing = 0;
    Routine _preparation;
    std::string _videoWebURL;
    /// The address has been tried, or is the only source.
    bool _tryUncachedFile = false;

    FIELDS(OstrevoPopup, landscapeMedia, portraitMedia, spinnerGradient, spinRate, colourChangeRate)
};

}  // namespace KorvaneOstrevoSDK
