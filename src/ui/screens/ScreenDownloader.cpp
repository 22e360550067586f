/*
 * Registers the component with the object system; it has no behaviour of its own.
 */
#include "ui/screens/ScreenDownloader.h"

#include "platform/object/Registration.h"
#include "ui/screens/ScreenLoader.h"

REGISTER(ScreenDownloader)
