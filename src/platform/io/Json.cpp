/*
 * Holds JSON as a tree, reads it from text and writes it back. A Json is a handle on a shared Node
 * whose variant stores the value, so a change made in place shows through every handle on that
 * node. Json::Parse pulls tokens from JsonReader, which tracks in _next what the grammar allows
 * and in _isObject which containers are open. JsonWriter appends to one string and keeps a stack
 * of levels for commas, indents and its checks. Misuse and malformed text end in a JsonError.
 */
#include "platform/io/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <limits>
#include <variant>

#include "platform/base/Maths.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace {
/// Members in their order, found by a table of hashes once there are many.
class MemberList {
public:
    const std::vector<Json::Member>& All() const { return _all; }

    // Gives the position in _all, or -1. Up to 11 members are compared one by one; from 12 on the
    // hash table is used, and built on the first search that needs it.
    int Find(std::string_view key) const {
        if (_all.size() < 12) {
            for (std::size_t i = 0; i < _all.size(); ++i) {
                if (_all[i].key == key) return static_cast<int>(i);
            }
            return -1;
        }
        if (_table.empty()) Index();
        // The table's size is a power of two, so the mask wraps the slot around. The search ends
        // because Set and Index keep the table at most half full: there is always a 0 to meet.
        for (std::size_t slot = Hash(key);; ++slot) {
            const std::uint32_t number = _table[slot & (_table.size() - 1)];
            if (number == 0) return -1;
            if (_all[number - 1].key == key) return static_cast<int>(number - 1);
        }
    }
    void Set(std::string_view key, Json value) {
        if (const int found = Find(key); found >= 0) {
            // The old value goes last: it may be what holds the new one.
            std::swap(_all[static_cast<std::size_t>(found)].value, value);
            return;
        }
        // A new key goes to the end, while a known one keeps its place above. The table holds
        // numbers, not pointers, so it survives when the vector moves its storage.
        _all.push_back({std::string(key), std::move(value)});
        if (_table.empty()) return;
        // Past half full the table is dropped, and the next search builds a larger one. With 64
        // slots that happens at the 33rd member, and the new table has 256.
        if (_all.size() * 2 > _table.size()) {
            _table.clear();
        } else {
            Enter(_all.size());
        }
    }
    void RemoveAt(std::size_t index) {
        // Held until the function ends, so that whatever the value owns is destroyed only after
        // the list is in order again.
        const Json kept = std::move(_all[index].value);
        _all.erase(_all.begin() + static_cast<std::ptrdiff_t>(index));
        // Every later member has moved down by one, so the stored numbers no longer fit.
        _table.clear();
    }

private:
    static std::size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }
    void Index() const {
        // At least four slots for each member: 12 to 16 members get 64 slots, 17 get 128.
        std::size_t size = 64;
        while (size < _all.size() * 4) size *= 2;
        _table.assign(size, 0);
        for (std::size_t i = 0; i < _all.size(); ++i) Enter(i + 1);
    }
    // Takes the number from 1, as the table stores it. The key must not be in the table yet, and a
    // free slot must exist.
    void Enter(std::size_t number) const {
        std::size_t slot = Hash(_all[number - 1].key);
        while (_table[slot & (_table.size() - 1)] != 0) ++slot;
        _table[slot & (_table.size() - 1)] = static_cast<std::uint32_t>(number);
    }

    std::vector<Json::Member> _all;
    /// Numbers of members, from 1; 0 is free. Empty until it is needed.
    mutable std::vector<std::uint32_t> _table;
};
}  // namespace

struct Json::Node {
    // In the order of JsonKind.
    std::variant<std::monostate, MemberList, std::vector<Json>, std::string, int, long long, double, bool> value;

    // The alternative's index is the kind, so the variant and JsonKind must change together and in
    // the same order.
    JsonKind Kind() const { return static_cast<JsonKind>(value.index()); }
    MemberList* AsObject() { return std::get_if<MemberList>(&value); }
    std::vector<Json>* AsArray() { return std::get_if<std::vector<Json>>(&value); }
};

