/*
 * Makes Anchors a value that data files can hold. Reading takes a name or four numbers; writing
 * gives numbers only, so a name does not come back as one.
 */
#include "platform/ui/Anchors.h"

#include <optional>
#include <string_view>

#include "platform/object/ValueType.h"
#include "platform/ui/Alignment.h"

namespace {
std::optional<Anchors> FromName(const std::string& name) {
    // Names are tried from the whole parent to single points to strips. "TOP_LEFT" makes both
    // corners (0, 1).
    if (name == "ALL") return Anchors{Vec2(0), Vec2(1)};
    if (const auto corner = EnumFromText<Alignment>(name)) return Anchors{ShareOf(*corner), ShareOf(*corner)};
    // Spans the whole parent along one axis and sits at one share of the other. "ACROSS_TOP"
    // leaves "_TOP", so both corners start as (1, 1); axis 0 then becomes 0 and 1, which gives (0,
    // 1) to (1, 1).
    const auto along = [&](std::string_view way, int axis, std::string_view low,
                           std::string_view high) -> std::optional<Anchors> {
        if (!name.starts_with(way)) return std::nullopt;
        const std::string_view rest = std::string_view(name).substr(way.size());
        // -1 marks an ending that does not belong to this way, as in "ACROSS_LEFT".
        const float across = rest.empty() ? 0.5f : rest == low ? 0.0f : rest == high ? 1.0f : -1.0f;
        if (across < 0) return std::nullopt;
        Anchors anchors{Vec2(across), Vec2(across)};
        anchors.min[axis] = 0;
        anchors.max[axis] = 1;
        return anchors;
    };
    if (const auto anchors = along("ACROSS", 0, "_BOTTOM", "_TOP")) return anchors;
    return along("DOWN", 1, "_LEFT", "_RIGHT");
}

class AnchorsValue final : public detail::TypedValue<Anchors> {
    std::string Name() const override { return "four shares, or a place like \"TOP_LEFT\", \"ACROSS\" or \"ALL\""; }
    int NumberCount() const override { return 4; }
    void ReadAs(Anchors& value, const Json& json, FieldReader&) const override {
        if (json.IsText()) {
            const auto anchors = FromName(json.AsText());
            if (!anchors) detail::Refuse(*this, json);
            value = *anchors;
            return;
        }
        float numbers[4];
        for (int i = 0; i < 4; ++i) {
            // The size is tested before the first entry is touched, so a list of another length is
            // refused too.
            if (json.Size() != 4 || !json[i].IsNumber()) detail::Refuse(*this, json);
            numbers[i] = json[i].AsFloat();
        }
        SetAs(value, numbers);
    }
    std::string TextAs(const Anchors& a) const override {
        return fmt::format("{}, {}, {}, {}", a.min.x, a.min.y, a.max.x, a.max.y);
    }
    void GetAs(const Anchors& a, float* n) const override {
        // Left, bottom, right, top: SetAs and TextAs must keep the same order.
        n[0] = a.min.x, n[1] = a.min.y, n[2] = a.max.x, n[3] = a.max.y;
    }
    void SetAs(Anchors& a, const float* n) const override { a = {{n[0], n[1]}, {n[2], n[3]}}; }
};
}  // namespace

template <>
const ValueType& ValueTypeOf<Anchors>() {
    static const AnchorsValue type;
    return type;
}
