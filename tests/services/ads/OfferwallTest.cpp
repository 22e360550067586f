/*
 * Visits a scripted offerwall and checks that the caller is answered once, that the advert flag
 * comes down, and that earned gold reaches the purse. The outcome has to be scripted before the
 * step it concerns: before Connect if it should affect readiness, or before Visit if only the
 * earnings matter.
 */
#include "economy/currency/CurrencyController.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/CanvasGroup.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/ads/offerwall/OfferWallUIPanel.h"
#include "tests/services/ads/AdvertsFixture.h"

class OfferwallTest : public AdvertsFixture {
protected:
    void Connect() {
        Make("generous-offerwall");
        StartAdverts();
    }
    // The same holds for a visit with an offerwall that is not ready: the caller still hears once
    // that it is closed.
    void Visit() {
        int closed = 0;
        ProjectAdFacade::ShowOfferwall(Count(closed));
        app.RunFor(VISIT_SECONDS);
        EXPECT_EQ(closed, 1);
        EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());
    }
    // Gold can be paid out only while such a controller exists.
    static CurrencyController& MakePurse() { return SceneObject::Make("Currency").Add<CurrencyController>(); }
};

class OfferwallOutcomeTest : public OfferwallTest, public testing::WithParamInterface<EnumTable::Member> {};

TEST_P(OfferwallOutcomeTest, TheCallerIsAnsweredOnceAndGetsWhatWasEarned) {
    const std::string_view outcome = GetParam().text;
    const CurrencyController& purse = MakePurse();
    // Set before connecting, because an outcome can also keep the offerwall from becoming ready.
    PlayerScript::Next(outcome);
    Connect();
    EXPECT_EQ(ProjectAdFacade::_pIsOfferwallReady(), outcome == "EARNED" || outcome == "NOTHING_EARNED");

    Visit();
    EXPECT_EQ(purse._pGold(), outcome == "EARNED" ? 20 : 0);
    // After the visit it is ready for all outcomes but OUT_OF_REACH, so the other failures are
    // overcome by a later attempt.
    EXPECT_EQ(ProjectAdFacade::_pIsOfferwallReady(), outcome != "OUT_OF_REACH");
}

INSTANTIATE_TEST_SUITE_P(All, OfferwallOutcomeTest,
                         testing::ValuesIn(TableOf<OfferwallOutcome>().Members().begin(),
                                           TableOf<OfferwallOutcome>().Members().end()),
                         [](const auto& test) { return std::string(test.param.text); });

TEST_F(OfferwallTest, TheBalanceWaitsUntilSomebodyCanTakeTheGold) {
    Connect();
    Visit();

    const CurrencyController& purse = MakePurse();
    // The second visit earns nothing, so the 20 gold can only come from the first one, when there
    // was no purse to take it.
    PlayerScript::Next(OfferwallOutcome::NOTHING_EARNED);
    Visit();
    EXPECT_EQ(purse._pGold(), 20);
}

TEST_F(OfferwallTest, TheButtonWakesUpWhenThereAreOffers) {
    // The button is made before the services start, so it has to notice by itself when offers
    // arrive.
    const SceneObject& button = Make("offerwall-button");
    const Ref<CanvasGroup> group = button.Get<CanvasGroup>();
    EXPECT_FALSE(group->IsInteractable());
    EXPECT_EQ(group->Alpha(), 0.5f);

    Connect();
    EXPECT_TRUE(group->IsInteractable());
    EXPECT_EQ(group->Alpha(), 1);
    button.Get<OfferWallUIPanel>()->OnBtnGetClicked();
    EXPECT_TRUE(adverts->_pIsShowingFullScreenAd());
}
