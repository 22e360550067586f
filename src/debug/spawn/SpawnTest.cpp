/*
 * Starts the baking of the clips in OnCreate and, 4 seconds after OnStart, copies the scene's
 * figure 100 times in each of 20 frames. Every copy gets the original as its prototype, whose clip
 * it takes over when it starts, and raises the count that TestScreen shows.
 */
#include "debug/spawn/SpawnTest.h"

#include "debug/spawn/AnimationInstancing.h"
#include "debug/spawn/AnimationManager.h"
#include "debug/spawn/TestScreen.h"
#include "platform/frame/Routine.h"
#include "platform/object/Registration.h"

REGISTER(SpawnTest)

void SpawnTest::OnCreate() {
    Component::OnCreate();
    const Files::Path bundle = Files::DataFolder().string() + "/AssetBundle/animationtexture";
    StartRoutine(AnimationManager::_pInstance()->LoadAnimationAssetBundle(bundle));
}

void SpawnTest::OnStart() {
    Component::OnStart();
    StartRoutine(Spawn());
}

Routine SpawnTest::Spawn() {
    co_await WaitSeconds(SECONDS_BEFORE);
    for (int frame = 0; frame < FRAMES; ++frame) {
        SceneObject& original = _sceneAnimationInstance->Object();
        for (int i = 0; i < COPIES_A_FRAME; ++i) {
            SceneObject::Copy(original, Vec3(0), NO_TURN).Get<AnimationInstancing>()->prototype = original;
            ++*TestScreen::_units;
        }
        co_await NextFrame();
    }
}
