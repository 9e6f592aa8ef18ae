#include "game/meta/events/ui/list/event_toasts.h"

#include <algorithm>
#include <chrono>

#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/events/ui/ladder/ladder_pip.h"
#include "game/online/requests/server_time.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/widget_surroundings.h"

// --- Over the tab

void EventsNotificationToast::Describe(engine::TypeBuilder<EventsNotificationToast>& type) {
    type.Class<AbstractNotificationToast<>>("EventsNotificationToast");
    ENGINE_FIELDS(m_remainingTotalHoursThreshold, m_frontEndTimer);
}

void EventsNotificationToast::OnEnabled() {
    AbstractNotificationToast::OnEnabled();
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &EventsNotificationToast::OnTimedEventsRefreshed);
    m_listening.To(Messages::OnCarouselScreenDisabled, this, &EventsNotificationToast::OnPageLocked);
    RequestRefreshUI();
}

void EventsNotificationToast::OnDisabled() {
    m_listening.Stop();
    AbstractNotificationToast::OnDisabled();
}

void EventsNotificationToast::OnPageLocked(const std::string& screenName, bool locked) {
    if (screenName == c_eventsScreenName) SetToastSuppressed(locked);
}

std::optional<std::string> EventsNotificationToast::DetermineMessageToShow() {
    const auto* const page = ScreenManager::Instance()->GetLoadedScreenByType<EventsScreen>();
    if (!TutorialProgress::Get().IsLastSetComplete() || !page || page->IsLocked()) return std::nullopt;
    if (m_frontEndTimer) m_frontEndTimer->SetEnabled(false);
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    if (store.GetCountOfClaimableVirtualGoods() > 0) return QM::Text::Get("STR_NAVIGATION_EVENTS_TOAST_GACHA");
    const std::vector<TimedEventInstancePtr> entered = store.GetRunningEnrolledEvents();
    if (!entered.empty())
        return TellOfEnd((*std::ranges::min_element(entered, {}, &TimedEventInstance::CloseTimeUTC))->CloseTimeUTC);
    if (!store.GetRunningUnenrolledEvents().empty()) return QM::Text::Get("STR_NAVIGATION_EVENTS_TOAST_NEW");
    return std::nullopt;
}

std::optional<std::string> EventsNotificationToast::TellOfEnd(QM::DateTime closeTime) {
    const auto left = std::chrono::floor<std::chrono::seconds>(closeTime - ServerTime::UTCTimeNowOrOfDevice());
    if (left <= std::chrono::seconds(0) || left >= std::chrono::hours(m_remainingTotalHoursThreshold))
        return std::nullopt;
    if (m_frontEndTimer) {
        m_frontEndTimer->SetEnabled(true);
        m_frontEndTimer->SetEndTime(closeTime);
        return std::string();
    }
    return CountdownText(left);
}

// --- Beside a rung

void EventsRewardLadderNotificationToast::Describe(engine::TypeBuilder<EventsRewardLadderNotificationToast>& type) {
    type.Class<AbstractNotificationToast<>>("EventsRewardLadderNotificationToast");
}

void EventsRewardLadderNotificationToast::OnEnabled() {
    SetToastSuppressed(true);  // first, or it would come by itself
    AbstractNotificationToast::OnEnabled();
    m_listening.To(Messages::OnEventLadderToastShown, this, &EventsRewardLadderNotificationToast::OnToastShown);
}

void EventsRewardLadderNotificationToast::OnDisabled() {
    m_listening.Stop();
    AbstractNotificationToast::OnDisabled();
}

PlayerEventRecordPtr EventsRewardLadderNotificationToast::EntryInView() {
    const BaseScreen* const screen =
        ScreenManager::IsInstanceCreated() ? ScreenManager::Instance()->CurrentScreen() : nullptr;
    if (!screen || screen->Type().ShortName() != "EventDetailsScreen") return nullptr;
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    const TimedEventInstancePtr event = store.GetEventInstanceFromId(store.LastViewedEventInstance());
    return event ? event->GetPrimaryActiveEntry() : nullptr;
}

void EventsRewardLadderNotificationToast::SetOwningLadderPip(BattleLadderPip& pip) {
    m_pipReference = pip;
}

int EventsRewardLadderNotificationToast::WinsRequired() const {
    if (!m_pipReference) return 0;
    const PlayerEventRecordPtr entry = EntryInView();
    const int wins = entry && entry->BattleLadderProgression ? entry->BattleLadderProgression->CurrentWins() : 0;
    return m_pipReference->PipIndex() - wins + 1;
}

std::optional<std::string> EventsRewardLadderNotificationToast::DetermineMessageToShow() {
    if (!m_pipReference) return std::nullopt;
    if (WinsRequired() == 1) return QM::Text::Get("STR_EVENTS_TOOLTIP_PIP_ONEWINLEFT");
    return FormatLabel(QM::Text::Get("STR_EVENTS_TOOLTIP_PIP_WINSLEFT"), WinsRequired());
}

void EventsRewardLadderNotificationToast::OnClick() {
    if (!EntryInView() || WinsRequired() < 1) return;
    SetToastSuppressed(false);
    RequestRefreshUI();
    SetVisible(true);
    Messaging::Dispatch(Messages::OnEventLadderToastShown, this);
}

void EventsRewardLadderNotificationToast::OnToastShown(EventsRewardLadderNotificationToast* toast) {
    if (toast != this) SetVisible(false);
}
