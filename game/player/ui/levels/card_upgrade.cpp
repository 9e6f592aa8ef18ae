/*
 * Holds one upgrade answer and passes it to the player's model in steps. Each step asks Recipient
 * first, which gives no player once the balances have been read anew. GiveTheRest makes up for the
 * steps that have not run yet and then settles the level-up.
 */
#include "game/player/ui/levels/card_upgrade.h"

#include <utility>

#include "game/player/model/player_manager.h"
#include "game/widgets/display/timelines/flight.h"
#include "game/widgets/display/timelines/timeline_manager.h"

std::shared_ptr<CardUpgrade> CardUpgrade::Read(const services::BackendAnswer& answer, PlayerData& player) {
    std::optional<UpgradedUnit> upgraded = ScriptDataOf<UpgradedUnit>(answer);
    // GiveBalancesAndLevel reads the currencies without a check, so an answer lacking them must
    // stop here.
    if (!upgraded || !upgraded->unitData || !upgraded->currencies) return nullptr;
    return std::make_shared<CardUpgrade>(std::move(*upgraded), player);
}

CardUpgrade::CardUpgrade(UpgradedUnit answer, PlayerData& player) : m_answer(std::move(answer)), m_toldBefore(player) {
    if (LevelUp()) LevelUp()->OweTo(player);
}

PlayerData* CardUpgrade::Recipient() const {
    return m_toldBefore.AreBalancesLatest() ? &PlayerManager::Player() : nullptr;
}

void CardUpgrade::GiveCard() {
    if (PlayerData* const player = Recipient()) player->UpdateInventoryItem(m_answer.unitData);
}

void CardUpgrade::GiveXP() {
    // Marked as given even if there is no recipient, so a later call does not try again.
    if (!std::exchange(m_hasGivenXP, true) && Recipient()) Recipient()->GainXP(m_answer.xpGained);
}

void CardUpgrade::GiveBalancesAndLevel() {
    if (std::exchange(m_hasGivenBalances, true) || !Recipient()) return;
    if (!LevelUp()) return Recipient()->UpdateCurrencies(*m_answer.currencies);
    Recipient()->SetPlayerLevel(LevelUp()->newLevel);
    // The answer's balances include the level-up's reward. With 500 told and a reward of 100, 400
    // is set here and GiveTheRest has the other 100 awarded.
    Recipient()->UpdateCurrencies(*m_answer.currencies - LevelUp()->currencyReward);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void CardUpgrade::GiveTheRest() {
    GiveXP();
    GiveBalancesAndLevel();
    if (!LevelUp()) return;
    LevelUp()->AwardCurrencyIfNotYetAwarded();
    LevelUp()->SendAttributionAnalyticsIfNotYetSent();
}

void CardUpgrade::ConveyXP(std::function<void()> onFirstArrived, std::function<void()> onAllArrived) {
    LetFly(MetaAnimTimelineManager::c_playerGainXpFromUnitID, std::move(onFirstArrived), std::move(onAllArrived));
}
