#include "debug/menu/assets/AssetSnapshot.h"

#include <fmt/format.h>

#include "debug/menu/assets/AssetInfo.h"

std::span<const AssetLogger::Snapshot::Kind> AssetLogger::Snapshot::Kinds() {
    static constexpr Kind KINDS[] = {{"Texture", &Snapshot::_textureInfos},
                                     {"Shader", &Snapshot::_shaderInfos},
                                     {"AudioClip", &Snapshot::_audioInfos},
                                     {"Mesh", &Snapshot::_meshInfos},
                                     {"Material", &Snapshot::_materialInfos}};
    return KINDS;
}

std::string AssetLogger::Snapshot::ToString(bool asDiff) const {
    std::string text;
    for (const Kind& kind : Kinds()) text += Summary(kind, asDiff);
    text += LabelledCount("SceneObject", _totalSceneObjects, asDiff) + "\n";
    text += LabelledCount("All", _totalAssets, asDiff) + "\n\n";
    for (const Kind& kind : Kinds()) text += Section(kind, asDiff);
    return text;
}

std::string AssetLogger::Snapshot::LabelledCount(std::string_view label, long long count, bool asDiff) {
    return fmt::format("{:<12} {}", std::string(label) + ":", CountColumn(count, "", asDiff));
}

std::string AssetLogger::Snapshot::Summary(const Kind& kind, bool asDiff) const {
    long long count = 0, bytes = 0;
    for (const auto& info : this->*kind.infos) {
        count += info->_count;
        bytes += info->_memSize * info->_count;
    }
    return fmt::format("{} ({})\n", LabelledCount(kind.name, count, asDiff), MemoryColumn(bytes, asDiff));
}

std::string AssetLogger::Snapshot::Section(const Kind& kind, bool asDiff) const {
    std::string text = fmt::format("---------------------------- {} ----------------------------\n\n", kind.name);
    for (const auto& info : this->*kind.infos) text += info->ToString(asDiff) + "\n";
    return text + "\n\n";
}
