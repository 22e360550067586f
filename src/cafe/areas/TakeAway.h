/*
 * Declares another LockedArea under a type of its own.
 */
#pragma once

#include "cafe/areas/LockedArea.h"

class TakeAway final : public LockedArea {};
