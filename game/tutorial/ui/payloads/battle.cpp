// Payloads that act on the battle: its rules, its ground, its opponent and the player's hand.
#include "game/ai/tutorial/waypoint_container.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/hud/hud.h"
#include "game/core/messages/messaging.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/tutorial/ui/payloads/waits.h"
#include "game/ui/input/pointer_input_module.h"

namespace {

using Kind = PayloadType_Game;
using PayloadText::Flag;
using PayloadText::Integer;

constexpr const char* c_victoryDialogName = "";
constexpr const char* c_retryDialogName = "B3_Dialogue_TryAgain";

GameManager& Match() {
    return *GameManager::Instance();
}
// An effect that outlasts the step, but not the set.
void SwitchOn(TutorialStep& step, const char* name, std::function<void()> takeBack) {
    // Filed with the set under a name, by which a later payload can take the effect back before
    // the set does.
    step.ContainingSet().WhatIsOn().Add(name, std::move(takeBack));
}

// --- The match that comes

void SetUpGame(TutorialsManager& manager, TutorialStep& step) {
    // The first text names a bot script. Only if it is empty does the second count, as the id of
    // an AI definition. The third, the match configuration, is read in both cases.
    if (PayloadText::Of(step).empty()) {
        Match().SetForcedAiDefinition(PayloadText::Of(step, 1), true);
    } else {
        Match().SetForcedBotScript(PayloadText::Of(step));
    }
    manager.SetFTUEMatchConfig(Match().GetMatchConfigById(PayloadText::Of(step, 2)));
    FTUE_EventDispatcher::Instance()->ProcessFTUEBattleEnd(step, c_victoryDialogName, c_retryDialogName);
}

// Puts the listed units first and the rest of the deck behind them in its own order: with a deck
// of a, b, c, d the text "c, a" gives c, a, b, d. One listed unit that is not equipped drops the
// whole request, and the manager keeps the order it had.
void SetUpDeckOrder(TutorialsManager& manager, TutorialStep& step) {
    const DeckData& deck = PlayerManager::Player().EquippedDeck();
    std::vector<std::string> order = PayloadText::List(step);
    for (const std::string& unitId : order) {
        if (!deck.IsUnitEquipped(unitId)) return;
    }
    for (const std::string& unitId : deck.UnitIds()) {
        if (!std::ranges::count(order, unitId)) order.push_back(unitId);
    }
    manager.SetCustomDeckOrder(std::move(order));
}

// --- Its rules

void ChangeConfiguration(TutorialsManager&, TutorialStep& step) {
    using Config = MatchConfiguration;
    static constexpr std::pair<std::string_view, void (Config::*)(bool)> c_setters[] = {
        {"IsFtueMatch", &Config::SetIsFtueMatch},
        {"DeckEnabled", &Config::SetDeckEnabled},
        {"ResourceGainEnabled", &Config::SetResourceGainEnabled},
        {"GeneralAbilityEnabled", &Config::SetGeneralAbilityEnabled},
        {"ScoreBarEnabled", &Config::SetScoreBarEnabled},
        {"CapturePointsEnabled", &Config::SetCapturePointsEnabled},
        {"GeneralAbilityTimersEnabled", &Config::SetGeneralAbilityTimersEnabled},
    };
    // Text that is neither true nor false leaves here, before the step is marked. A name that
    // matches no entry still reaches the mark below. Names are compared exactly, while the value
    // may be in any case.
    const std::optional<bool> value = Flag(PayloadText::Of(step, 1));
    if (!value) return;
    for (const auto& [name, setter] : c_setters) {
        if (name != PayloadText::Of(step)) continue;
        Config config = Match().MatchConfig();
        (config.*setter)(*value);
    }
    step.MarkStepCompleteIfDefault();
}

void PauseGame(TutorialsManager&, TutorialStep& step) {
    const bool frozen = Flag(PayloadText::Of(step)).value_or(false);
    // Thawing goes through the filed undo if there is one, so that it does not run again later.
    // Without one the match is thawed directly. Text that cannot be read counts as false, and so
    // thaws.
    if (!frozen && step.ContainingSet().WhatIsOn().TakeBack("frozen match")) return;
    Match().FreezeGame(frozen);
    if (frozen) SwitchOn(step, "frozen match", [] { Match().FreezeGame(false); });
}
void GivePower(TutorialsManager&, TutorialStep&) {
    Messaging::Dispatch(Messages::OnRequestExtraPower);
}
void SetOpponentActive(TutorialsManager&, TutorialStep& step) {
    const std::optional<bool> active = Flag(PayloadText::Of(step));
    if (!active) return;
    Match().SetAiEnabled(*active);
    // Only stopping is filed, since a running opponent is the state that the set has to return to.
    // An unreadable text changes nothing, unlike in PauseGame, where it counts as false.
    if (!*active) SwitchOn(step, "stopped opponent", [] { Match().SetAiEnabled(true); });
}

// --- Its ground

void AdvanceTerritory(TutorialsManager&, TutorialStep&) {
    if (Player* const player = Match().GetLocalPlayer()) player->AdvanceTerritory();
}
void SetTerritory(TutorialsManager&, TutorialStep& step) {
    // Whole rather than Integer, so that an unreadable text leaves the territory as it is instead
    // of passing -1 on.
    const std::optional<int> index = PayloadText::Whole(PayloadText::Of(step));
    if (Player* const player = Match().GetLocalPlayer(); player && index) player->SetTerritory(*index);
}
void ClearPlacementTerritory(TutorialsManager&, TutorialStep&) {
    if (Player* const player = Match().GetLocalPlayer()) player->ClearFTUEPlacementTerritory();
}
void SetPlacementTerritory(TutorialsManager& manager, TutorialStep& step) {
    const std::optional<int> index = PayloadText::Whole(PayloadText::Of(step));
    Player* const player = Match().GetLocalPlayer();
    if (!player || !index) return;
    player->SetFTUEPlacementTerritory(*index);
    // The undo keeps references to the manager and the step, so both must live as long as the
    // set's record. It asks for the local player anew when it runs, and does nothing if there is
    // none by then.
    SwitchOn(step, "placement territory", [&manager, &step] { ClearPlacementTerritory(manager, step); });
}

// An empty tag lifts the constraint, any other is turned into one position at the time of the
// call. Without an arena, or with waypoints of another type, nothing changes, not even for an
// empty tag.
void ConstrainPlacement(const std::string& waypointTag) {
    const Arena* const arena = Match().GetArena();
    const auto* const waypoints = arena ? dynamic_cast<WaypointContainer*>(arena->GetWaypointContainer()) : nullptr;
    if (!waypoints) return;
    Match().SetPlacementConstraintPosition(waypointTag.empty() ? std::nullopt
                                                               : waypoints->GetRandomWaypointPosition(waypointTag));
}
void SetPlacementConstraint(TutorialsManager&, TutorialStep& step) {
    ConstrainPlacement(PayloadText::Of(step));
    // The undo goes to the match itself rather than through ConstrainPlacement, so it also works
    // when the arena or its waypoints are gone.
    SwitchOn(step, "placement constraint", [] { Match().SetPlacementConstraintPosition(std::nullopt); });
}
void ClearPlacementConstraint(TutorialsManager&, TutorialStep&) {
    ConstrainPlacement({});
}

// --- The player's hand

void UnlockCards() {
    Messaging::Dispatch(Messages::OnFTUE_UnlockInputToCardSlots);
}
void LockInputToCardSlots(TutorialsManager&, TutorialStep& step) {
    // Three separate texts, each -1 if it cannot be read: "0", "2" and "x" send 0, 2 and -1.
    Messaging::Dispatch(Messages::OnFTUE_LockInputToCardSlots, Integer(PayloadText::Of(step, 0)),
                        Integer(PayloadText::Of(step, 1)), Integer(PayloadText::Of(step, 2)));
    SwitchOn(step, "locked cards", UnlockCards);
}
void LockInputToUnit(TutorialsManager&, TutorialStep& step) {
    Messaging::Dispatch(Messages::OnFTUE_LockInputToUnit, PayloadText::Of(step));
    // The same name and undo as for locked slots, so one unlocking payload lifts either kind of
    // lock.
    SwitchOn(step, "locked cards", UnlockCards);
}
void UnlockInputToCardSlots(TutorialsManager&, TutorialStep& step) {
    // Taking back the filed lock already unlocks the cards; the direct call serves a set that has
    // none on file.
    if (!step.ContainingSet().WhatIsOn().TakeBack("locked cards")) UnlockCards();
}
void RemoveUnitFromMatchDeck(TutorialsManager&, TutorialStep& step) {
    // Without an id the step stays open. With one it is marked below even if there is no HUD or
    // deck to remove the unit from.
    if (PayloadText::Of(step).empty()) return;
    HUDGameMode* const mode = HUD::Instance() ? HUD::Instance()->GameModeHUD() : nullptr;
    if (mode && mode->Deck()) mode->Deck()->RemoveUnit(PayloadText::Of(step));
    step.MarkStepCompleteIfDefault();
}

// --- What is shown

void AnimatePowerBar(TutorialsManager&, TutorialStep& step) {
    const bool plays = Flag(PayloadText::Of(step)).value_or(false);
    // As with the frozen match, stopping uses up the filed undo, which sends the same message with
    // false. It is sent directly only if nothing was filed.
    if (!plays && step.ContainingSet().WhatIsOn().TakeBack("power bar")) return;
    Messaging::Dispatch(Messages::OnRequestEnergyBarFTUEAnimation, plays);
    if (plays)
        SwitchOn(step, "power bar", [] { Messaging::Dispatch(Messages::OnRequestEnergyBarFTUEAnimation, false); });
}
void OverrideHealthBars(TutorialsManager&, TutorialStep& step) {
    const bool shows = Flag(PayloadText::Of(step)).value_or(false);
    const auto setShown = [](bool shown) { Messaging::Dispatch(Messages::OnOverrideHealthBarVisibility, shown); };
    setShown(shows);
    // Hidden is the state that must not outlast the set, so only hiding is filed. Unreadable text
    // counts as false and hides the bars.
    if (!shows) SwitchOn(step, "hidden health bars", [setShown] { setShown(true); });
}
void TriggerTimeline(TutorialsManager&, TutorialStep& step) {
    const std::string& timeline = PayloadText::Of(step);
    FTUE_EventDispatcher::Instance()->PlayTimeline(timeline);
    // The name of the timeline is part of the entry, so timelines with different names are filed
    // apart. The undo holds its own copy of that name, as the reference above points into the
    // step's data.
    step.ContainingSet().WhatIsOn().Add("timeline " + timeline, [timeline] {
        // The undo may run when the dispatcher is already gone, and must not ask for it then.
        if (FTUE_EventDispatcher::IsInstanceValid()) FTUE_EventDispatcher::Instance()->StopTimeline(timeline);
    });
}

// --- All input

void DisableInput(TutorialsManager& manager, TutorialStep& step) {
    // The manager is given as the one who blocks, and the undo must name the same one to lift it.
    PointerInputModule_QM::SetBlockAllInput(true, &manager);
    SwitchOn(step, "blocked input", [&manager] { PointerInputModule_QM::SetBlockAllInput(false, &manager); });
}
void RestoreInput(TutorialsManager&, TutorialStep&) {
    // Names no owner, unlike the undo in DisableInput. That undo stays on file and still runs
    // later.
    PointerInputModule_QM::ResetAllInputBlocking();
}

}  // namespace

