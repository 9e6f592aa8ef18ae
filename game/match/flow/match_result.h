#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/types/enum_table.h"
#include "game/core/data/data_object.h"

// How the last match ended for the player. The backend sends it; a match that it doesn't judge makes its own.
class MatchResult {
public:
    enum class Outcome { Loss, Win, Tie };

    MatchResult() = default;
    explicit MatchResult(Outcome outcome);         // leaves the rank points as they are
    explicit MatchResult(QM::QMDataObject& data);  // as the backend sends it

    Outcome MatchOutcome() const;  // raises an error when the backend named none of the three
    int RankPointsBefore() const { return m_rankPointsBefore; }
    int RankPointsAfter() const { return m_rankPointsAfter; }
    int RankPointsChange() const { return m_rankPointsAfter - m_rankPointsBefore; }
    void SetRankPoints(int before, int after) {  // the tutorial grants its own
        m_rankPointsBefore = before;
        m_rankPointsAfter = after;
    }
    int TierChange() const { return m_tierChange; }
    bool IsNewTier() const { return m_isNewTier; }  // reached for the first time
    const std::string& SessionId() const { return m_sessionId; }
    const std::vector<QM::QMDataObjectPtr>& VictoryRewardsSlots() const { return m_victoryRewardsSlots; }
    const std::string& RewardWonId() const { return m_rewardWonId; }
    const std::string& RewardPlayedId() const { return m_rewardPlayedId; }
    bool HasAnyRewards() const { return !m_rewardWonId.empty() || !m_rewardPlayedId.empty(); }

private:
    std::string m_result;
    int m_rankPointsBefore = 0;
    int m_rankPointsAfter = 0;
    int m_tierChange = 0;
    bool m_isNewTier = false;
    std::string m_sessionId;
    std::vector<QM::QMDataObjectPtr> m_victoryRewardsSlots;
    std::string m_rewardWonId;
    std::string m_rewardPlayedId;
};
const engine::EnumTable& EnumTableOf(MatchResult::Outcome);
