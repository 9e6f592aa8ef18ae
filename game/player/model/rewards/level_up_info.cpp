#include "game/player/model/rewards/level_up_info.h"

#include <utility>

#include "game/platform/model/sharing/attribution_provider.h"
#include "game/player/model/player_manager.h"

void LevelUpInfo::Fields(RecordFields& field) {
    field("previousLevel", previousLevel)("newLevel", newLevel)("currencyReward", currencyReward);
}

void LevelUpInfo::OweTo(PlayerData& player) {
    m_debt = Debt{player.weak_from_this(), player.TimesBalancesWereRead()};
}

void LevelUpInfo::AwardCurrencyIfNotYetAwarded() {
    if (std::exchange(m_hasCurrencyBeenAwarded, true)) return;
    if (!PlayerManager::IsInstanceValid()) return;  // the process is ending
    if (m_debt && !PlayerManager::IsCurrent(m_debt->player)) return;
    PlayerData& player = PlayerManager::Player();
    if (m_debt && m_debt->timesBalancesWereRead != player.TimesBalancesWereRead()) return;
    player.ApplyCurrencyDelta(currencyReward, false);
}

void LevelUpInfo::SendAttributionAnalyticsIfNotYetSent() {
    if (newLevel <= previousLevel || std::exchange(m_hasAnalyticsBeenSent, true)) return;
    AttributionProvider::PlayerLevelUp(newLevel);
}
