#pragma once

#include <string>
#include <vector>

#include "platform/object/DataAsset.h"

/// The groups that sources play through, each with a level that can be set and read by the group's name.
class SoundMixer final : public DataAsset {
public:
    struct Group {
        std::string name;
        std::string inside;  ///< The group that it goes through itself.
        float decibels = 0;
        RECORD(name, inside, decibels)
    };

    void OnLoaded() override;

    /// False, with an error line, when there is no such group.
    bool SetLevel(std::string_view group, float decibels);
    /// 0 when there is no such group.
    float Level(std::string_view group) const;

private:
    std::vector<Group> _groups;

    FIELDS(DataAsset, _groups)
};
