#include "online/FormDataEntry.h"

#include <utility>

#include "platform/base/Log.h"

FormDataEntry::FormDataEntry(std::string key, const std::optional<std::string>& value, bool doEncrypt)
    : key(std::move(key)), value(value.value_or("")), doEncrypt(doEncrypt) {
    if (!value) Log::Error("FormDataEntry created with NULL value. Key [" + this->key + "]");
}
