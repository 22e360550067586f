/*
 * Checks how text becomes placed letters: which font face is chosen for a language, where lines
 * end, how a text shrinks or is cut to fit a box, and what tags do. The tests lay out a text and
 * read its letters, lines, sprites and bounds, without drawing anything. The language is set
 * through Fonts and not on a layout, so it works on layouts made or set afterwards.
 */
#include "platform/ui/paint/TextLayout.h"

#include <algorithm>

#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/ui/paint/Icons.h"

using testing::ElementsAre;

TEST(TextLayoutTest, EveryLanguageHasItsLettersInItsOwnForms) {
    const struct {
        const char *language, *text;
        Fonts::Face face;
    } cases[] = {
        {"en", "Café «Noël» – ¡ñ!", Fonts::LATIN},     {"pl", "Zażółć gęślą jaźń", Fonts::LATIN},
        {"tr", "İğde şerbeti", Fonts::LATIN},          {"ru", "Съешь ещё", Fonts::CYRILLIC},
        {"ja", "直す、カフェ", Fonts::JAPANESE},       {"ko", "환영합니다", Fonts::KOREAN},
        {"ZH", "直接领取", Fonts::CHINESE_SIMPLIFIED}, {"zh-Hant", "直接領取", Fonts::CHINESE_TRADITIONAL},
    };
    TextLayout text;
    for (const auto& [language, words, face] : cases) {
        Fonts::SetLanguage(language);
        text.Set(words, {});
        for (const TextLayout::Letter& letter : text.Letters()) {
            // Glyph 0 is what a font gives for a character it does not have.
            EXPECT_NE(letter.id, 0u) << "a letter of " << words << " is missing";
        }
        EXPECT_EQ(text.Letters().front().face, face) << language;
    }
    // The same words in another language's forms, without being told.
    const auto simplified = TextLayout("直", {}).Letters().front().face;
    Fonts::SetLanguage("ja");
    // The last round of the loop set this very text in the same layout. It has to be laid out anew
    // because the language has changed, although the words have not.
    text.Set("直接領取", {});
    EXPECT_EQ(text.Letters().front().face, Fonts::JAPANESE);
    EXPECT_NE(simplified, Fonts::JAPANESE);
}

TEST(TextLayoutTest, LinesEndWhereALanguageAllowsIt) {
    const float size = 40;
    const auto lines = [&](const char* text, float width) {
        const TextLayout layout(text, {.size = size}, {.width = width, .fit = TextFit::WRAP});
        // Checked on every call, so no case can reach its number of lines by running over the
        // width.
        EXPECT_LE(layout.Bounds().width, width) << text;
        return layout.Lines();
    };
    EXPECT_EQ(lines("one two three", 10000), 1);
    EXPECT_EQ(lines("one two three", TextLayout("one two", {.size = size}).PreferredSize().x + 1), 2);
    // The line break at the end opens a third, empty line.
    EXPECT_EQ(lines("one\ntwo\n", 10000), 3);
    EXPECT_EQ(lines("unbreakable", 60), 5);
    // Four characters fit, but the full stop may not begin a line, nor the bracket end one.
    EXPECT_EQ(lines("あいうえ。かき", 4 * size + 1), 2);
    // Without the rules two lines would do, "あいう「" and "えかき」". As neither bracket may stand there,
    // it becomes "あいう", "「えか" and "き」".
    EXPECT_EQ(lines("あいう「えかき」", 4 * size + 1), 3);
    EXPECT_EQ(lines("18,400", 60), 3) << "a number has no place to end a line, so it is cut like a long word";
}

TEST(TextLayoutTest, ChineseAndJapaneseKeepClausesAndWordsWholeWhereThatCostsNoLine) {
    const float size = 40;
    const struct {
        const char* text;
        // How many characters the width has room for, and how many are to stand in the first line.
        // 10 would fit in the first case, but its first clause ends after 6, and the other 6 fit
        // in the second line.
        int fitting, inFirstLine;
    } cases[] = {
        {"蘸上梅子酱，自己卷着吃。", 10, 6},
        {"かぼちゃテーブル", 7, 4},
        {"オフライン収入を延長", 6, 5},
        {"好，正在吹气球呢", 4, 4},  // the whole clause would need a third line
    };
    for (const auto& [text, fitting, inFirstLine] : cases) {
        const TextLayout layout(text, {.size = size},
                                {.width = static_cast<float>(fitting) * size + 1, .fit = TextFit::WRAP});
        const auto& letters = layout.Letters();
        // Letters less than half a size below the first one count as being in its line.
        const auto isInFirstLine = [&](const auto& letter) { return letter.pen.y < letters[0].pen.y + size / 2; };
        EXPECT_EQ(layout.Lines(), 2) << text;
        EXPECT_EQ(std::ranges::count_if(letters, isInFirstLine), inFirstLine) << text;
    }
}

