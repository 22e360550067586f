#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/io/Files.h"
#include "platform/object/Component.h"
#include "platform/render/Figure.h"

/// A looping movement, worked out in advance: the matrices of all joints for each of its frames.
struct BakedAnimation {
    using Joints = std::array<Mat4, Figure::MAX_JOINTS>;

    const Joints& At(double seconds) const {
        return frames[static_cast<std::size_t>(seconds * framesPerSecond) % frames.size()];
    }

    float framesPerSecond = 0;
    /// Never empty.
    std::vector<Joints> frames;
};

/// Bakes the movements that a crowd of AnimationInstancing shares.
class AnimationManager final : public Component {
public:
    /// Made in the present scene when there is none.
    static Ref<AnimationManager> _pInstance();

    /// The file is JSON: { "framesPerSecond": 30, "clips": ["walk"] }. One clip is baked in each frame.
    Routine LoadAnimationAssetBundle(Files::Path path);
    /// Null until it is baked.
    const BakedAnimation* Find(std::string_view clip) const;

private:
    void Bake(const std::string& clip, float framesPerSecond);

    static inline PerRun<Ref<AnimationManager>> _instance;
    std::map<std::string, BakedAnimation, std::less<>> _animations;

    FIELDS(Component)
};
