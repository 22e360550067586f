#include "persistence/BasicEncryption.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <utility>

#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/io/Text.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(BasicEncryption)

namespace {
// Changing either makes every stored scramble unreadable.
constexpr std::string_view keyDefault = "qhzmtkbxwdrnfvcp";
constexpr unsigned OFFSET = 173;

constexpr std::string_view bases = "0123456789ABCDEF";
constexpr std::size_t DIGITS_PER_CHARACTER = 4;

/// Four passes over a text, each a number of small steps, so that they can be done at once or over many frames.
class Work {
public:
    static constexpr int PASSES = 4;

    void EndPass() {
        _from = std::exchange(_to, {});
        _to.reserve(_from.size() * 4 / 3 + 1);
    }

protected:
    std::string _from, _to;
};

class Scramble : public Work {
    enum Pass { TO_DIGITS, ADD_FILLERS, REVERSE, TO_LETTERS };

public:
    Scramble(std::string_view text, std::string_view alphabet)
        : _text(Text::ToUtf16(text)),
          _alphabet(alphabet),
          _random(static_cast<std::uint64_t>(std::chrono::steady_clock::now().time_since_epoch().count())) {
        _to.reserve(_text.size() * DIGITS_PER_CHARACTER);
    }

    std::size_t Size(int pass) const { return pass == TO_DIGITS ? _text.size() : _from.size(); }
    static std::size_t StepLength(int) { return 1; }
    void Step(int pass, std::size_t i) {
        switch (pass) {
            case TO_DIGITS:
                _to += GetEncryptedHexString(i);
                break;
            case ADD_FILLERS:
                if (i % 3 == 2) _to += bases[static_cast<std::size_t>(_random.Below(16))];
                _to += _from[i];
                break;
            case REVERSE:
                _to += _from[_from.size() - 1 - i];
                break;
            case TO_LETTERS:
                _to += _alphabet.at(bases.find(_from[i]));
        }
    }
    std::string Result() { return std::move(_from); }

private:
    /// The digits of a character, counted from the end. The sum wraps at 16 bits, and back again on the way back.
    std::string GetEncryptedHexString(std::size_t idx) const {
        return fmt::format("{:04X}", (_text[_text.size() - 1 - idx] + idx + OFFSET) & 0xFFFF);
    }

    std::u16string _text;
    std::string _alphabet;
    RandomGenerator _random;
};

class Unscramble : public Work {
    enum Pass { TO_DIGITS, REVERSE, DROP_FILLERS, TO_CHARACTERS };

public:
    Unscramble(std::string_view text, std::string_view alphabet, bool keepsOthers)
        : _alphabet(alphabet), _keepsOthers(keepsOthers) {
        _from = text;
    }

    std::size_t Size(int) const { return _from.size(); }
    static std::size_t StepLength(int pass) { return pass == TO_CHARACTERS ? DIGITS_PER_CHARACTER : 1; }
    void Step(int pass, std::size_t i) {
        switch (pass) {
            case TO_DIGITS:
                if (const std::size_t digit = _alphabet.find(_from[i]); digit < bases.size()) {
                    _to += bases[digit];
                } else if (_keepsOthers) {
                    _to += _from[i];
                }
                break;
            case REVERSE:
                _to += _from[_from.size() - 1 - i];
                break;
            case DROP_FILLERS:
                if (i % 4 != 2) _to += _from[i];
                break;
            case TO_CHARACTERS:
                _text += GetDecryptedHexString(i);
        }
    }
    std::string Result() {
        std::ranges::reverse(_text);
        return Text::FromUtf16(_text);
    }

private:
    /// The character whose digits begin there.
    char16_t GetDecryptedHexString(std::size_t start) const {
        unsigned code = 0;
        for (std::size_t i = start; i < start + DIGITS_PER_CHARACTER; ++i) {
            const char c = i < _from.size() ? _from[i] : '\0';
            const std::size_t digit = bases.find(c >= 'a' && c <= 'f' ? static_cast<char>(c - 'a' + 'A') : c);
            if (digit == std::string_view::npos) throw std::runtime_error("[BasicEncryption] The text is no scramble");
            code = code * 16 + static_cast<unsigned>(digit);
        }
        return static_cast<char16_t>(code - static_cast<unsigned>(start / DIGITS_PER_CHARACTER) - OFFSET);
    }

