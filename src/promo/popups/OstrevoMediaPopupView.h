/*
 * Bundles the picture, video and spinner parts of one layout, so that OstrevoMediaPopup can drive
 * either orientation through the same calls.
 */
#pragma once

#include "promo/popups/OstrevoPopupView.h"

class Image;
class VideoImage;
class VideoPlayer;

namespace KorvaneOstrevoSDK {

/// A view with room for a picture or a video.
class OstrevoMediaPopupView final : public OstrevoPopupView {
public:
    // Active when there is no video, while videoRoot is active when there is one.
    SceneObject& imageRoot() const;
    Image& image() const;
    SceneObject& videoRoot() const;
    VideoPlayer& videoPlayer() const;
    VideoImage& renderImage() const;
    // Serves pictures and videos alike.
    Image& spinner() const;

private:
    Ref<SceneObject> mediaImageRoot;
    Ref<Image> mediaImage;
    Ref<SceneObject> mediaVideoRoot;
    Ref<VideoPlayer> mediaVideoPlayer;
    Ref<VideoImage> mediaVideoRenderImage;
    Ref<Image> mediaSpinner;

    FIELDS(OstrevoPopupView, mediaImageRoot, mediaImage, mediaVideoRoot, mediaVideoPlayer, mediaVideoRenderImage,
           mediaSpinner)
};

}  // namespace KorvaneOstrevoSDK
