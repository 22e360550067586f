#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/object/Ref.h"

class Image;
class RichText;
class Sprite;

namespace TovixEngine {

/// What something costs: money, gold, a purchase in the store, or a video.
class PurchaseCost {
public:
    MEMBER_ENUM(EType, NULL_, SOFT_CURRENCY, HARD_CURRENCY, REAL_CURRENCY, REWARD_VIDEO_AD)

    static const PurchaseCost NULL_;

    EType _pType() const { return _type; }
    void _pType(EType type) { _type = type; }
    int _pHardSoftCurrencyAmount() const { return _hardSoftCurrencyAmount; }
    void _pHardSoftCurrencyAmount(int amount) { _hardSoftCurrencyAmount = amount; }
    const std::string& _pRealCurrencyPurchaseId() const { return _realCurrencyPurchaseId; }
    void _pRealCurrencyPurchaseId(std::string id) { _realCurrencyPurchaseId = std::move(id); }
    const std::string& _pRewardAdPlacementId() const { return _rewardAdPlacementId; }
    void _pRewardAdPlacementId(std::string id) { _rewardAdPlacementId = std::move(id); }

    std::string ToString() const;

    /// Dresses a button for a cost. buttonSprites has a sprite for each image; an image without one is hidden.
    static void SetupPurchaseButtonHelper(const std::vector<Ref<Image>>& buttonImages,
                                          const std::map<EType, std::vector<Sprite>>& buttonSprites, RichText& costText,
                                          const PurchaseCost& cost, std::string_view rvAdText);

private:
    std::string ButtonText(std::string_view rvAdText) const;

    EType _type = EType::NULL_;
    int _hardSoftCurrencyAmount = 0;
    std::string _realCurrencyPurchaseId;
    std::string _rewardAdPlacementId;
};

}  // namespace TovixEngine
