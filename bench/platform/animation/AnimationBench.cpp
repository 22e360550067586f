/*
 * Times frames of an app that holds nothing but animated objects: figures with a state machine,
 * clip players or tweens. The benchmarks make an App, fill it and leave the loop to RunFrames, so
 * that building the scene is not timed.
 */
#include <benchmark/benchmark.h>

#include "platform/animation/ClipPlayer.h"
#include "platform/animation/FigureAnimator.h"
#include "platform/frame/App.h"
#include "platform/frame/Tween.h"
#include "platform/scene/Resources.h"

namespace {

/// A frame in which nothing else happens.
void RunFrames(benchmark::State& state, App& app) {
    for (auto _ : state) app.Frame(1 / 60.0);
}

void PeopleOfAFullCafe(benchmark::State& state) {
    App app;
    for (int i = 0; i < 60; ++i) {
        SceneObject& person = SceneObject::Make("Person");
        SceneObject::Make("Skin", &person).Add<FigureRenderer>();
        auto& animator = person.Add<FigureAnimator>();
        animator.SetMachine(Resources::Asset<StateMachine>("people/customer"));
        // The idle index runs through 0 to 9 six times. The remainder by 3 makes three groups of
        // twenty: the first has a speed of 3, the second sits, and the third does neither.
        animator.SetInt("IdleIndex", i % 10);
        animator.SetFloat("Speed_f", i % 3 == 0 ? 3.0f : 0.0f);
        animator.SetBool("IsSitting_b", i % 3 == 1);
    }
    RunFrames(state, app);
}
BENCHMARK(PeopleOfAFullCafe)->Unit(benchmark::kMicrosecond);

void Clips(benchmark::State& state) {
    App app;
    const Ref<Clip> clip = Resources::NewAsset<Clip>("Pulse");
    clip->keys["scale"].keys = {{0, Vec4(1)}, {0.4f, Vec4(1.1f)}, {0.8f, Vec4(1)}};
    clip->length = 0.8f;
    clip->loop = state.range(0) != 0;
    for (int i = 0; i < 300; ++i) {
        // The clip is written straight into the field found by its name. The compiler cannot check
        // this cast, so _clip has to be a Ref<Clip>, and it has to be set before Play.
        auto& player = SceneObject::Make("Button").Add<ClipPlayer>();
        *static_cast<Ref<Clip>*>(ClassInfo::Of(player)->Field("_clip")->address(&player)) = clip;
        player.Play();
    }
    // Longer than the clip's 0.8 s, so with the argument 0 the players have finished when the
    // timing begins, and with 1 they are still looping.
    app.RunFor(1);
    RunFrames(state, app);
}
BENCHMARK(Clips)->ArgName("running")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void RunningTweens(benchmark::State& state) {
    App app;
    for (int i = 0; i < 300; ++i) {
        Tween::Scale(SceneObject::Make("Button"), 1.1f, 0.4f).Repeat(Tween::FOREVER, Tween::Loop::BACK_AND_FORTH);
    }
    RunFrames(state, app);
}
BENCHMARK(RunningTweens)->Unit(benchmark::kMicrosecond);

}  // namespace
