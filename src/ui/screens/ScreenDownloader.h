#pragma once

#include "platform/object/Component.h"

class ScreenLoader;

/// Only names a loader. Nothing is downloaded: all screens ship with the game.
class ScreenDownloader final : public Component {
    Ref<ScreenLoader> _loader;

    FIELDS(Component, _loader)
};
