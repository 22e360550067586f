#pragma once

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "platform/audio/Synthesiser.h"

/// The sounds of the game by name: recipes in data/sounds, played into memory in the background.
class SoundLibrary {
public:
    struct Sound {
        SoundRecipe recipe;
        /// Of an effect: not valid until it has been prepared, nor once they have been taken.
        std::future<SoundSamples> samples;
    };

    SoundLibrary();
    ~SoundLibrary();

    bool Has(std::string_view name) const { return _files.contains(name); }
    /// A soft tick, and one error line, for a name that is not there.
    Sound& Get(std::string_view name);
    void Prepare(Sound& effect);
    void PrepareEffects();

    using Work = std::packaged_task<SoundSamples()>;
    /// One after the other, in the background. What the work uses must last until it is done, or as long as the
    /// library.
    std::future<SoundSamples> Make(Work work);

private:
    void DoWork();

    std::map<std::string, std::filesystem::path, std::less<>> _files;
    std::map<std::string, Sound, std::less<>> _sounds;
    Json _band;

    std::mutex _mutex;
    std::condition_variable _hasWork;
    std::deque<Work> _work;
    bool _stop = false;
    std::thread _worker;
};
