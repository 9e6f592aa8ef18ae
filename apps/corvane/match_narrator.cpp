/*
 * Prints a running account of the match, one line for each event it tells. The constructor
 * subscribes the handlers to the match's messages; they build a sentence, with SideName and NameOf
 * where a player or unit is involved, and pass it to Tell. Tell puts the match time before it,
 * taken from the lockstep frame and not from a wall clock, so a match run at high speed shows the
 * same times.
 */
#include "apps/corvane/match_narrator.h"

#include <cstdio>

#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/kinds/unit_tower.h"

namespace {

// Falls back to the bare id when no definition is found, so the line is still told.
std::string NameOf(const std::string& unitId) {
    const UnitDefinition* const unit = UnitSource::Get().GetUnitDefinition(unitId);
    return unit ? unit->UnitName() : unitId;
}

void Tell(const std::string& line) {
    // Whole division drops the fraction of a second: a frame 125.9 seconds into the match is told
    // as 2:05.
    const int seconds = LockstepManager::Instance()->CurrentFrame() / LockstepManager::c_fps;
    std::printf("%d:%02d  %s\n", seconds / 60, seconds % 60, line.c_str());
}

}  // namespace

// Whatever isn't 0 is Red, even a negative index, so callers sort out "nobody" first.
std::string SideName(int playerIdx) {
    return playerIdx == 0 ? "Blue" : "Red";
}

MatchNarrator::MatchNarrator() {
    QM::Messaging::AddListener(Messages::OnPlayCard, this, &MatchNarrator::OnPlayCard);
    QM::Messaging::AddListener(Messages::OnHeroAbilityLost, this, &MatchNarrator::OnHeroAbilityLost);
    QM::Messaging::AddListener(Messages::OnPointOwnershipChange, this, &MatchNarrator::OnPointOwnershipChange);
    QM::Messaging::AddListener(Messages::OnGeneralWounded, this, &MatchNarrator::OnGeneralWounded);
    QM::Messaging::AddListener(Messages::OnTowerDestroyed, this, &MatchNarrator::OnTowerDestroyed);
    QM::Messaging::AddListener(Messages::OnExtraPowerGranted, this, &MatchNarrator::OnExtraPowerGranted);
    QM::Messaging::AddListener(Messages::OnOvertimeReached, this, &MatchNarrator::OnOvertimeReached);
}

void MatchNarrator::OnPlayCard(PlayerDeck::CardSlot* slot) {
    const UnitDefinition* const card = slot->GetUnitDefinition();
    if (!card) return;
    const char* const does = slot->IsHeroAbility() ? " uses the ability of " : " plays ";
    Tell(SideName(slot->Deck().Player()->PlayerIdx()) + does + NameOf(card->UnitId()));
}

void MatchNarrator::OnHeroAbilityLost(PlayerDeck::CardSlot* slot) {
    const UnitDefinition* const hero = slot->GetUnitDefinition();
    if (hero) Tell(SideName(slot->Deck().Player()->PlayerIdx()) + " loses its hero " + NameOf(hero->UnitId()));
}

void MatchNarrator::OnPointOwnershipChange(Player* player) {
    // A change that leaves the point without an owner comes as null and isn't told.
    if (player) Tell(SideName(player->PlayerIdx()) + " captures the gate");
}

void MatchNarrator::OnGeneralWounded(int playerIdx, int woundCount) {
    // The wound that reaches c_maxWounds is the fall; those before it are told as wounds.
    Tell(SideName(playerIdx) + (woundCount < GeneralUnit::c_maxWounds ? "'s general is wounded" : "'s general falls"));
}

void MatchNarrator::OnTowerDestroyed(int playerIdx, LockstepEntityReference*) {
    Tell(SideName(playerIdx) + "'s tower falls");
}

void MatchNarrator::OnExtraPowerGranted() {
    Tell("Power flows twice as fast");
}

void MatchNarrator::OnOvertimeReached() {
    Tell("Overtime: the first lead wins");
}
