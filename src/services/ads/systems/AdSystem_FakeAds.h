#pragma once

#include <optional>
#include <string>

#include "services/ads/systems/AdSystemAdapter.h"

namespace TovixEngine::Ads {

/// The adapter of FakeAds. The facade never chooses it: it is driven directly.
class AdSystem_FakeAds final : public AdSystemAdapter {
public:
    std::string _pAdSystemId() const override { return "FakeAds"; }
    std::optional<std::string> GetAdNetwork(EAdType) const override { return "FakeAds"; }

    void OnCreate() override;

private:
    Callback<> Notice(void (AdSystemBase::*notice)());

    bool _fakeAdsOnDevice = true;

    FIELDS(AdSystemAdapter, _fakeAdsOnDevice)
};

}  // namespace TovixEngine::Ads