template <class T>
Json Json::Of(T value) {
    // Makes a new node each time. T is exactly one of the variant's types, so an int and a long
    // long keep their own kinds.
    Json json;
    json._node = std::make_shared<Node>();
    json._node->value = std::move(value);
    return json;
}
Json::Json(std::string text) { *this = Of(std::move(text)); }
Json Json::OfBoolean(bool value) { return Of(value); }
Json Json::OfInt(int value) { return Of(value); }
Json Json::OfLong(long long value) { return Of(value); }
Json Json::OfDouble(double value) { return Of(value); }
Json Json::None() { return Of(std::monostate()); }
Json Json::Object() { return Of(MemberList()); }
Json Json::Array() { return Of(std::vector<Json>()); }

// Builds the tree without recursion: open holds the containers that have begun but not ended, the
// innermost last. Each value goes into the innermost one as soon as it is read.
Json Json::Parse(std::string_view text, JsonComments comments) {
    JsonReader reader(text, comments);
    Json root;
    std::vector<Json> open;
    std::string name;
    while (reader.Read()) {
        Json value;
        switch (reader.Token()) {
            case JsonToken::PropertyName:
                // Copied, because the reader uses the same buffer for the next text in quotes.
                name = reader.Text();
                continue;
            case JsonToken::ObjectEnd:
            case JsonToken::ArrayEnd:
                open.pop_back();
                continue;
            case JsonToken::ObjectStart:
                value = Object();
                break;
            case JsonToken::ArrayStart:
                value = Array();
                break;
            default:
                value = reader.Value();
        }
        if (open.empty()) {
            root = value;
        } else if (open.back().IsObject()) {
            // A name that occurs twice keeps its first place and takes its last value.
            open.back().Set(name, value);
        } else {
            open.back().Add(value);
        }
        // The container was put into its parent while still empty. This handle shares its node, so
        // what is added through open.back() shows up in the tree.
        if (value.IsObject() || value.IsArray()) open.push_back(std::move(value));
    }
    // Read also returns false when the text stops halfway, so "[1" gets this far without an error
    // and is caught here.
    if (!reader.IsComplete()) reader.Fail(root ? "the text ends too early" : "there is nothing in it");
    return root;
}

JsonKind Json::Kind() const { return _node ? _node->Kind() : JsonKind::None; }

// A missing key, or a node that is no object, gives an empty Json. Look-ups can therefore be
// chained, as in root["a"]["b"], and unlike HoldsKey this changes nothing.
Json Json::operator[](std::string_view key) const {
    const MemberList* members = _node ? _node->AsObject() : nullptr;
    const int found = members ? members->Find(key) : -1;
    return found >= 0 ? members->All()[static_cast<std::size_t>(found)].value : Json();
}

Json Json::operator[](int index) const {
    const std::vector<Json>* elements = _node ? _node->AsArray() : nullptr;
    // For arrays only: an object gives an empty Json here, although Size counts its members.
    return elements && index >= 0 && index < Size() ? (*elements)[static_cast<std::size_t>(index)] : Json();
}

int Json::Size() const {
    if (!_node) return 0;
    if (const MemberList* members = _node->AsObject()) return static_cast<int>(members->All().size());
    if (const std::vector<Json>* elements = _node->AsArray()) return static_cast<int>(elements->size());
    return 0;
}

Json::Range<Json::Member> Json::Members() const {
    // The range gets this handle along with a bare pointer into the vector. Adding or removing
    // members during a walk may move or shift what the pointer refers to.
    return {*this, IsObject() ? _node->AsObject()->All().data() : nullptr, IsObject() ? Size() : 0};
}
Json::Range<Json> Json::Elements() const {
    return {*this, IsArray() ? _node->AsArray()->data() : nullptr, IsArray() ? Size() : 0};
}

