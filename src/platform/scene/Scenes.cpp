/*
 * Keeps the list of loaded scenes and brings new ones in, at once or over several frames. Load
 * opens a reader and passes it straight to Enter; LoadInBackground queues a job, which
 * ActivateFinished works on step by step, front one first, until it ends in the same Enter. There
 * a scene gets a fresh number, by which ObjectRegistry later unloads its objects.
 */
#include "platform/scene/Scenes.h"

#include <algorithm>
#include <deque>
#include <optional>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/SceneReader.h"

namespace {
/// Enough to be quick, few enough for the loading screen to go on moving. A limit in milliseconds would make the number
/// of frames, and with it all that follows in a seeded run, depend on the machine.
constexpr int OBJECTS_PER_FRAME = 1000;

// The number tells two loads of the same name apart.
struct Loaded {
    std::string name;
    int number;
};
struct Job {
    std::string name;
    Scenes::Mode mode;
    std::shared_ptr<SceneLoading> loading;
    // Null until the job's first turn in ActivateFinished.
    std::unique_ptr<SceneReader> reader;
};
struct State {
    std::vector<Loaded> loaded;
    std::string active;
    int lastNumber = 0;
    std::deque<Job> jobs;
    Event<const std::string&> onActiveSceneChanged;
};
PerRun<State> state;

void UnloadAllLoaded() {
    while (!state->loaded.empty()) {
        const int number = state->loaded.back().number;
        // Dropped from the list before its objects go, and the loop looks at the list anew each
        // time, so it holds even if Unload leads to changes there.
        state->loaded.pop_back();
        ObjectRegistry::Current().Unload(number);
    }
}

void Enter(const std::string& name, Scenes::Mode mode, SceneReader& reader) {
    // References to what goes with the old scene would be dangling names: it goes first.
    if (mode == Scenes::Mode::ALONE) UnloadAllLoaded();
    std::vector<std::unique_ptr<SceneObject>> roots = reader.Finish();
    const int number = ++state->lastNumber;
    state->loaded.push_back({name, number});
    // An added scene leaves the active name and current number as they are. With scene 2 current
    // and 3 added, the comparison below fails and no change is announced.
    if (mode == Scenes::Mode::ALONE) {
        state->active = name;
        ObjectRegistry::Current().SetCurrentScene(number);
    }
    ObjectRegistry::Current().Enter(std::move(roots), number);
    // One of its hooks may have loaded another scene, which has been announced by now.
    if (ObjectRegistry::Current().CurrentScene() == number) state->onActiveSceneChanged.Raise(name);
}

std::unique_ptr<SceneReader> Open(std::string_view name) {
    const auto file = name.empty() ? std::nullopt : Resources::File(Resources::Kind::SCENE, name);
    if (!file) {
        Log::Error("There is no scene \"" + std::string(name) + "\"");
        return nullptr;
    }
    auto reader = std::make_unique<SceneReader>(*file);
    return reader->Open() ? std::move(reader) : nullptr;
}
}  // namespace

bool Scenes::CanLoad(std::string_view name) { return !name.empty() && Resources::File(Resources::Kind::SCENE, name); }

bool Scenes::Load(std::string_view name, Mode mode) {
    // Opened before Enter, which unloads the old scenes: a failure must come while they are still
    // there.
    const std::unique_ptr<SceneReader> reader = Open(name);
    if (!reader) return false;
    Enter(std::string(name), mode, *reader);
    return true;
}

std::shared_ptr<const SceneLoading> Scenes::LoadInBackground(std::string_view name, Mode mode) {
    auto loading = std::make_shared<SceneLoading>();
    state->jobs.push_back({std::string(name), mode, loading, nullptr});
    return loading;
}

void Scenes::ActivateFinished() {
    if (state->jobs.empty()) return;
    Job& job = state->jobs.front();
    SceneLoading& loading = *job.loading;
    // Opening parses the whole file, so it gets a call of its own and reading starts with the
    // next.
    if (!job.reader) {
        job.reader = Open(job.name);
        if (!job.reader) {
            // Set before the pop, which may release the last share of loading.
            loading._hasFailed = loading._isDone = true;
            state->jobs.pop_front();
        }
        return;
    }
    // With 1500 made, this call stops at 2500 or just above, since a template's copy is counted
    // whole: 2490 and a template of 30 give 2520.
    const int end = job.reader->ObjectsMade() + OBJECTS_PER_FRAME;
    while (job.reader->ReadNext()) {
        if (job.reader->ObjectsMade() < end) continue;
        // Reading fills the first nine tenths; 1 is set after Enter.
        loading._progress = job.reader->Progress() * 0.9f;
        return;
    }
    // Moved out and popped first, because hooks run by Enter may queue or clear jobs. The
    // references job and loading are not to be used from here on.
    const Job finished = std::move(job);
    state->jobs.pop_front();
    Enter(finished.name, finished.mode, *finished.reader);
    finished.loading->_progress = 1;
    finished.loading->_isDone = true;
}

void Scenes::Unload(std::string_view name) {
    const auto found = std::ranges::find(state->loaded, name, &Loaded::name);
    if (found == state->loaded.end()) return;
    // Copied because erase invalidates found. Of several scenes with this name, the one loaded
    // first goes.
    const int number = found->number;
    state->loaded.erase(found);
    ObjectRegistry::Current().Unload(number);
}

const std::string& Scenes::Active() { return state->active; }
Event<const std::string&>& Scenes::_OnActiveSceneChanged() { return state->onActiveSceneChanged; }

void Scenes::UnloadAll() {
    state->jobs.clear();
    UnloadAllLoaded();
    // Scene numbers start at 1, so 0 is not covered by the list and needs its own call.
    ObjectRegistry::Current().Unload(0);
}
