/*
 * Turns a configuration section into items in the section's own order, repeats included, with
 * IsItemNumber as the gate before a number is cast to the enum.
 */
#include "economy/inventory/RemoteItemList.h"

#include <fmt/format.h>

#include "online/RemoteConfigFacade.h"
#include "platform/base/Log.h"

using TovixEngine::BaaS::RemoteConfigFacade;

std::optional<std::vector<GameDefines::EInventoryItem>> RemoteItemList::Read(std::string_view sectionName) {
    // Lies outside what IsItemNumber accepts, so an element whose number stays unset is dropped
    // silently, while an unknown number gets an error line.
    constexpr int UNSET = -1;
    const Json section = RemoteConfigFacade::_pInstance()->GetConfigDataSection(sectionName);
    if (!section.IsArray()) return std::nullopt;

    std::vector<GameDefines::EInventoryItem> items;
    for (int index = 0; index < section.Size(); ++index) {
        const Json element = section[index];
        if (!element.IsObject() || !element[JSON_NODE_ITEM_ID]) continue;
        int number = UNSET;
        RemoteConfigFacade::SetIntHelper(fmt::format("{}{}", index, JSON_NODE_ITEM_ID), number, element,
                                         JSON_NODE_ITEM_ID, UNSET);
        if (IsItemNumber(number)) {
            items.push_back(static_cast<GameDefines::EInventoryItem>(number));
        } else if (number != UNSET) {
            Log::Error(fmt::format("{}: no item has the number {}", sectionName, number));
        }
    }
    return items;
}

bool RemoteItemList::IsItemNumber(int number) {
    // The sign is tested first, so the table is asked only for numbers from 0 up.
    return number >= 0 && !TableOf<GameDefines::EInventoryItem>().Text(number).empty();
}
