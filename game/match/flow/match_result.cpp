#include "game/match/flow/match_result.h"

#include <charconv>

#include "engine/base/error.h"
#include "game/match/surroundings/match_services.h"

const engine::EnumTable& EnumTableOf(MatchResult::Outcome) {
    static constexpr engine::EnumMember members[] = {{"Loss", 0}, {"Win", 1}, {"Tie", 2}};
    static constexpr engine::EnumTable table{"MatchResult.Outcome", members};
    return table;
}

MatchResult::MatchResult(Outcome outcome)
    : m_result(engine::EnumName(outcome)),
      m_rankPointsBefore(LocalProfile::Get().RankPoints()),
      m_rankPointsAfter(m_rankPointsBefore) {}

MatchResult::MatchResult(QM::QMDataObject& data)
    : m_result(data.GetString("result")),
      m_rankPointsBefore(data.GetInt("rankPointsBefore")),
      m_rankPointsAfter(data.GetInt("rankPointsAfter")),
      m_tierChange(data.GetInt("tierChange")),
      m_isNewTier(data.GetBool("isNewTier")),
      m_sessionId(data.GetString("sessionId")),
      m_victoryRewardsSlots(
          data.GetQMDataObjectList("victoryRewardsSlots").value_or(std::vector<QM::QMDataObjectPtr>())),
      m_rewardWonId(data.GetString("rewardWonId")),
      m_rewardPlayedId(data.GetString("rewardPlayedId")) {}

MatchResult::Outcome MatchResult::MatchOutcome() const {
    if (const auto named = engine::EnumFromName<Outcome>(m_result)) return *named;
    int number = -1;  // older answers give it as a number
    const char* const end = m_result.data() + m_result.size();
    if (std::from_chars(m_result.data(), end, number).ptr != end || !EnumTableOf(Outcome{}).Find(number))
        throw engine::Error("a match result names no outcome: \"" + m_result + "\"");
    return static_cast<Outcome>(number);
}
