#include "game/meta/quests/model/battle/quest_trackers.h"

#include "game/match/flow/game_manager.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/entity_reference.h"
#include "game/units/kinds/general_unit.h"

namespace {

// That of the deck once none is on the field any more.
std::string GeneralOfLocalPlayer() {
    const GameManager& match = *GameManager::Instance();
    const Player& local = *match.GetLocalPlayer();
    if (const GeneralUnit* const general = local.GetGeneralUnit()) return general->UnitId();
    const DeckData* const deck = match.GetUnitLoader()->GetDeckData(local.PeerId());
    return deck ? deck->GeneralUnitId() : std::string();
}

}  // namespace

UnitCountQuestTracker::UnitCountQuestTracker(std::string messageName, Player* ownerFilter)
    : m_messageName(std::move(messageName)), m_ownerFilter(ownerFilter) {
    m_listening.To(QM::Message<LockstepEntityReference*>{m_messageName}, this,
                   &UnitCountQuestTracker::OnTrackedEventOccurred);
}

void UnitCountQuestTracker::OnTrackedEventOccurred(LockstepEntityReference* entityRef) {
    if (!entityRef || !entityRef->IsValid()) return;
    const LockstepEntity& unit = *entityRef->Entity();
    if (!m_ownerFilter || unit.Player() == m_ownerFilter) ++m_trackerMap[unit.UnitId()];
}

PlayerEventCounterQuestTracker::PlayerEventCounterQuestTracker(std::string messageName, Player* ownerFilter)
    : m_messageName(std::move(messageName)), m_ownerFilter(ownerFilter) {
    m_listening.To(QM::Message<Player*>{m_messageName}, this, &PlayerEventCounterQuestTracker::OnTrackedEventOccurred);
}

void PlayerEventCounterQuestTracker::OnTrackedEventOccurred(Player* player) {
    if (m_ownerFilter && player != m_ownerFilter) return;
    ++m_counterDictionary[GeneralOfLocalPlayer()];
}
