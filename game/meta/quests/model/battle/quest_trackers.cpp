#include "game/meta/quests/model/battle/quest_trackers.h"

#include <algorithm>
#include <iterator>

#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_units.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/entity_reference.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"

namespace {

// What content may name as "m_messageName".
constexpr UnitCountQuestTracker::Event c_countedUnitEvents[] = {Messages::OnUnitBeginSpawning,
                                                                Messages::OnUnitKilledByOpponent};
constexpr PlayerEventCounterQuestTracker::Event c_countedPlayerEvents[] = {Messages::OnRiftdoorPointCapturedEvent,
                                                                           Messages::OnPointOwnershipChange,
                                                                           Messages::OnPlayerUsedHeroAbility,
                                                                           Messages::OnPlayerTriggeredEmote,
                                                                           Messages::OnMatchEnded,
                                                                           Messages::OnTimeLimitMatchWin,
                                                                           Messages::OnPerfectMatchWin};

// That of the deck once none is on the field any more.
std::string GeneralOfLocalPlayer() {
    const GameManager& match = *GameManager::Instance();
    const Player& local = *match.GetLocalPlayer();
    if (const GeneralUnit* const general = local.GetGeneralUnit()) return general->UnitId();
    const DeckData* const deck = match.GetUnitLoader()->GetDeckData(local.PeerId());
    return deck ? deck->GeneralUnitId() : std::string();
}

}  // namespace

const UnitCountQuestTracker::Event* UnitCountQuestTracker::FindEvent(std::string_view messageName) {
    const auto* const found = std::ranges::find(c_countedUnitEvents, messageName, &Event::id);
    return found != std::end(c_countedUnitEvents) ? found : nullptr;
}

UnitCountQuestTracker::UnitCountQuestTracker(std::string messageName, Player* ownerFilter)
    : m_messageName(std::move(messageName)), m_ownerFilter(ownerFilter) {
    const Event* const event = FindEvent(m_messageName);
    if (event) m_listening.To(*event, this, &UnitCountQuestTracker::OnTrackedEventOccurred);
}

void UnitCountQuestTracker::OnTrackedEventOccurred(LockstepEntityReference* entityRef) {
    if (!entityRef || !entityRef->IsValid()) return;
    const LockstepEntity& unit = *entityRef->Entity();
    if (!m_ownerFilter || unit.Player() == m_ownerFilter) ++m_trackerMap[unit.UnitId()];
}

const PlayerEventCounterQuestTracker::Event* PlayerEventCounterQuestTracker::FindEvent(std::string_view messageName) {
    const auto* const found = std::ranges::find(c_countedPlayerEvents, messageName, &Event::id);
    return found != std::end(c_countedPlayerEvents) ? found : nullptr;
}

PlayerEventCounterQuestTracker::PlayerEventCounterQuestTracker(std::string messageName, Player* ownerFilter)
    : m_messageName(std::move(messageName)), m_ownerFilter(ownerFilter) {
    const Event* const event = FindEvent(m_messageName);
    if (event) m_listening.To(*event, this, &PlayerEventCounterQuestTracker::OnTrackedEventOccurred);
}

void PlayerEventCounterQuestTracker::OnTrackedEventOccurred(Player* player) {
    if (m_ownerFilter && player != m_ownerFilter) return;
    ++m_counterDictionary[GeneralOfLocalPlayer()];
}
