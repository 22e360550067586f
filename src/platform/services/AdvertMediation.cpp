/*
 * Acts out an advert service with timers and modal pages, raising the events a game would get from
 * a real one. A show uses up the ready flag and takes an outcome from PlayerScript; if there is
 * none, the button pressed on the page decides. Videos load again by themselves after each show,
 * while an interstitial has to be asked for with loadInterstitial each time.
 */
#include "platform/services/AdvertMediation.h"

#include <set>

#include "platform/base/PerRun.h"
#include "platform/services/AdvertBanner.h"
#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"

namespace {
constexpr double LOADING_SECONDS = 1, SECONDS_TO_NEXT_TRY = 10, LATE_SECONDS = 0.5;
constexpr int VIDEO_SECONDS = 5, INTERSTITIAL_SECONDS = 2;
constexpr const char* NO_FILL = "No network has an advert";
constexpr const char* NOT_READY = "No advert was loaded";
constexpr const char* FAILED = "The advert could not be shown";

// Outside the class because it is set through a static function, without an instance. It is read
// when a load finishes, not when it starts.
PerRun<bool> hasInterstitials;

// False without a scripted outcome, as an empty optional equals no value.
bool Fails(std::optional<AdvertOutcome> outcome) {
    return outcome == AdvertOutcome::SHOW_FAILED || outcome == AdvertOutcome::NO_FILL;
}

class NoAdverts final : public AdvertMediation {
public:
    void setAdaptersDebug(bool) override {}
    void setConsent(bool) override {}  // nothing is known about the player, and nobody is told
    void onApplicationPause(bool) override {}

    void init(const std::string&, const std::vector<AdvertUnit>& units) override {
        for (const AdvertUnit unit : units) {
            // A unit given again in a later init is not new, so no second round of video loading
            // starts beside the first.
            if (_units.insert(unit).second && unit == AdvertUnit::REWARDED_VIDEO) LoadVideo();
        }
    }

    bool isInterstitialReady() const override { return _isInterstitialReady; }

    void loadInterstitial() override {
        // A call during a load is dropped; the event of the running one answers both.
        if (std::exchange(_isLoadingInterstitial, true)) return;
        Later(LOADING_SECONDS, [this] {
            // Cleared before the events, so that a listener can ask for the next load at once.
            _isLoadingInterstitial = false;
            const bool hasFill = hasInterstitials && _units.contains(AdvertUnit::INTERSTITIAL);
            // The script is asked only if there would be an advert otherwise.
            if (!hasFill || PlayerScript::TakeIf(AdvertOutcome::NO_FILL))
                return onInterstitialAdLoadFailedEvent.Raise(NO_FILL);
            _isInterstitialReady = true;
            onInterstitialAdReadyEvent.Raise();
        });
    }

    void showInterstitial(const Placement&) override {
        if (!std::exchange(_isInterstitialReady, false)) {
            return Later(0, [this] { onInterstitialAdShowFailedEvent.Raise(NOT_READY); });
        }
        // Taken after the ready test, so a show with nothing loaded uses up no scripted outcome.
        const auto outcome = PlayerScript::Take<AdvertOutcome>();
        if (Fails(outcome)) return Later(0, [this] { onInterstitialAdShowFailedEvent.Raise(FAILED); });
        Later(0, [this, outcome] {
            onInterstitialAdOpenedEvent.Raise();
            onInterstitialAdShowSucceededEvent.Raise();
            ModalPage::Open(
                {.picture = "🎬",
                 .title = PageTexts::Get("PAGE_ADVERT_TITLE"),
                 .text = PageTexts::Get("PAGE_ADVERT_TEXT"),
                 .buttons = {{PageTexts::Get("PAGE_CLOSE"), ModalPage::Face::LAVENDER, INTERSTITIAL_SECONDS}}},
                outcome ? std::optional(0) : std::nullopt, Callback<int>(*this, [this, outcome](int) {
                    // CLOSE_LOST leaves out the event that normally ends a show.
                    if (outcome != AdvertOutcome::CLOSE_LOST) onInterstitialAdClosedEvent.Raise();
                }));
        });
    }

    bool isRewardedVideoAvailable() const override { return _isVideoReady; }

