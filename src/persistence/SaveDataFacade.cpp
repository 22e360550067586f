#include "persistence/SaveDataFacade.h"

#include <algorithm>

#include "persistence/ISaveDataFacadeSettings.h"
#include "persistence/SaveDataBackend_DevicePrefs.h"
#include "platform/scene/Resources.h"

namespace TovixEngine::SaveData {

Ref<ISaveDataFacadeSettings> SaveDataFacade::LoadSettings() {
    const Ref<DataAsset> asset = Resources::AnyAsset("SaveDataFacadeSettings");
    return asset ? Resources::CloneAny(*asset).As<ISaveDataFacadeSettings>() : nullptr;
}

void SaveDataFacade::SetDefaultBackend() {
    if (const Ref<ISaveDataFacadeSettings> settings = LoadSettings()) _defaultBackend = settings->_pDefaultBackend();
    if (!*_defaultBackend) _defaultBackend = std::make_shared<SaveDataBackend_DevicePrefs>();
}

std::shared_ptr<ISaveDataBackend> SaveDataFacade::_pDefaultBackend() {
    if (!*_defaultBackend) SetDefaultBackend();
    return *_defaultBackend;
}
void SaveDataFacade::_pDefaultBackend(std::shared_ptr<ISaveDataBackend> backend) {
    _defaultBackend = std::move(backend);
}

void SaveDataFacade::InitGlobalData() { _globalData = std::make_unique<SaveDataGroup>("global", false); }

SaveDataGroup& SaveDataFacade::Global() {
    if (!*_globalData) InitGlobalData();
    return **_globalData;
}

void SaveDataFacade::CheckInitUserData() {
    if (_userData->_userDataSlots) return;
    _userData->_userDataSlots.emplace();
    AddUserDataSlot(0);
    _userData->_activeUserDataSlotIdx = 0;
}

std::shared_ptr<SaveDataGroup> SaveDataFacade::_pUserData() {
    CheckInitUserData();
    const auto& slots = *_userData->_userDataSlots;
    const auto slot = slots.find(_userData->_activeUserDataSlotIdx);
    return slot == slots.end() ? nullptr : slot->second;
}

void SaveDataFacade::SetActiveUserDataSlot(int slotIdx) {
    if (slotIdx == _userData->_activeUserDataSlotIdx) return;
    if (slotIdx >= 0) AddUserDataSlot(slotIdx);
    _userData->_activeUserDataSlotIdx = std::max(slotIdx, -1);
}

void SaveDataFacade::AddUserDataSlot(int slotIdx) {
    CheckInitUserData();
    auto& slot = (*_userData->_userDataSlots)[slotIdx];
    if (!slot) slot = std::make_shared<SaveDataGroup>("user" + std::to_string(slotIdx), true);
}

void SaveDataFacade::RemoveUserDataSlot(int slotIdx) {
    if (_userData->_userDataSlots) _userData->_userDataSlots->erase(slotIdx);
}

bool SaveDataFacade::HasUserDataInSlot(int slotIdx) {
    return _userData->_userDataSlots && _userData->_userDataSlots->contains(slotIdx);
}

}  // namespace TovixEngine::SaveData
