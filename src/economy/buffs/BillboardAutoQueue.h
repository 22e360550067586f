#pragma once

#include "economy/buffs/Billboard.h"

/// The billboard of the auto queue. While its countdown runs, the promoter sends guests in without a pause.
class BillboardAutoQueue final : public Billboard {
private:
    void SetState(EState state) override;
    std::string FindBoost(GameDefines::ECafe cafe) override;
    std::optional<float> FullSeconds() const override;
    void ShowOffer() const override;

    FIELDS(Billboard)
};
