#pragma once

#include <string>
#include <string_view>

/// What a player has typed, for a rich text: the same to the eye, but with nothing in it that reads as a tag.
inline std::string AsPlainText(std::string_view text) {
    constexpr std::string_view ZERO_WIDTH_SPACE = "\u200B";
    std::string plain;
    for (const char character : text) {
        plain += character;
        if (character == '<') plain += ZERO_WIDTH_SPACE;
    }
    return plain;
}
