#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "persistence/SaveDataFacade.h"

/// What the game saves, by key. The type of the value decides how it is kept: text, bool, int, float, double (to 15
/// significant digits), long long, or a moment (to the second).
///
///     SaveManager::SaveField("DAYS_OPEN", 12);
///     const int days = SaveManager::LoadField<int>("DAYS_OPEN");
class SaveManager {
    using Facade = TovixEngine::SaveData::SaveDataFacade;

    template <class T>
    static constexpr bool IS_LONG = std::signed_integral<T> && sizeof(T) == sizeof(long long);
    template <class T>
    static constexpr bool IS_SAVED =
        std::same_as<T, std::string> || std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, float> ||
        std::same_as<T, double> || IS_LONG<T> || std::same_as<T, DateTime>;

public:
    /// Raised after all data was deleted: nothing may write the old values back from then on.
    static inline PerRun<Event<>> _OnDeleteSave;

    /// A value lasts from the next SaveAll or pause on, or at once when forced.
    template <class T>
    requires IS_SAVED<T>
    static void SaveField(std::string_view key, const T& field, bool isForceSave = false) {
        if constexpr (std::same_as<T, std::string>) {
            Facade::SetString(key, field);
        } else if constexpr (std::same_as<T, bool>) {
            Facade::SetBool(key, field);
        } else if constexpr (std::same_as<T, int>) {
            Facade::SetInt(key, field);
        } else if constexpr (std::same_as<T, float>) {
            Facade::SetFloat(key, field);
        } else if constexpr (std::same_as<T, double>) {
            Facade::SetDouble(key, field);
        } else if constexpr (std::same_as<T, DateTime>) {
            Facade::SetDateTime(key, field);
        } else {
            Facade::SetLong(key, field);
        }
        if (isForceSave) SaveAll();
    }
    static void SaveField(std::string_view key, const char* field, bool isForceSave = false) {
        SaveField(key, std::string(field), isForceSave);
    }

    /// Zero, false or an empty text for what is missing or cannot be read; for a moment, the present one.
    template <class T>
    requires IS_SAVED<T>
    static T LoadField(std::string_view key) {
        if constexpr (std::same_as<T, std::string>) {
            return Facade::GetString(key, "");
        } else if constexpr (std::same_as<T, bool>) {
            return Facade::GetBool(key, false);
        } else if constexpr (std::same_as<T, int>) {
            return Facade::GetInt(key, 0);
        } else if constexpr (std::same_as<T, float>) {
            return Facade::GetFloat(key, 0);
        } else if constexpr (std::same_as<T, double>) {
            return Facade::GetDouble(key, 0);
        } else if constexpr (std::same_as<T, DateTime>) {
            return Facade::GetDateTime(key, DateTime::Now());
        } else {
            return Facade::GetLong(key, 0);
        }
    }

    static bool HasKey(std::string_view key) { return Facade::HasKey(key); }
    static void DeleteKey(std::string_view key) { Facade::DeleteKey(key); }
    /// False when the disk refused: the values then wait for the next time.
    static bool SaveAll() { return Facade::Save(); }
    /// Everything that was saved through here. Preferences that others keep by themselves stay.
    static void DeleteAllData();
};
