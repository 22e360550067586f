#pragma once

#include <string>

/// The text of a localisation key that a data asset names. Where there is none, a line that shows which key is at
/// fault.
std::string LocalisedNodeText(const std::string& node);
