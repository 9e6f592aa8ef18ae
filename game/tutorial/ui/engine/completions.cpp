// What the game's steps wait for: the completion conditions of TutorialsManager, and those that complete whole sets.
#include <cmath>

#include "game/core/text/text_format.h"
#include "game/match/flow/game_manager.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_reference.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/listeners.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_base.h"

namespace {

// Gives nothing for text that isn't a number, so each caller decides what a missing value means.
std::optional<float> NumberIn(const std::string& text) {
    const std::optional<double> number = QM::ParseNumber(text);
    return number ? std::optional(static_cast<float>(*number)) : std::nullopt;
}
// A missing player, general or health component counts as full health. With a threshold of 0.5, 1
// < 0.5 is false, so the step doesn't end before the general is there.
float RemoteGeneralHealth() {
    const Player* const player = GameManager::Instance()->GetRemotePlayer();
    const GeneralUnit* const general = player ? player->GetGeneralUnit() : nullptr;
    const auto* const health = general ? general->GetComponent<LockstepAttackable>() : nullptr;
    return health ? health->GetHealthBarPercentage() : 1;
}

}  // namespace

// Arms a condition for the kinds that need the running match and leaves the others to the base
// class. The data must have as many entries as its kind reads: one for a single threshold or a
// wait, two for resources or time, three for the counting kinds.
void TutorialsManager::SetupTutorialStepCompletionListener(TutorialStep& step) {
    if (step.CompletionTriggerOverridden) return;
    const std::vector<std::string>& data = step.CompletionData();
    const auto type = CompletionType_Game(step.CompletionType());
    switch (type) {
        case CompletionType_Game::HasRequiredResources:
        case CompletionType_Game::RemoteGeneralBelowHealth: {
            const std::optional<float> threshold = NumberIn(data[0]);
            return Arm(step,
                       threshold ? std::optional(ArmedCondition{.type = type, .threshold = *threshold}) : std::nullopt);
        }
        case CompletionType_Game::HasRequiredResourcesOrTimePassed: {
            const std::optional<float> power = NumberIn(data[0]), seconds = NumberIn(data[1]);
            // Both numbers are needed. If one can't be read, nothing is armed and the step that
            // waited before keeps its place.
            if (!power || !seconds) return;
            return Arm(step, ArmedCondition{.type = type, .threshold = *power, .frame = FrameAfter(*seconds)});
        }
        case CompletionType_Game::EnemyUnitsKilled:
        case CompletionType_Game::EnemyUnitsSpawned:
        case CompletionType_Game::EnemyUnitsKilledOrTimePassed:
        case CompletionType_Game::PlayerUnitsKilledOrTimePassed:
            return ArmCounting(step, type);
        case CompletionType_Game::WaitForLockstepTime:
            // Unreadable seconds count as 0, which makes the condition true at the next test.
            return Arm(step, ArmedCondition{.type = type, .frame = FrameAfter(NumberIn(data[0]).value_or(0))});
        case CompletionType_Game::CorvaneSetupGameCompletionTrigger:
        case CompletionType_Game::LocalNotificationsAccepted:
        case CompletionType_Game::RemoteNotificationsAccepted:
            break;
    }
    // Kinds that the switch doesn't handle, the base class's own among them, come here.
    TutorialsManager_QM::SetupTutorialStepCompletionListener(step);
}

// Without a condition the one before stays armed, and completes this step.
void TutorialsManager::Arm(TutorialStep& step, std::optional<ArmedCondition> condition) {
    // There is room for one waiting step. A new one takes the place of the former, which this
    // mechanism then no longer ends.
    m_endsWithCondition = step.ThisRun();
    if (!condition) return;
    m_armed = std::move(condition);
    m_counting.Stop();
    // The frame callback is added once and serves every later condition. It holds a reference that
    // it checks before use, so a frame simulated after the manager has gone does nothing.
    if (!std::exchange(m_testsEachFrame, true)) {
        LockstepManager::Instance()->OnFrameSimulated.Add([self = engine::Ref(this)] {
            if (self) self->TestForStepCompletion();
        });
    }
}
// All three entries are read for each counting kind, though the frame matters only to those that
// may also end by time. A count that can't be read arms nothing.
void TutorialsManager::ArmCounting(TutorialStep& step, CompletionType_Game type) {
    const std::vector<std::string>& data = step.CompletionData();
    const std::optional<int> count = PayloadText::Whole(data[0]);
    if (!count) return;
    // Arm stops the former counting, so it has to come before the new listener is added below; the
    // other way round it would stop the new one.
    Arm(step, ArmedCondition{.type = type,
                             .remainingUnits = *count,
                             .unitId = data[1],
                             .countsRemoteUnits = type != CompletionType_Game::PlayerUnitsKilledOrTimePassed,
                             .frame = FrameAfter(NumberIn(data[2]).value_or(0))});
    const bool countsSpawns = type == CompletionType_Game::EnemyUnitsSpawned;
    m_counting.To(countsSpawns ? Messages::OnUnitBeginSpawning : Messages::OnUnitKilledByOpponent, this,
                  &TutorialsManager::Count);
}
// Turns seconds into a frame of the simulation, so the wait follows simulated and not real time.
// At 30 frames a second, 2.5 seconds are 75 frames, and from frame 400 that gives 475. The clamp
// keeps very large values within what an int can hold.
int TutorialsManager::FrameAfter(float seconds) const {
    const LockstepManager& simulation = *LockstepManager::Instance();
    const float frames = seconds * static_cast<float>(simulation.FramesPerSecond());
    return simulation.CurrentFrame() + static_cast<int>(std::nearbyint(std::clamp(frames, -1e6f, 1e6f)));
}

