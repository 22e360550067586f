#include <gtest/gtest.h>

#include <stdexcept>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Preferences.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "services/purchasing/PurchaseFacade.h"
#include "services/purchasing/PurchaseSaveData.h"
#include "tests/support/TestDevice.h"

class CatalogueTest : public testing::Test {
protected:
    using PurchaseFacade = TovixEngine::Purchasing::PurchaseFacade;
    using PurchaseSaveData = TovixEngine::Purchasing::PurchaseSaveData;

    TestDevice device;
    LogCapture log;
    App app;
};

TEST_F(CatalogueTest, FaultyEntriesAreReportedAndTheRestIsSold) {
    Resources::AddFolder("tests/services/purchasing/data");
    PurchaseFacade::_pGetStoreProductIdIndex = [] { return 0; };
    const auto store = SceneObject::Copy(*Resources::Template("faulty-store"), nullptr).Get<PurchaseFacade>();
    store->OnStartInitialising();
    EXPECT_EQ(store->OnUpdateInitialising(), InitialisationState::INITIALISING);
    app.RunFor(1);
    EXPECT_EQ(store->OnUpdateInitialising(), InitialisationState::FINISHED);

    for (const char* text : {"No product info", "No product id", "Unexpected purchase type: NULL"})
        EXPECT_EQ(log.Count(Log::Level::ERROR, text), 1) << text;
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Product not found: moon"), 1);
    EXPECT_EQ(store->GetProductInfo("coins")->_pPrice(), "1.99");
    EXPECT_EQ(store->FindCurrencyCode(), "EUR");

    PurchaseFacade::_pGetStaticLocale = [] { return "en-GB"; };
    store->UseStaticData();
    EXPECT_EQ(store->GetProductInfo("coins")->_pPriceString(), "£1.79");
    EXPECT_EQ(store->GetStaticLocaleProductInfo("coins", "en-GB")->_pStoreProductId(), "coin_bundle_1");
}

TEST_F(CatalogueTest, TheOwnedRecordIsScrambledAndSavedWhenTheLastBracketCloses) {
    PurchaseSaveData record;
    record.BeginChange();
    for (const char* id : {"tea", "cake", "tea", "bun"}) record.SetProductPurchased(id, true);
    record.SetProductPurchased("cake", false);
    EXPECT_FALSE(Preferences::HasKey("Purchases"));
    record.EndChange();
    EXPECT_EQ(record.DecryptString(Preferences::GetText("Purchases")), "tea,bun");

    Preferences::SetText("Purchases", "tea,bun");
    record.Load();
    EXPECT_FALSE(record.IsProductPurchased("tea"));
    EXPECT_THROW(PurchaseSaveData("", "abc"), std::invalid_argument);
}