std::string Json::AsText(std::string_view otherwise) const {
    // Does not convert: a number gives the fallback here, while ToText turns it into words.
    return std::string(IsText() ? std::get<std::string>(_node->value) : otherwise);
}
bool Json::AsBool(bool otherwise) const { return IsBool() ? std::get<bool>(_node->value) : otherwise; }
int Json::AsInt(int otherwise) const {
    // Doubles are narrowed in one step; whole numbers go through AsLong, which also passes the
    // fallback on.
    return Kind() == JsonKind::Double ? SaturatingCast<int>(AsDouble()) : SaturatingCast<int>(AsLong(otherwise));
}
long long Json::AsLong(long long otherwise) const {
    switch (Kind()) {
        case JsonKind::Int:
            return std::get<int>(_node->value);
        case JsonKind::Long:
            return std::get<long long>(_node->value);
        case JsonKind::Double:
            return SaturatingCast<long long>(std::get<double>(_node->value));
        default:
            return otherwise;
    }
}
double Json::AsDouble(double otherwise) const {
    if (Kind() == JsonKind::Double) return std::get<double>(_node->value);
    // Whole numbers beyond 2^53 may be rounded, as a double cannot hold them all.
    return IsWholeNumber() ? static_cast<double>(AsLong()) : otherwise;
}
float Json::AsFloat(float otherwise) const {
    if (!IsNumber()) return otherwise;
    constexpr double MOST = std::numeric_limits<float>::max();
    const double value = AsDouble();
    // Casting a double outside the range of float is undefined, so 1e300 and infinity become the
    // largest float. NaN has no place in clamp and is passed on as it is.
    return static_cast<float>(std::isnan(value) ? value : std::clamp(value, -MOST, MOST));
}

void Json::Set(std::string_view key, Json value) {
    // HoldsKey is called for what it does: it turns a null node into an empty object and throws
    // for other kinds. A Json without a node only gets false from it, so IsObject has to catch
    // that case.
    if (!HoldsKey(key) && !IsObject()) throw JsonError("JSON: a member was set, but there is no object");
    _node->AsObject()->Set(key, std::move(value));
}

void Json::Add(Json value) {
    // A null turns into an array by itself, so a list can be built without calling Array first.
    // Other kinds throw.
    if (IsNull()) Become(JsonKind::Array);
    if (!IsArray()) throw JsonError("JSON: an element was added, but there is no array");
    _node->AsArray()->push_back(std::move(value));
}

void Json::Remove(std::string_view key) {
    if (!IsObject()) return;
    if (const int found = _node->AsObject()->Find(key); found >= 0)
        _node->AsObject()->RemoveAt(static_cast<std::size_t>(found));
}

void Json::RemoveAt(int index) {
    // Size is 0 for everything but objects and arrays, so whatever is no object below must be an
    // array.
    if (index < 0 || index >= Size()) return;
    if (IsObject()) {
        _node->AsObject()->RemoveAt(static_cast<std::size_t>(index));
    } else {
        std::vector<Json>& elements = *_node->AsArray();
        // Moved out first, so that its contents are destroyed only once the array is whole again.
        const Json kept = std::move(elements[static_cast<std::size_t>(index)]);
        elements.erase(elements.begin() + index);
    }
}

// Changes the node in place, so all handles on it see the new kind. The old contents are dropped
// even when the kind stays the same; the new value is empty, 0 or false.
void Json::Become(JsonKind kind) {
    if (!_node) *this = None();
    // What it held may refer back to this node, so it goes after the change.
    auto old = std::move(_node->value);
    switch (kind) {
        case JsonKind::None:
            _node->value = std::monostate();
            break;
        case JsonKind::Object:
            _node->value = MemberList();
            break;
        case JsonKind::Array:
            _node->value = std::vector<Json>();
            break;
        case JsonKind::String:
            _node->value = std::string();
            break;
        case JsonKind::Int:
            _node->value = 0;
            break;
        case JsonKind::Long:
            _node->value = 0LL;
            break;
        case JsonKind::Double:
            _node->value = 0.0;
            break;
        case JsonKind::Boolean:
            _node->value = false;
            break;
    }
}

bool Json::HoldsKey(std::string_view key) const {
    if (!_node) return false;
    // Although const, this makes a null node an object: asking for a key is enough. Only the
    // handle is const, not the node it points to.
    if (_node->Kind() == JsonKind::None) _node->value = MemberList();
    if (!IsObject())
        throw JsonError(
            fmt::format("JSON: asked for \"{}\" in a node of kind {}, which is no object", key, EnumText(Kind())));
    return _node->AsObject()->Find(key) >= 0;
}

