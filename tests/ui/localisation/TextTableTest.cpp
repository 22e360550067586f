/*
 * Checks the shipped texts themselves. Texts from the JSON table and from the campaign CSV are
 * merged into one map from key to language to text, and each entry is then tested for gaps,
 * differing marks and characters without a glyph. A second pass searches data and sources for keys
 * in use and looks each up in the table. Faults are collected, so one run names them all. The
 * sources are found by a relative path, so the test has to run from the folder that holds src.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "core/json/JsonExtensions.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"
#include "platform/ui/paint/Fonts.h"

namespace {
using TextsByLanguage = std::map<std::string, std::string>;
using TextsByKey = std::map<std::string, TextsByLanguage>;

std::string ShippedTexts(const char* name) { return Files::Read(Files::DataFolder() / "texts" / name).value(); }

/// Under the names of its columns in capitals, which are the game's codes.
void AddCampaignTexts(TextsByKey& texts) {
    std::string csv = ShippedTexts("campaign-texts.csv");
    // With Windows line ends the last column's name would otherwise end in a carriage return and
    // match no language.
    std::erase(csv, '\r');
    const auto rows = Text::Split(csv, '\n');
    std::string header(rows.front());
    for (char& letter : header) letter = static_cast<char>(std::toupper(letter));
    const auto languages = Text::Split(header, ',');
    for (std::size_t row = 1; row < rows.size(); ++row) {
        const auto cells = Text::Split(rows[row], ',');
        // Cells are split at every comma, with no quoting. A failed ASSERT leaves this function
        // but not the test, which then goes on with the rows added so far.
        ASSERT_EQ(cells.size(), languages.size()) << "a comma too many or too few in " << cells.front();
        for (std::size_t i = 1; i < cells.size(); ++i)
            texts["campaigns: " + std::string(cells.front())][std::string(languages[i])] = cells[i];
    }
}

/// What the game fills in, and tags.
std::multiset<std::string> MarksIn(const std::string& text) {
    // Finds {0} but not {10}, as one character is allowed between the braces. "<b>{0}</b>" gives
    // three marks. In a multiset their order is free, since a translation may move them, but how
    // often each occurs still counts.
    static const std::regex mark(R"(\{\w\}|<[^<>]+>)");
    return {std::sregex_token_iterator(text.begin(), text.end(), mark), std::sregex_token_iterator()};
}

// Glyph 0 is what a font gives for a character it lacks. Line breaks are taken out first so that
// they are not mistaken for one.
bool HasAllGlyphs(const std::string& text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) characters += Text::Next(text, at);
    std::erase(characters, U'\n');
    return std::ranges::none_of(Fonts::Shape(characters), [](const Fonts::Glyph& glyph) { return glyph.id == 0; });
}

/// Adds the first group of each match in the folder's files. Only lines with one of the hints are searched.
void AddKeysUsedIn(const Files::Path& folder, std::vector<std::string_view> hints, const char* pattern,
                   std::set<std::string>& keys) {
    const std::regex use(pattern);
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const Files::Path kind = file.path().extension();
        if (kind != ".json" && kind != ".h" && kind != ".cpp") continue;
        const std::string content = Files::Read(file.path()).value();
        for (const std::string_view line : Text::Split(content, '\n')) {
            // A plain search is much cheaper than the regex, so it sorts out most lines first.
            // Matching goes line by line, so a use that is broken over two lines is not found.
            if (std::ranges::none_of(hints, [&](auto hint) { return line.find(hint) != line.npos; })) continue;
            for (std::cregex_iterator at(line.begin(), line.end(), use), end; at != end; ++at) keys.insert((*at)[1]);
        }
    }
}

std::set<std::string> KeysInUse() {
    std::set<std::string> keys;
    // Finds "key": "TITLE" as well as "_titleNode": "TITLE".
    AddKeysUsedIn(Files::DataFolder(), {"\"key\"", "Node\""}, R"re("(?:key|_\w+Node)": *"(\w+)")re", keys);
    // Lists of nodes have no name before each key, so every quoted word with a leading capital on
    // such a line is taken.
    AddKeysUsedIn(Files::DataFolder() / "assets", {"Nodes\""}, R"re("([A-Z]\w+)")re", keys);
    AddKeysUsedIn("src", {"LOCALI"}, R"re(LOCALI\w+(?:\[\])? = "(\w+)")re", keys);
    // Keys are found where they are written out in the call; one that is put together at run time
    // is not.
    AddKeysUsedIn("src", {"Localise", "PageTexts::"}, R"re((?:Localise\w*|PageTexts::Get)\("(\w+)"[,)])re", keys);
    return keys;
}

TEST(TextTableTest, EveryTextIsWholeInEveryLanguage) {
    const Json table = Extensions::LoadJson(ShippedTexts("localisation.json"))["localisation"];
    const std::string list = table["Languages"]["list"].AsText();
    const auto languages = Text::Split(list, '|');
    // Without a list the loops below would have nothing to check and the test would pass. A new
    // language needs this number raised.
    ASSERT_EQ(languages.size(), 13u);

    TextsByKey texts;
    for (const auto& [key, entry] : table.Members()) {
        // An address is the same for everybody.
        if (key == "Languages" || key.ends_with("_URL")) continue;
        for (const auto& [language, text] : entry.Members())
            texts[std::string(key)][std::string(language)] = text.AsText();
    }
    AddCampaignTexts(texts);

    std::vector<std::string> faults;
    for (auto& [key, entry] : texts) {
        for (const std::string_view language : languages) {
            // The index operator adds an empty text where a language is absent, so a gap and an
            // empty text are reported alike. It also means that each entry holds all 13 listed
            // languages after this loop, and the size check below relies on that: 14 can then only
            // mean an unlisted one.
            const std::string& text = entry[std::string(language)];
            const std::string place = key + " in " + std::string(language);
            if (text.empty()) {
                faults.push_back(place + " is missing");
            } else if (MarksIn(text) != MarksIn(entry["EN"])) {
                faults.push_back(place + " has other placeholders or tags than the English");
            } else if (!HasAllGlyphs(text)) {
                faults.push_back(place + " has a character that no font has");
            }
        }
        if (entry.size() > languages.size()) faults.push_back(key + " has a language that is not listed");
    }

    const std::set<std::string> used = KeysInUse();
    // Guards the patterns: if the code's style changed and they found little, the loop below would
    // pass without checking much. With 400 texts more than 300 keys have to turn up.
    EXPECT_GT(used.size(), texts.size() * 3 / 4) << "the search for keys has gone blind";
    for (const std::string& key : used) {
        if (!table[key]) faults.push_back(key + " is used, but not in the table");
    }
    EXPECT_TRUE(faults.empty()) << fmt::format("{}", fmt::join(faults, "\n"));
}
}  // namespace
