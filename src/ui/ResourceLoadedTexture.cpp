/*
 * Picks the sprite: the preloaded one wins, and a path must first be known to Icons.
 */
#include "ui/ResourceLoadedTexture.h"

#include "platform/ui/paint/Icons.h"

namespace TovixEngine {

Sprite ResourceLoadedTexture::_pTexture() const {
    if (_preLoadedTexture) return _preLoadedTexture;
    return Icons::Has(_resourcePath) ? Sprite::Named(_resourcePath) : Sprite();
}

}  // namespace TovixEngine
