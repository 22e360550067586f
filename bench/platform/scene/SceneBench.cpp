/*
 * Times the basic work of the scene platform: a frame over many components, loading a scene,
 * raising an event and reading through a Ref. Counter serves in all of them as a component that
 * does next to nothing itself, which leaves mostly the platform's own cost.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/object/Event.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"

namespace {
class Counter final : public Component {
public:
    long long count = 0;
    // The scene text below sets this field by its name, so the two have to change together.
    float _step = 1;
    void OnUpdate() override { ++count; }
    void OnRaised(int value) { count += value; }
    FIELDS(Component, _step)
};
REGISTER(Counter)

void frame_10000_objects(benchmark::State& state) {
    App app;
    for (int i = 0; i < 10000; ++i) SceneObject::Make("object").Add<Counter>();
    // Whatever new objects need only once happens here, outside the timing.
    app.Frame(0.02);
    for (auto _ : state) app.Frame(0.02);
}
BENCHMARK(frame_10000_objects)->Unit(benchmark::kMicrosecond);

void scene_load_1000_objects(benchmark::State& state) {
    App app;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "cafe-scene-bench";
    std::filesystem::create_directories(folder / "scenes");
    std::string text = R"({"objects": [)";
    for (int i = 0; i < 1000; ++i) {
        text += R"({"name": "Object", "at": [1, 2, 3], "turn": [0, 90, 0], "Counter": {"_step": 2}})";
        // A comma follows the first 999 objects; the last one closes the list and the scene
        // instead.
        text += i < 999 ? ",\n" : "]}";
    }
    // The file has to be there before the loop, which loads it by its name without folder or
    // ending.
    Files::Write(folder / "scenes/thousand.json", text);
    Resources::AddFolder(folder);
    for (auto _ : state) Scenes::Load("thousand");
    std::filesystem::remove_all(folder);
}
BENCHMARK(scene_load_1000_objects)->Unit(benchmark::kMicrosecond);

void event_raise(benchmark::State& state) {
    App app;
    Event<int> event;
    for (int i = 0; i < 10; ++i) event.Add<&Counter::OnRaised>(SceneObject::Make("object").Add<Counter>());
    for (auto _ : state) event.Raise(1);
    // The time shown is for one raise, which reaches all ten.
    state.SetLabel("10 listeners");
}
BENCHMARK(event_raise);

void ref_get(benchmark::State& state) {
    App app;
    std::vector<Ref<Counter>> refs;
    for (int i = 0; i < 1000; ++i) refs.push_back(SceneObject::Make("object").Add<Counter>());
    for (auto _ : state) {
        for (const Ref<Counter>& ref : refs) benchmark::DoNotOptimize(ref->count += 1);
    }
    // One iteration goes through 1000 refs, so the items per second count single reads, while the
    // time shown is for the thousand.
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(ref_get);
}  // namespace
