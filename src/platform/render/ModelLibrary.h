#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <vector>

#include "platform/base/LoadedAssets.h"
#include "platform/io/Files.h"
#include "platform/render/Figure.h"
#include "platform/render/Model.h"
#include "platform/render/Recipe.h"

/// All models, built from their recipes (models/<name>.json) when first asked for. What was built is kept on disk, and
/// built again whenever the recipe, a colour, a joint or the builder has changed or the file is damaged.
class ModelLibrary {
public:
    struct Options {
        Files::Path dataFolder;
        /// Empty: nothing is kept.
        Files::Path cacheFolder;
        /// Fewer triangles in small things, for weak devices.
        bool isCoarse = false;
    };
    explicit ModelLibrary(Options options);

    /// Builds or reads many at once, on all cores.
    void Load(std::span<const std::string> names);
    /// Builds all models that the cache lacks, one after the other, on whatever time the machine has left, and keeps
    /// them only there: so the first visit to a scene takes no longer than the second. Ends with the library, and where
    /// the disk has no room to spare.
    void FillCache();
    bool IsFillingCache() const { return _isFilling; }
    /// From now on, what is built is kept there; in an empty one nothing is.
    void KeepIn(Files::Path cacheFolder);
    /// An error line, once, when there is no such recipe. Builds nothing.
    void Check(std::string_view name);

    /// Stays valid until it is unloaded. A missing or broken one is a visible stand-in, and one error line.
    const Model& Get(std::string_view name);
    void UnloadAllBut(std::span<const std::string> names);
    int LoadedCount() const { return static_cast<int>(_models.size()); }

    const Figure& People() const { return _figure; }
    const Palette& Colours() const { return _palette; }
    /// How many models were built, not read, so far.
    int BuiltCount() const { return _builtCount; }

private:
    struct Loaded;
    enum class Purpose { SHOW, FILL_CACHE };
    Files::Path FileOf(const std::string& name) const { return _options.dataFolder / "models" / (name + ".json"); }
    /// To fill the cache, nothing is loaded that is there already.
    Loaded LoadOne(const std::string& name, Purpose purpose = Purpose::SHOW,
                   const std::stop_token& isUnwanted = {}) const;
    void Keep(const std::string& name, Loaded loaded);

    Options _options;
    Palette _palette;
    Figure _figure;
    /// Of everything that all models depend on.
    std::uint64_t _commonKey;
    std::unordered_map<std::string, std::unique_ptr<Model>> _models;
    /// With what Check found out: whether there is a recipe.
    std::unordered_map<std::string, bool> _checked;
    std::vector<LoadedAssets::Entry> _listed;
    int _builtCount = 0;
    std::atomic<bool> _isFilling = false;
    /// The last member, and so the first to go: it uses the others.
    std::jthread _filler;
};