// Only lowers the number; the step ends at the next frame test. A unit counts if both its type and
// its owner match, so with 2 remaining, two matching units bring it to 0.
void TutorialsManager::Count(LockstepEntityReference* unit) {
    if (!m_armed || !unit->IsValid()) return;
    const GameManager& match = *GameManager::Instance();
    const Player* const counted = m_armed->countsRemoteUnits ? match.GetRemotePlayer() : match.GetLocalPlayer();
    if (unit->Entity()->UnitId() == m_armed->unitId && unit->Entity()->Player() == counted) --m_armed->remainingUnits;
}

bool TutorialsManager::IsMet(const ArmedCondition& condition) const {
    const bool hasTimePassed = LockstepManager::Instance()->CurrentFrame() >= condition.frame;
    // Below 1 and not exactly 0, because several units can be counted between two tests, and a
    // count of 0 is met from the start.
    const bool areUnitsCounted = condition.remainingUnits < 1;
    switch (condition.type) {
        case CompletionType_Game::HasRequiredResources:
            // Unknown power counts as -1, so a threshold of 0 or more isn't met until the power is
            // known.
            return LocalPower().value_or(-1) >= condition.threshold;
        case CompletionType_Game::HasRequiredResourcesOrTimePassed:
            return hasTimePassed || LocalPower().value_or(-1) >= condition.threshold;
        case CompletionType_Game::RemoteGeneralBelowHealth:
            return RemoteGeneralHealth() < condition.threshold;
        case CompletionType_Game::EnemyUnitsKilled:
        case CompletionType_Game::EnemyUnitsSpawned:
            return areUnitsCounted;
        case CompletionType_Game::EnemyUnitsKilledOrTimePassed:
        case CompletionType_Game::PlayerUnitsKilledOrTimePassed:
            return areUnitsCounted || hasTimePassed;
        case CompletionType_Game::WaitForLockstepTime:
            return hasTimePassed;
        default:
            return false;
    }
}
// Runs after each simulated frame. Condition, listener and waiting step are all cleared before the
// step is completed, since completing it can begin another that arms its own condition, and
// clearing later would wipe that out.
void TutorialsManager::TestForStepCompletion() {
    if (!m_armed || !IsMet(*m_armed)) return;
    m_armed.reset();
    m_counting.Stop();
    CompleteRun(std::exchange(m_endsWithCondition, {}));
}

// --- Whole sets

bool TutorialsManager::IsSetAutocompleteConditionComplete(const TutorialSet& set) const {
    const PlayerData& player = PlayerManager::Player();
    // Before the inventory has arrived the player would seem to own nothing, so no set is judged
    // until then.
    if (!player.HasReceivedInventory()) return false;
    const std::string& data = set.AutocompleteConditionData();
    const bool hasCatalogue =
        UnitDefinitionsProvider::HasInstance() && UnitDefinitionsProvider::Instance()->HasGotUnitDefinitions();
    switch (AutocompleteConditionType_Game(set.AutocompleteConditionType())) {
        case AutocompleteConditionType_Game::OwnedUnitsCount:
            // Met when the number is reached: for 5, the fifth owned unit is enough. Without the
            // unit catalogue the answer is no.
            return hasCatalogue && std::ssize(player.GetOwnedUnits(nullptr, CardSortMode::Tier)) >=
                                       PayloadText::Whole(data).value_or(0);
        case AutocompleteConditionType_Game::EquippedUnitsCount:
            // Has to be exceeded: for 5, six units must be in the deck. This kind doesn't need the
            // catalogue.
            return std::ssize(player.EquippedDeck().UnitIds()) > PayloadText::Whole(data).value_or(0);
        case AutocompleteConditionType_Game::OwnedUnitId:
            return hasCatalogue && !data.empty() && player.IsUnitOwned(data);
        case AutocompleteConditionType_Game::CheckUnitLevelledUp: {
            const UnitUpgradeSettings* const upgrades = PropertyProvider::UnitUpgradeSettings();
            // Ownership is checked first, because GetUnitOrDefault below also answers for a unit
            // that the player doesn't have.
            if (!hasCatalogue || !upgrades || data.empty() || !player.IsUnitOwned(data)) return false;
            const UnitDefinition* const unit = UnitDefinitionsProvider::Instance()->GetUnitDefinition(data);
            // The level must lie above the unit's default one: with a default of 3, level 3 isn't
            // enough and level 4 is.
            return player.GetUnitOrDefault(data).level > upgrades->GetDefaultLevel(unit);
        }
    }
    return TutorialsManager_QM::IsSetAutocompleteConditionComplete(set);
}
