/*
 * Declares an area that behaves just as LockedArea does.
 */
#pragma once

#include "cafe/areas/LockedArea.h"

class DriveThrough final : public LockedArea {};
