// How a device gets its stream, version and segment.

#include <algorithm>

#include "core/json/JsonExtensions.h"
#include "online/RemoteConfigFacade.h"
#include "online/TruskBuildInfo.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"
#include "services/lifecycle/FirstLaunchChecker.h"

namespace TovixEngine::BaaS {

namespace {
// The choices outlive a run under these keys. If one is renamed, devices no longer find what they
// stored, and a new segment may be drawn for them.
constexpr const char* STREAM_KEY = "RCM_STID";
constexpr const char* VERSION_KEY = "RCM_VRID";
constexpr const char* SEGMENT_KEY = "RCM_SID";
constexpr const char* CURRENT_PLATFORM = "android";

std::string Tagged(std::string_view operation, std::string_view text) {
    return "[RemoteConfigFacade] " + std::string(operation) + ": " + std::string(text);
}

/// How the messages about one kind of list call things.
struct ListWords {
    const char* operation;
    const char* data;
    // The only one of these words that is looked up in the data, so it has to match the key in the
    // JSON; the others just go into messages.
    const char* member;
    const char* array;
    const char* element;
};
constexpr ListWords STREAM_WORDS{"ProcessStreamData", "stream", "Streams", "streams", "stream"};
constexpr ListWords VERSION_WORDS{"ProcessVersionData", "version", "Versions", "versions", "version"};
constexpr ListWords SEGMENT_WORDS{"ProcessSegmentData", "Segments", "Segments", "Segments", "segment"};

/// Calls for each object of the list. False when there is no list.
bool ForEachObject(const Json& data, const ListWords& words, const std::function<void(const Json& object)>& function) {
    const auto logError = [&](const std::string& text) { Log::Error(Tagged(words.operation, text)); };
    // On false the callers build no dictionary. The list then counts as not read, and the
    // InitCurrent methods leave the kept choice untouched instead of finding it invalid.
    if (!data) {
        logError("Missing " + std::string(words.data) + " data");
        return false;
    }
    const Json array = data[words.member];
    if (!array.IsArray()) {
        logError("Missing " + std::string(words.array) + " array");
        return false;
    }
    for (const Json& element : array.Elements()) {
        // A wrong element costs only itself; the rest of the list still counts. An empty array
        // also gives true, which means a list that was read and has nothing in it.
        if (element.IsObject()) {
            function(element);
        } else {
            logError("Unexpected " + std::string(words.element) + " data type: " + EnumText(element.Kind()));
        }
    }
    return true;
}

std::optional<int> GetInt(const Json& data, std::string_view key) {
    int value = 0;
    return Extensions::TryGetIntChildValue(data, key, value, true, false, false) ? std::optional(value) : std::nullopt;
}

void KeepText(const char* key, const std::string& id) {
    // Without the key, the next read falls back to the default that its caller passes.
    if (id.empty()) {
        Preferences::DeleteKey(key);
    } else {
        Preferences::SetText(key, id);
    }
}
}  // namespace

// ---- streams

void RemoteConfigFacade::InitStreams() {
    _streams.clear();
    // No value means that the list has not been read, while an empty map means that it was read
    // and holds nothing. InitCurrentStream acts only on the second.
    _streamsDict.reset();
}

void RemoteConfigFacade::ProcessStreamData(const Json& data) {
    const bool isList = ForEachObject(data, STREAM_WORDS, [this](const Json& object) {
        const Json id = object["StreamID"];
        if (!id.IsText()) return Log::Error(Tagged(STREAM_WORDS.operation, "Missing StreamID"));
        _streams.push_back({id.AsText()});
    });
    if (isList) BuildStreamsDict();
}

void RemoteConfigFacade::BuildStreamsDict() {
    _streamsDict.emplace();
    // If an id occurs twice, emplace keeps the first entry.
    for (const StreamData& stream : _streams) _streamsDict->emplace(stream._streamId, stream);
    BuildDebugPage();
}

void RemoteConfigFacade::InitCurrentStream() {
    if (!_streamsDict) return;
    // What is kept on the device wins; the present value of the field counts only when nothing is
    // kept. Loading it into the field first also lets SetCurrentStreamId see a change when it has
    // to forget an id that is no longer listed.
    _currentStreamId = Preferences::GetText(STREAM_KEY, _currentStreamId);
    if (!IsValidStreamId(_currentStreamId)) SetCurrentStreamId({});
}

void RemoteConfigFacade::SetCurrentStreamId(const std::string& id) {
    if (id == _currentStreamId) return;
    _currentStreamId = id;
    KeepText(STREAM_KEY, id);
}

bool RemoteConfigFacade::IsValidStreamId(const std::string& id) const {
    return _streamsDict && _streamsDict->contains(id);
}

std::vector<std::string> RemoteConfigFacade::GetStreamIds() const {
    std::vector<std::string> ids{std::string(DEFAULT_STREAM_ID)};
    if (!_streamsDict) return ids;
    for (const StreamData& stream : _streams) ids.push_back(stream._streamId);
    return ids;
}

// ---- versions

void RemoteConfigFacade::InitVersions() {
    _versions.clear();
    _versionsDict.reset();
}

void RemoteConfigFacade::ProcessVersionData(const Json& data) {
    const auto tagged = [](const std::string& text) { return Tagged(VERSION_WORDS.operation, text); };
    const bool isList = ForEachObject(data, VERSION_WORDS, [&](const Json& object) {
        const auto id = GetInt(object, "VersionID");
        if (!id) return Log::Error(tagged("Missing VersionID"));
        if (!object["VersionName"].IsText()) Log::Warning(tagged("Missing VersionName"));
        const auto appVersionMin = GetInt(object, "AndroidMinVersion");
        if (!appVersionMin) Log::Warning(tagged("Missing AndroidMinVersion"));
        VersionData version{*id, object["VersionName"].AsText(MISSING_VERSION_NAME), appVersionMin.value_or(0),
                            object["CleanInstallOnly"].AsBool(), GetInt(object, "CleanInstallOrUpgradeFrom")};
        // The two exclude each other: the first shuts out every upgrade, the second lets some in.
        // Such an entry is dropped.
        if (version._cleanInstallOnly && version._upgradeFromVersionId) {
            return Log::Error(tagged("Version '" + version._versionName +
                                     "' can't be CleanInstallOnly AND CleanInstallOrUpgradeFrom"));
        }
        _versions.push_back(std::move(version));
    });
    if (!isList) return;
    // DetemineVersionId walks from the back and takes the first version allowed, so the highest
    // ids must come last.
    std::ranges::stable_sort(_versions, {}, &VersionData::_versionId);
    BuildVersionsDict();
}

void RemoteConfigFacade::BuildVersionsDict() {
    _versionsDict.emplace();
    for (const VersionData& version : _versions) _versionsDict->emplace(version._versionId, version);
    BuildDebugPage();
}

void RemoteConfigFacade::InitCurrentVersion() {
    if (!_versionsDict) return;
    const int stored = Preferences::GetInt(VERSION_KEY, -1);
    // The version is worked out anew each time, so a device moves up as soon as a higher one is
    // allowed. A kept id that has left the list counts as -1, the same as none.
    SetCurrentVersionId(DetemineVersionId(IsValidVersionId(stored) ? stored : -1));
}

int RemoteConfigFacade::DetemineVersionId(int currVersionId) const {
    const int appVersion = NumberText::ToInt(TruskBuildInfo::_pVersion()).value_or(0);
    // Say version 1 has no conditions, 2 upgrades from 1 and 3 needs app version 50. With app
    // version 40 and current version 1, 3 fails on its minimum and 2 fits because 1 >= 1. With
    // current version -1, after the first launch, 2 fails too and 1 is taken.
    for (auto version = _versions.rbegin(); version != _versions.rend(); ++version) {
        if (IsVersionAllowed(*version, appVersion, currVersionId)) return version->_versionId;
    }
    return DEFAULT_VERSION_ID;
}

bool RemoteConfigFacade::IsVersionAllowed(const VersionData& version, int appVersion, int currVersionId) const {
    // This comes before the first launch test, so a new install can't get round the minimum. A
    // negative minimum turns the check off.
    if (version._appVersionMin >= 0 && appVersion < version._appVersionMin) return false;
    if (!version._cleanInstallOnly && !version._upgradeFromVersionId) return true;
    if (FirstLaunchChecker::_pIsFirstLaunch()) return true;
    // The optional is tested first because it must not be dereferenced when empty.
    return version._upgradeFromVersionId && currVersionId >= *version._upgradeFromVersionId;
}

void RemoteConfigFacade::SetCurrentVersionId(int id) {
    if (id == _currentVersionId) return;
    _currentVersionId = id;
    // 0 is kept like any other version; only negative values stand for no choice.
    if (id < 0) {
        Preferences::DeleteKey(VERSION_KEY);
    } else {
        Preferences::SetInt(VERSION_KEY, id);
    }
}

bool RemoteConfigFacade::IsValidVersionId(int id) const {
    return id >= 0 && _versionsDict && _versionsDict->contains(id);
}

std::vector<int> RemoteConfigFacade::GetVersionIds() const {
    std::vector<int> ids{DEFAULT_VERSION_ID};
    if (!_versionsDict) return ids;
    for (const auto& [id, version] : *_versionsDict) ids.push_back(id);
    return ids;
}

std::vector<std::string> RemoteConfigFacade::GetVersionNames() const {
    // The names come in the order of the sorted versions. While ids are unique, each name has the
    // same index as its id in GetVersionIds.
    std::vector<std::string> names{std::string(DEFAULT_VERSION_NAME)};
    for (const VersionData& version : _versions) names.push_back(version._versionName);
    return names;
}

// ---- segments

void RemoteConfigFacade::InitSegmentation() {
    _segments.clear();
    _segmentsDict.reset();
}

void RemoteConfigFacade::ProcessSegmentData(const Json& data) {
    const bool isList = ForEachObject(data, SEGMENT_WORDS, [this](const Json& object) {
        const Json id = object["SegmentID"];
        if (!id.IsText()) return Log::Error(Tagged(SEGMENT_WORDS.operation, "Missing SegmentID"));
        const Json platform = object["Platform"];
        // A segment that names no platform is meant for all.
        if (platform.IsText() && !Text::IsSameWord(platform.AsText(), CURRENT_PLATFORM)) return;
        float chance = 0;
        // A given chance of 0 or less takes the segment out of the draw, but one without a chance
        // stays in the list.
        if (Extensions::TryGetFloatChildValue(object, "Chance", chance, false) && chance <= 0) return;
        _segments.push_back({id.AsText(), chance});
    });
    if (isList) BuildSegmentsDict();
}

void RemoteConfigFacade::BuildSegmentsDict() {
    _segmentsDict.emplace();
    for (const SegmentData& segment : _segments) _segmentsDict->emplace(segment._segmentId, segment);
    BuildDebugPage();
}

void RemoteConfigFacade::InitCurrentSegment() {
    if (!_segmentsDict) return;
    _currentSegmentId = Preferences::GetText(SEGMENT_KEY, _currentSegmentId);
    // A segment is drawn only when the kept one is no longer listed, and the result is kept, so a
    // device stays in its segment from run to run. An empty list clears the choice without calling
    // AssignSegmentId, which would log an error.
    if (!IsValidSegmentId(_currentSegmentId)) SetCurrentSegmentId(_pSegmentCount() > 0 ? AssignSegmentId() : "");
}

std::string RemoteConfigFacade::AssignSegmentId() const {
    if (_segments.empty()) {
        Log::Error(Tagged("AssignSegmentId", "No segments"));
        return {};
    }
    float sum = 0;
    for (const SegmentData& segment : _segments) sum += segment._chance;
    // Without any weights all segments are equally likely. The upper bound has to be exclusive, or
    // the index could run past the end.
    if (sum <= 0)
        return _segments[static_cast<std::size_t>(Random::Range(0, static_cast<int>(_segments.size())))]._segmentId;

    // With chances 1 and 3 the sum is 4. A draw of 0.5 falls to -0.5 at the first segment, which
    // is taken; 2.5 leaves 1.5 and then falls to -1.5 at the second. The second thus wins three
    // times in four.
    float randVal = Random::Range(0.0f, sum);
    for (const SegmentData& segment : _segments) {
        // Otherwise a draw of exactly 0 could pick a segment that has no weight.
        if (segment._chance == 0) continue;
        randVal -= segment._chance;
        if (randVal <= 0) return segment._segmentId;
    }
    // Reached when rounding in the subtractions leaves a small rest above 0.
    Log::Warning(Tagged("AssignSegmentId", "Prob shouldn't have got here; randVal: " + NumberText::Fixed(randVal, 6)));
    return _segments.back()._segmentId;
}

void RemoteConfigFacade::SetCurrentSegmentId(const std::string& id) {
    if (id == _currentSegmentId) return;
    _currentSegmentId = id;
    KeepText(SEGMENT_KEY, id);
}

bool RemoteConfigFacade::IsValidSegmentId(const std::string& id) const {
    return _segmentsDict && _segmentsDict->contains(id);
}

std::string RemoteConfigFacade::_pCurrentSegmentId() const {
    // Switching segmentation off hides the kept segment without deleting it, so it counts again
    // once segmentation is back on.
    return _useSegmentation && !_currentSegmentId.empty() ? _currentSegmentId : std::string(DEFAULT_SEGMENT_ID);
}

std::vector<std::string> RemoteConfigFacade::GetSegmentIds() const {
    // Unlike the lists of streams and versions, this one has no default entry in front and can be
    // empty.
    std::vector<std::string> ids;
    if (!_segmentsDict) return ids;
    for (const SegmentData& segment : _segments) ids.push_back(segment._segmentId);
    return ids;
}

}  // namespace TovixEngine::BaaS
