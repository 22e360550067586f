#pragma once

#include <string>

#include "platform/base/Enum.h"
#include "platform/object/Callback.h"

namespace TovixEngine::Purchasing {

ENUM(EPurchaseResult, NULL_, SUCCESS, FAIL_GENERAL, FAIL_PURCHASING_UNAVAILABLE, FAIL_BUSY, FAIL_INVALID_PRODUCT,
     FAIL_CANCELLED, FAIL_DECLINED)
ENUM(EPurchaseType, NULL_, NONCONSUMABLE, CONSUMABLE, SUBSCRIPTION)

using DOnPurchaseResult = Callback<EPurchaseResult>;
/// With the store's id of a product that came without being asked for.
using DOnPurchaseRestored = Callback<const std::string&>;

}  // namespace TovixEngine::Purchasing
