#pragma once

#include <array>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "platform/render/CameraView.h"
#include "platform/render/DrawCounter.h"
#include "platform/render/MergedMesh.h"
#include "platform/render/WorldThing.h"

namespace render {

/// Things that never move, merged into one mesh for each zone of the world.
class StillWorld {
public:
    /// The index is the thing's place in the list that the other functions get.
    void Add(std::uint32_t index, WorldThing& thing);
    void Remove(std::uint32_t index, WorldThing& thing);
    /// Forgets the meshes where something came or went. Answers whether there was any.
    bool Refresh(const std::vector<WorldThing>& things);

    /// With the drawing program in use. Each mesh is merged when it is first drawn.
    void Draw(const std::vector<WorldThing>& things, const Frustum& frustum, const Mat4& view,
              const DetailChoice& choice, DrawCounter& counter);
    void DrawShadows(const std::vector<WorldThing>& things, const Frustum& frustum, Detail detail,
                     DrawCounter& counter);

private:
    struct Zone {
        bool IsSeen(const Frustum& frustum) const {
            return !bounds.IsEmpty() && frustum.SeesBox(bounds.low, bounds.high);
        }
        void Draw(const std::vector<WorldThing>& all, Detail detail, DrawCounter& counter);

        std::vector<std::uint32_t> things;
        std::unique_ptr<MergedMesh> meshes[DETAILS];
        Bounds bounds;
        bool throwsShadow = false;
        /// Ground and the like, which other things hide.
        bool isWide = false;
        bool hasChanged = true;
    };

    std::map<std::array<int, 3>, Zone> _zones;
    /// Those in the picture, with their distance.
    std::vector<std::pair<float, Zone*>> _seen;
};

}  // namespace render
