/*
 * Shows a model's video or picture in the view for the current orientation. Show ends the former
 * media, opens the popup, picks the view and asks the model, whose answer may come late or at
 * once. A video then passes through PlayVideo and the PrepareVideo routine, and OnVideoError may
 * send it through preparation a second time. StopMedia ends a showing: it makes pending answers
 * stale and halts the routine and the player.
 */
#include "promo/popups/OstrevoMediaPopup.h"

#include <utility>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/video/VideoImage.h"
#include "platform/video/VideoPlayer.h"
#include "promo/models/OstrevoMediaContainer.h"
#include "promo/popups/OstrevoMediaPopupView.h"
#include "promo/popups/OstrevoTermsPopup.h"

REGISTER(KorvaneOstrevoSDK::OstrevoMediaPopup)

namespace KorvaneOstrevoSDK {

void OstrevoMediaPopup::OnShowTerms(const std::string& terms, OnPopupClosed onClosed) {
    if (const Ref<OstrevoTermsPopup> popup = *OstrevoTermsPopup::instance)
        return popup->Show(terms, std::move(onClosed));
    Log::Error("Need to include the OstrevoTermsPopup in the scene!");
    // A caller that waits for the terms to close would otherwise wait forever.
    onClosed();
}

void OstrevoMediaPopup::Show(const OstrevoMediaContainer& mediaContainer, OnPopupClosed onClosed) {
    // Has to come first, while _activeMediaView still names the view of the former showing.
    StopMedia();
    OstrevoPopup::Show(std::move(onClosed));
    // The base Show has just set the orientation that this choice depends on.
    _activeMediaView = ForOrientation(landscapeMedia, portraitMedia);
    const bool isVideo = mediaContainer.hasVideoMedia();
    _activeMediaView->imageRoot().SetActive(!isVideo);
    _activeMediaView->videoRoot().SetActive(isVideo);
    _activeMediaView->spinner().SetEnabled(true);
    if (isVideo) {
        ShowVideo(mediaContainer);
    } else {
        ShowImage(mediaContainer);
    }
}

void OstrevoMediaPopup::Hide() {
    StopMedia();
    OstrevoPopup::Hide();
}

void OstrevoMediaPopup::OnViewClosed() {
    StopMedia();
    if (_activeMediaView) _activeMediaView->videoPlayer().ReleaseRenderTarget();
    // Cleared only after StopMedia, which needs the view to reach the player. From here on
    // OnUpdate leaves the spinner alone.
    _activeMediaView = nullptr;
}

void OstrevoMediaPopup::OnUpdate() {
    OstrevoPopup::OnUpdate();
    if (_activeMediaView) _spinner.Advance(_activeMediaView->spinner(), spinnerGradient, spinRate, colourChangeRate);
}

void OstrevoMediaPopup::ShowImage(const OstrevoMediaContainer& mediaContainer) {
    _activeMediaView->image().SetEnabled(false);
    // Copies the counter and the id, since the container may be gone when the answer comes. A
    // picture asked for when _showing was 4 is dropped once StopMedia has made it 5.
    const auto onGet = [this, showing = _showing, id = mediaContainer.id](const std::string& cookie, Sprite texture) {
        if (showing != _showing || cookie != id || !texture) return;
        _activeMediaView->image().SetSprite(texture);
        _activeMediaView->image().SetEnabled(true);
        _activeMediaView->spinner().SetEnabled(false);
    };
    mediaContainer.GetTexture(mediaContainer.id, {*this, onGet});
}

void OstrevoMediaPopup::ShowVideo(const OstrevoMediaContainer& mediaContainer) {
    _activeMediaView->renderImage().SetEnabled(false);
    _tryUncachedFile = false;
    const auto onGet = [this, showing = _showing, id = mediaContainer.id](const std::string& cookie,
                                                                          const std::string& webURL,
                                                                          const std::string& fileURL, bool looping) {
        if (showing == _showing && cookie == id) PlayVideo(webURL, fileURL, looping);
    };
    mediaContainer.GetVideoURL(mediaContainer.id, {*this, onGet});
}

void OstrevoMediaPopup::PlayVideo(const std::string& webURL, const std::string& fileURL, bool looping) {
    if (fileURL.empty() && webURL.empty()) return;
    VideoPlayer& player = _activeMediaView->videoPlayer();
    player.SetLooping(looping);
    // StopMedia takes this handler off again, and Show calls it before each new video, so handlers
    // do not pile up on the player.
    player._OnError.Add<&OstrevoMediaPopup::OnVideoError>(*this);
    _videoWebURL = webURL;
    // Without a cached file the web address is the first and only source, so the first error is
    // final.
    _tryUncachedFile = fileURL.empty();
    if (_tryUncachedFile) {
        player.SetUrl(webURL);
    } else {
        player.SetFile(fileURL);
    }
    StartPreparation();
}

void OstrevoMediaPopup::StartPreparation() {
    // Ends the wait for the failed source before a second try, or else two routines would wait on
    // the same player.
    _preparation.Stop();
    _preparation = StartRoutine(PrepareVideo());
}

/// The player has no sound, so there are no audio tracks to switch off.
Routine OstrevoMediaPopup::PrepareVideo() {
    const Ref<VideoPlayer> player = _activeMediaView->videoPlayer();
    player->Prepare();
    // Sets no time limit; the wait also ends when StopMedia stops the routine. OnViewClosed does
    // that before it clears _activeMediaView, so the view is still set after the wait.
    co_await WaitUntil([player] { return player->IsPrepared(); });
    _activeMediaView->spinner().SetEnabled(false);
    _activeMediaView->renderImage().SetEnabled(true);
    player->Play();
}

void OstrevoMediaPopup::OnVideoError(VideoPlayer& source, const std::string& message) {
    Log::Error(message);
    // Reads the flag and sets it in one step. For a cached file the first error finds false and
    // switches to the web address; a second error finds true and gives up.
    if (std::exchange(_tryUncachedFile, true)) {
        _activeMediaView->spinner().SetEnabled(false);
        StopMedia();
    } else {
        source.SetUrl(_videoWebURL);
        StartPreparation();
    }
}

void OstrevoMediaPopup::StopMedia() {
    // Counted before the check of the view, so that late answers are dropped even when no view is
    // active.
    ++_showing;
    _preparation.Stop();
    if (!_activeMediaView) return;
    _activeMediaView->videoPlayer().Stop();
    _activeMediaView->videoPlayer()._OnError.Remove<&OstrevoMediaPopup::OnVideoError>(*this);
}

}  // namespace KorvaneOstrevoSDK
