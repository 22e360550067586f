#pragma once

#include <string>

#include "platform/object/ClassRegistry.h"
#include "platform/ui/Sprite.h"

namespace TovixEngine {

/// A picture that a file gives either directly, or by a name that is only looked up when the picture is asked for.
struct ResourceLoadedTexture {
    std::string _resourcePath;
    Sprite _preLoadedTexture;

    /// Empty when neither is set, or the path names no picture.
    Sprite _pTexture() const;
    /// Also for a path that names no picture.
    bool _pIsValid() const { return _preLoadedTexture || !_resourcePath.empty(); }
    std::string ToString() const { return _preLoadedTexture ? _preLoadedTexture.Name() : _resourcePath; }

    RECORD(_resourcePath, _preLoadedTexture)
};

}  // namespace TovixEngine
