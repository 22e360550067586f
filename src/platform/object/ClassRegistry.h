#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <variant>
#include <vector>

// One registration of a class serves scene files, copies, clips, look-ups by name and tools:
//
//     class Doorbell final : public Component {
//         ...
//         float _interval = 2;
//         Ref<ParticleEffect> _sparkle;
//
//         FIELDS(Component, _interval, _sparkle)       last in the class: base, then what a file can set
//         HANDLERS(OnPressed)                          methods that files can bind events to
//     };
//     REGISTER(Doorbell)                               in the .cpp, which includes platform/object/Registration.h
//
// A record inside such a field, a plain struct, lists its members with RECORD(_price, _count).
// Every type named in a Ref must be complete in the .cpp that registers the class.

class Referable;
class ValueType;
template <class T>
class ClassRegistration;

// ---- calls MACRO(x) for each of a list of any length
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(__VA_ARGS__))))
#define EACH_EXPAND4(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) __VA_ARGS__
#define EACH(MACRO, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(MACRO, __VA_ARGS__)))
#define EACH_STEP(MACRO, first, ...) MACRO(first) __VA_OPT__(EACH_AGAIN EACH_PARENS(MACRO, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP

#define FIELD_(F) visit.template Member<&Self::F>(#F);
#define HANDLER_(F) visit.template Method<&Self::F>(#F);

// The marks are members whose type tells which class declared them: a derived class without a list inherits them.
#define FIELDS_ROOT()           \
public:                         \
    void FieldsMark_() const {} \
    void HandlersMark_() const {}
#define FIELDS(BASE, ...)                                     \
public:                                                       \
    using Super = BASE;                                       \
    void FieldsMark_() const {}                               \
    template <class Self, class Visitor>                      \
    static void OwnFields([[maybe_unused]] Visitor&& visit) { \
        EACH(FIELD_, __VA_ARGS__)                             \
    }                                                         \
                                                              \
private:
#define HANDLERS(...)                                           \
public:                                                         \
    void HandlersMark_() const {}                               \
    template <class Self, class Visitor>                        \
    static void OwnHandlers([[maybe_unused]] Visitor&& visit) { \
        EACH(HANDLER_, __VA_ARGS__)                             \
    }                                                           \
                                                                \
private:
#define RECORD(...)                                           \
    template <class Self, class Visitor>                      \
    static void OwnFields([[maybe_unused]] Visitor&& visit) { \
        EACH(FIELD_, __VA_ARGS__)                             \
    }

#define REGISTER_JOIN2(a, b) a##b
#define REGISTER_JOIN(a, b) REGISTER_JOIN2(a, b)
#define REGISTER(CLASS) static const ClassRegistration<CLASS> REGISTER_JOIN(registration_, __COUNTER__);

/// What a handler bound in a file can be given: nothing, or one fixed value, or the value of the control.
using HandlerArgument = std::variant<std::monostate, bool, double, std::string>;

struct FieldInfo {
    std::string_view name;
    const ValueType* type;
    /// The field inside an object (for records: inside the record).
    void* (*address)(void* holder);
};

struct HandlerInfo {
    std::string_view name;
    void (*call)(Referable& target, const HandlerArgument& argument);
};

/// What is known of a class at run time.
class ClassInfo {
public:
    std::string shortName;
    std::string fullName;
    std::type_index type = typeid(void);
    /// The class that the fields go on in; null at the root.
    const ClassInfo* Base() const;
    bool IsA(const ClassInfo& other) const;

    /// Null for abstract classes.
    Referable* (*make)() = nullptr;
    const void* componentTraits = nullptr;

    const std::vector<FieldInfo>& OwnFields() const;
    /// Own fields and those of all bases, the bases' first.
    const std::vector<const FieldInfo*>& Fields() const;
    const FieldInfo* Field(std::string_view name) const;
    const HandlerInfo* Handler(std::string_view name) const;

    /// By short or full name; null when there is none, or when several classes share the short name.
    static const ClassInfo* Find(std::string_view name);
    static const ClassInfo* Find(std::type_index type);
    static const ClassInfo* Of(const Referable& object);
    static std::vector<const ClassInfo*> All();

private:
    template <class T>
    friend class ClassRegistration;
    static void Add(std::unique_ptr<ClassInfo> info);

    std::type_index _base = typeid(void);
    // Field types need the registrations of other classes, so the lists are made on first use.
    void (*_listFields)(std::vector<FieldInfo>&) = nullptr;
    void (*_listHandlers)(std::vector<HandlerInfo>&) = nullptr;
    mutable bool _isListed = false;
    mutable std::vector<FieldInfo> _ownFields;
    mutable std::vector<const FieldInfo*> _fields;
    mutable std::vector<HandlerInfo> _handlers;
    void List() const;
};
