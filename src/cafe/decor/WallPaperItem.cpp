/*
 * Registers the wallpaper type; its behaviour comes from SurfaceItem.
 */
#include "cafe/decor/WallPaperItem.h"

#include "platform/object/Registration.h"

REGISTER(WallPaperItem)
