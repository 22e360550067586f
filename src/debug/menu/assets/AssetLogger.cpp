/*
 * Counts what is loaded into a snapshot, and subtracts a saved snapshot from a fresh one.
 * CreateSnapshot passes each kind's list through GetAssetInfos, which merges look-alikes into
 * sorted groups; SaveSnapshot keeps the result in a slot, and GetDiffWithSavedSnapshot counts anew
 * and compares group by group. Merging and comparing both rely on GetAssetInfoThatMatches, so they
 * share one idea of sameness. The functions at the end write the count and size columns, plain or
 * as coloured changes.
 */
#include "debug/menu/assets/AssetLogger.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/collections/CollectionExtensions.h"
#include "core/helpers/TextExtensions.h"
#include "core/helpers/Utils.h"
#include "debug/menu/assets/AssetInfo.h"
#include "debug/menu/assets/AssetSnapshot.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/world/Material.h"

namespace {
struct ObjectCount {
    int objects = 0, components = 0;
};

/// In scenes and in templates, switched on or off.
ObjectCount CountObjects() {
    ObjectCount count;
    for (const auto& roots : {ObjectRegistry::Current().Roots(), Resources::TemplatesInMemory()}) {
        for (const Ref<SceneObject>& root : roots) {
            root->Visit([&count](const SceneObject& object) {
                ++count.objects;
                count.components += static_cast<int>(object.Components().size());
                return true;
            });
        }
    }
    return count;
}

template <class... Kinds>
int CountLoaded() {
    // Adds up the list sizes of all the kinds named: 10, 2 and 3 give 15. At least one kind must
    // be named, or the sum does not compile.
    return static_cast<int>((LoadedAssets::All<Kinds>().size() + ...));
}

std::vector<Ref<Material>> MaterialsAmong(const std::vector<Ref<DataAsset>>& assets) {
    std::vector<Ref<Material>> materials;
    for (const Ref<DataAsset>& asset : assets) {
        if (const auto material = asset.As<Material>()) materials.push_back(material);
    }
    return materials;
}
}  // namespace

// ---- counting

template <class Info, class Asset>
AssetLogger::AssetInfos AssetLogger::GetAssetInfos(const std::vector<Asset>& assets) {
    AssetInfos groups;
    for (const Asset& asset : assets) {
        // Each asset starts as a group of one. If a like group exists, that group's count rises
        // and this one is dropped, so three equal assets end as one group with a count of 3.
        const auto alone = std::make_shared<Info>(asset);
        if (const auto group = GetAssetInfoThatMatches(*alone, groups)) {
            ++group->_count;
        } else {
            groups.push_back(alone);
        }
    }
    // Sorting has to wait until the counting is done, since a group's weight includes its count.
    Sort(groups);
    return groups;
}

std::shared_ptr<AssetLogger::AssetInfo> AssetLogger::GetAssetInfoThatMatches(const AssetInfo& info,
                                                                             const AssetInfos& others) {
    const auto found = std::ranges::find_if(others, [&info](const auto& other) { return other->Matches(info); });
    return found != others.end() ? *found : nullptr;
}

