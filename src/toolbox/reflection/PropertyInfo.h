#pragma once

#include <array>
#include <span>
#include <string_view>
#include <type_traits>

#include "toolbox/reflection/ReflectedValue.h"

/// Makes a public getter, and the setter of the same name if there is one, known by that name. Beside REGISTER:
///
///     PROPERTY(Doorbell, _pVolume)
#define PROPERTY(CLASS, NAME)                                                           \
    static const bool REGISTER_JOIN(property_, __COUNTER__) = PropertyInfo::Add<CLASS>( \
        #NAME, [](CLASS& self) -> decltype(auto) { return self.NAME(); },               \
        [](auto& self, const auto& value) -> decltype(self.NAME(value)) { return self.NAME(value); });

/// A member that is read and written through methods.
struct PropertyInfo {
    std::string_view name;
    const ValueType* type;
    ReflectedValue (*get)(const ReflectedValue& target);
    /// False when the value does not fit, or there is no setter.
    bool (*set)(const ReflectedValue& target, const ReflectedValue& value);

    /// Without those of its bases.
    static std::span<const PropertyInfo> OwnOf(const ReflectedType& type);

    template <class Class, class Getter, class Setter>
    static bool Add(std::string_view name, Getter, Setter) {
        using Value = std::remove_cvref_t<std::invoke_result_t<Getter, Class&>>;
        const auto get = [](const ReflectedValue& target) -> ReflectedValue { return Getter()(*target.As<Class>()); };
        Keep(typeid(Class), {name, &ValueTypeOf<Value>(), get, &Set<Class, Value, Setter>});
        return true;
    }

private:
    static void Keep(std::type_index holder, const PropertyInfo& property);

    template <class Class, class Value, class Setter>
    static bool Set([[maybe_unused]] const ReflectedValue& target, [[maybe_unused]] const ReflectedValue& value) {
        if constexpr (std::is_invocable_v<Setter, Class&, const Value&>) {
            // An element, as a lone reference would count as its target and not as a place.
            std::array<Value, 1> argument{};
            if (!ReflectedValue(argument).SetElement(0, value)) return false;
            Setter()(*target.As<Class>(), argument[0]);
            return true;
        }
        return false;
    }
};