    std::string _alphabet;
    bool _keepsOthers;
    std::u16string _text;
};

template <class Work>
std::string RunAtOnce(Work work) {
    for (int pass = 0; pass < Work::PASSES; ++pass) {
        const std::size_t size = work.Size(pass);
        for (std::size_t i = 0; i < size; i += work.StepLength(pass)) work.Step(pass, i);
        work.EndPass();
    }
    return work.Result();
}

std::string_view AlphabetOr(std::string_view keyOverride) { return keyOverride.empty() ? keyDefault : keyOverride; }
}  // namespace

Ref<BasicEncryption> BasicEncryption::Instance() {
    if (!*instance) {
        SceneObject& object = SceneObject::Make("BasicEncryption");
        ObjectRegistry::KeepForever(object);
        instance = Ref<BasicEncryption>(object.Add<BasicEncryption>());
    }
    return instance;
}

std::string BasicEncryption::EncryptImmediateFast(std::string_view input, std::string_view keyOverride) {
    return RunAtOnce(Scramble(input, AlphabetOr(keyOverride)));
}

std::string BasicEncryption::DecryptImmediateFast(std::string_view input, std::string_view keyOverride) {
    return RunAtOnce(Unscramble(input, AlphabetOr(keyOverride), true));
}

bool BasicEncryption::IsEncryptionKeyValid(std::string_view key) {
    std::string sorted(key);
    std::ranges::sort(sorted);
    return key.size() == bases.size() && sorted.front() >= 'a' && sorted.back() <= 'z' &&
           std::ranges::adjacent_find(sorted) == sorted.end();
}

void BasicEncryption::encrypt(std::string input, ReturnFunction callback) {
    if (Begin("encrypt", input, returnOnEncryptionComplete, std::move(callback)))
        StartRoutine(Encrypt(std::move(input)));
}

void BasicEncryption::decrypt(std::string input, ReturnFunction callback) {
    if (Begin("decrypt", input, returnOnDecryptionComplete, std::move(callback)))
        StartRoutine(Decrypt(std::move(input)));
}

bool BasicEncryption::Begin(std::string_view what, const std::string& input, ReturnFunction& complete,
                            ReturnFunction callback) {
    if (_isBusy) {
        Log::Error(fmt::format("[BasicEncryption] Can not {} because busy!", what));
        callback(input);
        return false;
    }
    _isBusy = true;
    complete = ReturnFunction::Unowned([this, callback = std::move(callback)](std::string result) {
        _isBusy = false;
        callback(std::move(result));
    });
    return true;
}

// The callback may begin the next text, which replaces the stored one: a copy makes the call.
void BasicEncryption::encrpytionComplete(std::string returnString) {
    const ReturnFunction callback = returnOnEncryptionComplete;
    callback(std::move(returnString));
}
void BasicEncryption::decrpytionComplete(std::string returnString) {
    const ReturnFunction callback = returnOnDecryptionComplete;
    callback(std::move(returnString));
}

Routine BasicEncryption::Encrypt(std::string input) {
    return Run(Scramble(input, keyDefault), &BasicEncryption::encrpytionComplete);
}
Routine BasicEncryption::Decrypt(std::string input) {
    return Run(Unscramble(input, keyDefault, false), &BasicEncryption::decrpytionComplete);
}

template <class Work>
Routine BasicEncryption::Run(Work work, Completion complete) {
    std::string result;
    try {
        for (int pass = 0; pass < Work::PASSES; ++pass) {
            const std::size_t size = work.Size(pass);
            for (std::size_t i = 0; i < size; i += work.StepLength(pass)) {
                work.Step(pass, i);
                if (i % CHARACTER_THRESHOLD == 0) co_await NextFrame();
            }
            work.EndPass();
        }
        result = work.Result();
    } catch (const std::runtime_error& problem) {
        // Left to the frame loop, it would keep this busy for ever and its caller waiting.
        Log::Error(problem.what());
    }
    (this->*complete)(std::move(result));
}
