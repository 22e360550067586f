#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

/// What lies in memory for drawing and sound, for tools that look for leaks. Whoever loads something lists it, and
/// keeps the entry beside it: it is off the list when the entry goes. Main thread only.
class LoadedAssets {
public:
    struct Texture {
        std::string name;
        long long bytes = 0;
        std::string type, format;
        int width = 0, height = 0;
    };
    struct Shader {
        std::string name;
        long long bytes = 0;
    };
    struct AudioClip {
        std::string name;
        long long bytes = 0;
        float seconds = 0;
        int channels = 0;
    };
    struct Mesh {
        std::string name;
        long long bytes = 0;
        int vertices = 0, parts = 0;
    };

    using Entry = std::shared_ptr<const void>;

    template <class Asset>
    [[nodiscard]] static Entry Add(Asset asset) {
        const auto entry = std::make_shared<const Asset>(std::move(asset));
        std::erase_if(List<Asset>(), [](const auto& listed) { return listed.expired(); });
        List<Asset>().push_back(entry);
        return entry;
    }

    template <class Asset>
    static std::vector<Asset> All() {
        std::vector<Asset> all;
        for (const auto& listed : List<Asset>()) {
            if (const auto asset = listed.lock()) all.push_back(*asset);
        }
        return all;
    }

private:
    template <class Asset>
    static std::vector<std::weak_ptr<const Asset>>& List() {
        static std::vector<std::weak_ptr<const Asset>> list;
        return list;
    }
};
