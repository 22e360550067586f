#include "screens/CafeAwnings.h"

#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Awning.h"

REGISTER(CafeAwnings)

void CafeAwnings::Use(GameDefines::ECafe cafe) {
    const Ref<CafeAwnings> all = Resources::Asset<CafeAwnings>("cafe-awnings");
    if (!all) return;
    for (const Stripes& stripes : all->_awnings) {
        if (stripes._cafe == cafe) Awning::SetStripeColours(stripes._top, stripes._bottom);
    }
}