// Meant for reading, not for parsing: booleans come out as "True" and "False", texts without
// quotes, and containers only as their kind in brackets.
std::string Json::ToText() const {
    if (!_node) return {};
    switch (Kind()) {
        case JsonKind::String:
            return AsText();
        case JsonKind::Boolean:
            return AsBool() ? "True" : "False";
        case JsonKind::Int:
        case JsonKind::Long:
            return NumberText::Of(AsLong());
        case JsonKind::Double:
            return NumberText::Of(AsDouble());
        default:
            return "[" + EnumText(Kind()) + "]";
    }
}

std::string Json::ToJson(bool isPretty) const {
    JsonWriter writer(isPretty ? JsonWriter::Layout::PRETTY : JsonWriter::Layout::COMPACT);
    writer.Write(*this);
    return writer.Text();
}

JsonReader::JsonReader(std::string_view text, JsonComments comments) : _all(text), _comments(comments) {
    // Steps over the three bytes of a UTF-8 byte order mark.
    if (_all.starts_with("\xEF\xBB\xBF")) _at = 3;
}

// Moves on by exactly one token. Colons and commas are no tokens: they are taken first and only
// change what may follow. False means the end of the text, not that the document is whole;
// IsComplete tells that.
bool JsonReader::Read() {
    SkipBlanks();
    if (_next == Next::COLON && Take(':')) {
        _next = Next::VALUE;
        SkipBlanks();
    } else if (_next == Next::COMMA_OR_END && Take(',')) {
        // After a comma an end is no longer allowed, so "[1,]" and a trailing comma in an object
        // are refused.
        _next = _isObject.back() ? Next::NAME : Next::VALUE;
        SkipBlanks();
    }
    if (IsAtEnd()) {
        _token = JsonToken::None;
        return false;
    }
    switch (_next) {
        case Next::VALUE_OR_ARRAY_END:
            if (Take(']')) {
                Close(JsonToken::ArrayEnd);
                break;
            }
            [[fallthrough]];
        case Next::VALUE:
            ReadValue();
            break;
        case Next::NAME_OR_OBJECT_END:
            if (Take('}')) {
                Close(JsonToken::ObjectEnd);
                break;
            }
            [[fallthrough]];
        case Next::NAME:
            ReadName();
            break;
        case Next::COLON:
            // Fail always throws, so control does not run on into the next case.
            Fail("expected ':' after the name");
        case Next::COMMA_OR_END:
            // The bracket must fit the innermost container: "[1}" fails.
            if (!Take(_isObject.back() ? '}' : ']'))
                Fail(_isObject.back() ? "expected ',' or '}'" : "expected ',' or ']'");
            Close(_isObject.back() ? JsonToken::ObjectEnd : JsonToken::ArrayEnd);
            break;
        case Next::END:
            Fail("there is more text after the end");
    }
    return true;
}

// The type of each returned expression picks the kind: the cast gives an int, the comparison a
// bool. Names, starts and ends give an empty Json.
Json JsonReader::Value() const {
    switch (_token) {
        case JsonToken::Int:
            return static_cast<int>(_whole);
        case JsonToken::Long:
            return _whole;
        case JsonToken::Boolean:
            return _whole != 0;
        case JsonToken::Double:
            return _double;
        case JsonToken::String:
            return _text;
        case JsonToken::Null:
            return Json::None();
        default:
            return {};
    }
}

void JsonReader::Fail(std::string_view what) const {
    const std::string_view before = _all.substr(0, _at);
    const std::size_t lineStart = before.rfind('\n') + 1;  // npos + 1 is 0
    // Leaves out the continuation bytes of UTF-8, so an accented letter is one column and not two.
    const auto isCharacter = [](char c) { return (c & 0xC0) != 0x80; };
    throw JsonError(fmt::format("JSON, line {}, column {}: {}", std::ranges::count(before, '\n') + 1,
                                std::ranges::count_if(before.substr(lineStart), isCharacter) + 1, what));
}

