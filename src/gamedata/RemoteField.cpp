#include "gamedata/RemoteField.h"

#include <algorithm>
#include <string>

#include "online/RemoteConfigSetters.h"
#include "platform/io/Json.h"

using TovixEngine::BaaS::RemoteConfigSetters;

bool RemoteField::Set(const Json& value) const {
    if (const auto flag = std::get_if<bool*>(&field)) return RemoteConfigSetters::SetBoolHelper(label, **flag, value);
    if (const auto whole = std::get_if<int*>(&field)) {
        return RemoteConfigSetters::SetIntHelper(label, **whole, value, {}, static_cast<int>(range.min),
                                                 static_cast<int>(range.max));
    }
    if (const auto single = std::get_if<float*>(&field)) {
        return RemoteConfigSetters::SetFloatHelper(label, **single, value, {}, static_cast<float>(range.min),
                                                   static_cast<float>(range.max));
    }
    return RemoteConfigSetters::SetDoubleHelper(label, *std::get<double*>(field), value, {}, range.min, range.max);
}

bool RemoteField::SetById(std::initializer_list<RemoteField> fields, std::string_view id, const Json& value) {
    const auto found = std::ranges::find(fields, id, &RemoteField::id);
    return found != fields.end() && found->Set(value);
}

bool RemoteField::SetFromSection(std::initializer_list<RemoteField> fields, const Json& section) {
    return RemoteConfigSetters::ProcessArrayHelper(
        section, "Key", "Value", [&](const std::string& id, const Json& value) { return SetById(fields, id, value); });
}
