#pragma once

#include <string_view>

/// Whether Sprite::Named has a picture of this name, rather than a stand-in and an error line.
bool HasSprite(std::string_view name);
