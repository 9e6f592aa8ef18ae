/*
 * Pays the reward of a level-up and reports the level, each at most once for the object, by flags
 * that are raised on the first attempt.
 */
#include "game/player/model/rewards/level_up_info.h"

#include <utility>

#include "game/platform/model/sharing/attribution_provider.h"
#include "game/player/model/player_manager.h"

void LevelUpInfo::Fields(RecordFields& field) {
    field("previousLevel", previousLevel)("newLevel", newLevel)("currencyReward", currencyReward);
}

void LevelUpInfo::OweTo(PlayerData& player) {
    if (!m_toldBefore) m_toldBefore.emplace(player);
}

void LevelUpInfo::AwardCurrencyIfNotYetAwarded() {
    // The flag is raised before the checks, so a call that pays nothing also settles the reward.
    if (std::exchange(m_hasCurrencyBeenAwarded, true)) return;
    if (!PlayerManager::IsInstanceValid()) return;  // the process is ending
    // Balances told since OweTo hold the reward already.
    if (m_toldBefore && !m_toldBefore->AreBalancesLatest()) return;
    PlayerManager::Player().ApplyCurrencyDelta(currencyReward, false);
}

void LevelUpInfo::SendAttributionAnalyticsIfNotYetSent() {
    if (newLevel <= previousLevel || std::exchange(m_hasAnalyticsBeenSent, true)) return;
    AttributionProvider::PlayerLevelUp(newLevel);
}
