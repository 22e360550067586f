/*
 * Builds the two texts that a goal needs: the id that stands for it in the saved record, and the
 * description for the player, made by filling placeholders in a localised string.
 */
#include "economy/goals/Goal.h"

#include <fmt/format.h>

#include "core/helpers/ColourTag.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/goals/Reward.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "ui/AmountTexts.h"
#include "ui/UIData.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(Goal)

std::string Goal::Id() const {
    if (!_firstId.empty()) return _firstId;
    // The id follows from type, table and target, so changing one of them cuts the goal off from
    // saved records unless _firstId holds the old id.
    return fmt::format("{}{}{}", EnumText(_type), _tableNumber, NumberText::Of(_targetValue));
}

std::string Goal::GetDescription() const { return Describe(ColourTag(UIData::_pBtnBlue()), "</color>"); }

std::string Goal::GetDescriptionRaw() const { return Describe("", ""); }

std::string Goal::Describe(std::string_view highlightStart, std::string_view highlightEnd) const {
    const Ref<LocalisationFacade> localisation = LocalisationFacade::Instance();
    if (_descriptionNode.empty() || !localisation) return {};
    std::string text = localisation->GetString(_descriptionNode);
    text = ReplaceAll(text, "{T}", NumberText::Of(_tableNumber));
    text = ReplaceAll(text, "{V}", AmountText(_targetValue));
    // The markers are replaced even when the highlights are empty, which is how the raw text loses
    // them.
    text = ReplaceAll(text, "<colour>", highlightStart);
    return ReplaceAll(text, "</colour>", highlightEnd);
}
