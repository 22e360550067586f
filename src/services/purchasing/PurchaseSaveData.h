#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/jobs/JobCounter.h"

namespace TovixEngine::Purchasing {

/// The store's ids of what the player owns, scrambled in one preference. Every change is saved at once, or together
/// with others when the outermost bracket closes.
class PurchaseSaveData {
public:
    static constexpr std::string_view DEVICE_PREFS_KEY_DEFAULT = "Purchases";
    /// Another alphabet makes the records of all players unreadable.
    static constexpr std::string_view DEVICE_PREFS_ENCRYPTION_KEY_DEFAULT = "mqhzcevkwtbrjxpa";

    /// Throws std::invalid_argument for an alphabet that the scrambler cannot use.
    explicit PurchaseSaveData(std::string_view keyOverride = {}, std::string_view encryptionKeyOverride = {});
    PurchaseSaveData(const PurchaseSaveData&) = delete;
    PurchaseSaveData& operator=(const PurchaseSaveData&) = delete;

    void Initialise() { Load(); }
    /// A record that cannot be read counts as empty.
    void Load();
    void Save() const;
    /// As Save, but it lasts only from the next flush on.
    void Write() const;

    void BeginChange() { _changeJobs.BeginJob(); }
    void EndChange() { _changeJobs.EndJob(); }
    void SetProductPurchased(const std::string& storeProductId, bool isPurchased);
    bool IsProductPurchased(std::string_view storeProductId) const;

    std::string EncryptString(std::string_view text) const;
    std::string DecryptString(std::string_view text) const;

private:
    std::vector<std::string> _purchasedProducts;
    std::string _devicePrefsKey;
    std::string _devicePrefsEncryptionKey;
    JobCounter _changeJobs;
};

}  // namespace TovixEngine::Purchasing