    void showRewardedVideo(const Placement& placement) override {
        if (!std::exchange(_isVideoReady, false)) {
            return Later(0, [this] { onRewardedVideoAdShowFailedEvent.Raise(NOT_READY); });
        }
        const auto outcome = PlayerScript::Take<AdvertOutcome>();
        if (Fails(outcome)) {
            return Later(0, [this] {
                onRewardedVideoAvailabilityChangedEvent.Raise(false);
                onRewardedVideoAdShowFailedEvent.Raise(FAILED);
                LoadVideo();
            });
        }
        // The placement is copied into name, because the reference need not outlive this call.
        Later(0, [this, outcome, name = placement.value_or("")] {
            onRewardedVideoAdOpenedEvent.Raise();
            onRewardedVideoAvailabilityChangedEvent.Raise(false);
            onRewardedVideoAdStartedEvent.Raise();
            std::optional<int> scripted;
            // The numbers are positions in the button list below: 1 skips, 0 is the finished
            // video.
            if (outcome) scripted = outcome == AdvertOutcome::CLOSED_EARLY ? 1 : 0;
            ModalPage::Open(
                {.picture = "🎬",
                 .title = PageTexts::Get("PAGE_VIDEO_TITLE"),
                 .text = PageTexts::Get("PAGE_VIDEO_TEXT"),
                 .buttons = {{PageTexts::Get("PAGE_VIDEO_DONE"), ModalPage::Face::LAVENDER, VIDEO_SECONDS},
                             {PageTexts::Get("PAGE_VIDEO_SKIP")}}},
                scripted, Callback<int>(*this, [this, outcome, name](int button) {
                    // A scripted outcome goes before the button, since REWARDED_LATE and
                    // CLOSE_LOST have no button of their own.
                    EndVideo(outcome.value_or(button == 0 ? AdvertOutcome::WATCHED : AdvertOutcome::CLOSED_EARLY),
                             name);
                }));
        });
    }

    void loadBanner(AdvertBannerSize size, AdvertBannerPosition position) override {
        Later(LOADING_SECONDS, [this, size, position] {
            // Stored when the load finishes, so displayBanner before that still uses the earlier
            // size and position.
            _bannerSize = size;
            _bannerPosition = position;
            onBannerAdLoadedEvent.Raise();
        });
    }
    void displayBanner() override { AdvertBanner::Show(_bannerSize, _bannerPosition); }
    void hideBanner() override { AdvertBanner::Hide(); }

private:
    void LoadVideo() {
        Later(LOADING_SECONDS, [this] {
            if (PlayerScript::TakeIf(AdvertOutcome::NO_FILL)) {
                // No event tells of this. The next answer comes after 11 seconds: 10 of waiting
                // and 1 of loading.
                return Later(SECONDS_TO_NEXT_TRY, [this] { LoadVideo(); });
            }
            _isVideoReady = true;
            onRewardedVideoAvailabilityChangedEvent.Raise(true);
        });
    }

    // WATCHED raises ended, rewarded, closed; CLOSED_EARLY just closed; CLOSE_LOST ended and
    // rewarded; REWARDED_LATE ended and closed, with rewarded half a second later. Failed shows do
    // not come here.
    void EndVideo(AdvertOutcome outcome, const std::string& placement) {
        using enum AdvertOutcome;
        if (outcome != CLOSED_EARLY) onRewardedVideoAdEndedEvent.Raise();
        if (outcome == WATCHED || outcome == CLOSE_LOST) onRewardedVideoAdRewardedEvent.Raise(placement);
        if (outcome != CLOSE_LOST) onRewardedVideoAdClosedEvent.Raise();
        if (outcome == REWARDED_LATE) {
            Later(LATE_SECONDS, [this, placement] { onRewardedVideoAdRewardedEvent.Raise(placement); });
        }
        LoadVideo();
    }

    std::set<AdvertUnit> _units;
    bool _isLoadingInterstitial = false, _isInterstitialReady = false, _isVideoReady = false;
    AdvertBannerSize _bannerSize = AdvertBannerSize::BANNER;
    AdvertBannerPosition _bannerPosition = AdvertBannerPosition::BOTTOM;
};
}  // namespace

std::shared_ptr<AdvertMediation> AdvertMediation::MakeStandIn() { return std::make_shared<NoAdverts>(); }
void AdvertMediation::LetStandInHaveInterstitials() { hasInterstitials = true; }
