#include "game/player/model/player_data.h"

#include <algorithm>
#include <ranges>

#include "game/core/services/module_log.h"
#include "game/core/services/season_pass.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/model/player_requests.h"

namespace {

template <class Read>
void SkipUnreadable(Read&& read) {
    try {
        read();
    } catch (const engine::Error& error) {
        LogUnreadable(error);
    }
}

}  // namespace

PlayerData::PlayerData(const PlayerDataResponse& anotherPlayer)
    : m_displayName(anotherPlayer.displayName),
      m_hasName(anotherPlayer.hasName),
      m_level(anotherPlayer.level),
      m_xp(anotherPlayer.xp),
      m_won(anotherPlayer.won),
      m_lost(anotherPlayer.lost),
      m_tied(anotherPlayer.tied),
      m_winStreak(anotherPlayer.winStreak),
      m_loseStreak(anotherPlayer.loseStreak),
      m_ownedUnitCount(anotherPlayer.ownedUnitCount),
      m_numIAPs(anotherPlayer.numIAPs),
      m_rankPoints(anotherPlayer.rankPoints),
      m_highestRankPoints(anotherPlayer.highestRankPoints),
      m_tier(anotherPlayer.tier),
      m_highestTier(anotherPlayer.highestTier) {}

// --- Profile

std::string PlayerData::PlaceholderDisplayName() {
    return QM::Text::Get("STR_FTUE_GENERAL");
}

bool PlayerData::HasExternalID(SocialPlatform platform) const {
    return m_externalIds.contains(SocialPlatformHelper::GetGameServerShortCode(platform));
}

void PlayerData::OnPlayerDataUpdateRecieved(const QM::QMDataObjectPtr& data) {
    if (!data) return;
    ReadCounters(*data);
    if (ReadBalances(*data)) ReadExternalIds(*data);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void PlayerData::ReadCounters(const QM::QMDataObject& data) {
    const std::pair<std::string_view, int&> counters[] = {{"rankPoints", m_rankPoints},
                                                          {"level", m_level},
                                                          {"tier", m_tier},
                                                          {"xp", m_xp},
                                                          {"won", m_won},
                                                          {"lost", m_lost},
                                                          {"tied", m_tied},
                                                          {"winStreak", m_winStreak},
                                                          {"loseStreak", m_loseStreak},
                                                          {"highestTier", m_highestTier},
                                                          {"highestRankPoints", m_highestRankPoints}};
    const int tierBefore = m_tier;
    for (const auto& counter : counters) {
        SkipUnreadable([&] { counter.second = data.GetInt(counter.first, counter.second); });
    }
    // A season's end can take a tier before its change was shown.
    if (m_pendingTierChange != 0)
        m_pendingTierChange = QM::SaturatedSum(m_pendingTierChange, QM::SaturatedDifference(m_tier, tierBefore));
    SkipUnreadable([&] { m_hasName = data.GetBool("hasName", m_hasName); });
    SkipUnreadable([&] { m_displayName = data.GetString("displayName", m_displayName); });
}

bool PlayerData::ReadBalances(const QM::QMDataObject& data) {
    if (!data.Contains("currencies")) return true;
    EnsureCurrenciesTracked();
    const QM::DataMapPtr listed = data.GetDict("currencies");
    if (!listed) return false;
    const QM::QMDataObject amounts(*listed);
    for (const auto& entry : amounts) {
        const auto& [code, amount] = entry;
        const std::optional<CurrencyType> type = CurrencyHelper::Find(code);
        if (type) SkipUnreadable([&] { m_balances.at(*type) = {.held = amounts.GetLong(engine::EnumName(*type))}; });
    }
    ++m_timesBalancesWereRead;
    return true;
}

void PlayerData::ReadExternalIds(const QM::QMDataObject& data) {
    const QM::DataMapPtr ids = data.GetDict("externalIds");
    if (!ids) return;
    for (const auto& [platform, id] : *ids) {
        if (const auto* const text = std::get_if<std::string>(&id)) m_externalIds[platform] = *text;
    }
}

void PlayerData::OnPlayerLevelUpReceived(const services::Json& data) {
    const auto levelUp = TryReadRecord<std::shared_ptr<LevelUpInfo>>(data);
    if (levelUp && *levelUp) OnPlayerLevelUp(*levelUp);
}

void PlayerData::OnPlayerLevelUp(const std::shared_ptr<LevelUpInfo>& levelUpInfo) {
    DialogDefinition_UpgradeUnit::EnqueueLevelUp(levelUpInfo, *this);
    m_level = levelUpInfo->newLevel;
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void PlayerData::GainXP(int delta) {
    m_xp = QM::SaturatedSum(m_xp, delta);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void PlayerData::SetDisplayName(std::string name) {
    m_displayName = std::move(name);
    m_hasName = true;
}

// --- Rank

bool PlayerData::IsWayfarer() const {
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    return m_rankPoints >= (ladder ? ladder->WayfarerThreshold() : ProgressionSettings().WayfarerThreshold());
}

void PlayerData::SetPendingTierChange(int change) {
    m_pendingTierChange = change;
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
}

void PlayerData::SetRankPoints_FTUE(int rankPoints) {
    if (TutorialProgress::Get().IsLastSetComplete()) return;
    const int change = m_pendingVisibleRankPointChange = QM::SaturatedDifference(rankPoints, m_rankPoints);
    m_rankPoints = m_highestRankPoints = rankPoints;
    Messaging::Dispatch(Messages::OnFTUEBattlePointsChanged, change);
}

// --- Victory rewards

const VictoryRewardsSlot* PlayerData::EarliestIncompleteVictoryRewardsSlot() const {
    const auto found = std::ranges::find_if_not(m_victoryRewardsSlots, &VictoryRewardsSlot::ProgressIsFull);
    return found == m_victoryRewardsSlots.end() ? nullptr : &*found;
}

const VictoryRewardsSlot* PlayerData::LatestCompleteVictoryRewardsSlot() const {
    for (const VictoryRewardsSlot& slot : std::views::reverse(m_victoryRewardsSlots)) {
        if (slot.ProgressIsFull()) return &slot;
    }
    return nullptr;
}

int PlayerData::TotalClaimableSlots() const {
    return static_cast<int>(std::ranges::count_if(m_victoryRewardsSlots, &VictoryRewardsSlot::FreeRewardReadyToClaim) +
                            std::ranges::count_if(m_victoryRewardsSlots, &VictoryRewardsSlot::VipRewardReadyToClaim));
}

std::optional<int> PlayerData::EarliestTimerSlotIndex() const {
    if (SeasonPass::IsVip()) return std::nullopt;
    for (std::size_t i = 0; i < m_victoryRewardsSlots.size() && m_victoryRewardsSlots[i].ProgressIsFull(); ++i) {
        if (m_victoryRewardsSlots[i].IsCoolingDown()) return static_cast<int>(i);
    }
    return std::nullopt;
}

void PlayerData::ClearNewVictoryProgress() {
    for (VictoryRewardsSlot& slot : m_victoryRewardsSlots) slot.ClearNewProgress();
}

void PlayerData::UpdateVictoryRewardsSlots(std::vector<VictoryRewardsSlot> slots) {
    if (slots.empty()) return;
    for (std::size_t i = 0; i < std::min(slots.size(), m_victoryRewardsSlots.size()); ++i) {
        slots[i].SetOldProgress(m_victoryRewardsSlots[i].progress);
    }
    m_victoryRewardsSlots = std::move(slots);
    Messaging::Dispatch(Messages::OnInventoryChanged);
}
