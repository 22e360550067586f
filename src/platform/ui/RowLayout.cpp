#include "platform/ui/RowLayout.h"

#include "platform/object/Registration.h"

REGISTER(RowLayout)
