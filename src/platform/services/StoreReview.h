#pragma once

#include <string>

#include "platform/services/Service.h"

/// Goes on in the background: ask once a frame whether it is done.
struct ReviewOperation {
    bool isDone = false;
    /// The name of the error; empty when all went well.
    std::string error;
    /// What a request brings, and a launch needs. Good for one launch.
    std::string flow;
};

/// Asks the player to rate the game in the store, if the store thinks that the moment has come.
class StoreReview : public Service<StoreReview> {
public:
    virtual std::shared_ptr<const ReviewOperation> RequestReviewFlow() = 0;
    /// It tells whether the dialogue is over, not what the player did.
    virtual std::shared_ptr<const ReviewOperation> LaunchReviewFlow(const std::string& flow) = 0;

    static std::shared_ptr<StoreReview> MakeStandIn();
};
