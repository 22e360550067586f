/*
 * Measures the RichText objects in the registry and returns a line for each misfit. A text is
 * first checked as shown; if it belongs to a group of interchangeable texts, the whole group is
 * put through the same place and the shown text restored. The groups come from the localisation
 * table, sorted by key pattern, and are kept for each language, so the table is not read again for
 * every text.
 */
#include "tests/robot/TextFitting.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>

#include "core/json/JsonExtensions.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {
constexpr float LEAST_TEXT_SCALE = 0.7f;
/// Lines have some air around their letters, so this part of the font's size may stick out.
constexpr float TEXT_OVERHANG = 0.5f;

/// Keys whose texts take turns in one place. A key belongs to the first that it matches.
constexpr const char* ALIKE_KEYS[] = {"ITEM_(TABLE|FLOOR|WALLPAPER|CARPET)_.*_DESC",
                                      "ITEM_.*_DESC",
                                      "ITEM_TABLE_.*",
                                      "ITEM_(FLOOR|WALLPAPER|CARPET)_.*",
                                      "ITEM_.*",
                                      "FTUE_.*",
                                      "DIALOGUE_.*",
                                      "AREA_UPGRADE_.*_DESC",
                                      "UI_UPGRADE_SLOT_(SEATING|DECOR|CUTLERY|LIGHTING|PLANTS)",
                                      "PROMPT_.*_TITLE",
                                      "PROMPT_.*_TEXT",
                                      "LOCKED_.*_TITLE",
                                      "LOCKED_.*_DESC",
                                      "CAFE_TITLE._MOTTO"};

using AlikeTexts = std::map<std::string, std::set<std::string>>;

AlikeTexts ReadAlikeTexts() {
    const std::vector<std::regex> patterns(std::begin(ALIKE_KEYS), std::end(ALIKE_KEYS));
    const Json table = Extensions::LoadJson(Resources::Text("localisation").value())["localisation"];
    AlikeTexts groups;
    for (const auto& [name, entry] : table.Members()) {
        const std::string key(name);
        // The patterns stand in the order of ALIKE_KEYS, which makes the index below valid. The
        // first match wins: ITEM_TABLE_1_DESC joins the first group, although ITEM_TABLE_.* and
        // ITEM_.* fit it too.
        const auto match = std::ranges::find_if(patterns, [&](auto& one) { return std::regex_match(key, one); });
        if (match == patterns.end()) continue;
        // Texts are stored in the current language and as a set, so equal translations are tried
        // once.
        groups[ALIKE_KEYS[match - patterns.begin()]].insert(LocalisationFacade::Instance()->GetString(key));
    }
    return groups;
}

const AlikeTexts& AlikeTextsOfLanguage() {
    static std::map<std::string, AlikeTexts> byLanguage;
    // Creates an empty entry for a new language, which is filled below. The returned reference
    // stays valid when other languages are added, since a map does not move its entries.
    AlikeTexts& groups = byLanguage[LocalisationFacade::Instance()->language()];
    if (groups.empty()) groups = ReadAlikeTexts();
    return groups;
}

/// Empty when it fits.
std::string MisfitOf(const TextLayout& layout) {
    if (layout.IsCut()) return "is cut";
    // A style size of 40 shown at 24 gives 0.6, reported as 60%.
    const float scale = layout.FontSize() / layout.Style().size;
    if (scale < LEAST_TEXT_SCALE) return fmt::format("has shrunk to {:.0f}%", scale * 100);
    const TextBox& box = layout.Box();
    const float overhang = TEXT_OVERHANG * layout.FontSize();
    // A box side of 0 sets no limit. At font size 20 the overhang is 10, so a box 100 wide takes
    // up to 110.
    if (box.width > 0 && layout.Bounds().width > box.width + overhang) return "is too wide";
    // A single line is not checked for height.
    if (box.height > 0 && layout.Lines() > 1 && layout.Bounds().height > box.height + overhang) return "is too high";
    return {};
}

void AddMisfit(const RichText& text, std::vector<std::string>& misfits) {
    const std::string misfit = MisfitOf(text.Layout());
    if (!misfit.empty()) misfits.push_back(fmt::format("\"{}\" {} in {}", text.Text(), misfit, text.Object().Path()));
}

void TryInPlace(RichText& place, const std::set<std::string>& texts, std::vector<std::string>& misfits) {
    // A copy, since the loop overwrites the text. If it were not put back, MisfitTexts would look
    // for the wrong text in the remaining groups, and the screen would stay changed.
    const std::string shown = place.Text();
    for (const std::string& text : texts) {
        place.SetTextAndRebuildParentLayout(text);
        AddMisfit(place, misfits);
    }
    place.SetTextAndRebuildParentLayout(shown);
}
}  // namespace

std::vector<std::string> MisfitTexts() {
    std::vector<std::string> misfits;
    // The cards of a list are all alike: the first stands for the rest.
    std::set<std::pair<std::string, std::string>> tried;
    for (const Ref<RichText>& text : ObjectRegistry::FindAll<RichText>()) {
        if (text->Text().empty()) continue;
        AddMisfit(*text, misfits);
        for (const auto& [keys, texts] : AlikeTextsOfLanguage()) {
            // One text can belong to several groups when different keys share a translation, so
            // the loop goes on after a hit.
            if (!texts.contains(text->Text())) continue;
            const Vec2 size = text->Rectangle().Size();
            // A group is tried once for each size of rectangle: ten equal cards cost one trial,
            // and a wider place gets its own. The shown text is part of its group, so its misfit
            // can appear twice in the result.
            if (tried.emplace(keys, fmt::format("{} {}", size.x, size.y)).second) TryInPlace(*text, texts, misfits);
        }
    }
    return misfits;
}
