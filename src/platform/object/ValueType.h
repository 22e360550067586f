/*
 * Gives each field type one stateless object that reads, copies, prints and takes apart values
 * through void pointers. ValueTypeOf<T>() picks that object, and containers and records ask it
 * again for what they hold, so nested types work by recursion. Plain values are filled from Json
 * at once, while references and handlers are handed to the FieldReader with their address and set
 * later, so a value must stay where it is in between. Copying takes a CopyMap along, which turns
 * references to originals into references to their copies.
 */
#pragma once

#include <array>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include <fmt/format.h>

#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/io/Json.h"
#include "platform/object/Component.h"
#include "platform/object/DataAsset.h"
#include "platform/object/SceneEvent.h"
#include "platform/object/SceneObject.h"
#include "platform/object/TypeName.h"

/// A reference that a file names, to be set when everything that it may name has been read.
struct WantedReference {
    enum class Kind { OBJECT, COMPONENT, ASSET, INTERFACE };
    Kind kind;
    std::string text;
    std::string type;
    // Address of the Ref itself. It has to stay good until set has been called with it, so
    // whatever holds the Ref must not move or go before that.
    void* ref;
    /// Points the reference at the target, if that is of the right type.
    bool (*set)(void* ref, Referable* target);
};

/// What reading a field needs to know of the file around it.
class FieldReader {
public:
    virtual ~FieldReader() = default;
    virtual void Want(WantedReference reference) = 0;
    /// "Door/Bell.OnPressed": a handler to bind.
    virtual void Want(std::string handler, BoundHandler& bound) = 0;
    /// One line about the field that is being read; reading goes on.
    virtual void Problem(std::string_view text) = 0;
};

/// From the original objects and components to their copies, while a tree is copied.
class CopyMap {
public:
    // Keyed by slot, not by address. When the same original is added twice, emplace keeps the
    // first copy. The map holds bare pointers, so it is good only while the copies live.
    void Add(const Referable& original, Referable& copy) { _copies.emplace(original.Slot(), &copy); }
    // Null means that the original has no copy here; the callers below then leave the reference as
    // it was.
    Referable* CopyOf(const Referable& original) const {
        const auto found = _copies.find(original.Slot());
        return found == _copies.end() ? nullptr : found->second;
    }

private:
    std::unordered_map<std::uint32_t, Referable*> _copies;
};

/// A value inside another one: a member of a record, an entry of a map, or, without a name, an element of a list.
struct ValuePart {
    // Borrowed text: for a map it points at the key inside that map.
    std::string_view name;
    const ValueType* type;
    const void* value;
};

/// How values of one type are read, copied, shown and moved by clips.
class ValueType {
public:
    virtual ~ValueType() = default;
    /// "a number", "a text": for messages.
    virtual std::string Name() const = 0;
    /// Throws std::runtime_error when the file holds something else.
    virtual void Read(void* value, const Json& json, FieldReader& reader) const = 0;
    // Both sides must be constructed values of this very type, since nothing checks what the
    // pointers lead to.
    virtual void Copy(void* to, const void* from, const CopyMap& copies) const = 0;
    virtual std::string Text(const void* value) const = 0;

    /// For tools that look inside. The parts are good until the value changes.
    virtual std::vector<ValuePart> Parts(const void* /*value*/) const { return {}; }
    /// What a reference points to.
    virtual const Referable* Target(const void* /*value*/) const { return nullptr; }
    /// Points a reference at the target, if that is of the right type.
    virtual bool SetTarget(void* /*value*/, Referable* /*target*/) const { return false; }

    /// What is known of the type without a value at hand.
    struct Layout {
        /// Of a reference: the class that it points to.
        const std::type_info* type = &typeid(void);
        bool isReference = false;
        /// Of an array or a list.
        const ValueType* element = nullptr;
        /// Of a list; an array keeps its length.
        void (*resize)(void* list, std::size_t count) = nullptr;
        /// Of a record.
        std::span<const FieldInfo> members;
    };
    virtual Layout GetLayout() const { return {}; }
    /// A default value on the heap, or null when the type has none.
    virtual void* New() const { return nullptr; }
    // Takes back what New of the same ValueType gave. The base does nothing, to go with a New that
    // answers null.
    virtual void Delete(void* /*value*/) const {}

