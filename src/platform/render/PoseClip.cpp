#include "platform/render/PoseClip.h"

#include "platform/io/Json.h"

PoseClip PoseClip::Read(const Json& file, const Figure& figure) {
    PoseClip clip;
    clip._length = file["length"].AsFloat();
    clip._isLooping = file["loop"].AsBool();
    for (const Json::Member& member : file["keys"].Members()) {
        Track track{member.key == "move" ? -1 : figure.Find(member.key), {}};
        if (track.joint < 0 && member.key != "move") continue;
        for (const Json& key : member.value.Elements()) {
            const Json value = key[1];
            track.keys.push_back({key[0].AsFloat(), {value[0].AsFloat(), value[1].AsFloat(), value[2].AsFloat()}});
        }
        if (!track.keys.empty()) clip._tracks.push_back(std::move(track));
    }
    return clip;
}

std::map<std::string, PoseClip, std::less<>> PoseClip::ReadAll(const Json& file, const Figure& figure) {
    std::map<std::string, PoseClip, std::less<>> clips;
    for (const Json::Member& member : file.Members()) clips.emplace(member.key, Read(member.value, figure));
    return clips;
}

Vec3 PoseClip::ValueAt(const std::vector<Key>& keys, float seconds) {
    std::size_t next = 0;
    while (next < keys.size() && keys[next].at <= seconds) ++next;
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    const Key &from = keys[next - 1], &to = keys[next];
    const float u = (seconds - from.at) / (to.at - from.at);
    return from.value + (to.value - from.value) * (u * u * (3 - 2 * u));
}

void PoseClip::Apply(float seconds, FigurePose& pose) const {
    if (_isLooping && _length > 0) {
        seconds = std::fmod(seconds, _length);
        if (seconds < 0) seconds += _length;
    }
    for (const Track& track : _tracks) {
        const Vec3 value = ValueAt(track.keys, seconds);
        if (track.joint < 0) {
            pose.shift = value;
        } else {
            pose.turns[static_cast<std::size_t>(track.joint)] = FromEuler(value);
        }
    }
}
