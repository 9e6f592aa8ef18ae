/*
 * Offers a multiplied reward for watching an advert and counts the shown amount up once the bonus
 * has arrived. SetRewardData and SetAdvertButton prepare the button; a click shows the advert, a
 * finished advert sends a request, and the answer updates the player before the numbers move. Type
 * and id travel along in a Bonus made at the click, since the component may show another reward,
 * or be gone, by the time the answer comes.
 */
#include "game/meta/chests/ui/summary/comet_summary_advert_handler.h"

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/summary/comet_summary_cards.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/failure_words.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_requests.h"
#include "game/ui/standard_dialogs/info.h"

namespace {

constexpr const char* c_freeChest = "PeriodicFree";
constexpr float c_secondsForACard = 0.5f;

struct Advert_GiveBonusGachaRewardRequest : BaseRequest {
    Advert_GiveBonusGachaRewardRequest(std::string_view rewardType, const std::string& rewardId)
        : BaseRequest("Advert_GiveBonusGachaReward") {
        SetEventAttribute("rewardType", rewardType);
        SetEventAttribute("rewardId", rewardId);
    }
};
struct GivenBonusReward : ReceivedInventory {
    void Fields(RecordFields& field) {
        ReceivedInventory::Fields(field);
        field("amountGiven", amountGiven);
    }

    // Stays 0 if the answer doesn't set it, and OnAnswer then takes over the inventory without
    // counting anything up.
    int amountGiven = 0;
};

}  // namespace

void CometSummaryAdvertHandler::Describe(engine::TypeBuilder<CometSummaryAdvertHandler>& type) {
    type.Class<engine::Component>("CometSummaryAdvertHandler");
    ENGINE_FIELDS(m_advertButton, m_advertButtonCTATweener, m_rewardNumberTween, m_rewardGroupTween);
    type.Operation("OnAdvertButtonClicked", &CometSummaryAdvertHandler::OnAdvertButtonClicked);
}

// Belongs before SetAdvertButton, which reads the type and id to find the multiplier. The amount
// is where the next CountUp starts.
void CometSummaryAdvertHandler::SetRewardData(SelectedRewardType type, const std::string& rewardId, int currentAmount) {
    m_rewardType = type;
    m_rewardId = rewardId;
    m_currentCountValue = currentAmount;
}

void CometSummaryAdvertHandler::SetAdvertButton(bool hasAdvert, bool interactable) {
    // Off until CountUp, which enables it once there is something to count.
    m_rewardNumberTween->SetEnabled(false);
    m_rewardGroupTween->Reset();

    const bool isCard = m_rewardType == SelectedRewardType::Units;
    const AdvertSettings* const settings = PropertyProvider::AdvertSettings();
    // All cards share the entry "units", while each currency is looked up by its own id. Missing
    // settings give -1, which hides the button just as a multiplier of 0 does.
    const int multiplier = settings ? settings->GetMultiplierAmount(isCard ? "units" : m_rewardId) : -1;
    m_advertButton->sceneObject().SetActive(hasAdvert && multiplier >= 1);
    if (multiplier < 1) return;
    m_advertButton->SetTextFormatted(QM::Text::Get("STR_ADVERT_REWARD_MULTIPLY"), multiplier);
    m_advertButton->SetInteractable(interactable);
    if (interactable) {
        m_advertButtonCTATweener->Play(ITweenable::Direction::Forward);
    } else {
        m_advertButtonCTATweener->Reset();
    }
}

void CometSummaryAdvertHandler::OnAdvertButtonClicked() {
    // Sent before the checks, so listeners learn of the click even if no advert can be shown.
    Messaging::Dispatch(Messages::OnPeriodicAdvertClicked);
    const GachaDefinition* const chest = GachaManager::GetDefinitionByType(c_freeChest);
    if (!chest || !AdvertisingProvider::HasInstance()) return;
    const auto onShown = [bonus = Bonus{m_rewardType, m_rewardId, this}](AdvertisingProvider::ShowResult result) {
        // Any other result ends here, without a request or a dialog.
        if (result == AdvertisingProvider::ShowResult::Finished) bonus.Ask();
    };
    AdvertisingProvider::Instance()->ShowAdvert(chest->advertPlacementType, onShown);
}

// --- The bonus

