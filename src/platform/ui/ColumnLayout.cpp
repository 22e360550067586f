/*
 * Registers a line layout whose children follow each other along axis 1, from top to bottom.
 */
#include "platform/ui/ColumnLayout.h"

#include "platform/object/Registration.h"

REGISTER(ColumnLayout)
