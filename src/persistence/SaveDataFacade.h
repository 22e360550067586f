#pragma once

#include <map>
#include <memory>
#include <optional>

#include "persistence/SaveDataGroup.h"
#include "platform/base/PerRun.h"
#include "platform/object/Ref.h"

class TovixDebugMenu;

namespace TovixEngine::SaveData {

class ISaveDataFacadeSettings;

/// Everything that is saved: one group for the game, and numbered ones for players who share the device.
class SaveDataFacade {
public:
    /// Which new groups take: the device's preferences, unless another one is given here or by the settings.
    static std::shared_ptr<ISaveDataBackend> _pDefaultBackend();
    static void _pDefaultBackend(std::shared_ptr<ISaveDataBackend> backend);
    /// Where a debug page of the saved data can be kept. The game has none.
    static inline PerRun<std::shared_ptr<TovixDebugMenu>> _pDebugMenu;
    /// Moves the game's group alone.
    static void SetBackend(std::shared_ptr<ISaveDataBackend> backend) { Global().SetBackend(std::move(backend)); }

    // The game's group.

    static bool HasKey(std::string_view key) { return Global().HasKey(key); }

    static bool GetBool(std::string_view key, bool otherwise) { return Global().GetBool(key, otherwise); }
    static int GetInt(std::string_view key, int otherwise) { return Global().GetInt(key, otherwise); }
    static long long GetLong(std::string_view key, long long otherwise) { return Global().GetLong(key, otherwise); }
    static float GetFloat(std::string_view key, float otherwise) { return Global().GetFloat(key, otherwise); }
    static double GetDouble(std::string_view key, double otherwise) { return Global().GetDouble(key, otherwise); }
    static std::string GetString(std::string_view key, std::string_view otherwise) {
        return Global().GetString(key, otherwise);
    }
    static DateTime GetDateTime(std::string_view key, DateTime otherwise) {
        return Global().GetDateTime(key, otherwise);
    }

    static void SetBool(std::string_view key, bool value) { Global().SetBool(key, value); }
    static void SetInt(std::string_view key, int value) { Global().SetInt(key, value); }
    static void SetLong(std::string_view key, long long value) { Global().SetLong(key, value); }
    static void SetFloat(std::string_view key, float value) { Global().SetFloat(key, value); }
    static void SetDouble(std::string_view key, double value) { Global().SetDouble(key, value); }
    static void SetString(std::string_view key, std::string_view value) { Global().SetString(key, value); }
    static void SetDateTime(std::string_view key, DateTime value) { Global().SetDateTime(key, value); }

    static void DeleteKey(std::string_view key) { Global().DeleteKey(key); }
    static void DeleteAll() { Global().DeleteAll(); }
    static bool Save() { return Global().Save(); }
    static Event<>& _pOnPreSave() { return Global()._OnPreSave; }

    // Players. With the first question about them slot 0 is made and becomes the active one.

    /// The active slot's group; none when there is no such slot.
    static std::shared_ptr<SaveDataGroup> _pUserData();
    /// -1 is none.
    static int _pActiveUserDataSlotIdx() { return _userData->_activeUserDataSlotIdx; }
    static void _pActiveUserDataSlotIdx(int slotIdx) { SetActiveUserDataSlot(slotIdx); }
    static void SetActiveUserDataSlot(int slotIdx);
    static void AddUserDataSlot(int slotIdx);
    /// Forgets the slot. What is saved there stays, and comes back when the slot is added again.
    static void RemoveUserDataSlot(int slotIdx);
    static void ClearUserDataSlot(int slotIdx) { RemoveUserDataSlot(slotIdx); }
    static bool HasUserDataInSlot(int slotIdx);

private:
    struct UserData {
        std::optional<std::map<int, std::shared_ptr<SaveDataGroup>>> _userDataSlots;
        int _activeUserDataSlotIdx = -1;
    };

    static Ref<ISaveDataFacadeSettings> LoadSettings();
    static void SetDefaultBackend();
    static void InitGlobalData();
    static SaveDataGroup& Global();
    static void CheckInitUserData();

    static inline PerRun<std::shared_ptr<ISaveDataBackend>> _defaultBackend;
    static inline PerRun<std::unique_ptr<SaveDataGroup>> _globalData;
    static inline PerRun<UserData> _userData;
};

}  // namespace TovixEngine::SaveData
