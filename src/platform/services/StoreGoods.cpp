/*
 * Registers the asset type from which the trial store reads its prices.
 */
#include "platform/services/StoreGoods.h"

#include "platform/object/Registration.h"

REGISTER(StoreGoods)