std::span<const TutorialPayloadRule> BattlePayloads() {
    // Static, because the returned span only points at the array and must outlive the call. An
    // entry without a third value ends its step at once. With false that is left to the function
    // or to whoever it hands the step to: ChangeConfiguration, for one, marks the step itself, and
    // so can leave it open on a bad value.
    static constexpr TutorialPayloadRule c_rules[] = {
        {Kind::CorvaneSetupGamePayload, SetUpGame, false},
        {Kind::SetupMatchDeckOrder, SetUpDeckOrder, false},
        {Kind::ChangeMatchConfig, ChangeConfiguration, false},
        {Kind::PauseGame, PauseGame, false},
        {Kind::FTUEDoublePower, GivePower},
        {Kind::ActivateAIProfile, SetOpponentActive, false},
        {Kind::AdvanceLocalPlayerTerritory, AdvanceTerritory, false},
        {Kind::SetLocalPlayerTerritory, SetTerritory, false},
        {Kind::SetPlacementTerritory, SetPlacementTerritory},
        {Kind::ClearPlacementTerritory, ClearPlacementTerritory},
        {Kind::SetPlacementConstraintWaypoint, SetPlacementConstraint},
        {Kind::ClearPlacementConstraintWaypoint, ClearPlacementConstraint},
        {Kind::LockInputToCardSlots, LockInputToCardSlots},
        {Kind::LockInputToUnit, LockInputToUnit},
        {Kind::UnlockInputToCardSlots, UnlockInputToCardSlots},
        {Kind::RemoveUnitFromMatchDeck, RemoveUnitFromMatchDeck, false},
        {Kind::HighlightUnitAndWaitForPlayer, HighlightUnitAndWaitForPlayer, false},
        {Kind::ToggleEnergyBarAnimation, AnimatePowerBar},
        {Kind::OverrideGeneralHealthbarVisibility, OverrideHealthBars, false},
        {Kind::TriggerActionHighlighting, TriggerTimeline},
        {Kind::DisableInputUI, DisableInput},
        {Kind::RestoreInputUI, RestoreInput},
    };
    return c_rules;
}
