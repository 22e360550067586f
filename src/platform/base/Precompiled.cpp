#include "platform/base/Precompiled.h"
