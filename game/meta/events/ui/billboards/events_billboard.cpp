#include "game/meta/events/ui/billboards/events_billboard.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/online/requests/server_time.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/navigation/locked_carousel_screens.h"

namespace {

bool HasEnded(const TimedEventInstancePtr& event) {
    return event->CurrentRunningState() == TimedEventInstance::RunningState::Ended;
}

bool IsPageOpen() {
    return !LockedCarouselScreens::IsScreenVersionLocked(c_eventsScreenName) &&
           LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel(c_eventsScreenName);
}

}  // namespace

void HomeBillboard_Events::Describe(engine::TypeBuilder<HomeBillboard_Events>& type) {
    type.Class<HomeBillboard>("HomeBillboard_Events");
    ENGINE_FIELDS(m_genericEventImage, m_genericEventTint, m_genericEventGradient, m_eventCyclePeriod);
}

void HomeBillboard_Events::OnEnabled() {
    HomeBillboard::OnEnabled();
    m_listening.To(Messages::OnScrnShowCompl, this, &HomeBillboard_Events::OnPageShown);
}

void HomeBillboard_Events::OnPageShown(BaseScreen* screen) {
    if (screen && screen->Type().ShortName() == c_eventsScreenName && IsPageOpen()) RefreshDataAndDisplay();
}

// One that can't run has nothing to say.
bool HomeBillboard_Events::HasFirstAnswer() const {
    const auto provider = TimedEventsProvider::Instance();
    return !provider || !provider->ShouldRun() || provider->HasFetchedOrFailed();
}

// What can't be visited yet isn't advertised.
bool HomeBillboard_Events::TryDisplayContent() {
    if (!IsPageOpen()) return false;
    const engine::Ref<TimedEventsDataStore> store = TimedEventsDataStore::Instance();
    m_cycledActiveEvents = store->GetActiveGenericUIEvents();
    std::erase_if(m_cycledActiveEvents, HasEnded);
    std::ranges::stable_sort(m_cycledActiveEvents, {}, &TimedEventInstance::CloseTimeUTC);
    if (m_cycledActiveEvents.empty()) {
        const std::vector<FutureTimedEventPtr> future = store->GetFutureGenericUIEvents();
        m_displayedActiveEvent = nullptr;
        m_eventCycleTimer = -1;
        m_displayedFutureEvent = future.empty() ? nullptr : future.front();
        if (!m_displayedFutureEvent) m_displayedEvent = nullptr;
        if (m_displayedFutureEvent) PopulateWithEvent(m_displayedFutureEvent);
        return m_displayedFutureEvent != nullptr;
    }
    m_displayedFutureEvent = nullptr;
    // The one on show stays, also when it is a new object after a wipe.
    const std::string shownId = m_displayedActiveEvent ? m_displayedActiveEvent->EventInstanceID : "";
    const auto shown = std::ranges::find(m_cycledActiveEvents, shownId, &TimedEventInstance::EventInstanceID);
    m_displayedActiveEvent = shown != m_cycledActiveEvents.end() ? *shown : m_cycledActiveEvents.front();
    PopulateWithEvent(m_displayedActiveEvent);
    if (m_cycledActiveEvents.size() == 1) m_eventCycleTimer = -1;
    if (m_cycledActiveEvents.size() > 1 && m_eventCycleTimer < 0) m_eventCycleTimer = m_eventCyclePeriod;
    return true;
}

void HomeBillboard_Events::OnUpdate() {
    if (m_eventCycleTimer < 0) return;
    m_eventCycleTimer -= engine::Clock::UnscaledDeltaTime();
    if (m_eventCycleTimer < 0) CycleToNextActiveEvent();
}

void HomeBillboard_Events::CycleToNextActiveEvent() {
    std::erase_if(m_cycledActiveEvents, HasEnded);
    if (m_cycledActiveEvents.size() < 2) return;
    auto next = std::ranges::find(m_cycledActiveEvents, m_displayedActiveEvent);
    if (next != m_cycledActiveEvents.end()) ++next;
    m_displayedActiveEvent = next != m_cycledActiveEvents.end() ? *next : m_cycledActiveEvents.front();
    m_eventCycleTimer = m_eventCyclePeriod;
    PopulateWithEvent(m_displayedActiveEvent);
}

void HomeBillboard_Events::PopulateWithEvent(const GenericEventUIPtr& event) {
    const bool isOn =
        m_displayedActiveEvent || m_displayedFutureEvent->StartTimeUTC <= ServerTime::UTCTimeNowOrOfDevice();
    if (m_displayedEvent == event && m_isOn == isOn) return;
    m_displayedEvent = event;
    m_isOn = isOn;
    ShowBannerTitle(QM::Text::Get(isOn ? "STR_EVENTS_BANNER_ACTIVE_EVENT" : "STR_EVENTS_BANNER_FUTURE_EVENT"));
    ShowItemTitle(event->GenericEventUIDescription()->GetString("title"));
    if (m_genericEventImage) m_genericEventImage->PopulateFromGenericEvent(event);
    if (m_genericEventTint) m_genericEventTint->PopulateFromGenericEvent(event);
    if (m_genericEventGradient) m_genericEventGradient->PopulateFromGenericEvent(event);
    RefreshCountdownTimer();
}

void HomeBillboard_Events::RefreshCountdownTimer() {
    if (m_displayedActiveEvent) {
        CountDownTo(m_displayedActiveEvent->CloseTimeUTC, QM::Text::Get("STR_TIMER_ENDS_IN"));
    } else if (m_displayedFutureEvent && m_isOn) {
        CountDownTo(m_displayedFutureEvent->CloseTimeUTC, QM::Text::Get("STR_TIMER_ENDS_IN"));
    } else if (m_displayedFutureEvent) {
        CountDownTo(m_displayedFutureEvent->StartTimeUTC, QM::Text::Get("STR_TIMER_STARTS_IN"));
    }
}

void HomeBillboard_Events::ClearAppearance() {
    HomeBillboard::ClearAppearance();
    m_cycledActiveEvents.clear();
    m_displayedActiveEvent = nullptr;
    m_displayedFutureEvent = nullptr;
    m_displayedEvent = nullptr;
    m_eventCycleTimer = -1;
}

void HomeBillboard_Events::OnClicked() {
    if (IsShowingSomething())
        ScreenManager::Instance()->Show(c_eventsScreenName, StackInteraction::Replace, StackInteraction::PushOnto);
}
