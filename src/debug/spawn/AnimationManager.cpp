/*
 * Turns the clips named in a bundle into lists of joint matrices, which figures then look up by
 * name and time. The loading routine bakes one clip and waits for the next frame, so clips become
 * available one after the other.
 */
#include "debug/spawn/AnimationManager.h"

#include "platform/animation/PoseLibrary.h"
#include "platform/base/Log.h"
#include "platform/io/Json.h"
#include "platform/object/Registration.h"
#include "platform/world/FigureRenderer.h"

REGISTER(AnimationManager)

namespace {
constexpr float DEFAULT_BAKE_RATE = 30, HIGHEST_BAKE_RATE = 240;
}

Ref<AnimationManager> AnimationManager::_pInstance() {
    if (!*_instance) _instance = Ref(SceneObject::Make("AnimationManager").Add<AnimationManager>());
    return _instance;
}

Routine AnimationManager::LoadAnimationAssetBundle(Files::Path path) {
    const auto text = Files::Read(path);
    if (!text) {
        Log::Error("Cannot read the animation bundle", path.string());
        co_return;
    }
    const Json bundle = Json::Parse(*text, JsonComments::ALLOWED);
    // A rate of 0 would make the first frame's time 0 divided by 0.
    const float rate = std::clamp(bundle["framesPerSecond"].AsFloat(DEFAULT_BAKE_RATE), 1.0f, HIGHEST_BAKE_RATE);
    for (int i = 0; i < bundle["clips"].Size(); ++i) {
        Bake(bundle["clips"][i].AsText(), rate);
        co_await NextFrame();
    }
}

void AnimationManager::Bake(const std::string& clip, float framesPerSecond) {
    const PoseClip* movement = PoseLibrary::Find(clip);
    if (!movement) return;
    BakedAnimation baked{.framesPerSecond = framesPerSecond};
    // A clip of 1.2 seconds at a rate of 30 gets 36 frames. A very short one would round to none,
    // and At divides by the number of frames, so there is at least one.
    baked.frames.resize(static_cast<std::size_t>(std::max(1L, std::lround(movement->Length() * framesPerSecond))));
    for (std::size_t i = 0; i < baked.frames.size(); ++i) {
        FigurePose pose;
        movement->Apply(static_cast<float>(i) / framesPerSecond, pose);
        pose.Place(FigureRenderer::People(), Mat4(1), baked.frames[i]);
    }
    // Baking a clip again replaces its earlier frames.
    _animations[clip] = std::move(baked);
}

const BakedAnimation* AnimationManager::Find(std::string_view clip) const {
    const auto found = _animations.find(clip);
    return found == _animations.end() ? nullptr : &found->second;
}
