#pragma once

#include "core/startup/InitialisationObject.h"

namespace TovixEngine::InAppReview {

/// The start-up job of the InAppReviewFacade.
class InAppReviewFacadeInitializer final : public InitialisationObject {
protected:
    void startInitialising() override;

    FIELDS(InitialisationObject)
};

}  // namespace TovixEngine::InAppReview
