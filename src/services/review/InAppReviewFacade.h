#pragma once

#include <memory>
#include <string_view>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"

namespace TovixEngine::InAppReview {

/// Asks the store to show its review prompt. Whether it does is up to the store.
class InAppReviewFacade {
public:
    MEMBER_ENUM(EReviewResult, NULL_, OK_NO_REVIEW_SYSTEM, OK_REVIEW_REQUESTED, OK_REVIEW_DENIED, OK_REVIEW_COMPLETE,
                ERROR_NOT_INITIALIZED = -1, ERROR_REVIEW_SYSTEM = -2)
    using DOnReviewResult = Callback<EReviewResult>;

    /// Held by a shared pointer.
    class IReviewSystem : public std::enable_shared_from_this<IReviewSystem> {
    public:
        virtual ~IReviewSystem() = default;
        virtual void Initialize() = 0;
        /// Answers once.
        virtual void CheckRequestReview(DOnReviewResult onResult) = 0;
    };

    /// Only the first call counts.
    static void Initialize();
    static void CheckRequestReview(DOnReviewResult onResult = {});

private:
    static constexpr std::string_view LOG_TAG = "[InAppReviewFacade] ";

    static inline PerRun<bool> _isInitialized;
    static inline PerRun<std::shared_ptr<IReviewSystem>> _reviewSystem;
};

}  // namespace TovixEngine::InAppReview
