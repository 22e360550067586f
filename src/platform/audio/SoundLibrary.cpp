#include "platform/audio/SoundLibrary.h"

#include <fmt/format.h>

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
    _hasOrders.notify_one();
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

void SoundLibrary::Prepare(Sound& sound) {
    if (sound.isAskedFor) return;
    sound.isAskedFor = true;
    {
        const std::scoped_lock lock(_mutex);
        Order order{&sound, nullptr};
        // Effects are soon done: they do not wait for a tune.
        if (sound.recipe.isTune) {
            _orders.push_back(std::move(order));
        } else {
            _orders.push_front(std::move(order));
        }
    }
    if (!_worker.joinable()) _worker = std::thread(&SoundLibrary::Work, this);
    _hasOrders.notify_one();
}

void SoundLibrary::Collect() {
    const std::scoped_lock lock(_mutex);
    for (Order& order : _done) {
        const SoundSamples& samples = *order.samples;
        const auto bytes = static_cast<long long>(samples.values.size() * sizeof(samples.values[0]));
        order.sound->listed = LoadedAssets::Add(LoadedAssets::AudioClip{
            order.sound->recipe.name, bytes, static_cast<float>(samples.Seconds()), samples.channels});
        order.sound->samples = std::move(order.samples);
    }
    _done.clear();
}

void SoundLibrary::Work() {
    std::unique_lock lock(_mutex);
    while (true) {
        _hasOrders.wait(lock, [this] { return _stop || !_orders.empty(); });
        if (_stop) return;
        Order order = std::move(_orders.front());
        _orders.pop_front();
        lock.unlock();
        // Nobody changes a recipe once it has been read.
        order.samples = std::make_unique<const SoundSamples>(Synthesise(order.sound->recipe, _stop));
        lock.lock();
        _done.push_back(std::move(order));
    }
}
