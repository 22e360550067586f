#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/Colour.h"

struct Picture;

class Utils {
public:
    /// "1.5 KB", in units of 1024. The format has a 0 for each decimal, a # for one that is left out when it is zero,
    /// and a comma for groups: "#,0.0#". Blanks fill the unit up to the given length.
    static std::string MemSizeToString(long long bytes, std::string_view numberFormat = "0.0", int minSuffixLength = 0);
    /// A label for a field: "_myFieldName" becomes "My Field Name". Only A to Z count as capitals.
    static std::string FormatLikeInspectorVariable(std::string_view str);
    /// A picture of one colour; Sprite::Of shows it.
    static std::unique_ptr<Picture> GetSolidTexture(Colour colour, int width = 1, int height = 1);
};
