/*
 * Checks how start-up waits for a verdict on the connection and what the verdict becomes for
 * different servers. The first test sets the verifier's status by hand and steps the facade's
 * initialisation itself. The others let a verifier made from a template probe the local server
 * while the app runs, so WriteVerifier has to come before MakeVerifier.
 */
#include "online/InternetCheckFacade.h"

#include "OnlineTest.h"
#include "online/ConnectivityVerifier.h"
#include "platform/scene/Resources.h"

namespace {

class ScriptedVerifier : public ConnectivityVerifier {
public:
    // Does nothing, so that a frame update leaves the status as Say set it.
    void OnUpdate() override {}
    void Say(EConnectivity status) { _status = status; }
};

class InternetCheckTest : public OnlineTest {
protected:
    void WriteVerifier(double waitSeconds, double retrySeconds) {
        Files::Write(device / "game/templates/verifier.json",
                     fmt::format(R"({{"ConnectivityVerifier": {{"_probeAddress": "{}", "_expectedText": "well",
                                 "_waitSeconds": {}, "_retrySeconds": {}}}}})",
                                 server->Address("/"), waitSeconds, retrySeconds));
    }
    // The restart comes first, because the folder and the object are meant for the new run.
    Ref<ConnectivityVerifier> MakeVerifier() {
        Restart();
        Resources::AddFolder(device / "game");
        return SceneObject::Copy(*Resources::Template("verifier")).Get<ConnectivityVerifier>();
    }
};

TEST_F(InternetCheckTest, WaitsUntilTheVerifierIsSure) {
    InternetCheckFacade& check = SceneObject::Make("Check").Add<InternetCheckFacade>();
    // With no verifier in the scene the facade finishes at once, and counts as not online.
    check.OnStartInitialising();
    EXPECT_EQ(check._pInitialisationState(), InitialisationState::FINISHED);
    EXPECT_FALSE(InternetCheckFacade::_pIsOnline());

    ScriptedVerifier& verifier = SceneObject::Make("Verifier").Add<ScriptedVerifier>();
    verifier.Say(EConnectivity::PendingVerification);
    check.OnStartInitialising();
    // Error and Mismatch do not settle the matter: initialisation goes on as it does while the
    // check is pending.
    for (const EConnectivity status :
         {EConnectivity::PendingVerification, EConnectivity::Error, EConnectivity::Mismatch}) {
        verifier.Say(status);
        EXPECT_EQ(check.OnUpdateInitialising(), InitialisationState::INITIALISING) << EnumText(status);
        EXPECT_FALSE(InternetCheckFacade::_pIsOnline());
    }
    verifier.Say(EConnectivity::NetVerified);
    EXPECT_EQ(check.OnUpdateInitialising(), InitialisationState::FINISHED);
    EXPECT_TRUE(InternetCheckFacade::_pIsOnline());
}

TEST_F(InternetCheckTest, FindsOutInTimeAndGoesOnTrying) {
    const struct {
        const char* what;
        HttpServer::Reply reply;
        EConnectivity expected;
    } cases[] = {
        {"server", {.body = "all is well"}, EConnectivity::NetVerified},
        {"login page", {.body = "pay first"}, EConnectivity::Offline},
        {"error", {.status = 500}, EConnectivity::Offline},
        {"silence", {.raw = "", .stallAfter = 0}, EConnectivity::Offline},
    };
    WriteVerifier(0.2, 0.3);
    for (const auto& [what, reply, expected] : cases) {
        // This reply is given once; later probes get "well again", which contains the expected
        // "well". A case that begins offline can therefore come online at the retry after 0.3
        // seconds.
        server->Answer("/", reply, 1);
        server->Answer("/", {.body = "well again"});
        const Ref<ConnectivityVerifier> verifier = MakeVerifier();
        EXPECT_EQ(verifier->_pStatus(), EConnectivity::PendingVerification);
        // The verdict is due after at most 0.2 seconds of waiting, so even the silent server has
        // to give a result within 0.5.
        EXPECT_TRUE(RunUntil([&] { return InternetCheckFacade::_pHasInternetCheckResult(); }, 0.5)) << what;
        EXPECT_EQ(verifier->_pStatus(), expected) << what;
        EXPECT_TRUE(RunUntil(&InternetCheckFacade::_pIsOnline, 1)) << what;
        server->Forget("/");
    }
}

TEST_F(InternetCheckTest, AnAnswerThatComesLateStillCounts) {
    // The retry is 30 seconds away, so coming online within two seconds can be due to the first
    // probe alone. Its four-byte body takes about 0.4 seconds at 10 bytes a second, longer than
    // the 0.1 the verifier waits.
    WriteVerifier(0.1, 30);
    server->Answer("/", {.body = "well", .bytesPerSecond = 10});
    MakeVerifier();
    EXPECT_TRUE(RunUntil(&InternetCheckFacade::_pHasInternetCheckResult, 0.3));
    EXPECT_FALSE(InternetCheckFacade::_pIsOnline());
    EXPECT_TRUE(RunUntil(&InternetCheckFacade::_pIsOnline, 2));
}

}  // namespace