void AssetLogger::Sort(AssetInfos& infos) {
    // Groups of equal weight stay in the order in which they were found, so the lines do not swap
    // places at random.
    std::ranges::stable_sort(infos, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
}

AssetLogger::SnapshotPtr AssetLogger::CreateSnapshot() {
    using Loaded = LoadedAssets;
    // One list serves both the material groups and the total, so the two agree.
    const std::vector<Ref<DataAsset>> dataAssets = Resources::AssetsInMemory();
    const auto snapshot = std::make_shared<Snapshot>();
    snapshot->_textureInfos = GetAssetInfos<AssetInfo_Texture>(Loaded::All<Loaded::Texture>());
    snapshot->_shaderInfos = GetAssetInfos<AssetInfo_Shader>(Loaded::All<Loaded::Shader>());
    snapshot->_audioInfos = GetAssetInfos<AssetInfo_AudioClip>(Loaded::All<Loaded::AudioClip>());
    snapshot->_meshInfos = GetAssetInfos<AssetInfo_Mesh>(Loaded::All<Loaded::Mesh>());
    snapshot->_materialInfos = GetAssetInfos<AssetInfo_Material>(MaterialsAmong(dataAssets));

    const ObjectCount count = CountObjects();
    snapshot->_pTotalSceneObjects(count.objects);
    // Materials are not added separately, because they are already among the data assets.
    snapshot->_pTotalAssets(count.objects + count.components + static_cast<int>(dataAssets.size()) +
                            CountLoaded<Loaded::Texture, Loaded::Shader, Loaded::AudioClip, Loaded::Mesh>());
    return snapshot;
}

// ---- comparing

void AssetLogger::SaveSnapshot(int index) {
    if (index < 0) return;
    // Slots that were skipped hold null: saving to slot 2 first leaves 0 and 1 empty, and
    // GetSavedSnapshot answers none for them.
    CollectionExtensions::SetCountAtLeast(&*_savedSnapshots, index + 1, nullptr);
    (*_savedSnapshots)[static_cast<std::size_t>(index)] = CreateSnapshot();
}

AssetLogger::SnapshotPtr AssetLogger::GetSavedSnapshot(int index) {
    if (index < 0 || index >= std::ssize(*_savedSnapshots)) return nullptr;
    return (*_savedSnapshots)[static_cast<std::size_t>(index)];
}

AssetLogger::SnapshotPtr AssetLogger::GetDiffWithSavedSnapshot(int index) {
    const SnapshotPtr saved = GetSavedSnapshot(index);
    // Leaving here spares a full count that would have nothing to be compared with.
    if (!saved) return nullptr;
    const SnapshotPtr present = CreateSnapshot();
    const auto difference = std::make_shared<Snapshot>();
    // Each kind points to its own list within a snapshot, so one loop serves them all. A kind
    // missing from Kinds would show no changes.
    for (const Snapshot::Kind& kind : Snapshot::Kinds())
        (*difference).*kind.infos = GetDifference((*saved).*kind.infos, (*present).*kind.infos);
    // Present minus saved, so growth is positive, as it is in the groups' counts.
    difference->_pTotalSceneObjects(present->_pTotalSceneObjects() - saved->_pTotalSceneObjects());
    difference->_pTotalAssets(present->_pTotalAssets() - saved->_pTotalAssets());
    return difference;
}

AssetLogger::AssetInfos AssetLogger::GetDifference(const AssetInfos& oldInfos, const AssetInfos& newInfos) {
    AssetInfos changes;
    for (const auto& before : oldInfos) {
        const auto after = GetAssetInfoThatMatches(*before, newInfos);
        // A group that has vanished counts as 0 now: 5 before and 3 after give -2, 5 before and
        // none after give -5. Unchanged groups are left out.
        const int change = (after ? after->_count : 0) - before->_count;
        // The change goes into a clone, because the group itself belongs to the saved snapshot and
        // must keep its count for later comparisons.
        if (change != 0) changes.emplace_back(before->GetClone())->_count = change;
    }
    for (const auto& after : newInfos) {
        // A group that is new keeps its whole count as the change, so 4 new ones show as +4.
        if (!GetAssetInfoThatMatches(*after, oldInfos)) changes.push_back(after->GetClone());
    }
    // Weights can be negative here: two more of 100 bytes weigh 200 and three fewer weigh -300, so
    // growth comes first and the greatest loss last.
    Sort(changes);
    return changes;
}

// ---- numbers

std::string AssetLogger::GetNumberString(long long number, FormatNumber formatNumber, FormatString formatString,
                                         bool asDiff) {
    // Calling an empty function would throw, so a missing one is replaced by one that adds
    // nothing.
    if (!formatNumber) formatNumber = DontFormatNumber;
    if (!formatString) formatString = DontFormatString;
    return asDiff ? FormatNumberAsDiff(number, formatNumber, formatString) : formatString(formatNumber(number));
}

std::string AssetLogger::FormatNumberAsDiff(long long number, const FormatNumber& formatNumber,
                                            const FormatString& formatString) {
    constexpr Colour MORE{1, 0, 0}, LESS{1, 1, 1}, SAME{0.5f, 0.5f, 0.5f};
    // A negative number already brings its minus sign, so only the other two cases need a prefix.
    const char* prefix = number > 0 ? "+" : number < 0 ? "" : "±";
    const Colour colour = number > 0 ? MORE : number < 0 ? LESS : SAME;
    // The padding happens inside the colour tag, so the tag's own characters do not use up the
    // column's width.
    return fmt::format("<color={}>{}</color>", Extensions::ToRGBHash(colour),
                       formatString(prefix + formatNumber(number)));
}

std::string AssetLogger::CountColumn(long long count, const std::string& suffix, bool asDiff) {
    // A difference gets one more place for its sign: 12 becomes " 12 x", and as a change "  +12 x"
    // would be too wide, so it is " +12 x".
    const auto pad = [&](const std::string& text) { return fmt::format("{:>{}}", text + suffix, asDiff ? 6 : 5); };
    return GetNumberString(count, {}, pad, asDiff);
}

std::string AssetLogger::MemoryColumn(long long bytes, bool asDiff) {
    const auto withUnit = [](long long number) { return Utils::MemSizeToString(number, "0.0", 2); };
    // The unit is already attached when the text is padded, so sizes in different units still end
    // at the same column.
    const auto pad = [](const std::string& text) { return fmt::format("{:>9}", text); };
    return GetNumberString(bytes, withUnit, pad, asDiff);
}
