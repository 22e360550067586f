#pragma once

#include <epoxy/gl.h>

#include <array>
#include <map>
#include <utility>
#include <vector>

#include "platform/render/CameraView.h"
#include "platform/render/MeshBuffers.h"
#include "platform/render/WorldThing.h"

namespace render {

/// Things that never move, merged into one mesh for each zone of the world.
class StillWorld {
public:
    struct Drawn {
        int calls = 0;
        std::size_t triangles = 0;
    };

    /// The index is the thing's place in the list that Merge gets.
    void Add(std::uint32_t index, WorldThing& thing);
    void Remove(std::uint32_t index, WorldThing& thing);
    /// Makes the meshes anew where something came or went. Answers whether there was any.
    bool Merge(const std::vector<WorldThing>& things);

    /// With the drawing program in use.
    Drawn Draw(const Frustum& frustum, const Mat4& view, const DetailChoice& choice);
    Drawn DrawShadows(const Frustum& frustum);

private:
    /// None of its own for shadows, which are drawn once.
    static constexpr std::size_t MESHES = static_cast<std::size_t>(Detail::SHADOW);

    struct Zone {
        ~Zone() { glDeleteVertexArrays(MESHES, vertexArrays); }
        bool IsSeen(const Frustum& frustum) const {
            return meshes[0].IndexCount() && frustum.SeesBox(bounds.low, bounds.high);
        }
        void Draw(Detail detail, Drawn& drawn) const;

        std::vector<std::uint32_t> things;
        MeshBuffers meshes[MESHES];
        GLuint vertexArrays[MESHES] = {};
        Bounds bounds;
        bool throwsShadow = false;
        /// Ground and the like, which other things hide.
        bool isWide = false;
        bool hasChanged = true;
    };

    std::map<std::array<int, 3>, Zone> _zones;
    /// Those in the picture, with their distance.
    std::vector<std::pair<float, const Zone*>> _seen;
};

}  // namespace render
