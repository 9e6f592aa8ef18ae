#include "game/meta/events/ui/list/events_screen.h"

#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"
#include "game/widgets/widget_surroundings.h"

void EventsScreen::Describe(engine::TypeBuilder<EventsScreen>& type) {
    type.Class<CorvaneCarouselScreen>("EventsScreen");
    ENGINE_FIELDS(m_snapButton_Closed, m_snapButton_Active, m_snapButton_Future, m_eventsListDisplay);
    type.Operation("OpenStore", &EventsScreen::OpenStore);
}

void EventsScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &EventsScreen::PopulateUnlessLocked);
    m_listening.To(Messages::OnTimedEventsInvalidate, this, &EventsScreen::PopulateUnlessLocked);
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &EventsScreen::OnPlayerEntryUpdated);
    m_listening.To(Messages::OnCarouselScreenDisabled, this, &EventsScreen::OnPageLocked);
}

void EventsScreen::OnDestroyed() {
    m_listening.Stop();
    CorvaneCarouselScreen::OnDestroyed();
}

void EventsScreen::OnPageLocked(const std::string& screenName, bool locked) {
    if (screenName != Name() || locked) return;
    PopulateEventsList();
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string(c_eventsScreenName));
}

void EventsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    if (IsLocked()) return;
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string(c_eventsScreenName));
    const auto provider = TimedEventsProvider::Instance();
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    if (provider && (provider->FetchRetryIsPending() || !store.HasGoodData() || store.TotalScheduledEvents() == 0))
        provider->OnEventsScreenRequestFetch();
}

std::optional<EventsScreen::NotificationDisplay> EventsScreen::GetNotificationDisplay() const {
    if (IsLocked() || !TutorialProgress::Get().IsLastSetComplete()) return std::nullopt;
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    const int goods = store.GetCountOfClaimableVirtualGoods();
    const int count = goods > 0 ? goods : static_cast<int>(store.RunningEvents().size());
    return count > 0 ? std::optional(NotificationDisplay{count}) : std::nullopt;
}

void EventsScreen::OpenStore() {
    ScreenManager::Instance()->Show("StoreScreen");
}

// --- The list

void EventsScreen::PopulateUnlessLocked() {
    if (!IsLocked()) PopulateEventsList();
}

void EventsScreen::PopulateEventsList() {
    using List = TimedEventsListDisplay;
    m_eventsListDisplay->ClearList();
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    engine::SceneObject *firstBanner = nullptr, *firstToCome = nullptr;
    if (store.HasGoodData()) {
        firstBanner = AddBanners();
        SetupEventSection(store.GetClosedEventsWithActiveEntries(), &List::AddClosedLabel, &List::AddClosedEvent);
        SetupEventSection(store.RunningEvents(), &List::AddRunningLabel, &List::AddRunningEvent);
        firstToCome = SetupEventSection(store.FutureEvents(), &List::AddFutureLabel, &List::AddFutureEvent);
    }
    m_eventsListDisplay->RemoveUnused();
    // They are labelled by where they lead.
    BindSnapButton(m_snapButton_Closed, firstToCome);
    BindSnapButton(m_snapButton_Active, firstBanner);
    BindSnapButton(m_snapButton_Future, nullptr);
    if (m_eventsListDisplay->TotalEventCount() == 0) ShowFallback();
}

engine::SceneObject* EventsScreen::AddBanners() {
    engine::SceneObject* first = nullptr;
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->AllEvents()) {
        if (event->UIType() != TimedEventUIType::Banner ||
            event->CurrentRunningState() != TimedEventInstance::RunningState::Running)
            continue;
        engine::SceneObject* const panel = m_eventsListDisplay->AddBannerEvent(event);
        if (!first) first = panel;
    }
    return first;
}

template <class Events, class Add>
engine::SceneObject* EventsScreen::SetupEventSection(const Events& events, void (TimedEventsListDisplay::*addLabel)(),
                                                     Add add) {
    engine::SceneObject* first = nullptr;
    bool hasLabel = false;
    for (const auto& event : events) {
        if (event->UIType() != TimedEventUIType::Generic) continue;
        if (!std::exchange(hasLabel, true)) (*m_eventsListDisplay.*addLabel)();
        engine::SceneObject* const panel = (*m_eventsListDisplay.*add)(event);
        if (!first) first = panel;
    }
    return first;
}

void EventsScreen::ShowFallback() {
    using Declined = TimedEventsDataStore::ServerDeclinedMsgType;
    const TimedEventsDataStore& store = *TimedEventsDataStore::Instance();
    if (store.HasGoodData() || store.ServerDeclinedMessage() == Declined::None) {
        m_eventsListDisplay->ShowNoEventsPanel();
    } else if (store.ServerDeclinedMessage() == Declined::BackSoon) {
        m_eventsListDisplay->ShowBackSoonPanel();
    } else {
        return;
    }
    BindSnapButton(m_snapButton_Future, &m_eventsListDisplay->GetDummyTopOfListEntry().sceneObject());
}

void EventsScreen::BindSnapButton(const engine::Ref<ListSnapButton>& button, engine::SceneObject* target) {
    ShowPart(button, target != nullptr);
    if (!button || !target) return;
    button->RebindToList(m_eventsListDisplay->ScrollRect(), engine::RectTransform::Of(*target),
                         [list = m_eventsListDisplay](engine::Vec2 place) {
                             if (list) list->SetSlideTarget(place);
                         });
}
