#pragma once

#include <set>
#include <string>

#include "platform/base/Maths.h"
#include "platform/io/Files.h"

/// Walks through the game and leaves a picture of each screen in the folder, named after it. The language is a code
/// such as "DE", or empty. Without a folder it draws nothing. False if a screen is missing, a text does not fit, or
/// after an error line. The stops are in TourStops.cpp.
bool RunTour(const Files::Path& folder, const std::string& language, Vec2 size);

/// Those of the game's screens after which no picture of the tour is named.
std::set<std::string> ScreensWithoutStop();
