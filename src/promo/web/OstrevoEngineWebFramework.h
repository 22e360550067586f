#pragma once

#include "promo/web/IOstrevoWebFramework.h"

namespace KorvaneOstrevoSDK {

/// Answers as the game's own requests do: the description is the error text, and empty when all went well.
class OstrevoEngineWebFramework final : public IOstrevoWebFramework {
public:
    void SendWebRequest(const OstrevoWebRequest& request, OnResponse callback) override;
};

}  // namespace KorvaneOstrevoSDK
