#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/LoadedAssets.h"
#include "platform/base/PerRun.h"

/// Counts the assets in memory, and tells what has come and gone since an earlier count.
class AssetLogger {
public:
    // In AssetInfo.h.
    class AssetInfo;
    class AssetInfo_Texture;
    class AssetInfo_Shader;
    class AssetInfo_AudioClip;
    class AssetInfo_Mesh;
    class AssetInfo_Material;
    // In AssetSnapshot.h.
    class Snapshot;

    using SnapshotPtr = std::shared_ptr<const Snapshot>;
    /// Groups of one kind, the heaviest first.
    using AssetInfos = std::vector<std::shared_ptr<AssetInfo>>;

    static SnapshotPtr CreateSnapshot();
    /// Slots count from 0.
    static void SaveSnapshot(int index);
    /// Both answer none for a slot that holds nothing.
    static SnapshotPtr GetSavedSnapshot(int index);
    static SnapshotPtr GetDiffWithSavedSnapshot(int index);

    /// The name of its pixel format; empty for no texture.
    static std::string GetTextureFormat(const LoadedAssets::Texture* texture) { return texture ? texture->format : ""; }

    using FormatNumber = std::function<std::string(long long)>;
    using FormatString = std::function<std::string(const std::string&)>;
    /// Either function may be missing.
    static std::string GetNumberString(long long number, FormatNumber formatNumber, FormatString formatString,
                                       bool asDiff);
    /// With its sign: red for more, white for less, grey for the same.
    static std::string FormatNumberAsDiff(long long number, const FormatNumber& formatNumber,
                                          const FormatString& formatString);
    static std::string DontFormatNumber(long long number) { return std::to_string(number); }
    static std::string DontFormatString(const std::string& text) { return text; }

private:
    /// The columns of the report.
    static std::string CountColumn(long long count, const std::string& suffix, bool asDiff);
    static std::string MemoryColumn(long long bytes, bool asDiff);

    template <class Info, class Asset>
    static AssetInfos GetAssetInfos(const std::vector<Asset>& assets);
    static AssetInfos GetDifference(const AssetInfos& oldInfos, const AssetInfos& newInfos);
    static std::shared_ptr<AssetInfo> GetAssetInfoThatMatches(const AssetInfo& info, const AssetInfos& others);
    static void Sort(AssetInfos& infos);

    static inline PerRun<std::vector<SnapshotPtr>> _savedSnapshots;
};
