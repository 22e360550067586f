#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "platform/audio/Synthesiser.h"
#include "platform/base/LoadedAssets.h"

/// The sounds of the game by name: recipes in data/sounds, played into memory in the background.
class SoundLibrary {
public:
    struct Sound {
        SoundRecipe recipe;
        /// Null until it has been asked for and is ready.
        std::unique_ptr<const SoundSamples> samples;
        bool isAskedFor = false;
        LoadedAssets::Entry listed;
    };

    SoundLibrary();
    ~SoundLibrary();

    bool Has(std::string_view name) const { return _files.contains(name); }
    /// A soft tick, and one error line, for a name that is not there.
    Sound& Get(std::string_view name);
    /// Has the samples made; they are there after one of the next calls of Collect.
    void Prepare(Sound& sound);
    /// All but the tunes, which are long.
    void PrepareEffects();
    void Collect();

private:
    void Work();

    std::map<std::string, std::filesystem::path, std::less<>> _files;
    std::map<std::string, Sound, std::less<>> _sounds;
    Json _band;

    struct Order {
        Sound* sound;
        std::unique_ptr<const SoundSamples> samples;
    };
    std::mutex _mutex;
    std::condition_variable _hasOrders;
    std::deque<Order> _orders;
    std::deque<Order> _done;
    std::atomic<bool> _stop = false;
    std::thread _worker;
};