bool JsonReader::Take(char c) {
    if (IsAtEnd() || _all[_at] != c) return false;
    ++_at;
    return true;
}

void JsonReader::SkipBlanks() {
    for (;;) {
        // When only blanks are left the search gives npos, and min sets _at to the end of the
        // text.
        _at = std::min(_all.find_first_not_of(" \t\r\n", _at), _all.size());
        if (_comments == JsonComments::REFUSED) return;
        const std::string_view rest = _all.substr(_at, 2);
        if (rest == "//") {
            // Stops at the line end, which the next round skips as a blank.
            _at = std::min(_all.find('\n', _at), _all.size());
        } else if (rest == "/*") {
            const std::size_t end = _all.find("*/", _at + 2);
            if (end == std::string_view::npos) Fail("the comment does not end");
            _at = end + 2;
        } else {
            return;
        }
    }
}

void JsonReader::ReadValue() {
    // Read has made sure that a character is left here.
    switch (_all[_at]) {
        case '{':
            // Returns without AfterValue: a container counts as a value only when Close ends it.
            return Open(true);
        case '[':
            return Open(false);
        case '"':
            ReadText();
            _token = JsonToken::String;
            break;
        case 't':
            ReadWord("true", JsonToken::Boolean);
            _whole = 1;
            break;
        case 'f':
            ReadWord("false", JsonToken::Boolean);
            _whole = 0;
            break;
        case 'n':
            ReadWord("null", JsonToken::Null);
            break;
        default:
            // Anything unknown lands here as well, and ReadNumber reports it as "expected a
            // value".
            ReadNumber();
    }
    AfterValue();
}

void JsonReader::ReadName() {
    if (_all[_at] != '"') Fail("expected a name in quotes");
    ReadText();
    _token = JsonToken::PropertyName;
    _next = Next::COLON;
}

// Starts at the opening quote and leaves _at behind the closing one, with the unescaped text in
// _text.
void JsonReader::ReadText() {
    _text.clear();
    ++_at;
    for (;;) {
        // Everything up to the next special character at once.
        const std::size_t start = _at;
        while (!IsAtEnd() && _all[_at] >= 0x20 && _all[_at] != '"' && _all[_at] != '\\') ++_at;
        _text.append(_all, start, _at - start);
        if (IsAtEnd()) Fail("the text in quotes does not end");
        const char c = _all[_at];
        if (c == '"') {
            ++_at;
            return;
        }
        if (c != '\\') {
            // Quotes and backslashes are dealt with by now, so a character that is not negative
            // must be below 0x20, such as a raw line end. Where char is signed, bytes from 0x80 on
            // are negative and are decoded below.
            if (c >= 0) Fail("a text in quotes holds a control character");
            // Damaged bytes must not travel on into names, files and requests.
            Text::Append(_text, Text::Next(_all, _at));
            continue;
        }
        // Checked before the switch reads on, as the backslash may be the last character.
        if (++_at == _all.size()) Fail("the text in quotes does not end");
        switch (_all[_at++]) {
            case '"':
                _text += '"';
                break;
            case '\\':
                _text += '\\';
                break;
            case '/':
                _text += '/';
                break;
            case 'b':
                _text += '\b';
                break;
            case 'f':
                _text += '\f';
                break;
            case 'n':
                _text += '\n';
                break;
            case 'r':
                _text += '\r';
                break;
            case 't':
                _text += '\t';
                break;
            case 'u': {
                char32_t character = ReadHex();
                // Characters beyond FFFF come as two escapes, a high half and a low one.
                if (character >= 0xD800 && character < 0xDC00 && _all.substr(_at, 2) == "\\u") {
                    const std::size_t second = _at;
                    _at += 2;
                    const char32_t low = ReadHex();
                    if (low >= 0xDC00 && low < 0xE000) {
                        // For D83D and DE00: 0x3D shifted by 10 is 0xF400, the low half adds
                        // 0x200, and with 0x10000 that makes 0x1F600.
                        character = 0x10000 + ((character - 0xD800) << 10) + (low - 0xDC00);
                    } else {
                        _at = second;  // half a pair, and a character of its own
                    }
                }
                Text::Append(_text, character);
                break;
            }
            default:
                // Back onto the character itself, so that the error gives its column.
                --_at;
                Fail("unknown character after '\\'");
        }
    }
}

