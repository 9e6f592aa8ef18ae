#include "game/meta/events/ui/details/event_details_screen.h"

#include "game/audio/reactions/audio_director.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/model/ladder/battle_ladder_claims.h"
#include "game/meta/events/ui/details/event_parts.h"
#include "game/meta/events/ui/ladder/mode_toggler.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/widget_surroundings.h"

using RunningState = TimedEventInstance::RunningState;

void EventDetailsScreen::Describe(engine::TypeBuilder<EventDetailsScreen>& type) {
    type.Class<BaseScreen>("EventDetailsScreen");
    type.Operation("OnMatchmakingClicked", &EventDetailsScreen::OnMatchmakingClicked);
    type.Operation("CancelMatchmakingSearch", &EventDetailsScreen::CancelMatchmakingSearch);
}

void EventDetailsScreen::OnCreated() {
    BaseScreen::OnCreated();
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &EventDetailsScreen::ValidateDataAndBackOutOfScreenIfNeeded);
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &EventDetailsScreen::OnEntryUpdated);
    m_listening.To(Messages::OnTimedEventPlayerLivesDeclined, this, &EventDetailsScreen::OnLivesDeclined);
    m_listening.To(Messages::OnTimedEventsBattleLadderRewardsClaimed, this, &EventDetailsScreen::OnRewardsClaimed);
    m_listening.To(Messages::OnTimedEventsInvalidate, this, &EventDetailsScreen::OnInvalidate);
}

void EventDetailsScreen::OnDestroyed() {
    m_listening.Stop();
    BaseScreen::OnDestroyed();
}

// --- Coming and going

void EventDetailsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    const TimedEventInstancePtr* const chosen = payload.As<TimedEventInstancePtr>();
    const TimedEventInstancePtr lastViewed =
        store.HasGoodData() ? store.GetEventInstanceFromId(store.LastViewedEventInstance()) : nullptr;
    m_linkedEvent = chosen ? *chosen : lastViewed;
    m_backOutOfScreenWhenAble = !m_linkedEvent;
    if (m_linkedEvent) ShowEvent();
}

void EventDetailsScreen::OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowCompleted(payload, stackInteraction);
    if (!m_linkedEvent) return;
    CatchUp();
    LookAtEntry();
    // An event that is called off ends before its entries.
    const bool isOver =
        m_linkedEvent->CurrentRunningState() == RunningState::Ended ||
        (m_linkedPlayerEntry && m_linkedPlayerEntry->CurrentRunningState() == PlayerEventRecord::RunningState::Ended);
    if (m_linkedPlayerEntry && isOver) BattleLadderClaimProvider::Instance()->FinalizeWhenClaimed(m_linkedPlayerEntry);
}

void EventDetailsScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideStarted(payload, stackInteraction);
    MatchmakingManager::Instance()->CancelFindMatch();
    m_backOutOfScreenWhenAble = false;
    m_linkedPlayerEntry = nullptr;
    BattleLadderClaimProvider::Instance()->SetVisibleRecord(nullptr);
}

// Only the current screen is processed: one that lies below another waits for its next show.
void EventDetailsScreen::Process(float timeStep) {
    BaseScreen::Process(timeStep);
    if (m_backOutOfScreenWhenAble && !m_screenManager->IsActiveTransition()) return GoBack();
    if (m_shown && IsShown()) CatchUp();  // nobody tells of an end
    if (!m_linkedEvent || m_linkedEvent->CurrentRunningState() != RunningState::Ended) return;
    if (MatchmakingManager::IsSearching(MatchmakingManager::Instance()->State())) CancelMatchmakingSearch();
}

// --- The event

EventDetailsScreen::Situation EventDetailsScreen::Situation::Of(const TimedEventInstancePtr& event) {
    Situation now{.event = event, .eventState = event->CurrentRunningState(), .entry = event->GetPrimaryActiveEntry()};
    if (!now.entry) return now;
    now.entryState = now.entry->CurrentRunningState();
    if (const auto& ladder = now.entry->BattleLadderProgression) {
        now.wins = ladder->CurrentWins();
        now.livesLeft = ladder->Lives() - ladder->CurrentLosses() + ladder->PurchasedLives();
    }
    return now;
}

void EventDetailsScreen::ShowEvent() {
    m_shown.reset();
    if (TimedEventsDataStore::Instance()->HasGoodData()) m_shown = Situation::Of(m_linkedEvent);
    ShowEventBelow(sceneObject(), m_linkedEvent);
}

// What its parts animate by themselves, as a claim or a bought life, is no difference until they are at rest. Without
// good data nobody knows the player's entry, so all is drawn anew once there is some.
void EventDetailsScreen::CatchUp() {
    if (!TimedEventsDataStore::Instance()->HasGoodData()) return m_shown.reset();
    if (BattleLadderModeStateToggler::ScreenTransitionActive() || m_shown == Situation::Of(m_linkedEvent)) return;
    ShowEvent();
    LookAtEntry();
}

void EventDetailsScreen::LookAtEntry() {
    m_linkedPlayerEntry = m_linkedEvent->GetPrimaryActiveEntry();
    BattleLadderClaimProvider::Instance()->SetVisibleRecord(m_linkedPlayerEntry);
}

bool EventDetailsScreen::IsShown() const {
    return m_screenManager && m_screenManager->CurrentScreen() == this && !m_screenManager->IsActiveTransition();
}

void EventDetailsScreen::ValidateDataAndBackOutOfScreenIfNeeded() {
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    const bool entryIsGone = m_linkedPlayerEntry && (m_linkedPlayerEntry->IsAborted ||
                                                     !store.GetPlayerEventRecordFromOID(m_linkedPlayerEntry->DB_OID));
    const TimedEventInstancePtr event =
        m_linkedEvent ? store.GetEventInstanceFromId(m_linkedEvent->EventInstanceID) : nullptr;
    if (!event || event->IsAborted || entryIsGone) {
        m_backOutOfScreenWhenAble = true;
    } else {
        m_linkedEvent = event;
        if (IsShown()) CatchUp();
    }
}

// --- Its matches

void EventDetailsScreen::OnMatchmakingClicked() {
    if (!TimedEventsProvider::Instance()->AllowUIInteractions()) return;
    if (!m_linkedEvent) return AudioDirector::Instance()->PlayMatchmakingResultAudio(false);
    if (!m_linkedEvent->PresetDeck && !PlayerManager::Player().EquippedDeck().IsFull()) {
        UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_ERROR", "STR_USER_ERROR_INCOMPLETE_DECK_SUBTITLE",
                                                          "STR_USER_ERROR_INCOMPLETE_DECK_BODY", "STR_OK", false);
        return;
    }
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                               MatchmakingManager::MatchEntryPoint::RemotePvpEvent,
                                               m_linkedEvent->EventInstanceID, m_linkedEvent->EventInstanceID);
    AudioDirector::Instance()->PlayMatchmakingSearchAudio();
}

void EventDetailsScreen::CancelMatchmakingSearch() {
    MatchmakingManager::Instance()->CancelFindMatch();
    AudioDirector::Instance()->PlayMatchmakingCancelAudio();
}
