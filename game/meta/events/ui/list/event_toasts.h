#pragma once

#include "game/core/messages/listening.h"
#include "game/meta/events/ui/list/events_screen.h"
#include "game/ui/tooltips/notification_toast.h"
#include "game/widgets/currency/timers/front_end_timer.h"

class BattleLadderPip;

// Over the events' tab: something can be bought with shards, an event that was entered ends soon, or one waits.
class EventsNotificationToast : public AbstractNotificationToast<EventsScreen> {
public:
    static void Describe(engine::TypeBuilder<EventsNotificationToast>& type);

    std::string ToastId() const override { return "EventToast"; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    std::optional<std::string> DetermineMessageToShow() override;

private:
    std::optional<std::string> TellOfEnd(QM::DateTime closeTime);
    void OnTimedEventsRefreshed() { RequestRefreshUI(); }
    void OnPageLocked(const std::string& screenName, bool locked);

    int m_remainingTotalHoursThreshold = 0;  // it tells of an end that is nearer than that
    engine::Ref<FrontEndTimer> m_frontEndTimer;
    QM::Listening m_listening;
};

// Beside a rung of an event's ladder: how many wins it still takes. It comes by a tap, and one at a time.
class EventsRewardLadderNotificationToast : public AbstractNotificationToast<> {
public:
    static void Describe(engine::TypeBuilder<EventsRewardLadderNotificationToast>& type);

    std::string ToastId() const override { return "EventRewardToast"; }
    void SetOwningLadderPip(BattleLadderPip& pip);
    void OnClick();

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    std::optional<std::string> DetermineMessageToShow() override;
    ScreenType AssociatedScreen() const override { return engine::TypeRegistry::Find("EventDetailsScreen"); }

private:
    static PlayerEventRecordPtr EntryInView();  // none outside the details of an event that was entered
    int WinsRequired() const;
    void OnToastShown(EventsRewardLadderNotificationToast* toast);

    engine::Ref<BattleLadderPip> m_pipReference;
    QM::Listening m_listening;
};
