/*
 * Sells goods for no money but keeps the books of a real store, so that a purchase survives a
 * crash or a new installation. Connect stocks the wanted products, delivers what is still waiting
 * in the account, then reports the connection. Buy opens a page, and its end is recorded first,
 * delivered second, and settled only when the listener has accepted it and the Preferences are
 * flushed. Until then the entry stays and is delivered again at a later connection. Refusals and
 * failures reach the same listener, which is held weakly.
 */
#include "platform/services/Store.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"
#include "platform/scene/Resources.h"
#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/ServiceAccount.h"
#include "platform/services/StoreGoods.h"

namespace {
constexpr double CONNECTING_SECONDS = 0.5;
constexpr const char* INSTALLATION = "StoreInstallation";

/// Everything that was paid for and not used up, the oldest first. An entry names the installation that has it; a new
/// one gets it again.
class Purchases {
public:
    // The list shares its content with the account, so what is changed through it is what Save
    // writes. If the entry is absent or no array, an empty array takes its place first.
    static Json List() {
        Json account = ServiceAccount::Data();
        if (!account["purchases"].IsArray()) account.Set("purchases", Json::Array());
        return account["purchases"];
    }
    // A new entry has no "deliveredTo", so it counts as undelivered, just like one stamped by
    // another installation.
    static bool IsDelivered(const Json& purchase) { return purchase["deliveredTo"].AsText() == Installation(); }
    static bool IsOwned(const std::string& id) {
        for (const Json& purchase : List().Elements()) {
            if (purchase["product"].AsText() == id && IsDelivered(purchase)) return true;
        }
        return false;
    }
    static bool Add(const StoreProduct& product) {
        Json purchase = Json::Object();
        purchase.Set("product", product.id);
        purchase.Set("receipt", product.receipt);
        Json list = List();
        list.Add(purchase);
        if (ServiceAccount::Save()) return true;
        // The new entry is the last one, so taking that off restores the list: a purchase that is
        // not on file must not stay in memory as if it were.
        list.RemoveAt(list.Size() - 1);
        return false;
    }
    static void SetDelivered(const StoreProduct& product) {
        Json list = List();
        for (int i = 0; i < list.Size(); ++i) {
            Json purchase = list[i];
            if (purchase["product"].AsText() != product.id || IsDelivered(purchase)) continue;
            // One product can have several entries, as when a consumable was bought twice and
            // neither was delivered. The receipt settles exactly the one that the listener
            // accepted.
            if (purchase["receipt"].AsText() != product.receipt) continue;
            if (product.kind == ProductKind::CONSUMABLE) {
                list.RemoveAt(i);
            } else {
                purchase.Set("deliveredTo", Installation());
            }
            // One receipt means one entry. Going on after RemoveAt would also skip an entry, since
            // the later ones have moved down by one.
            break;
        }
        ServiceAccount::Save();
    }

private:
    static std::string Installation() {
        // Made once and flushed right away, because stamps in the account are compared with it at
        // later starts. If the Preferences are lost, a new id arises and lasting goods are
        // delivered again as restored.
        if (!Preferences::HasKey(INSTALLATION)) {
            Preferences::SetText(INSTALLATION, Text::NewGuid());
            Preferences::Flush();
        }
        return Preferences::GetText(INSTALLATION);
    }
};

class TrialStore final : public Store {
public:
    void Connect(std::weak_ptr<StoreListener> listener, std::vector<Wanted> products) override {
        _listener = std::move(listener);
        Later(CONNECTING_SECONDS, [this, wanted = std::move(products)] {
            if (PlayerScript::TakeIf(PurchaseOutcome::PURCHASING_UNAVAILABLE)) {
                return Tell(
                    [](StoreListener& told) { told.OnStoreConnectionFailed(PurchaseOutcome::PURCHASING_UNAVAILABLE); });
            }
            // The order matters: DeliverWaiting looks products up in what Stock has filled, and
            // the listener expects the waiting deliveries before the report of the connection.
            Stock(wanted);
            DeliverWaiting();
            Tell([](StoreListener& told) { told.OnStoreConnected(); });
        });
    }

    const std::vector<StoreProduct>& Products() const override { return _products; }

