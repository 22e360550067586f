/*
 * Sets up the review facade as a start-up job that begins and finishes within the same call, since
 * nothing in it waits.
 */
#include "services/review/InAppReviewFacadeInitializer.h"

#include "platform/object/Registration.h"
#include "services/review/InAppReviewFacade.h"

namespace TovixEngine::InAppReview {

REGISTER(InAppReviewFacadeInitializer)

void InAppReviewFacadeInitializer::startInitialising() {
    _currentState = InitialisationState::INITIALISING;
    InAppReviewFacade::Initialize();
    _currentState = InitialisationState::FINISHED;
}

}  // namespace TovixEngine::InAppReview
