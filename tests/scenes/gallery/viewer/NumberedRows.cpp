/*
 * Gives a pooled row its number and icon when it comes into use, and takes the focus from it when
 * it goes.
 */
#include "tests/scenes/gallery/viewer/NumberedRows.h"

#include <array>

#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "tests/scenes/gallery/viewer/FocusPage.h"

REGISTER(NumberedRows)

void NumberedRows::InitialiseElementUI(SceneObject& element, int index) {
    constexpr std::array ICONS{"BURGER", "CHOW_MEIN", "PLANTS", "LIGHTING", "SEAT"};
    element.Find("Name")->Get<RichText>()->SetText("Order " + DisplayLocale::Current().Number(index + 1.0));
    // Five icons repeat down the list: index 7 gives 7 % 5 = 2, the plants.
    element.Find("Disc/Icon")->Get<Image>()->SetSprite(Sprite::Named(ICONS[index % ICONS.size()]));
}

void NumberedRows::UninitialiseElementUI(SceneObject& element, int /*index*/) {
    Object().GetAbove<FocusPage>()->TakeFocusFrom(element);
}

void NumberedRows::JumpTo(float share) {
    // Scroll positions count from the bottom, so a share of 0.25 becomes 0.75.
    Get<TovixEngine::ScrollingPooledListBase>()->_pScrollRect()->SetVerticalPosition(1 - share);
}
