/*
 * Picks one key at random and looks up its text, giving no value when the list is empty or no
 * localisation facade exists.
 */
#include "cafe/bubbles/DialogueData.h"

#include "core/collections/CollectionExtensions.h"
#include "platform/object/Registration.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(DialogueData)

std::optional<std::string> DialogueData::RandomLine(const std::vector<std::string>& keys) {
    const Ref<LocalisationFacade> texts = LocalisationFacade::Instance();
    if (!texts || keys.empty()) return std::nullopt;
    return texts->GetString(CollectionExtensions::GetRandom(keys));
}
