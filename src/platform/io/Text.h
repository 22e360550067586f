#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Texts are UTF-8 everywhere; here is what else they are turned into.
class Text {
public:
    /// Without the blanks, tabs and line ends around it.
    static std::string_view Trim(std::string_view text);
    /// The letters A to Z become small.
    static std::string LowerCase(std::string_view text);
    /// Whether they are the same but for the case of their letters, A to Z.
    static bool IsSameWord(std::string_view a, std::string_view b);
    /// The parts between the separators, empty ones included: always at least one.
    static std::vector<std::string_view> Split(std::string_view text, char separator);

    /// Bytes and units that are no text become the replacement character.
    static std::u16string ToUtf16(std::string_view text);
    static std::string FromUtf16(std::u16string_view text);
    static bool IsOneOf(char32_t character, std::u32string_view list) { return list.find(character) != list.npos; }
    static void Append(std::string& text, char32_t character);
    /// The character at a place, which moves behind it. The place must lie inside the text.
    static char32_t Next(std::string_view text, std::size_t& at);

    /// Everything but letters, digits and "-_.~" as %XX.
    static std::string UrlEscape(std::string_view text);
    /// Turns %XX back; anything else, "+" too, stays as it is.
    static std::string UrlUnescape(std::string_view text);

    /// 32 lower-case digits. Good for telling things apart, not for keeping secrets.
    static std::string Md5(std::string_view bytes);
    /// A new random identifier: 36 characters, lower case.
    static std::string NewGuid();
};