TEST(TextLayoutTest, LabelsShrinkThenTakeAnotherLineThenEndInDots) {
    const struct {
        const char* text;
        // Bounds for the font size that is chosen. A label starts at 40 and goes down to 32 before
        // it takes a second line or is cut. The last case is a single word with no place to break,
        // so it shrinks further and stays in one line.
        float least, most;
        int lines;
        bool isCut;
    } cases[] = {
        {"Collect", 40, 40, 1, false},           {"Collect gold", 32, 39, 1, false},
        {"Collect all of it", 32, 40, 2, false}, {"Collect all of it, and then go home", 32, 32, 2, true},
        {"Hervorragend!", 22, 31, 1, false},
    };
    for (const auto& [text, least, most, lines, isCut] : cases) {
        // The height has no room for a third line: even at the least size three lines need 3 * 32
        // = 96 of 90.
        const TextLayout label(text, {.size = 40}, {.width = 200, .height = 90, .fit = TextFit::LABEL});
        EXPECT_GE(label.FontSize(), least - 0.01f) << text;
        EXPECT_LE(label.FontSize(), most) << text;
        EXPECT_EQ(label.Lines(), lines) << text;
        EXPECT_EQ(label.IsCut(), isCut) << text;
        EXPECT_LE(label.Bounds().width, 200.1f) << text;
    }
    const TextLayout amount("123,456,789", {.size = 40}, {.width = 80, .fit = TextFit::AMOUNT});
    // Nine digits and two commas: an amount shrinks as far as it must and keeps every character.
    EXPECT_EQ(amount.Letters().size(), 11u) << "half a number would be a wrong one";
    EXPECT_LE(amount.Bounds().width, 80.1f);
}

TEST(TextLayoutTest, TagsColourLinkAndPutInIcons) {
    const TextLayout text(
        "a<#FF0000>b<#00FF0080>c</color>d</color>e <sprite=1><sprite \"energy\"> <link=\"terms\">f g</link> <b>1 < 2",
        {.size = 100});
    std::vector<int> colours;
    for (std::size_t i = 0; i < 5; ++i) colours.push_back(text.Letters()[i].colour);
    // -1 is the text's own colour, other numbers are places in Colours(). Tags nest: after the
    // first closing tag d is back to red, after the second e has no colour of its own.
    EXPECT_THAT(colours, ElementsAre(-1, 0, 1, 0, -1));
    // The last two hex digits are the alpha: 80 is 128 of 255.
    EXPECT_EQ(text.Colours()[1], (Colour{0, 1, 0, 128 / 255.0f}));
    ASSERT_EQ(text.Sprites().size(), 2u);
    EXPECT_EQ(text.Sprites()[0].icon, "coin");
    EXPECT_EQ(text.Sprites()[1].icon, "energy");

    const Rect energy = text.Sprites()[1].rect;
    const float middle = text.Bounds().height / 2;
    EXPECT_EQ(text.LinkId(text.LinkAt({energy.x, middle})), "");
    // Blanks and sprites are not among the letters, so after a to e, f is 5 and g is 6.
    const TextLayout::Letter& g = text.Letters()[6];
    EXPECT_EQ(text.LinkId(text.LinkAt({g.pen.x + 5, middle})), "terms");
    // A place far below the line finds no link, and LinkId() answers that with an empty text.
    EXPECT_EQ(text.LinkId(text.LinkAt({g.pen.x + 5, middle + 200})), "");
    // Seven letters from a to g, then "<", "b", ">", "1", "<" and "2". The <b> is not a known tag
    // and the other "<" opens none.
    EXPECT_EQ(text.Letters().size(), 7u + 6u) << "what is no tag stays text";
}

TEST(IconsTest, EveryIconCanBeDrawnAndAMissingOneIsReportedOnce) {
    LogCapture log;
    for (const std::string& name : Icons::Names()) EXPECT_FALSE(Icons::Find(name).parts.empty()) << name;
    // Has to come before the search for an unknown name, which logs an error.
    EXPECT_EQ(log.Problems(), "");
    // A missing icon still gives something to draw, each time, though the log gets one line for
    // the three.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(Icons::Find("nothing like it").parts.empty());
    EXPECT_EQ(log.Count(Log::Level::ERROR, "nothing like it"), 1);
}

TEST(TextLayoutTest, MarksAfterAnIconDoNotCountAsIcons) {
    TextLayout text;
    // A variation selector, a combining accent and a zero-width joiner attach to the character
    // before them, which here is an icon. The second one also ends the text.
    for (const std::string mark : {"\uFE0F", "\u0301", "\u200D"}) {
        text.Set("<sprite coin>" + mark + " 5 <sprite money>" + mark, {});
        ASSERT_EQ(text.Sprites().size(), 2u);
        EXPECT_EQ(text.Sprites()[0].icon, "coin");
        EXPECT_EQ(text.Sprites()[1].icon, "money");
    }
}

TEST(TextLayoutTest, AMonospacedTextMakesColumns) {
    const TextLayout text("<mono>WWWWW|\nfit  |", {});
    const auto& letters = text.Letters();
    // The bar is the sixth letter of the first line. In the second line blanks are no letters, so
    // it is found as the last one; five wide letters must take as much room as "fit" and two
    // blanks.
    EXPECT_EQ(letters.at(5).id, letters.back().id);
    EXPECT_NEAR(letters.at(5).pen.x, letters.back().pen.x, 0.01);
}