// Needs exactly four digits and leaves _at behind them: "00e9" gives 233.
unsigned JsonReader::ReadHex() {
    unsigned value = 0;
    for (int i = 0; i < 4; ++i, ++_at) {
        // The end of the text reads as NUL, which is no digit, and so fails like any other wrong
        // character.
        const char c = IsAtEnd() ? '\0' : _all[_at];
        // Setting this bit turns 'A' to 'F' into small letters, so one range covers both cases.
        const char letter = static_cast<char>(c | 0x20);
        if (c >= '0' && c <= '9') {
            value = value * 16 + static_cast<unsigned>(c - '0');
        } else if (letter >= 'a' && letter <= 'f') {
            value = value * 16 + static_cast<unsigned>(letter - 'a' + 10);
        } else {
            Fail("expected four hexadecimal digits");
        }
    }
    return value;
}

void JsonReader::ReadNumber() {
    const std::size_t start = _at;
    const auto takeDigits = [&] {
        const std::size_t first = _at;
        while (!IsAtEnd() && _all[_at] >= '0' && _all[_at] <= '9') ++_at;
        return _at > first;
    };
    Take('-');
    // A leading 0 stands alone: in "01" the 1 is left over, and the next Read refuses it. If not
    // even a minus was taken, there was no number at all, hence the two messages.
    if (!Take('0') && !takeDigits()) Fail(_at == start ? "expected a value" : "expected digits");
    bool isDecimal = false;
    if (Take('.')) {
        isDecimal = true;
        if (!takeDigits()) Fail("expected digits after the point");
    }
    if (Take('e') || Take('E')) {
        isDecimal = true;
        if (!Take('+')) Take('-');
        if (!takeDigits()) Fail("expected digits in the exponent");
    }
    const std::string_view number = _all.substr(start, _at - start);
    // A point or an exponent makes a double, even in "1.0" or "1e3". So does a whole number that
    // ToLong cannot give.
    const std::optional<long long> whole = isDecimal ? std::nullopt : NumberText::ToLong(number);
    if (whole) {
        _whole = *whole;
        // The smallest kind that fits: 2147483647 is an Int, 2147483648 a Long.
        _token = SaturatingCast<int>(_whole) == _whole ? JsonToken::Int : JsonToken::Long;
    } else {
        _double = NumberText::ToDouble(number).value_or(0);
        _token = JsonToken::Double;
    }
}

void JsonReader::ReadWord(std::string_view word, JsonToken token) {
    // Compares only as many letters as the word has. In "truex" the x stays behind and fails on
    // the next Read.
    if (_all.substr(_at, word.size()) != word) Fail("expected a value");
    _at += word.size();
    _token = token;
}

void JsonReader::Open(bool isObject) {
    // Checked before the bracket is taken, so the error points at it. The limit also bounds the
    // recursion of JsonWriter for a tree that was parsed.
    if (_isObject.size() == MAX_DEPTH) Fail("the text is nested too deep");
    ++_at;
    _isObject.push_back(isObject);
    _token = isObject ? JsonToken::ObjectStart : JsonToken::ArrayStart;
    _next = isObject ? Next::NAME_OR_OBJECT_END : Next::VALUE_OR_ARRAY_END;
}

void JsonReader::Close(JsonToken token) {
    // The container is left first: it now counts as a finished value of whatever surrounds it.
    _isObject.pop_back();
    _token = token;
    AfterValue();
}

void JsonWriter::Check(bool isFine, const char* problem) const {
    // With checks off, misuse passes silently and the text may be no valid JSON.
    if (_isChecked && !isFine) throw JsonError(problem);
}

void JsonWriter::NextLine(std::size_t depth) {
    if (!_isPretty) return;
    // No line break at the very start, so the text does not begin with an empty line.
    if (!_text.empty()) _text += '\n';
    _text.append(4 * depth, ' ');
}

