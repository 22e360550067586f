#pragma once

#include <string_view>
#include <vector>

class ValueType;
template <class T>
const ValueType& ValueTypeOf();

/// What must hold for a transition, as a field type. In files "IsSitting_b and not IsEating_b and IdleIndex > 2": names
/// of parameters, with "not" before them or a comparison (< > =) behind. "ended" holds once the state's clip has been
/// shown to its end. An empty one always holds.
struct Condition {
    enum class Test { SET, NOT_SET, ABOVE, BELOW, EQUAL };
    struct Term {
        int parameter = 0;
        Test test = Test::SET;
        float number = 0;

        bool Holds(float value) const;
    };
    std::vector<Term> terms;

    /// The number by which animators know a parameter: the same for a name in every run.
    static int Id(std::string_view name);
    static const int ENDED;
};

template <>
const ValueType& ValueTypeOf<Condition>();
