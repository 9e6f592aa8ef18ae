/*
 * Two request flows run here. While the provider runs it asks for the store's goods, turns the
 * answer into a catalogue for Purchases and tells listeners, with a retry timer polled in
 * PerformOperation after a failure. Separately, a return of focus or a direct call may send the
 * revision of the unit definitions to the server, and a positive answer opens a question whose
 * acceptance dispatches a reload request. The reload messages set and clear the flag that keeps
 * the provider from running meanwhile.
 */
#include "game/online/providers/game_configuration_provider.h"

#include "game/core/messages/application_messages.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/property_provider.h"
#include "game/ui/standard_dialogs/general.h"

namespace {

struct CheckIsReloadRequiredRequest : BaseRequest {
    explicit CheckIsReloadRequiredRequest(int unitDefsId) : BaseRequest("CheckIsReloadRequired") {
        SetEventAttribute("unitDefsId", unitDefsId);
    }
};

struct Store_GetVirtualGoodsRequest : BaseRequest {
    explicit Store_GetVirtualGoodsRequest(const std::string& tag) : BaseRequest("Store_GetVirtualGoodsRequest") {
        SetEventAttribute("tag", tag);
    }
};

struct VirtualGoodsOnOffer {
    struct Bought {
        void Fields(RecordFields& field) { field("virtualGoodCode", virtualGoodCode)("count", count); }
        std::string virtualGoodCode;
        int count = 0;
    };

    void Fields(RecordFields& field) {
        field("virtualGoods", virtualGoods)("rewards", rewards);
        field("previouslyBought", previouslyBought)("storeTimers", storeTimers);
    }

    std::vector<services::Json> virtualGoods;
    services::Json rewards;
    std::vector<Bought> previouslyBought;
    services::Json storeTimers;
};

// Of what is listed twice the first counts.
Purchases::Catalogue CatalogueOf(const VirtualGoodsOnOffer& offer) {
    // The order is that of the fields in Purchases::Catalogue; the two empty maps are filled
    // below.
    Purchases::Catalogue catalogue{{}, offer.rewards, {}, offer.storeTimers};
    for (const services::Json& good : offer.virtualGoods) {
        const std::string shortCode = good["shortCode"].AsString();
        if (!catalogue.virtualGoods.Contains(shortCode)) catalogue.virtualGoods[shortCode] = good;
    }
    for (const auto& bought : offer.previouslyBought) {
        // Assigning without this test would let a later entry win. With counts 2 and then 5 for
        // one code, 2 is kept.
        if (!catalogue.previousPurchaseCounts.Contains(bought.virtualGoodCode))
            catalogue.previousPurchaseCounts[bought.virtualGoodCode] = bought.count;
    }
    return catalogue;
}

}  // namespace

void GameConfigurationProvider::Describe(engine::TypeBuilder<GameConfigurationProvider>& type) {
    type.Class<Provider>("GameConfigurationProvider");
}

void GameConfigurationProvider::OnCreated() {
    Provider::OnCreated();
    // Registered here and not through m_listening, which stops with the run: OnReloadGame makes
    // ShouldRun false, and a listener that ended then would miss the OnBootStart that clears the
    // flag.
    Messaging::AddListener(Messages::OnReloadGame, this, &GameConfigurationProvider::OnReloadGame);
    Messaging::AddListener(Messages::OnBootStart, this, &GameConfigurationProvider::OnBootStart);
}

bool GameConfigurationProvider::ShouldRun() const {
    return ClientCompatibilityProvider::IsAuthenticatedAndCompatible() && !m_gameIsReloading &&
           PropertyProvider::ArePropertiesLoaded();
}

void GameConfigurationProvider::BeginPerformOperation() {
    m_listening.To(Messages::OnApplicationFocusChanged, this, &GameConfigurationProvider::OnFocusChanged);
    // This run sends its own first request at once, so nothing left in the timer by an earlier run
    // should count.
    m_catalogueRetry.Reset();
    RequestVirtualGoods();
}

void GameConfigurationProvider::PerformOperation() {
    // Within a run, this timer is the only way to a further request for the goods.
    if (m_catalogueRetry.TakeIfDue()) RequestVirtualGoods();
}

void GameConfigurationProvider::RequestVirtualGoods() {
    GSRequestTracker::Send(Store_GetVirtualGoodsRequest("not_daily_deal"),
                           WhileAlive(this, &GameConfigurationProvider::OnVirtualGoodsReceived));
}

void GameConfigurationProvider::OnVirtualGoodsReceived(const services::BackendAnswer& answer) {
    const auto offer = ScriptDataOf<VirtualGoodsOnOffer>(answer);
    // An answer without a readable offer leaves the catalogue in Purchases as it was and sends no
    // message.
    if (!offer) return m_catalogueRetry.OnFailure();
    // Handed over before the message goes out, so that listeners already find the new goods in
    // Purchases.
    Purchases::Get().AddOrUpdateVirtualGoods(CatalogueOf(*offer));
    Messaging::Dispatch(Messages::OnVirtualGoodsRecievedFromServer);
}

void GameConfigurationProvider::EndPerformOperation() {
    m_listening.Stop();
}

void GameConfigurationProvider::OnFocusChanged(bool hasFocus) {
    const RunningMatch& match = RunningMatch::Get();
    if (hasFocus && match.IsIdle() && match.IsTutorialComplete()) CheckForServerChangesReloadIfNeeded();
}

void GameConfigurationProvider::CheckForServerChangesReloadIfNeeded() {
    // One check at a time. Without definitions there is no revision worth sending, as the default
    // catalogue just reports 0.
    if (m_reloadCheckInProgress || m_gameIsReloading || !GotUnitDefs()) return;
    // Set before sending: if an answer were delivered inside the call, setting it afterwards would
    // leave the flag stuck at true.
    m_reloadCheckInProgress = true;
    GSRequestTracker::Send(CheckIsReloadRequiredRequest(GetUnitDefinitionsVersionRevisionId()),
                           WhileAlive(this, &GameConfigurationProvider::OnReloadCheckAnswered));
}

void GameConfigurationProvider::OnReloadCheckAnswered(const services::BackendAnswer& answer) {
    // Cleared before the early return, so that a failed or negative answer doesn't block later
    // checks.
    m_reloadCheckInProgress = false;
    // Checks can repeat while the question is still unanswered, from a regained focus or a long
    // wait for the connection; IsOpen keeps a second question from being stacked on the first.
    if (answer.HasErrors() || !answer.ScriptData()["reloadRequired"].AsBool() || m_question.IsOpen()) return;
    m_question = DialogDefinition_General(false, "STR_GAME_NEEDS_REBOOT_TITLE", "", "STR_GAME_NEEDS_REBOOT_BODY",
                                          "STR_NO", "STR_YES", false)
                     .EnqueueNow([](const DialogChoice& choice) {
                         // Any other choice leaves the game running, and a later check may ask
                         // again.
                         if (choice != "button1") return;
                         Messaging::Dispatch(Messages::OnRequestReloadGame, "server_requested_reboot");
                     });
}
