#pragma once

#include "services/review/InAppReviewFacade.h"

namespace TovixEngine::InAppReview {

/// There is no review service for this platform: every request fails.
class InAppReviewSystem_iOS final : public InAppReviewFacade::IReviewSystem {
public:
    void Initialize() override {}
    void CheckRequestReview(InAppReviewFacade::DOnReviewResult onResult) override {
        onResult(InAppReviewFacade::EReviewResult::ERROR_REVIEW_SYSTEM);
    }
};

}  // namespace TovixEngine::InAppReview
