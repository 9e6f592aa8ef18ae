#pragma once

#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/events/ui/list/timed_events_list_display.h"
#include "game/widgets/navigation/lists/list_snap_button.h"

// The last page: banners, the events that run, those that are over with an entry left, and those to come.
class EventsScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<EventsScreen>& type);

    std::optional<NotificationDisplay> GetNotificationDisplay() const override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

    void OnCreated() override;
    void OnStarted() override { PopulateUnlessLocked(); }
    void OnDestroyed() override;

private:
    void OpenStore();
    void PopulateUnlessLocked();
    void PopulateEventsList();
    engine::SceneObject* AddBanners();
    template <class Events, class Add>
    engine::SceneObject* SetupEventSection(const Events& events, void (TimedEventsListDisplay::*addLabel)(), Add add);
    void ShowFallback();
    void BindSnapButton(const engine::Ref<ListSnapButton>& button, engine::SceneObject* target);

    void OnPageLocked(const std::string& screenName, bool locked);
    void OnPlayerEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { PopulateUnlessLocked(); }

    engine::Ref<ListSnapButton> m_snapButton_Closed, m_snapButton_Active, m_snapButton_Future;
    engine::Ref<TimedEventsListDisplay> m_eventsListDisplay;
    QM::Listening m_listening;
};
