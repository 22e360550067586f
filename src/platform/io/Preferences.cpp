#include "platform/io/Preferences.h"

#include <bit>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/io/PreferencesText.h"

namespace {
class Store {
public:
    Store() { Load(); }

    const PreferenceMap& All() const { return _entries; }

    template <class Value>
    Value Get(std::string_view key, Value otherwise) const {
        const auto entry = _entries.find(key);
        const Value* value = entry == _entries.end() ? nullptr : std::get_if<Value>(&entry->second);
        return value ? *value : std::move(otherwise);
    }

    void Set(std::string_view key, Preference value) {
        const auto entry = _entries.find(key);
        if (entry != _entries.end() && IsSame(entry->second, value)) return;
        if (entry != _entries.end()) {
            entry->second = std::move(value);
        } else {
            _entries.emplace(key, std::move(value));
        }
        _hasChanged = true;
    }

    void Delete(std::string_view key) {
        const auto entry = _entries.find(key);
        if (entry == _entries.end()) return;
        _entries.erase(entry);
        _hasChanged = true;
    }

    void DeleteAll() {
        _hasChanged = _hasChanged || !_entries.empty();
        _entries.clear();
    }

    bool Flush() {
        if (!_hasChanged) return true;
        if (_isDamaged && !KeepAside()) {
            Log::Error("The damaged preferences cannot be kept aside, so the new ones are not written", _file.string());
            return false;
        }
        if (!Files::Write(_file, PreferencesText::Write(_entries))) {
            Log::Error("The preferences cannot be written", _file.string());
            return false;
        }
        _hasChanged = false;
        return true;
    }

private:
    static bool IsSame(const Preference& a, const Preference& b) {
        const float* x = std::get_if<float>(&a);
        const float* y = std::get_if<float>(&b);
        return x && y ? std::bit_cast<std::uint32_t>(*x) == std::bit_cast<std::uint32_t>(*y) : a == b;
    }

    void Load() {
        if (!Files::Exists(_file)) return;
        const auto text = Files::Read(_file);
        if (text && PreferencesText::Read(*text, _entries)) return;
        _isDamaged = true;
        if (!KeepAside()) {
            Log::Error(fmt::format("The preferences are damaged; {} entries can be read", _entries.size()),
                       _file.string());
            return;
        }
        Log::Error(fmt::format("The preferences are damaged; {} entries can be read, and the file is kept as {}",
                               _entries.size(), _aside.filename().string()),
                   _file.string());
        // Otherwise every start until the next flush would keep a copy of its own.
        _hasChanged = true;
        Flush();
    }

    /// Copies where it can: the file keeps its name until the entries read from it have replaced it.
    bool KeepAside() {
        int number = 1;
        do {
            _aside = _file;
            _aside.replace_extension(fmt::format("damaged-{}.txt", number++));
        } while (Files::Exists(_aside));
        std::error_code error;
        if (const auto text = Files::Read(_file)) {
            if (!Files::Write(_aside, *text)) return false;
        } else {
            std::filesystem::rename(_file, _aside, error);
        }
        _isDamaged = static_cast<bool>(error);
        return !_isDamaged;
    }

    const Files::Path _file = Files::PersistentFolder() / "preferences.txt";
    Files::Path _aside;
    PreferenceMap _entries;
    bool _hasChanged = false;
    /// The file holds something that was not read and is not yet kept elsewhere.
    bool _isDamaged = false;
};
PerRun<Store> store;
}  // namespace

bool Preferences::HasKey(std::string_view key) { return store->All().contains(key); }

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t otherwise) { return store->Get(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) { return store->Get(key, otherwise); }
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    return store->Get(key, std::string(otherwise));
}

void Preferences::SetInt(std::string_view key, std::int32_t value) { store->Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { store->Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) { store->Set(key, std::string(value)); }

void Preferences::DeleteKey(std::string_view key) { store->Delete(key); }
void Preferences::DeleteAll() { store->DeleteAll(); }

bool Preferences::Flush() { return store->Flush(); }
