/*
 * Constructing a ClassRegistration fills a ClassInfo with the names, the base, a factory and the
 * functions that list fields and handlers, then adds it to the registry. The type of a mark
 * function's pointer tells which class declared a list, so an inherited list is told from an own
 * one. Template bases are not registered: their entries are listed with the class that derives
 * from them, base first, and BaseOf looks through them.
 */
#pragma once

// For the .cpp files that register a class.

#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/object/Component.h"
#include "platform/object/DataAsset.h"
#include "platform/object/SceneObject.h"
#include "platform/object/ValueType.h"

namespace detail {

// If T inherits FieldsMark_ from B, &T::FieldsMark_ still has the type void (B::*)() const, so
// Class is B.
template <class>
struct MarkOwner;
template <class C>
struct MarkOwner<void (C::*)() const> {
    using Class = C;
};
/// The class that listed the fields: T itself, or the base from which it inherits the list.
template <class T>
using FieldsClass = typename MarkOwner<decltype(&T::FieldsMark_)>::Class;
template <class T>
using HandlersClass = typename MarkOwner<decltype(&T::HandlersMark_)>::Class;

template <class T>
struct IsTemplate : std::false_type {};
template <template <class...> class C, class... A>
struct IsTemplate<C<A...>> : std::true_type {};

/// Bases that are templates cannot be registered themselves: whoever derives from them takes their fields along.
template <class T>
void ListFields(std::vector<FieldInfo>& fields) {
    using Listed = FieldsClass<T>;
    if constexpr (std::is_same_v<Listed, T>) {
        if constexpr (requires { typename T::Super; }) {
            if constexpr (IsTemplate<typename T::Super>::value) ListFields<typename T::Super>(fields);
            T::template OwnFields<T>(FieldLister<T>{fields});
        }
    } else if constexpr (IsTemplate<Listed>::value) {
        // T has no list of its own here. Fields of a template base are taken along, while those of
        // a registered base are left to that base's own registration.
        ListFields<Listed>(fields);
    }
}

/// The nearest registered base.
template <class T>
std::type_index BaseOf() {
    using Listed = FieldsClass<T>;
    // If D derives from the template M<D>, and that from a registered B, the answer for D is B.
    // The type void means that there is no base.
    if constexpr (!std::is_same_v<Listed, T>) {
        if constexpr (IsTemplate<Listed>::value) {
            return BaseOf<Listed>();
        } else {
            return typeid(Listed);
        }
    } else if constexpr (requires { typename T::Super; }) {
        if constexpr (IsTemplate<typename T::Super>::value) {
            return BaseOf<typename T::Super>();
        } else {
            return typeid(typename T::Super);
        }
    } else {
        return typeid(void);
    }
}

template <class T>
struct HandlerLister {
    std::vector<HandlerInfo>& handlers;

    template <class Argument>
    static std::remove_cvref_t<Argument> Convert(const HandlerArgument& argument) {
        using Value = std::remove_cvref_t<Argument>;
        // bool must be tested first, as it counts as an integral type too and would otherwise be
        // looked for as a double.
        if constexpr (std::is_same_v<Value, bool>) {
            if (const bool* value = std::get_if<bool>(&argument)) return *value;
        } else if constexpr (std::is_integral_v<Value>) {
            if (const double* value = std::get_if<double>(&argument)) return SaturatingCast<Value>(*value);
        } else if constexpr (std::is_floating_point_v<Value>) {
            if (const double* value = std::get_if<double>(&argument)) return static_cast<Value>(*value);
        } else {
            if (const std::string* value = std::get_if<std::string>(&argument)) return Value(*value);
        }
        // A handler that takes an int but gets a string ends here.
        throw std::runtime_error("a handler was called without the kind of value that it takes");
    }
    // The type of METHOD picks the overload: a method without a parameter ignores the value that
    // was passed. Const methods and those with two parameters match neither.
    template <auto METHOD, class Class, class Result>
    static void Call(Referable& target, const HandlerArgument&, Result (Class::*)()) {
        (static_cast<T&>(target).*METHOD)();
    }
    template <auto METHOD, class Class, class Result, class Argument>
    static void Call(Referable& target, const HandlerArgument& argument, Result (Class::*)(Argument)) {
        (static_cast<T&>(target).*METHOD)(Convert<Argument>(argument));
    }
    template <auto METHOD>
    void Method(std::string_view name) {
        handlers.push_back(
            {name, [](Referable& target, const HandlerArgument& argument) { Call<METHOD>(target, argument, METHOD); }});
    }
};

template <class T>
void ListHandlers(std::vector<HandlerInfo>& handlers) {
    using Listed = HandlersClass<T>;
    // A list inherited from a registered base adds nothing here; one inherited from a template is
    // listed as that template's own.
    if constexpr (std::is_same_v<Listed, T> || IsTemplate<Listed>::value) {
        if constexpr (requires { typename Listed::Super; }) {
            if constexpr (IsTemplate<typename Listed::Super>::value) ListHandlers<typename Listed::Super>(handlers);
        }
        if constexpr (requires { Listed::template OwnHandlers<Listed>(HandlerLister<Listed>{handlers}); }) {
            Listed::template OwnHandlers<Listed>(HandlerLister<Listed>{handlers});
        }
    }
}

}  // namespace detail

template <class T>
class ClassRegistration {
public:
    explicit ClassRegistration() {
        auto info = std::make_unique<ClassInfo>();
        info->shortName = ShortTypeName<T>();
        info->fullName = FullTypeName<T>();
        info->type = typeid(T);
        info->_base = detail::BaseOf<T>();
        // An abstract class gets no factory, so SceneObject::Add answers with an empty reference
        // for it.
        if constexpr (!std::is_abstract_v<T>) info->make = []() -> Referable* { return new T(); };
        if constexpr (std::is_base_of_v<Component, T>) info->componentTraits = &Component::TraitsOf<T>();
        info->_listFields = &detail::ListFields<T>;
        info->_listHandlers = &detail::ListHandlers<T>;
        ClassInfo::Add(std::move(info));
    }
};
