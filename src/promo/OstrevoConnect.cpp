/*
 * Makes the connection created last the shared instance, and clears that on destruction only if it
 * is still the same one.
 */
#include "promo/OstrevoConnect.h"

#include "platform/object/Registration.h"

REGISTER(KorvaneOstrevoSDK::OstrevoConnect)

namespace KorvaneOstrevoSDK {

void OstrevoConnect::OnCreate() {
    Component::OnCreate();
    instance = this;
}

void OstrevoConnect::OnDestroy() {
    if (instance->Get() == this) instance = nullptr;
    Component::OnDestroy();
}

}  // namespace KorvaneOstrevoSDK
