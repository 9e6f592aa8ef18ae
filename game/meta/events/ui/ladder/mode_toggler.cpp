/*
 * Switches between the four looks of an event's ladder: competing, won, lost and the offer of a
 * life. RefreshStates decides; a purchase or a refusal reaches it as a stored value and is played
 * as a timed transition before the look is chosen. While one runs, input is blocked and no toggler
 * changes its look. OnUpdate ends it and has the state judged again.
 */
#include "game/meta/events/ui/ladder/mode_toggler.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/meta/events/model/event_messages.h"
#include "game/widgets/parts.h"
#include "game/widgets/widget_surroundings.h"

namespace {

// Kept for the whole process, so togglers see each other's transitions.
struct TransitionsActive {
    int count = 0;
};

}  // namespace

void BattleLadderModeStateToggler::Describe(engine::TypeBuilder<BattleLadderModeStateToggler>& type) {
    type.Class<engine::Component>("BattleLadderModeStateToggler");
    ENGINE_FIELDS(m_activelyCompetingState, m_wonState, m_lostState, m_offerLifePurchaseState, m_ladderDisplay,
                  m_purchaseLifeStrikesDisplay);
}

bool BattleLadderModeStateToggler::ScreenTransitionActive() {
    return engine::ProcessState<TransitionsActive>().count > 0;
}

// The count follows the object's lifetime: emplace raises it, and reset lowers it again.
BattleLadderModeStateToggler::Transition::Transition(float seconds)
    : secondsLeft(seconds), block("the event's ladder") {
    ++engine::ProcessState<TransitionsActive>().count;
}
BattleLadderModeStateToggler::Transition::~Transition() {
    --engine::ProcessState<TransitionsActive>().count;
}

void BattleLadderModeStateToggler::OnEnabled() {
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &BattleLadderModeStateToggler::OnEntryUpdated);
    m_listening.To(Messages::OnTimedEventPlayerLivesPurchased, this, &BattleLadderModeStateToggler::OnLivesPurchased);
    m_listening.To(Messages::OnTimedEventPlayerLivesDeclined, this, &BattleLadderModeStateToggler::OnLivesDeclined);
}

void BattleLadderModeStateToggler::OnDisabled() {
    m_listening.Stop();
    // Ended here rather than left to OnUpdate, so neither the count nor the input block outlasts
    // the toggler's time on screen.
    m_transition.reset();
}

void BattleLadderModeStateToggler::Populate(const TimedEventInstancePtr& event) {
    m_displayedInstance = event;
    RefreshStates();
}

void BattleLadderModeStateToggler::OnLivesPurchased(int bought) {
    m_purchasedLifeCount = bought;
    RefreshStates();
}

void BattleLadderModeStateToggler::OnLivesDeclined() {
    m_playerGaveUp = true;
    RefreshStates();
}

void BattleLadderModeStateToggler::OnUpdate() {
    if (!m_transition) return;
    m_transition->secondsLeft -= engine::Clock::UnscaledDeltaTime();
    if (m_transition->secondsLeft > 0) return;
    // Must go first: while it exists, RefreshStates returns without doing anything.
    m_transition.reset();
    RefreshStates();
}

void BattleLadderModeStateToggler::RefreshStates() {
    if (!m_displayedInstance || ScreenTransitionActive()) return;
    // Taking the value clears it, so the animation plays once; the refresh after it moves on to
    // the next case.
    if (const int bought = std::exchange(m_purchasedLifeCount, 0); bought > 0) {
        m_transition.emplace(m_purchaseLifeStrikesDisplay->AnimateRemoveRepurchasedStrikes(bought));
        return;
    }
    if (std::exchange(m_playerGaveUp, false)) {
        m_transition.emplace(m_ladderDisplay->AnimateRegressVisibleProgressToZero());
        return;
    }
    const PlayerEventRecordPtr entry = m_displayedInstance->GetPrimaryActiveEntry();
    // Without an entry the look stays as it was.
    if (!entry || !entry->BattleLadderProgression) return;
    const BattleLadderEventProgress& way = *entry->BattleLadderProgression;
    if (way.IsInPlay()) return ShowOnly(way.IsWon() ? m_wonState : m_activelyCompetingState);
    if (!CanBuyLife(*entry)) return ShowOnly(m_lostState);
    ShowOnly(m_offerLifePurchaseState);
    // Sent after the look is up, at each refresh that ends here; BattleLadderDisplay answers by
    // playing its pips' at-risk tweens.
    Messaging::Dispatch(Messages::OnTimedEventPlayerLivesOffered);
}

void BattleLadderModeStateToggler::ShowOnly(const engine::Ref<engine::SceneObject>& look) const {
    for (const auto& state : {m_activelyCompetingState, m_wonState, m_lostState, m_offerLifePurchaseState})
        ShowPart(state, state == look);
}

// Relies on RefreshStates having checked the event and the progression. No life is offered at 0
// wins, even if a price is set for it, nor once the event or the entry has stopped running.
bool BattleLadderModeStateToggler::CanBuyLife(const PlayerEventRecord& entry) const {
    const int wins = entry.BattleLadderProgression->CurrentWins();
    const LadderPurchaseLifeItem* const price = entry.BattleLadderProgression->Config().GetLifePrice(wins);
    return price && price->purchasesAllowed && wins > 0 &&
           m_displayedInstance->CurrentRunningState() == TimedEventInstance::RunningState::Running &&
           entry.CurrentRunningState() == PlayerEventRecord::RunningState::Running;
}
