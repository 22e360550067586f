/*
 * Hands out the parts of a media view as references, so that OstrevoMediaPopup can work on them
 * directly. The accessors dereference their fields without a check, so all six have to be set
 * before a popup shows the view.
 */
#include "promo/popups/OstrevoMediaPopupView.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/video/VideoImage.h"
#include "platform/video/VideoPlayer.h"

REGISTER(KorvaneOstrevoSDK::OstrevoMediaPopupView)

namespace KorvaneOstrevoSDK {

SceneObject& OstrevoMediaPopupView::imageRoot() const { return *mediaImageRoot; }
Image& OstrevoMediaPopupView::image() const { return *mediaImage; }
SceneObject& OstrevoMediaPopupView::videoRoot() const { return *mediaVideoRoot; }
VideoPlayer& OstrevoMediaPopupView::videoPlayer() const { return *mediaVideoPlayer; }
VideoImage& OstrevoMediaPopupView::renderImage() const { return *mediaVideoRenderImage; }
Image& OstrevoMediaPopupView::spinner() const { return *mediaSpinner; }

}  // namespace KorvaneOstrevoSDK
