/*
 * Declares a locked building with nothing added to LockedArea.
 */
#pragma once

#include "cafe/areas/LockedArea.h"

class PartyRoom final : public LockedArea {};
