#pragma once

#include <string>
#include <string_view>

#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

/// Turns a text into letters of a 16-letter alphabet, and back. It keeps a saved text from casual eyes and hands; it is
/// no protection against anyone who means it. Random letters in between make every scramble of a text look different.
class BasicEncryption final : public Component {
public:
    /// Gets the result, or an empty text when there was nothing to unscramble in the input.
    using ReturnFunction = Callback<std::string>;

    /// How many steps are done in one frame; longer texts are better done over several.
    static constexpr int CHARACTER_THRESHOLD = 200;

    /// The shared one, made when first asked for. It survives scene changes.
    static Ref<BasicEncryption> Instance();

    /// In one call. Another alphabet than the default one must pass IsEncryptionKeyValid first.
    static std::string EncryptImmediateFast(std::string_view input, std::string_view keyOverride = {});
    /// Throws std::runtime_error for what is no scramble. A scramble of another alphabet may also give a wrong text.
    static std::string DecryptImmediateFast(std::string_view input, std::string_view keyOverride = {});
    /// 16 different letters from a to z.
    static bool IsEncryptionKeyValid(std::string_view key);
    std::string encryptImmediate(std::string_view input) const { return EncryptImmediateFast(input); }

    /// Over several frames, one text at a time: while another one is at work, that is an error line, and the callback
    /// gets its own input back at once.
    void encrypt(std::string input, ReturnFunction returnOnEncryptionComplete);
    void decrypt(std::string input, ReturnFunction returnOnDecryptionComplete);
    bool IsBusy() const { return _isBusy; }
    void encrpytionComplete(std::string returnString);
    void decrpytionComplete(std::string returnString);

private:
    using Completion = void (BasicEncryption::*)(std::string);

    bool Begin(std::string_view what, const std::string& input, ReturnFunction& complete, ReturnFunction callback);
    Routine Encrypt(std::string input);
    Routine Decrypt(std::string input);
    template <class Work>
    Routine Run(Work work, Completion complete);

    static inline PerRun<Ref<BasicEncryption>> instance;

    ReturnFunction returnOnEncryptionComplete;
    ReturnFunction returnOnDecryptionComplete;
    bool _isBusy = false;

    FIELDS(Component)
};