int CometSummaryAdvertHandler::Bonus::Held(const PlayerData& player) const {
    if (type == SelectedRewardType::Units) return player.GetUnitOrDefault(rewardId).levelProgress;
    return static_cast<int>(player.GetCurrencyCount(CurrencyHelper::GetCurrencyTypeFromString(rewardId)));
}

void CometSummaryAdvertHandler::Bonus::Ask() const {
    // The amount held is read before the request goes out, because after a timeout the bonus can
    // only be told from the difference.
    const auto onAnswer = [bonus = *this, held = Held(PlayerManager::Player())](const PlayerDataPtr& asker,
                                                                                const services::BackendAnswer& answer) {
        if (asker) bonus.OnAnswer(asker, answer, held);
    };
    GSRequestTracker::Send(Advert_GiveBonusGachaRewardRequest(engine::LowerCase(engine::EnumName(type)), rewardId),
                           ForAsker(onAnswer));
}

void CometSummaryAdvertHandler::Bonus::OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer,
                                                int heldBefore) const {
    // The words are taken from the answer now, because fail may run after the inventory has been
    // fetched again, when the answer can no longer be relied on to exist.
    const auto fail = [words = FailureWords::Of(answer, {"STR_ERROR", "STR_ADVERT_COMPLETE_ERROR"})] {
        DialogDefinition_Info(false, words.title, words.body, "STR_OK").EnqueueNow();
    };
    // It may have been given all the same: what the player has now tells.
    if (GSRequestTracker::IsTimeout(answer)) {
        // The Bonus is copied because this one lives inside the callback of the request, which may
        // be gone when the inventory arrives.
        return PlayerInventoryProvider::FetchAgain([=, bonus = *this] {
            // With 12 held before and 15 now, 3 were given and are counted up; a difference of 0
            // or less is reported as a failure.
            const int given = bonus.Held(PlayerManager::Player()) - heldBefore;
            given > 0 ? bonus.OnGiven(given) : fail();
        });
    }
    const std::optional<GivenBonusReward> given = ScriptDataOf<GivenBonusReward>(answer);
    if (!given || !given->playerInventory) return fail();
    asker->UpdateEntireInventory(given->playerInventory);
    if (given->amountGiven <= 0) return;
    // Only a currency gets its amount added separately, on top of the new inventory; for cards the
    // inventory just applied has to do.
    if (type == SelectedRewardType::Currencies) asker->ApplyCurrencyDelta(rewardId, given->amountGiven);
    OnGiven(given->amountGiven);
}

void CometSummaryAdvertHandler::Bonus::OnGiven(int amount) const {
    // By now the summary may be gone, or show another chest.
    if (handler && handler->m_rewardType == type && handler->m_rewardId == rewardId) handler->CountUp(amount);
}

void CometSummaryAdvertHandler::CountUp(int amountGiven) {
    if (m_rewardType == SelectedRewardType::Units) {
        if (auto* const card = GetComponent<CometSummaryCard>()) card->SetUnitId(m_rewardId);
        // The number takes half a second per card, so 6 cards run for 3 seconds, while each tween
        // of the group gets the time of a single card. Currencies keep the durations already set.
        m_rewardNumberTween->m_duration = static_cast<float>(amountGiven) * c_secondsForACard;
        for (const engine::Ref<Tweener>& tween : m_rewardGroupTween->Tweeners) tween->m_duration = c_secondsForACard;
        // Stops the group when the number has arrived. It holds its own reference and tests it, as
        // the group may be destroyed before then.
        m_rewardNumberTween->OnTweenFinish = [group = m_rewardGroupTween] {
            if (group) group->Reset();
        };
    }
    m_rewardNumberTween->SetEnabled(true);
    // Start and end are set before Reset and Play: 40 shown and 6 given run from 40 to 46.
    m_rewardNumberTween->StartValue = m_currentCountValue;
    m_rewardNumberTween->EndValue = m_currentCountValue + amountGiven;
    m_rewardNumberTween->Reset();
    m_rewardNumberTween->Play(ITweenable::Direction::Forward);
    m_rewardGroupTween->Play(ITweenable::Direction::Forward);
    // Raised at once and not when the tween ends, so a further bonus would start from the new
    // total.
    m_currentCountValue += amountGiven;
}
