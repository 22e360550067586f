#pragma once

#include <string>
#include <string_view>

#include "platform/ui/TextField.h"

/// What a player has typed or a server has sent, for a rich text: the same to the eye, but with nothing in it that
/// reads as a tag.
inline std::string AsPlainText(std::string_view text) { return TextField::WithoutTags(text); }
