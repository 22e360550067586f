/*
 * Looks movies up by id in a shared map, and makes sure on the way that a camera holder exists.
 */
#include "ui/movies/MovieTextureManager.h"

#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"

namespace {
/// Far above anything that the game's cameras see.
constexpr Vec3 CAMERA_HOLDER_POSITION{0, 1000, 0};
}  // namespace

std::shared_ptr<MovieTextureInfo> MovieTextureManager::getMovie(const std::string& movieId, Vec2 /*frameSize*/,
                                                                int /*frameCount*/, bool /*loop*/) {
    // Comes before the lookup, so the holder is there even when the id is unknown and the answer
    // is none.
    if (!*cameraHolder) {
        SceneObject& holder = SceneObject::Make("MovieTexture Camera Holder");
        holder.SetPosition(CAMERA_HOLDER_POSITION);
        ObjectRegistry::KeepForever(holder);
        cameraHolder = holder;
    }
    const auto found = movieTextures->find(movieId);
    return found == movieTextures->end() ? nullptr : found->second;
}
