#include "screens/overlays/cafe/CafeMenuButtons.h"

#include <fmt/format.h>

#include "cafe/CafeSound.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "ui/screens/ScreenAnimation.h"

REGISTER(CafeMenuButtons)

namespace {
void ShowMenuPageCount(const Ref<RichText>& label) { Elements::SetText(label, fmt::format("{0}/{1}", 0, 0)); }
}  // namespace

void CafeMenuButtons::OnCreate() {
    Component::OnCreate();
    ScreenAnimation::_OnStart->Add<&CafeMenuButtons::OnScreenAnimationStart>(*this);
    ScreenAnimation::_OnFinish->Add<&CafeMenuButtons::OnScreenAnimationFinish>(*this);
}

void CafeMenuButtons::UpdateDrinksMenuButton() { ShowMenuPageCount(_drinksMenuAmountText); }
void CafeMenuButtons::UpdateFoodMenuButton() { ShowMenuPageCount(_foodMenuAmountText); }

void CafeMenuButtons::MenuUIItem_OnPurchased() {
    MenuController_OnCreatedMenu();
    PlayCafeSound("INTERACT");
}

void CafeMenuButtons::MenuController_OnCreatedMenu() {
    UpdateDrinksMenuButton();
    UpdateFoodMenuButton();
}
