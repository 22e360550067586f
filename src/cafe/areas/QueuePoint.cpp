/*
 * Registers the component that links a queue place to its customer.
 */
#include "cafe/areas/QueuePoint.h"

#include "platform/object/Registration.h"

REGISTER(QueuePoint)
