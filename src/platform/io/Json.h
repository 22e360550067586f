#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/Enum.h"

/// None is a node without a value yet: what "null" in a file becomes, and {} in some readers.
ENUM(JsonKind, None, Object, Array, String, Int, Long, Double, Boolean)

/// Malformed text (with line and column), a node asked for what its kind does not have, or a document written in the
/// wrong order.
class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Comments (// and /* */) are for our own data files; whatever comes from outside is read without.
enum class JsonComments { REFUSED, ALLOWED };

/// A reference to one node of a JSON document, or to none. Copying it copies the reference: a change made through one
/// is seen through all. Members keep the order in which they were first set.
///
///     const Json scene = Json::Parse(text, JsonComments::ALLOWED);
///     for (const Json& object : scene["objects"].Elements()) Make(object["name"].AsText("object"));
class Json {
public:
    struct Member;
    /// Walks members or elements, and keeps the node alive meanwhile. Do not add or remove while walking.
    template <class T>
    class Range;

    /// No node at all.
    Json() = default;
    Json(std::nullptr_t) {}
    /// Whole numbers of up to 32 bits become an Int, larger types a Long, even when the value is small.
    template <class T>
    requires std::is_arithmetic_v<T> Json(T value) {
        if constexpr (std::same_as<T, bool>) {
            *this = OfBoolean(value);
        } else if constexpr (std::floating_point<T>) {
            *this = OfDouble(static_cast<double>(value));
        } else if constexpr (sizeof(T) < 4 || (sizeof(T) == 4 && std::is_signed_v<T>)) {
            *this = OfInt(static_cast<int>(value));
        } else {
            *this = OfLong(static_cast<long long>(value));
        }
    }
    Json(std::string text);
    Json(std::string_view text) : Json(std::string(text)) {}
    Json(const char* text) : Json(std::string(text)) {}

    static Json None();
    static Json Object();
    static Json Array();

    /// Reads one whole document: null becomes a None node, {} an empty Object. Throws JsonError for malformed,
    /// unfinished or empty text. A repeated key replaces the earlier value.
    static Json Parse(std::string_view text, JsonComments comments = JsonComments::REFUSED);

    /// Whether there is a node. "scene["name"]" without such a member is none, with null it is a None node.
    explicit operator bool() const { return _node != nullptr; }
    /// Whether both refer to the very same node; equal contents do not count.
    bool IsSame(const Json& other) const { return _node == other._node; }

    /// None when there is no node.
    JsonKind Kind() const;
    bool IsObject() const { return Kind() == JsonKind::Object; }
    bool IsArray() const { return Kind() == JsonKind::Array; }
    bool IsText() const { return Kind() == JsonKind::String; }
    bool IsBool() const { return Kind() == JsonKind::Boolean; }
    bool IsWholeNumber() const { return Kind() == JsonKind::Int || Kind() == JsonKind::Long; }
    bool IsNumber() const { return IsWholeNumber() || Kind() == JsonKind::Double; }
    /// There is a node, and it holds null.
    bool IsNull() const { return _node && Kind() == JsonKind::None; }

    /// The member or element; no node when it is missing or this is of another kind.
    Json operator[](std::string_view key) const;
    Json operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Json operator[](int index) const;
    /// How many members or elements; 0 for other kinds.
    int Size() const;
    Range<Member> Members() const;
    Range<Json> Elements() const;

    /// The value when the node is of that kind, else the given one. Numbers are converted into each other: fractions
    /// are cut off and what lies outside becomes the nearest value.
    std::string AsText(std::string_view otherwise = {}) const;
    bool AsBool(bool otherwise = false) const;
    int AsInt(int otherwise = 0) const;
    long long AsLong(long long otherwise = 0) const;
    double AsDouble(double otherwise = 0) const;
    float AsFloat(float otherwise = 0) const;

    /// Sets a member: replaced in its place, or appended. Makes an Object of a None node; throws for other kinds.
    void Set(std::string_view key, Json value);
    /// Appends an element. Makes an Array of a None node; throws for other kinds.
    void Add(Json value);
    /// Nothing happens when there is no such member or element.
    void Remove(std::string_view key);
    void RemoveAt(int index);
    /// Empties the node and gives it this kind, for everyone who refers to it.
    void Become(JsonKind kind);
    /// Whether there is a member of this name. The question makes an empty Object of a None node, and throws for an
    /// array or a single value.
    bool HoldsKey(std::string_view key) const;

    /// For people: a text as it is, "True" or "False", the number, or the name of the kind in brackets.
    std::string ToText() const;
    /// The document as JSON, in one line or with four spaces for each level.
    std::string ToJson(bool isPretty = false) const;

private:
    struct Node;
    static Json OfBoolean(bool value);
    static Json OfInt(int value);
    static Json OfLong(long long value);
    static Json OfDouble(double value);
    template <class T>
    static Json Of(T value);

    std::shared_ptr<Node> _node;
};

struct Json::Member {
    std::string key;
    Json value;
};

template <class T>
class Json::Range {
public:
    Range(Json owner, const T* begin, int size) : _owner(std::move(owner)), _begin(begin), _size(size) {}
    const T* begin() const { return _begin; }
    const T* end() const { return _begin + _size; }
    int size() const { return _size; }
    bool empty() const { return _size == 0; }
    const T& operator[](int index) const { return _begin[index]; }

private:
    Json _owner;
    const T* _begin;
    int _size;
};

ENUM(JsonToken, None, ObjectStart, PropertyName, ObjectEnd, ArrayStart, ArrayEnd, Int, Long, Double, String, Boolean,
     Null)

/// Reads a document token by token, without building it. Text that merely stops between two tokens is no error here:
/// Read answers false then, and IsComplete tells.
class JsonReader {
public:
    /// Deeper documents are refused, as whoever walks them may do so recursively.
    static constexpr int MAX_DEPTH = 256;

    /// The text must outlive the reader.
    explicit JsonReader(std::string_view text, JsonComments comments = JsonComments::REFUSED);

    /// Goes to the next token; false at the end of the text. Throws JsonError for malformed text.
    bool Read();
    /// None before the first token and after the last.
    JsonToken Token() const { return _token; }
    /// The present name or text.
    const std::string& Text() const { return _text; }
    /// The present single value (Int, Long, Double, String, Boolean) as a new node. Null gives a None node.
    Json Value() const;
    /// Whether one whole document has been read.
    bool IsComplete() const { return _next == Next::END; }
    /// Throws a JsonError that names the present line and column.
    [[noreturn]] void Fail(std::string_view what) const;

private:
    enum class Next { VALUE, VALUE_OR_ARRAY_END, NAME, NAME_OR_OBJECT_END, COLON, COMMA_OR_END, END };

    bool IsAtEnd() const { return _at == _all.size(); }
    bool Take(char c);
    void SkipBlanks();
    void ReadValue();
    void ReadName();
    void ReadText();
    unsigned ReadHex();
    void ReadNumber();
    void ReadWord(std::string_view word, JsonToken token);
    void Open(bool isObject);
    void Close(JsonToken token);
    void AfterValue() { _next = _isObject.empty() ? Next::END : Next::COMMA_OR_END; }

    std::string_view _all;
    std::size_t _at = 0;
    JsonComments _comments;
    Next _next = Next::VALUE;
    std::vector<bool> _isObject;
    JsonToken _token = JsonToken::None;
    std::string _text;
    long long _whole = 0;
    double _double = 0;
};

/// Writes a document piece by piece, without building it.
class JsonWriter {
public:
    enum class Layout { COMPACT, PRETTY };
    /// A checking writer throws JsonError when names, values and ends come in an order that gives no JSON.
    enum class Order { TRUSTED, CHECKED };

    explicit JsonWriter(Layout layout = Layout::COMPACT, Order order = Order::TRUSTED)
        : _isPretty(layout == Layout::PRETTY), _isChecked(order == Order::CHECKED) {}

    void WriteObjectStart() { Open('{', '}'); }
    void WriteObjectEnd() { Close('}'); }
    void WriteArrayStart() { Open('[', ']'); }
    void WriteArrayEnd() { Close(']'); }
    void WritePropertyName(std::string_view name);

    /// Doubles read back as the same double; infinite ones are written as the largest, not-a-number as null.
    template <class T>
    requires std::is_arithmetic_v<T>
    void Write(T value) {
        if constexpr (std::same_as<T, bool>) {
            WriteRaw(value ? "true" : "false");
        } else if constexpr (std::floating_point<T>) {
            WriteDouble(static_cast<double>(value));
        } else {
            WriteRaw(std::to_string(value));
        }
    }
    void Write(std::string_view text);
    void Write(const char* text) { Write(std::string_view(text)); }
    void Write(const std::string& text) { Write(std::string_view(text)); }
    /// A whole tree. No node is written as null, like a None node.
    void Write(const Json& node);
    void WriteNull() { WriteRaw("null"); }
    /// A value that is JSON already, such as the digits of a long decimal number.
    void WriteRaw(std::string_view json);

    const std::string& Text() const { return _text; }

private:
    struct Level {
        char end;
        bool isEmpty = true;
    };

    void Open(char start, char end);
    void Close(char end);
    void BeforeValue();
    void NextItem();
    void NextLine(std::size_t depth);
    void Check(bool isFine, const char* problem) const;
    void WriteDouble(double value);
    void AppendQuoted(std::string_view text);

    bool _isPretty;
    bool _isChecked;
    bool _hasName = false;
    /// The first one stands for what is outside of all brackets.
    std::vector<Level> _levels{{0}};
    std::string _text;
};