void JsonWriter::NextItem() {
    if (!_levels.back().isEmpty) _text += ',';
    _levels.back().isEmpty = false;
    // The bottom level stands for the document and is not indented; items of the outermost
    // container get four spaces.
    NextLine(_levels.size() - 1);
}

// Runs before every value, containers included. After a name, the comma and the line break are
// already written, so only elements and the document itself need NextItem.
void JsonWriter::BeforeValue() {
    Check(_hasName || _levels.back().end != '}', "JSON writer: a value in an object needs a name");
    Check(_levels.size() > 1 || _levels.back().isEmpty, "JSON writer: a document is one value");
    if (!_hasName) NextItem();
    _hasName = false;
}

void JsonWriter::WritePropertyName(std::string_view name) {
    Check(_levels.back().end == '}' && !_hasName, "JSON writer: a name has no place here");
    NextItem();
    AppendQuoted(name);
    _text += _isPretty ? " : " : ":";
    _hasName = true;
}

void JsonWriter::Open(char start, char end) {
    // Has to come before the push: the comma belongs to the surrounding level.
    BeforeValue();
    _text += start;
    _levels.push_back({end});
}

void JsonWriter::Close(char end) {
    Check(_levels.back().end == end && !_hasName, "JSON writer: nothing to end here");
    // Read before the level goes, because it decides whether the closing bracket gets a line of
    // its own: empty containers stay "{}" and "[]".
    const bool isEmpty = _levels.back().isEmpty;
    // The bottom level always stays, as the other methods call back() without asking.
    if (_levels.size() > 1) _levels.pop_back();
    if (!isEmpty) NextLine(_levels.size() - 1);
    _text += end;
    _hasName = false;
}

// Only the place is checked, not the contents: the caller must pass one complete JSON value.
void JsonWriter::WriteRaw(std::string_view json) {
    BeforeValue();
    _text += json;
}

void JsonWriter::Write(std::string_view text) {
    BeforeValue();
    AppendQuoted(text);
}

void JsonWriter::WriteDouble(double value) {
    // JSON has no NaN and no infinity: the first becomes null, the second the largest double with
    // its sign.
    if (std::isnan(value)) return WriteNull();
    constexpr double MOST = std::numeric_limits<double>::max();
    std::string text = NumberText::RoundTrip(std::clamp(value, -MOST, MOST));
    // Without a point it would come back as a whole number.
    if (text.find_first_of(".E") == std::string::npos) text += ".0";
    WriteRaw(text);
}

void JsonWriter::AppendQuoted(std::string_view text) {
    _text += '"';
    for (const char c : text) {
        switch (c) {
            case '"':
                _text += "\\\"";
                break;
            case '\\':
                _text += "\\\\";
                break;
            case '\n':
                _text += "\\n";
                break;
            case '\r':
                _text += "\\r";
                break;
            case '\t':
                _text += "\\t";
                break;
            default:
                if (c >= 0 && c < 0x20) {
                    _text += fmt::format("\\u{:04x}", static_cast<int>(c));
                } else {
                    _text += c;
                }
        }
    }
    _text += '"';
}

void JsonWriter::Write(const Json& node) {
    switch (node.Kind()) {
        case JsonKind::None:
            // Also reached by a Json without a node, whose kind is None too.
            return WriteNull();
        case JsonKind::Object:
            WriteObjectStart();
            for (const auto& [name, value] : node.Members()) {
                WritePropertyName(name);
                // Calls itself for nested nodes, so a container that holds itself would never come
                // to an end.
                Write(value);
            }
            return WriteObjectEnd();
        case JsonKind::Array:
            WriteArrayStart();
            for (const Json& element : node.Elements()) Write(element);
            return WriteArrayEnd();
        case JsonKind::String:
            return Write(node.AsText());
        case JsonKind::Int:
        case JsonKind::Long:
            // Both kinds are written from a long long; the text does not show which it was, and
            // the reader chooses again by size.
            return Write(node.AsLong());
        case JsonKind::Double:
            return Write(node.AsDouble());
        case JsonKind::Boolean:
            return Write(node.AsBool());
    }
}