    /// Numbers, vectors and colours can be moved over time: as this many floats.
    virtual int NumberCount() const { return 0; }
    // The caller provides room for NumberCount() floats. Where that count is 0, neither call
    // touches the buffer or the value.
    virtual void GetNumbers(const void* /*value*/, float* /*numbers*/) const {}
    virtual void SetNumbers(void* /*value*/, const float* /*numbers*/) const {}
};

// Declared ahead because the containers and records below call it for their inner types; the
// definition needs Unwrap and stands at the end.
template <class T>
const ValueType& ValueTypeOf();

namespace detail {

// The message reads like "a text is wanted, not 3". RecordValue catches it and puts the member's
// name in front.
[[noreturn]] inline void Refuse(const ValueType& wanted, const Json& json) {
    throw std::runtime_error(fmt::format("{} is wanted, not {}", wanted.Name(), json.ToJson()));
}

// Shared by lists and arrays. The parts point at the elements themselves, so resizing or clearing
// the list makes them invalid. A std::vector<bool> gives no parts, whatever its length.
template <class List>
std::vector<ValuePart> ElementsOf(const void* list) {
    std::vector<ValuePart> parts;
    using Element = typename List::value_type;
    if constexpr (!std::is_same_v<List, std::vector<bool>>) {  // its elements have no address
        for (const Element& element : *static_cast<const List*>(list))
            parts.push_back({{}, &ValueTypeOf<Element>(), &element});
    }
    return parts;
}

// Turns the void pointers into typed references in one place, so that the classes below write only
// the methods ending in As. The casts are unchecked: the pointer must come from New or from the
// address of a real T.
template <class T>
class TypedValue : public ValueType {
public:
    void Read(void* value, const Json& json, FieldReader& reader) const final {
        ReadAs(*static_cast<T*>(value), json, reader);
    }
    void Copy(void* to, const void* from, const CopyMap& copies) const final {
        CopyAs(*static_cast<T*>(to), *static_cast<const T*>(from), copies);
    }
    std::string Text(const void* value) const final { return TextAs(*static_cast<const T*>(value)); }
    void GetNumbers(const void* value, float* numbers) const final { GetAs(*static_cast<const T*>(value), numbers); }
    void SetNumbers(void* value, const float* numbers) const final { SetAs(*static_cast<T*>(value), numbers); }
    Layout GetLayout() const override { return {.type = &typeid(T)}; }
    void* New() const final {
        // Decided at compile time, since new T() would not compile for a type without a default
        // constructor.
        if constexpr (std::is_default_constructible_v<T>) return new T();
        return nullptr;
    }
    void Delete(void* value) const final { delete static_cast<T*>(value); }

protected:
    virtual void ReadAs(T& value, const Json& json, FieldReader& reader) const = 0;
    // Assignment is enough for values that hold no references. Types that are a reference, or may
    // contain one, override this to look into the copies. A type that cannot be assigned is left
    // as it is.
    virtual void CopyAs([[maybe_unused]] T& to, [[maybe_unused]] const T& from, const CopyMap&) const {
        if constexpr (std::is_copy_assignable_v<T>) to = from;
    }
    virtual std::string TextAs(const T& value) const = 0;
    virtual void GetAs(const T&, float*) const {}
    virtual void SetAs(T&, const float*) const {}
};

template <class T>
class NumberValue final : public TypedValue<T> {
    std::string Name() const override {
        // In C++ bool counts as an integral type, so it is asked for first, here and in the
        // methods below.
        return std::is_same_v<T, bool> ? "true or false" : std::is_integral_v<T> ? "a whole number" : "a number";
    }
    int NumberCount() const override { return 1; }
    void ReadAs(T& value, const Json& json, FieldReader&) const override {
        if constexpr (std::is_same_v<T, bool>) {
            if (!json.IsBool()) Refuse(*this, json);
            value = json.AsBool();
        } else if constexpr (std::is_integral_v<T>) {
            if (!json.IsWholeNumber()) Refuse(*this, json);
            value = SaturatingCast<T>(json.AsLong());
        } else {
            if (!json.IsNumber()) Refuse(*this, json);
            value = static_cast<T>(json.AsDouble());
        }
    }
    std::string TextAs(const T& value) const override { return fmt::format("{}", value); }
    // A float holds whole numbers exactly up to 16777216; larger ones may come back slightly
    // changed.
    void GetAs(const T& value, float* numbers) const override { *numbers = static_cast<float>(value); }
    void SetAs(T& value, const float* numbers) const override {
        if constexpr (std::is_same_v<T, bool>) {
            // While a clip slides from 0 to 1, the switch turns at the middle: 0.49 is false, 0.5
            // is true.
            value = *numbers >= 0.5f;
        } else if constexpr (std::is_integral_v<T>) {
            // Rounded rather than cut off, with halves going away from zero: 2.5 becomes 3 and
            // -2.5 becomes -3.
            value = SaturatingCast<T>(std::round(*numbers));
        } else {
            value = static_cast<T>(*numbers);
        }
    }
};

class TextValue final : public TypedValue<std::string> {
    std::string Name() const override { return "a text"; }
    void ReadAs(std::string& value, const Json& json, FieldReader&) const override {
        if (!json.IsText()) Refuse(*this, json);
        value = json.AsText();
    }
    std::string TextAs(const std::string& value) const override { return value; }
};

template <class T>
class EnumValue final : public TypedValue<T> {
    std::string Name() const override { return "a member of " + std::string(TableOf<T>().Name()); }
    void ReadAs(T& value, const Json& json, FieldReader&) const override {
        const auto member = EnumFromText<T>(json.AsText());
        // Refuses a value that is no text as well as a text that names no member. As value is set
        // only afterwards, it then keeps what it had.
        if (!json.IsText() || !member) Refuse(*this, json);
        value = *member;
    }
    std::string TextAs(const T& value) const override { return EnumText(value); }
};

/// Vectors and rectangles: lists of numbers.
template <class T, int COUNT>
class VectorValue final : public TypedValue<T> {
    std::string Name() const override { return fmt::format("a list of {} numbers", COUNT); }
    int NumberCount() const override { return COUNT; }
    void ReadAs(T& value, const Json& json, FieldReader&) const override {
        float numbers[COUNT];
        for (int i = 0; i < COUNT; ++i) {
            // The order of the tests matters: the element is looked at only once the list is known
            // to have COUNT of them. The numbers gather in a local buffer, so a wrong third
            // element leaves value untouched.
            if (!json.IsArray() || json.Size() != COUNT || !json[i].IsNumber()) Refuse(*this, json);
            numbers[i] = json[i].AsFloat();
        }
        SetAs(value, numbers);
    }
    std::string TextAs(const T& value) const override {
        float numbers[COUNT];
        GetAs(value, numbers);
        return fmt::format("{}", fmt::join(numbers, numbers + COUNT, ", "));
    }
    void GetAs(const T& value, float* numbers) const override {
        // The floats are copied straight from the memory of T, so T must be COUNT floats in a row
        // and nothing else: 12 bytes for a Vec3 with 3. A different size stops the build here.
        static_assert(sizeof(T) == COUNT * sizeof(float));
        std::copy_n(reinterpret_cast<const float*>(&value), COUNT, numbers);
    }
    void SetAs(T& value, const float* numbers) const override {
        std::copy_n(numbers, COUNT, reinterpret_cast<float*>(&value));
    }
};

class ColourValue final : public TypedValue<Colour> {
    std::string Name() const override { return "a colour like \"#FFD56B\""; }
    int NumberCount() const override { return 4; }
    void ReadAs(Colour& value, const Json& json, FieldReader&) const override {
        const auto colour = Colour::FromText(json.AsText());
        if (!colour) Refuse(*this, json);
        value = *colour;
    }
    std::string TextAs(const Colour& c) const override {
        // Clamped before scaling, so that each part fits two hex digits: 0.5 gives 127.5, rounded
        // to 128 and written as 80, while 1.7 gives FF.
        const auto part = [](float f) { return static_cast<int>(std::lround(glm::clamp(f, 0.0f, 1.0f) * 255)); };
        return fmt::format("#{:02X}{:02X}{:02X}{:02X}", part(c.r), part(c.g), part(c.b), part(c.a));
    }
    // Not clamped, unlike the text, so a part above 1 survives the way through the floats.
    void GetAs(const Colour& c, float* n) const override { n[0] = c.r, n[1] = c.g, n[2] = c.b, n[3] = c.a; }
    void SetAs(Colour& c, const float* n) const override { c = {n[0], n[1], n[2], n[3]}; }
};

/// Rotations are written as three angles in degrees.
class TurnValue final : public TypedValue<Quat> {
    // NumberCount stays 0 for this type, so a rotation is not offered as floats to move.
    std::string Name() const override { return "three angles in degrees"; }
    void ReadAs(Quat& value, const Json& json, FieldReader&) const override {
        if (!json.IsArray() || json.Size() != 3) Refuse(*this, json);
        value = FromEuler({json[0].AsFloat(), json[1].AsFloat(), json[2].AsFloat()});
    }
    std::string TextAs(const Quat& value) const override {
        // Worked out from the quaternion, so the angles may differ from those in the file and
        // still mean the same rotation.
        const Vec3 angles = ToEuler(value);
        return fmt::format("{}, {}, {}", angles.x, angles.y, angles.z);
    }
};

template <class T>
class RefValue final : public TypedValue<Ref<T>> {
    // Chosen from T alone at compile time. SceneObject must match exactly, components and assets
    // match by base class, and whatever is left counts as an interface.
    static constexpr auto KIND = std::is_same_v<T, SceneObject>    ? WantedReference::Kind::OBJECT
                                 : std::is_base_of_v<Component, T> ? WantedReference::Kind::COMPONENT
                                 : std::is_base_of_v<DataAsset, T> ? WantedReference::Kind::ASSET
                                                                   : WantedReference::Kind::INTERFACE;
    std::string Name() const override { return "the name of a " + ShortTypeName<T>(); }
    void ReadAs(Ref<T>& value, const Json& json, FieldReader& reader) const override {
        // Emptied first, so the old target is gone at once. With null in the file it stays empty;
        // otherwise it is empty until the reader sets it.
        value = Ref<T>();
        if (json.IsNull()) return;
        if (!json.IsText()) Refuse(*this, json);
        // PointAt goes along because it knows T; the reader itself can work with a void pointer
        // and a Referable.
        reader.Want({KIND, json.AsText(), ShortTypeName<T>(), &value, &PointAt});
    }
    static bool PointAt(void* ref, Referable* target) {
        // The cast can also cross from a Referable to an interface that the object implements. It
        // gives null for a null target or one of the wrong type, and the Ref then keeps what it
        // had.
        T* typed = dynamic_cast<T*>(target);
        if (typed) *static_cast<Ref<T>*>(ref) = Ref<T>(typed);
        return typed != nullptr;
    }
    bool SetTarget(void* value, Referable* target) const override { return PointAt(value, target); }
    ValueType::Layout GetLayout() const override { return {.type = &typeid(T), .isReference = true}; }
    void CopyAs(Ref<T>& to, const Ref<T>& from, const CopyMap& copies) const override {
        // The original target is what stays when it was not copied. If a switch and its lamp are
        // copied together, the new switch gets the new lamp, but its reference to a door outside
        // the tree still leads to that same door.
        to = from;
        if (T* original = from.Get()) {
            if (Referable* copy = copies.CopyOf(*::detail::ReferableOf(original))) to = Ref<T>(dynamic_cast<T*>(copy));
        }
    }
    const Referable* Target(const void* value) const override {
        return ::detail::ReferableOf(static_cast<const Ref<T>*>(value)->Get());
    }
    std::string TextAs(const Ref<T>& value) const override {
        if (!value) return "none";
        // Decided at compile time, because an interface need not have a Name(). For one of those
        // the text is the name of T.
        if constexpr (std::is_same_v<T, SceneObject> || std::is_base_of_v<Component, T> ||
                      std::is_base_of_v<DataAsset, T>)
            return value->Name();
        return ShortTypeName<T>();
    }
};

template <class T>
class ListValue final : public TypedValue<std::vector<T>> {
    std::string Name() const override { return "a list"; }
    void ReadAs(std::vector<T>& value, const Json& json, FieldReader& reader) const override {
        if (!json.IsArray()) Refuse(*this, json);
        // Sized once: references inside are set later, by their address.
        value.clear();
        // As the list was cleared, every element starts from its default. Otherwise a record at
        // index 0 would keep old values in the members that the file does not name.
        value.resize(static_cast<std::size_t>(json.Size()));
        for (int i = 0; i < json.Size(); ++i) {
            // A std::vector<bool> packs its elements, so there is no bool address to hand to Read.
            if constexpr (std::is_same_v<T, bool>) {
                value[static_cast<std::size_t>(i)] = json[i].AsBool();
            } else {
                ValueTypeOf<T>().Read(&value[static_cast<std::size_t>(i)], json[i], reader);
            }
        }
    }
    void CopyAs(std::vector<T>& to, const std::vector<T>& from, const CopyMap& copies) const override {
        if constexpr (std::is_same_v<T, bool>) {
            to = from;
        } else {
            // Each element goes through its own Copy, because assigning the whole list would leave
            // the references inside pointing at the originals.
            to.clear();
            to.resize(from.size());
            for (std::size_t i = 0; i < from.size(); ++i) ValueTypeOf<T>().Copy(&to[i], &from[i], copies);
        }
    }
    std::vector<ValuePart> Parts(const void* value) const override { return ElementsOf<std::vector<T>>(value); }
    ValueType::Layout GetLayout() const override {
        // Growing may move the elements, so parts taken before a resize must be taken again.
        return {.type = &typeid(std::vector<T>),
                .element = &ValueTypeOf<T>(),
                .resize = [](void* list, std::size_t count) { static_cast<std::vector<T>*>(list)->resize(count); }};
    }
    std::string TextAs(const std::vector<T>& value) const override { return fmt::format("{} entries", value.size()); }
};

template <class T, std::size_t COUNT>
class ArrayValue final : public TypedValue<std::array<T, COUNT>> {
    std::string Name() const override { return fmt::format("a list of {}", COUNT); }
    void ReadAs(std::array<T, COUNT>& value, const Json& json, FieldReader& reader) const override {
        // The length belongs to the type, so a list of another length is refused before anything
        // changes. If an element is refused later, those before it have already been read.
        if (!json.IsArray() || json.Size() != static_cast<int>(COUNT)) Refuse(*this, json);
        for (std::size_t i = 0; i < COUNT; ++i) ValueTypeOf<T>().Read(&value[i], json[static_cast<int>(i)], reader);
    }
    void CopyAs(std::array<T, COUNT>& to, const std::array<T, COUNT>& from, const CopyMap& copies) const override {
        for (std::size_t i = 0; i < COUNT; ++i) ValueTypeOf<T>().Copy(&to[i], &from[i], copies);
    }
    std::vector<ValuePart> Parts(const void* value) const override { return ElementsOf<std::array<T, COUNT>>(value); }
    ValueType::Layout GetLayout() const override {
        // With element set but resize null, a tool can tell an array from a list.
        return {.type = &typeid(std::array<T, COUNT>), .element = &ValueTypeOf<T>()};
    }
    std::string TextAs(const std::array<T, COUNT>&) const override { return Name(); }
};

template <class T>
class OptionalValue final : public TypedValue<std::optional<T>> {
    std::string Name() const override { return ValueTypeOf<T>().Name() + " or null"; }
    void ReadAs(std::optional<T>& value, const Json& json, FieldReader& reader) const override {
        value.reset();
        // The value is made first and then read in place. If reading is refused, the optional is
        // left holding that fresh value: a text for an optional int leaves 0, not an empty
        // optional.
        if (!json.IsNull()) ValueTypeOf<T>().Read(&value.emplace(), json, reader);
    }
    void CopyAs(std::optional<T>& to, const std::optional<T>& from, const CopyMap& copies) const override {
        to.reset();
        if (from) ValueTypeOf<T>().Copy(&to.emplace(), &*from, copies);
    }
    std::vector<ValuePart> Parts(const void* value) const override {
        const auto& held = *static_cast<const std::optional<T>*>(value);
        // The optional adds no level of its own: the parts are those of the value inside.
        return held ? ValueTypeOf<T>().Parts(&*held) : std::vector<ValuePart>();
    }
    std::string TextAs(const std::optional<T>& value) const override {
        return value ? ValueTypeOf<T>().Text(&*value) : "none";
    }
};

/// An object whose member names are data themselves.
template <class T>
class MapValue final : public TypedValue<std::map<std::string, T>> {
    std::string Name() const override { return "an object"; }
    void ReadAs(std::map<std::string, T>& value, const Json& json, FieldReader& reader) const override {
        if (!json.IsObject()) Refuse(*this, json);
        value.clear();
        // Entries of a std::map stay where they are while others are added, so the addresses of
        // references wanted in earlier entries remain good without sizing ahead as ListValue does.
        for (const Json::Member& member : json.Members())
            ValueTypeOf<T>().Read(&value[member.key], member.value, reader);
    }
    void CopyAs(std::map<std::string, T>& to, const std::map<std::string, T>& from,
                const CopyMap& copies) const override {
        to.clear();
        for (const auto& [key, entry] : from) ValueTypeOf<T>().Copy(&to[key], &entry, copies);
    }
    std::vector<ValuePart> Parts(const void* value) const override {
        std::vector<ValuePart> parts;
        // Goes in key order, not file order: entries written as b, a come out as a, b.
        for (const auto& [key, entry] : *static_cast<const std::map<std::string, T>*>(value))
            parts.push_back({key, &ValueTypeOf<T>(), &entry});
        return parts;
    }
    std::string TextAs(const std::map<std::string, T>& value) const override {
        return fmt::format("{} entries", value.size());
    }
};

/// Collects the members of a record or class.
template <class Holder>
struct FieldLister {
    // Refers to a list outside, because the lister is passed on as a temporary and the fields must
    // outlive it.
    std::vector<FieldInfo>& fields;
    template <auto POINTER>
    void Member(std::string_view name) {
        using Value = std::remove_reference_t<decltype(std::declval<Holder&>().*POINTER)>;
        // The member pointer is a template argument, so the lambda captures nothing and needs only
        // the holder's address.
        fields.push_back({name, &ValueTypeOf<Value>(), [](void* holder) -> void* {
                              // Objects and components come in as the address of their Referable
                              // base, which may differ from that of the class itself, so the cast
                              // goes back through Referable. A plain record comes in as its own
                              // address.
                              if constexpr (std::is_base_of_v<Referable, Holder>) {
                                  return &(static_cast<Holder*>(static_cast<Referable*>(holder))->*POINTER);
                              } else {
                                  return &(static_cast<Holder*>(holder)->*POINTER);
                              }
                          }});
    }
};

/// A plain struct with RECORD(...).
template <class T>
class RecordValue final : public TypedValue<T> {
    // Collected on first use, not while the type object is made, so a record may hold a list of
    // its own type. The order is that of OwnFields, and Parts and TextAs follow it.
    static const std::vector<FieldInfo>& Fields() {
        static const std::vector<FieldInfo> fields = [] {
            std::vector<FieldInfo> all;
            T::template OwnFields<T>(FieldLister<T>{all});
            return all;
        }();
        return fields;
    }
    std::string Name() const override { return "an object for " + ShortTypeName<T>(); }
    // The span points into the static list of Fields, so it stays good after the Layout is gone.
    ValueType::Layout GetLayout() const override { return {.type = &typeid(T), .members = Fields()}; }
    void ReadAs(T& value, const Json& json, FieldReader& reader) const override {
        if (!json.IsObject()) Refuse(*this, json);
        // Goes by the members in the file, not by those of the record: what the file leaves out
        // keeps its present value, so the struct's own initialisers serve as defaults.
        for (const Json::Member& member : json.Members()) {
            const auto field = std::ranges::find(Fields(), std::string_view(member.key), &FieldInfo::name);
            if (field == Fields().end()) {
                reader.Problem(fmt::format("{} has no member {}", ShortTypeName<T>(), member.key));
                continue;
            }
            // A refused member costs only itself: with {"count": "x", "speed": 2} and a numeric
            // count, count is reported and speed is still read.
            try {
                field->type->Read(field->address(&value), member.value, reader);
            } catch (const std::runtime_error& problem) {
                // A refusal inside a list or array climbs to the nearest record and ends up here.
                // For a list of whole numbers given as [1, "x", 3] there is one line under the
                // list's name, and the list is left as 1, 0, 0.
                reader.Problem(fmt::format("{}: {}", member.key, problem.what()));
            }
        }
    }
    // Member by member, so that references inside can be turned to the copies. A member that
    // OwnFields does not list is not copied. The const_cast is there only for address(), which
    // takes a plain pointer; from is just read.
    void CopyAs(T& to, const T& from, const CopyMap& copies) const override {
        for (const FieldInfo& field : Fields())
            field.type->Copy(field.address(&to), field.address(const_cast<T*>(&from)), copies);
    }
    std::vector<ValuePart> Parts(const void* value) const override {
        std::vector<ValuePart> parts;
        for (const FieldInfo& field : Fields())
            parts.push_back({field.name, field.type, field.address(const_cast<void*>(value))});
        return parts;
    }
    std::string TextAs(const T& value) const override {
        std::string text;
        for (const FieldInfo& field : Fields()) {
            // Gives text like "count=3 speed=1.5", with a blank before each member but the first.
            text += fmt::format("{}{}={}", text.empty() ? "" : " ", field.name,
                                field.type->Text(field.address(const_cast<T*>(&value))));
        }
        return text;
    }
};

/// Handlers bound in a file: "Door.OnPressed", {"call": "Door.OnPressed", "with": 3}, or a list of them.
template <class T>
class SceneEventValue final : public TypedValue<T> {
    std::string Name() const override { return "a handler like \"Door.OnPressed\", or a list of them"; }
    void ReadAs(T& value, const Json& json, FieldReader& reader) const override {
        // Brings the three ways of writing into one list. A null in the file means no handlers.
        std::vector<Json> entries;
        if (json.IsArray()) {
            for (const Json& entry : json.Elements()) entries.push_back(entry);
        } else if (!json.IsNull()) {
            entries.push_back(json);
        }
        value.Bound().clear();
        // Sized before the loop, because the reader is given the address of each element and later
        // growth could move them. Clearing first drops the old targets and arguments.
        value.Bound().resize(entries.size());
        for (std::size_t i = 0; i < entries.size(); ++i) {
            const Json& entry = entries[i];
            BoundHandler& bound = value.Bound()[i];
            // An object carries the name under "call"; anything else has to be the name itself.
            const Json name = entry.IsObject() ? entry["call"] : entry;
            if (!name.IsText()) Refuse(*this, json);
            if (const Json with = entry["with"]; with.IsBool()) {
                bound.argument = with.AsBool();
            } else if (with.IsNumber()) {
                // Numbers are kept as double, so "with": 3 arrives as 3.0. A "with" of another
                // kind, such as a list, sets no argument.
                bound.argument = with.AsDouble();
            } else if (with.IsText()) {
                bound.argument = with.AsText();
            }
            reader.Want(name.AsText(), bound);
        }
    }
    void CopyAs(T& to, const T& from, const CopyMap& copies) const override {
        // Takes over the arguments and everything else; the loop then changes only the targets
        // that were copied along. A handler on a component outside the tree goes on calling that
        // component.
        to.Bound() = from.Bound();
        for (BoundHandler& bound : to.Bound()) {
            if (Component* original = bound.target.Get()) {
                // The static_cast relies on the map pairing each component with a copy that is a
                // component, too.
                if (Referable* copy = copies.CopyOf(*original))
                    bound.target = Ref<Component>(static_cast<Component*>(copy));
            }
        }
    }
    std::string TextAs(const T& value) const override { return fmt::format("{} handlers", value.Bound().size()); }
};

// Names the class that handles a field type. This general case is false and sends ValueTypeOf on
// to its later tests. A further specialisation, like the one for std::shared_ptr, must be seen
// before ValueTypeOf is first used with that type.
template <class T>
struct Unwrap : std::false_type {};
template <class T>
struct Unwrap<Ref<T>> : std::true_type {
    using Value = RefValue<T>;
};
template <class T>
struct Unwrap<std::vector<T>> : std::true_type {
    using Value = ListValue<T>;
};
template <class T, std::size_t N>
struct Unwrap<std::array<T, N>> : std::true_type {
    using Value = ArrayValue<T, N>;
};
template <class T>
struct Unwrap<std::optional<T>> : std::true_type {
    using Value = OptionalValue<T>;
};
template <class T>
struct Unwrap<std::map<std::string, T>> : std::true_type {
    using Value = MapValue<T>;
};
// One handler class serves events with any arguments, since only the bound handlers are read and
// copied.
template <class... A>
struct Unwrap<SceneEvent<A...>> : std::true_type {
    using Value = SceneEventValue<SceneEvent<A...>>;
};
// Without an entry here, a class type such as this one would be taken for a record and need an
// OwnFields.
template <>
struct Unwrap<std::string> : std::true_type {
    using Value = TextValue;
};
template <>
struct Unwrap<Vec2> : std::true_type {
    using Value = VectorValue<Vec2, 2>;
};
template <>
struct Unwrap<Vec3> : std::true_type {
    using Value = VectorValue<Vec3, 3>;
};
template <>
struct Unwrap<Vec4> : std::true_type {
    using Value = VectorValue<Vec4, 4>;
};
template <>
struct Unwrap<Rect> : std::true_type {
    using Value = VectorValue<Rect, 4>;
};
// A Quat is four floats in memory but three angles in a file, so it does not use VectorValue.
template <>
struct Unwrap<Quat> : std::true_type {
    using Value = TurnValue;
};
template <>
struct Unwrap<Colour> : std::true_type {
    using Value = ColourValue;
};

}  // namespace detail

/// A new type becomes a field type by specialising this, or with RECORD(...) when it is a struct.
template <class T>
const ValueType& ValueTypeOf() {
    // Asked first, so that a type with an Unwrap never reaches the tests below.
    if constexpr (detail::Unwrap<T>::value) {
        // One object for each T, made on first use and kept until the program ends, so its address
        // can be stored in fields, parts and layouts.
        static const typename detail::Unwrap<T>::Value type;
        return type;
    } else if constexpr (std::is_arithmetic_v<T>) {
        static const detail::NumberValue<T> type;
        return type;
    } else if constexpr (std::is_enum_v<T>) {
        static const detail::EnumValue<T> type;
        return type;
    } else {
        // Whatever is left is taken for a record; without an OwnFields it does not compile.
        static const detail::RecordValue<T> type;
        return type;
    }
}
