#include "services/purchasing/PurchaseCost.h"

#include <stdexcept>

#include "platform/base/Log.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Sprite.h"

namespace TovixEngine {

const PurchaseCost PurchaseCost::NULL_{};

std::string PurchaseCost::ToString() const {
    switch (_type) {
        case EType::NULL_:
            return "NULL";
        case EType::SOFT_CURRENCY:
            return "SOFT:" + std::to_string(_hardSoftCurrencyAmount);
        case EType::HARD_CURRENCY:
            return "HARD:" + std::to_string(_hardSoftCurrencyAmount);
        case EType::REAL_CURRENCY:
            return "REAL:" + _realCurrencyPurchaseId;
        case EType::REWARD_VIDEO_AD:
            return "RVAD:" + _rewardAdPlacementId;
    }
    throw std::logic_error("Unhandled type: " + EnumText(_type));
}

void PurchaseCost::SetupPurchaseButtonHelper(const std::vector<Ref<Image>>& buttonImages,
                                             const std::map<EType, std::vector<Sprite>>& buttonSprites,
                                             RichText& costText, const PurchaseCost& cost, std::string_view rvAdText) {
    const auto found = buttonSprites.find(cost._type);
    std::vector<Sprite> sprites = found == buttonSprites.end() ? std::vector<Sprite>() : found->second;
    sprites.resize(buttonImages.size());
    for (std::size_t i = 0; i < buttonImages.size(); ++i) {
        if (!buttonImages[i]) continue;
        buttonImages[i]->SetSprite(sprites[i]);
        buttonImages[i]->SetEnabled(static_cast<bool>(sprites[i]));
    }
    costText.SetText(cost.ButtonText(rvAdText));
}

std::string PurchaseCost::ButtonText(std::string_view rvAdText) const {
    switch (_type) {
        case EType::SOFT_CURRENCY:
        case EType::HARD_CURRENCY:
            return std::to_string(_hardSoftCurrencyAmount);
        case EType::REAL_CURRENCY:
            return "$2.99";
        case EType::REWARD_VIDEO_AD:
            return std::string(rvAdText);
        default:
            Log::Error("[PurchaseCost] SetupPurchaseButtonHelper: Unexpected cost type: " + EnumText(_type));
            return {};
    }
}

}  // namespace TovixEngine
