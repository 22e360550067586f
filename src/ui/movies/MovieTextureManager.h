#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Ref.h"

class MovieTextureInfo;
class SceneObject;

/// Movies by their id. The game stores none.
class MovieTextureManager {
public:
    static inline PerRun<Ref<SceneObject>> cameraHolder;
    static inline PerRun<int> numCameras;
    static inline PerRun<std::map<std::string, std::shared_ptr<MovieTextureInfo>>> movieTextures;

    /// The stored one, or none; only the id counts. The first call makes the camera holder, which outlives scenes.
    static std::shared_ptr<MovieTextureInfo> getMovie(const std::string& movieId, Vec2 frameSize, int frameCount,
                                                      bool loop);
};
