#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "online/FormDataEntry.h"
#include "platform/object/Callback.h"

class DownloadRequest;

/// Scrambles the marked fields of a form. Like the scrambler itself, it only keeps off casual eyes.
class FormDataEncryption {
public:
    /// Scrambles the request's form in place, field by field, long texts over several frames. It starts at once and
    /// need not be kept. A marked field without a name is an error line, and the callback never comes then.
    FormDataEncryption(std::shared_ptr<DownloadRequest> request, Callback<DownloadRequest&> onComplete);

    /// In one call; an empty alphabet is the default one. With a single key, all marked fields are packed into one
    /// field of that name at the end; their own names must hold neither "&" nor "=" then.
    static void EncryptImmediate(std::vector<FormDataEntry>& formData, std::string_view encryptionKeyOverride = {},
                                 const std::string& singleEncryptedEntryKey = {});
    /// Throws std::runtime_error for what is no such scramble, and leaves the form as it was.
    static void DecryptImmediate(std::vector<FormDataEntry>& formData, std::string_view encryptionKeyOverride = {},
                                 const std::string& singleEncryptedEntryKey = {});

private:
    using Step = void (FormDataEncryption::*)(std::string);

    void ScrambleNextKey();
    /// Stores the scrambled key, and goes on to its value.
    void modifyValue(std::string modifiedKey);
    /// Stores the scrambled value, and goes on to the next key.
    void modifyKey(std::string modifiedValue);
    void Scramble(const std::string& text, Step next);
    FormDataEntry& CurrentEntry() const;

    std::shared_ptr<DownloadRequest> request;
    Callback<DownloadRequest&> _onComplete;
    int _changeIndex = -1;
};
