#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/DataAsset.h"

/// Which scene shows which café.
class CafeSceneBridge final : public DataAsset {
public:
    static constexpr char LARGE_CAFE_SCENE[] = "VARI_REREDAR_Large";

    struct SceneLoadData {
        GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
        std::string _sceneName;

        RECORD(_cafe, _sceneName)
    };

    /// None for a café without a row.
    std::optional<std::string> GetSceneName(GameDefines::ECafe cafe) const;

private:
    std::vector<SceneLoadData> _sceneData;

    FIELDS(DataAsset, _sceneData)
};
