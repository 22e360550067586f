#pragma once

#include <string>
#include <vector>

/// A line for each text on screen that is cut, sticks out of its rectangle or has shrunk too far. Where one of many
/// alike is shown (a dish's name, a line of the manager), all the others are tried in its place.
std::vector<std::string> MisfitTexts();
