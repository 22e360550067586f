#pragma once

#include "platform/base/Enum.h"

namespace KnowledgeSystem {

/// How an enemy was noticed. The scan sees; the others are for derived knowledge systems.
ENUM(SENSE, TOUCH, VISION, HEARING, INVALID)

/// Bases for senses beyond the scan.
class SenseTouchBase {};
class SenseVisionBase {};

}  // namespace KnowledgeSystem
