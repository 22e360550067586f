#include "services/purchasing/PurchaseSaveData.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <stdexcept>

#include "persistence/BasicEncryption.h"
#include "platform/base/Log.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"

namespace TovixEngine::Purchasing {

PurchaseSaveData::PurchaseSaveData(std::string_view keyOverride, std::string_view encryptionKeyOverride)
    : _devicePrefsKey(keyOverride.empty() ? DEVICE_PREFS_KEY_DEFAULT : keyOverride),
      _devicePrefsEncryptionKey(encryptionKeyOverride.empty() ? DEVICE_PREFS_ENCRYPTION_KEY_DEFAULT
                                                              : encryptionKeyOverride),
      _changeJobs([this] { Save(); }) {
    if (!BasicEncryption::IsEncryptionKeyValid(_devicePrefsEncryptionKey))
        throw std::invalid_argument("The encryption key is invalid");
}

void PurchaseSaveData::Load() {
    _purchasedProducts.clear();
    const std::string stored = Preferences::GetText(_devicePrefsKey);
    if (stored.empty()) return;
    try {
        const std::string ids = DecryptString(stored);
        for (const std::string_view id : Text::Split(ids, ',')) {
            if (!id.empty()) _purchasedProducts.emplace_back(id);
        }
    } catch (const std::runtime_error& error) {
        Log::Error(fmt::format("[PurchaseSaveData] Load: The record cannot be read: {}", error.what()));
    }
}

void PurchaseSaveData::Write() const {
    Preferences::SetText(_devicePrefsKey, EncryptString(fmt::to_string(fmt::join(_purchasedProducts, ","))));
}

void PurchaseSaveData::Save() const {
    Write();
    Preferences::Flush();
}

void PurchaseSaveData::SetProductPurchased(const std::string& storeProductId, bool isPurchased) {
    if (IsProductPurchased(storeProductId) == isPurchased) return;
    BeginChange();
    if (isPurchased) {
        _purchasedProducts.push_back(storeProductId);
    } else {
        std::erase(_purchasedProducts, storeProductId);
    }
    EndChange();
}

bool PurchaseSaveData::IsProductPurchased(std::string_view storeProductId) const {
    return std::ranges::find(_purchasedProducts, storeProductId) != _purchasedProducts.end();
}

std::string PurchaseSaveData::EncryptString(std::string_view text) const {
    return BasicEncryption::EncryptImmediateFast(text, _devicePrefsEncryptionKey);
}

std::string PurchaseSaveData::DecryptString(std::string_view text) const {
    return BasicEncryption::DecryptImmediateFast(text, _devicePrefsEncryptionKey);
}

}  // namespace TovixEngine::Purchasing
