#pragma once

#include "platform/base/Enum.h"

/// How far a start-up job is.
ENUM(InitialisationState, WAITING_TO_START, INITIALISING, FINISHED)

namespace TovixEngine {

/// When a component that can do so at several moments initialises: as it is created, before its first frame, when it is
/// told, or when the start-up runner starts it.
ENUM(EInitializeType, AWAKE, START, MANUAL, INIT_FACADE)

}  // namespace TovixEngine
