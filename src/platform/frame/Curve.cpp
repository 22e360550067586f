#include "platform/frame/Curve.h"

#include <algorithm>

#include "platform/object/ValueType.h"

namespace {

/// How steep the line is at a key that has one on each side: level where it turns back, so that it never runs past a
/// key.
float Smooth(float before, float after) { return before * after > 0 ? 2 * before * after / (before + after) : 0; }
Vec4 Smooth(Vec4 before, Vec4 after) {
    Vec4 slope;
    for (int i = 0; i < 4; ++i) slope[i] = Smooth(before[i], after[i]);
    return slope;
}

template <class Value>
Value SlopeAt(const std::vector<typename CurveOf<Value>::Key>& keys, std::size_t index) {
    const auto slope = [&](std::size_t to) {
        const float width = keys[to].time - keys[to - 1].time;
        return width > 0 ? (keys[to].value - keys[to - 1].value) / width : Value(0);
    };
    if (index == 0) return slope(1);
    if (index + 1 == keys.size()) return slope(index);
    return Smooth(slope(index), slope(index + 1));
}

void ReadValue(const Json& json, float& value) {
    if (!json.IsNumber()) throw std::runtime_error("not a number");
    value = json.AsFloat();
}
void ReadValue(const Json& json, Vec4& value) {
    if (const auto colour = json.IsText() ? Colour::FromText(json.AsText()) : std::nullopt) {
        value = {colour->r, colour->g, colour->b, colour->a};
    } else if (json.IsArray() && json.Size() <= 4) {
        for (int i = 0; i < json.Size(); ++i) ReadValue(json[i], value[i]);
    } else {
        float number = 0;
        ReadValue(json, number);
        value = Vec4(number);
    }
}

template <class Value>
class CurveValue final : public detail::TypedValue<CurveOf<Value>> {
    using Key = typename CurveOf<Value>::Key;

    std::string Name() const override {
        return "a list of times and values, like [[0, 0], [0.5, 1], [1, 0, \"OUT\"]],";
    }
    void ReadAs(CurveOf<Value>& value, const Json& json, FieldReader&) const override {
        if (!json.IsArray()) detail::Refuse(*this, json);
        std::vector<Key> keys;
        for (const Json& entry : json.Elements()) {
            try {
                if (!entry.IsArray() || entry.Size() < 2 || entry.Size() > 3) throw std::runtime_error("not a key");
                Key key;
                ReadValue(entry[0], key.time);
                ReadValue(entry[1], key.value);
                if (entry.Size() == 3) key.ease = EnumFromText<Ease>(entry[2].AsText());
                if (entry.Size() == 3 && !key.ease) throw std::runtime_error("not an ease");
                keys.push_back(key);
            } catch (const std::runtime_error&) {
                detail::Refuse(*this, entry);
            }
        }
        std::ranges::stable_sort(keys, {}, &Key::time);
        value.keys = std::move(keys);
    }
    std::string TextAs(const CurveOf<Value>& value) const override { return fmt::format("{} keys", value.keys.size()); }
};

}  // namespace

template <class Value>
Value CurveOf<Value>::At(float time) const {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (keys.empty()) return Value(0);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const auto index = static_cast<std::size_t>(next - keys.begin());
    const Key &from = keys[index - 1], &to = keys[index];
    const float width = to.time - from.time;
    const float u = (time - from.time) / width;
    if (to.ease) return from.value + (to.value - from.value) * Eased(*to.ease, u);
    const float v = 1 - u;
    return from.value * ((1 + 2 * u) * v * v) + to.value * ((1 + 2 * v) * u * u) +
           (SlopeAt<Value>(keys, index - 1) * v - SlopeAt<Value>(keys, index) * u) * (width * u * v);
}

template struct CurveOf<float>;
template struct CurveOf<Vec4>;

template <>
const ValueType& ValueTypeOf<Curve>() {
    static const CurveValue<float> type;
    return type;
}
template <>
const ValueType& ValueTypeOf<WideCurve>() {
    static const CurveValue<Vec4> type;
    return type;
}
