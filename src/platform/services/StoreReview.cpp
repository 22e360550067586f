/*
 * Plays the two steps of asking for a review: a request hands out a one-time flow id, and a launch
 * must bring that id back. Both return an operation at once, which the caller can watch while a
 * later answer fills in the error or flow and then sets isDone. PlayerScript can refuse the
 * request, fail the launch or have the page shown.
 */
#include "platform/services/StoreReview.h"

#include "platform/io/Text.h"
#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"

namespace {
class TrialReview final : public StoreReview {
public:
    std::shared_ptr<const ReviewOperation> RequestReviewFlow() override {
        const auto operation = std::make_shared<ReviewOperation>();
        Later(0, [this, operation] {
            if (PlayerScript::TakeIf(ReviewOutcome::REQUEST_REFUSED)) {
                operation->error = EnumText(ReviewOutcome::REQUEST_REFUSED);
            } else {
                // Kept here as well as handed out, so that LaunchReviewFlow can compare them. A
                // second request replaces the id, and the earlier one then fails.
                operation->flow = _flow = Text::NewGuid();
            }
            operation->isDone = true;
        });
        return operation;
    }

    std::shared_ptr<const ReviewOperation> LaunchReviewFlow(const std::string& flow) override {
        const auto operation = std::make_shared<ReviewOperation>();
        const auto end = [operation](ReviewOutcome outcome) {
            if (outcome != ReviewOutcome::REVIEWED) operation->error = EnumText(outcome);
            operation->isDone = true;
        };
        // Taken before the flow is checked, so a waiting REVIEW_FAILED is used up even by a launch
        // that would fail anyway.
        const bool isFailing = PlayerScript::TakeIf(ReviewOutcome::REVIEW_FAILED);
        // The exchange uses the id up: launching twice with the same one succeeds at most once,
        // and a wrong id spends the right one too. An empty flow fails before the exchange and
        // leaves the kept id as it is.
        if (flow.empty() || flow != std::exchange(_flow, {}) || isFailing) {
            Later(0, [end] { end(ReviewOutcome::REVIEW_FAILED); });
            return operation;
        }
        // Without REVIEWED at the front of the line, the launch ends well but no page appears, so
        // the caller cannot tell from the operation whether the player saw one.
        if (!PlayerScript::TakeIf(ReviewOutcome::REVIEWED)) {
            Later(0, [end] { end(ReviewOutcome::REVIEWED); });
            return operation;
        }
        ModalPage::Open({.picture = "⭐",
                         .title = PageTexts::Get("PAGE_REVIEW_TITLE"),
                         .text = PageTexts::Get("PAGE_REVIEW_TEXT"),
                         .buttons = {{PageTexts::Get("PAGE_CLOSE")}}},
                        0, Callback<int>(*this, [end](int) { end(ReviewOutcome::REVIEWED); }));
        return operation;
    }

private:
    std::string _flow;
};
}  // namespace

std::shared_ptr<StoreReview> StoreReview::MakeStandIn() { return std::make_shared<TrialReview>(); }
