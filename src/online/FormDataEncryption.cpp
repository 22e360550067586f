#include "online/FormDataEncryption.h"

#include <algorithm>
#include <utility>

#include "online/DownloadRequest.h"
#include "persistence/BasicEncryption.h"
#include "persistence/SimpleDataSerializer.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"

namespace {
using FormFields = std::vector<FormDataEntry>;

FormFields WithMarkedFieldsChanged(FormFields fields, std::string (*change)(std::string_view, std::string_view),
                                   std::string_view alphabet) {
    for (FormDataEntry& field : fields) {
        if (!field.doEncrypt) continue;
        field.key = change(field.key, alphabet);
        field.value = change(field.value, alphabet);
    }
    return fields;
}

/// "a=1&b=2&"
std::string PackMarkedFields(const FormFields& fields) {
    std::string packed;
    for (const FormDataEntry& field : fields) {
        if (field.doEncrypt) packed += field.key + "=" + Text::UrlEscape(field.value) + "&";
    }
    return packed;
}

FormFields UnpackFields(std::string_view packed) {
    static const SimpleDataSerializer _queryStringParser('&', '=', "");
    if (packed.ends_with('&')) packed.remove_suffix(1);
    FormFields fields;
    if (packed.empty()) return fields;
    _queryStringParser.DeserializePairs(packed, nullptr, [&](int, std::string key, std::optional<std::string> value) {
        fields.emplace_back(std::move(key), Text::UrlUnescape(value.value_or("")), true);
    });
    return fields;
}
}  // namespace

void FormDataEncryption::EncryptImmediate(FormFields& formData, std::string_view encryptionKeyOverride,
                                          const std::string& singleEncryptedEntryKey) {
    if (singleEncryptedEntryKey.empty()) {
        formData = WithMarkedFieldsChanged(formData, &BasicEncryption::EncryptImmediateFast, encryptionKeyOverride);
        return;
    }
    const std::string packed = PackMarkedFields(formData);
    if (packed.empty()) return;
    FormDataEntry single(singleEncryptedEntryKey, BasicEncryption::EncryptImmediateFast(packed, encryptionKeyOverride),
                         true);
    std::erase_if(formData, [](const FormDataEntry& field) { return field.doEncrypt; });
    formData.push_back(std::move(single));
}

void FormDataEncryption::DecryptImmediate(FormFields& formData, std::string_view encryptionKeyOverride,
                                          const std::string& singleEncryptedEntryKey) {
    if (singleEncryptedEntryKey.empty()) {
        formData = WithMarkedFieldsChanged(formData, &BasicEncryption::DecryptImmediateFast, encryptionKeyOverride);
        return;
    }
    const auto single = std::ranges::find(formData, singleEncryptedEntryKey, &FormDataEntry::key);
    if (single == formData.end()) return;
    const FormFields fields = UnpackFields(BasicEncryption::DecryptImmediateFast(single->value, encryptionKeyOverride));
    formData.erase(single);
    formData.insert(formData.end(), fields.begin(), fields.end());
}

// ---- field by field

FormDataEncryption::FormDataEncryption(std::shared_ptr<DownloadRequest> request, Callback<DownloadRequest&> onComplete)
    : request(std::move(request)), _onComplete(std::move(onComplete)) {
    ScrambleNextKey();
}

FormDataEntry& FormDataEncryption::CurrentEntry() const { return request->formData.at(_changeIndex); }

void FormDataEncryption::ScrambleNextKey() {
    while (++_changeIndex < std::ssize(request->formData)) {
        if (CurrentEntry().doEncrypt) return Scramble(CurrentEntry().key, &FormDataEncryption::modifyValue);
    }
    _onComplete(*request);
}

void FormDataEncryption::modifyValue(std::string modifiedKey) {
    if (modifiedKey.empty()) return Log::Error("Uh oh. Encryption failed!");
    CurrentEntry().key = std::move(modifiedKey);
    Scramble(CurrentEntry().value, &FormDataEncryption::modifyKey);
}

void FormDataEncryption::modifyKey(std::string modifiedValue) {
    CurrentEntry().value = std::move(modifiedValue);
    ScrambleNextKey();
}

void FormDataEncryption::Scramble(const std::string& text, Step next) {
    const Ref<BasicEncryption> scrambler = BasicEncryption::Instance();
    // A busy scrambler would hand the plain text back, and that would be sent.
    if (std::ssize(Text::ToUtf16(text)) <= BasicEncryption::CHARACTER_THRESHOLD || scrambler->IsBusy())
        return (this->*next)(scrambler->encryptImmediate(text));
    scrambler->encrypt(text,
                       BasicEncryption::ReturnFunction::Unowned(
                           [chain = *this, next](std::string result) mutable { (chain.*next)(std::move(result)); }));
}