    void Buy(const std::string& id) override {
        const StoreProduct* found = Find(id);
        if (!found) return Refuse({.id = id}, PurchaseOutcome::PRODUCT_UNAVAILABLE);
        // A copy, because the pointer leads into _products, which a new connection clears, perhaps
        // while the page is open.
        const StoreProduct product = *found;
        if (_isBuying) return Refuse(product, PurchaseOutcome::EXISTING_PURCHASE_PENDING);
        // Asks the record and not isOwned, which dates from the connection: a lasting product
        // bought and delivered since then is refused too.
        if (product.kind != ProductKind::CONSUMABLE && Purchases::IsOwned(id)) {
            return Refuse(product, PurchaseOutcome::DUPLICATE_TRANSACTION);
        }
        _isBuying = true;
        // Taken after the refusals, so that a refused call leaves the next outcome in line for a
        // purchase that gets as far as the page.
        const auto outcome = PlayerScript::Take<PurchaseOutcome>();
        std::optional<int> scripted;
        // Every outcome but BOUGHT presses button 1, and the exact one is kept for End:
        // PAYMENT_DECLINED presses cancel, yet is reported as PAYMENT_DECLINED. Only without an
        // outcome does the button decide.
        if (outcome) scripted = outcome == PurchaseOutcome::BOUGHT ? 0 : 1;
        const auto [title, description] = PageTexts::Of(id);
        ModalPage::Open(
            {.picture = "🛍️",
             .title = title,
             .text = description + (description.empty() ? "" : "\n\n") + PageTexts::Get("PAGE_STORE_TEXT"),
             .buttons = {{PageTexts::Get("PAGE_STORE_BUY", product.PriceText()), ModalPage::Face::SKY},
                         {PageTexts::Get("PAGE_CANCEL")}}},
            scripted, Callback<int>(*this, [this, product, outcome](int button) {
                // Cleared before End, so that the listener can start another purchase from within
                // its answer.
                _isBuying = false;
                End(product, outcome.value_or(button == 0 ? PurchaseOutcome::BOUGHT : PurchaseOutcome::USER_CANCELLED));
            }));
    }

private:
    void Stock(const std::vector<Wanted>& wanted) {
        _products.clear();
        const Ref<StoreGoods> shelf = Resources::Asset<StoreGoods>("store-goods");
        if (!shelf) return Log::Error("The store is empty: there is no asset \"store-goods\"");
        for (const auto& [id, kind] : wanted) {
            const auto price = shelf->prices.find(id);
            // Goods without a price are left out and the wanted order is kept: wanting a, b, c
            // with prices for c and a gives a, c.
            if (price == shelf->prices.end()) continue;
            _products.push_back({.id = id,
                                 .kind = kind,
                                 .price = price->second,
                                 .currencyCode = shelf->currencyCode,
                                 .currencySign = shelf->currencySign,
                                 .isOwned = kind != ProductKind::CONSUMABLE && Purchases::IsOwned(id)});
        }
    }

    void DeliverWaiting() {
        // Gathered first, because a delivery removes or stamps entries in the very list that this
        // loop goes through.
        std::vector<StoreProduct> waiting;
        for (const Json& purchase : Purchases::List().Elements()) {
            const StoreProduct* product = Find(purchase["product"].AsText());
            // A purchase whose product is not in stock keeps its entry, for a later connection
            // that wants it.
            if (!product || Purchases::IsDelivered(purchase)) continue;
            waiting.push_back(*product);
            waiting.back().receipt = purchase["receipt"].AsText();
            // The stamp of another installation makes it a restoration; no stamp means that an
            // earlier delivery did not get to its end.
            waiting.back().isRestored = !purchase["deliveredTo"].AsText().empty();
        }
        for (const StoreProduct& product : waiting) Deliver(product);
    }

    void Deliver(const StoreProduct product) {
        // Stays false when the listener is gone, so the entry waits for the next connection.
        bool isDone = false;
        Tell([&](StoreListener& told) { isDone = told.OnProductDelivered(product); });
        // As long as the game cannot save, this record is all that the player has.
        if (isDone && Preferences::Flush()) Purchases::SetDelivered(product);
    }

    void End(StoreProduct product, PurchaseOutcome outcome) {
        // The receipt must be there before Add, which stores it, and SetDelivered later finds the
        // entry by it. If the entry cannot be saved, BOUGHT turns into UNKNOWN and the listener
        // hears of a failure, not a delivery.
        if (outcome == PurchaseOutcome::BOUGHT) product.receipt = Text::NewGuid();
        // On record before the game hears of it: should it end now, it gets the thing at its next start.
        if (outcome == PurchaseOutcome::BOUGHT && !Purchases::Add(product)) outcome = PurchaseOutcome::UNKNOWN;
        if (outcome == PurchaseOutcome::BOUGHT) return Deliver(product);
        Tell([&](StoreListener& told) { told.OnPurchaseFailed(product, outcome); });
    }

    void Refuse(const StoreProduct& product, PurchaseOutcome reason) {
        // Product and reason are captured as copies, since the caller's own may be gone when the
        // answer runs.
        Later(0,
              [this, product, reason] { Tell([&](StoreListener& told) { told.OnPurchaseFailed(product, reason); }); });
    }

    template <class F>
    void Tell(F&& call) {
        if (const auto listener = _listener.lock()) Guarded("the store's listener", [&] { call(*listener); });
    }

    std::weak_ptr<StoreListener> _listener;
    std::vector<StoreProduct> _products;
    bool _isBuying = false;
};
}  // namespace

std::string StoreProduct::PriceText() const {
    // The text "1.99" is read as the number 1.99; a text that is no number shows as a price of 0.
    return DisplayLocale::Current().Price(NumberText::ToDouble(price).value_or(0), currencySign);
}

// The pointer leads into the vector behind Products and holds until that changes; in the trial
// store, the answer to a new Connect rebuilds it.
const StoreProduct* Store::Find(std::string_view id) const {
    const std::vector<StoreProduct>& products = Products();
    const auto found =
        std::find_if(products.begin(), products.end(), [&](const StoreProduct& p) { return p.id == id; });
    return found == products.end() ? nullptr : &*found;
}

std::shared_ptr<Store> Store::MakeStandIn() { return std::make_shared<TrialStore>(); }
