#include "platform/audio/SoundLibrary.h"

#include <fmt/format.h>
#include <sys/resource.h>
#include <unistd.h>

#include <optional>

#include "platform/base/Log.h"
#include "platform/io/Files.h"

namespace {
constexpr std::string_view BAND = "instruments";
constexpr std::string_view TICK = R"({"seconds": 0.12, "volume": -6, "notes": ["0 tick C5"], "instruments": {
    "tick": {"wave": "partials", "partials": [[1, 0, 0.05], [2.6, -12, 0.02]], "attack": 0.003}}})";

Json ReadFile(const std::filesystem::path& file) {
    try {
        if (const auto text = Files::Read(file)) return Json::Parse(*text, JsonComments::ALLOWED);
        Log::Error("A sound cannot be read.", file.string());
    } catch (const JsonError& problem) {
        Log::Error(problem.what(), file.string());
    }
    return Json::Object();
}

/// Of this thread only: drawing and loading come first.
void LowerPriority() {
    constexpr int NICENESS = 5;
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), NICENESS);
}
}  // namespace

SoundLibrary::SoundLibrary() {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(Files::DataFolder() / "sounds", error)) {
        if (entry.path().extension() == ".json") _files.emplace(entry.path().stem().string(), entry.path());
    }
    if (const auto band = _files.extract(std::string(BAND))) _band = ReadFile(band.mapped());
}

SoundLibrary::~SoundLibrary() {
    if (!_worker.joinable()) return;
    {
        const std::scoped_lock lock(_mutex);
        _stop = true;
    }
    _hasWork.notify_one();
    _worker.join();
}

SoundLibrary::Sound& SoundLibrary::Get(std::string_view name) {
    if (const auto known = _sounds.find(name); known != _sounds.end()) return known->second;
    Sound& sound = _sounds[std::string(name)];
    if (const auto file = _files.find(name); file != _files.end()) {
        sound.recipe = SoundRecipe::Read(std::string(name), ReadFile(file->second), _band);
    } else {
        Log::Error(fmt::format("There is no sound \"{}\".", name));
        sound.recipe = SoundRecipe::Read(std::string(name), Json::Parse(TICK), {});
    }
    return sound;
}

void SoundLibrary::PrepareEffects() {
    for (const auto& [name, file] : _files) {
        if (Sound& sound = Get(name); !sound.recipe.isTune) Prepare(sound);
    }
}

void SoundLibrary::Prepare(Sound& effect) {
    // Nobody changes a recipe once it has been read.
    if (!effect.samples.valid()) effect.samples = Make(Work([&effect] { return Synthesise(effect.recipe); }));
}

std::future<SoundSamples> SoundLibrary::Make(Work work) {
    std::future<SoundSamples> samples = work.get_future();
    {
        const std::scoped_lock lock(_mutex);
        _work.push_back(std::move(work));
    }
    if (!_worker.joinable()) _worker = std::thread(&SoundLibrary::DoWork, this);
    _hasWork.notify_one();
    return samples;
}

void SoundLibrary::DoWork() {
    LowerPriority();
    std::unique_lock lock(_mutex);
    while (true) {
        _hasWork.wait(lock, [this] { return _stop || !_work.empty(); });
        if (_stop) return;
        Work work = std::move(_work.front());
        _work.pop_front();
        lock.unlock();
        work();
        work = {};
        lock.lock();
    }
}
