#pragma once

#include <string>

#include "platform/base/Maths.h"
#include "platform/io/Files.h"

/// Walks through a prepared café and leaves a picture of each screen in the folder, named after it. The language is
/// a code such as "DE", or empty. False if a screen was not reached or a picture not written.
bool RunTour(const Files::Path& folder, const std::string& language, Vec2 size);
