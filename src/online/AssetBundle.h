#pragma once

#include <string>
#include <string_view>

/// A scene that comes in a file of its own instead of with the game. While it is loaded, Scenes knows it by the name of
/// that file. What was made from it stays when it goes.
class AssetBundle {
public:
    AssetBundle(std::string_view sceneName, std::string_view bytes);
    ~AssetBundle() { Unload(); }
    AssetBundle(const AssetBundle&) = delete;
    AssetBundle& operator=(const AssetBundle&) = delete;

    void Unload();

private:
    std::string _file;
};
