#include "screens/hud/map/PerkUIItem.h"

#include <fmt/format.h>

#include "flow/GameController.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

using GameDefines::ECafe;

REGISTER(PerkUIItem)

namespace {
constexpr char LOCALISED_NODE_CAFE1[] = "CAFE_TITLE1";
constexpr char LOCALISED_NODE_CAFE2[] = "CAFE_TITLE2";
constexpr char LOCALISED_NODE_CAFE3[] = "CAFE_TITLE3";
constexpr char LOCALISED_NODE_BONUS_SPD[] = "MAP_PERK_SPEED";
constexpr char LOCALISED_NODE_BONUS_REV[] = "MAP_PERK_REVENUE";
constexpr char LOCALISED_NODE_COMING_SOON[] = "SHARED_COMING_SOON";

std::string PerkCafeName(ECafe cafe) {
    if (cafe == ECafe::VARI_REREDAR) return Elements::Localised(LOCALISED_NODE_CAFE1);
    if (cafe == ECafe::GOLDEN_DRAGON) return Elements::Localised(LOCALISED_NODE_CAFE2);
    if (cafe == ECafe::MEXICAN) return Elements::Localised(LOCALISED_NODE_CAFE3);
    return {};
}
}  // namespace

void PerkUIItem::OnCreate() {
    Component::OnCreate();
    _cafeName = PerkCafeName(_cafeType);
    if (_bonusType == EBonusType::SPEED) _bonusTypeString = Elements::Localised(LOCALISED_NODE_BONUS_SPD);
    if (_bonusType == EBonusType::REVENUE) _bonusTypeString = Elements::Localised(LOCALISED_NODE_BONUS_REV);
    for (const Ref<RichText>& text : {_textCurrentPerk, _textPreviousPerk, _textLockedPerk}) {
        if (text) text->SetText(PerkText());
    }
}

std::string PerkUIItem::PerkText() const {
    if (_bonusType == EBonusType::NULL_) return Elements::Localised(LOCALISED_NODE_COMING_SOON);
    const DisplayLocale& locale = DisplayLocale::Current();
    return fmt::format("+{} {} {}", locale.Percent(locale.Number(static_cast<double>(_bonusIncAmount))),
                       _bonusTypeString, _cafeName);
}

void PerkUIItem::OnUpdate() {
    Component::OnUpdate();
    // After the first, cafés can be opened out of turn: one is bought, and another is won.
    const bool isOpen = _index == 0 || GameController::IsCafeUnlocked(_cafeType);
    const bool isNext = _index <= GameController::_pNumOfCafesUnlocked();
    Elements::SetActive(_gameObjectPrevious, isOpen);
    Elements::SetActive(_gameObjectCurrent, !isOpen && isNext);
    Elements::SetActive(_gameObjectLocked, !isOpen && !isNext);
}
