#include "game/meta/events/ui/list/future_event.h"

#include <chrono>

#include "game/core/text/text.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/dialogs.h"
#include "game/online/requests/server_time.h"

namespace {

std::chrono::year_month_day DateOf(QM::DateTime time) {
    return std::chrono::floor<std::chrono::days>(time);
}

}  // namespace

// --- For bindings

void FutureEventView::Describe(engine::TypeBuilder<FutureEventView>& type) {
    type.Class<DataBindingView>("FutureEventView");
    type.Member("EventTitle", &FutureEventView::EventTitle);
    type.Member("EventGroupTitle", &FutureEventView::EventGroupTitle);
    type.Member("StartTime", [](const FutureEventView& view) {
        return FrontEndTimer::AsBound(view.m_futureEvent ? view.m_futureEvent->StartTimeUTC
                                                         : ServerTime::UTCTimeNowOrOfDevice());
    });
    type.Member("EndTime", [](const FutureEventView& view) {
        return FrontEndTimer::AsBound(view.m_futureEvent ? view.m_futureEvent->CloseTimeUTC
                                                         : ServerTime::UTCTimeNowOrOfDevice());
    });
    type.Member("RelativeTimeString", &FutureEventView::RelativeTimeString);
}

void FutureEventView::SetFutureEvent(const FutureTimedEventPtr& futureEvent) {
    if (m_futureEvent == futureEvent) return;
    m_futureEvent = futureEvent;
    RefreshBindings();
}

std::string FutureEventView::TextOfTheme(const char* key) const {
    return m_futureEvent ? m_futureEvent->GenericEventUIDescription()->GetString(key) : std::string();
}

std::string FutureEventView::RelativeTimeString() const {
    if (!m_futureEvent) return {};
    const QM::DateTime now = ServerTime::UTCTimeNowOrOfDevice(), start = m_futureEvent->StartTimeUTC;
    const auto month = DateOf(start).month();
    if (start - now > std::chrono::days(21) && month != DateOf(now).month())
        return QM::Text::Get("STR_EVENTS_TIME_MONTHNAME_" + std::to_string(static_cast<unsigned>(month)));
    if (start - now <= std::chrono::hours(48)) return QM::Text::Get("STR_EVENTS_TIME_STARTINGSOON");
    const auto days = std::chrono::floor<std::chrono::days>(start - now).count();
    return QM::Text::GetFormatted("STR_EVENTS_TIME_STARTSIN_DAYS", static_cast<int>(days));
}

std::string FutureEventView::GetSeasonString(QM::DateTime dateTime) {
    static constexpr const char* c_seasons[] = {"WINTER", "SPRING", "SUMMER", "FALL"};
    return c_seasons[static_cast<unsigned>(DateOf(dateTime).month()) % 12 / 3];
}

// --- Its rules

void FutureEventController::Describe(engine::TypeBuilder<FutureEventController>& type) {
    type.Class<engine::Component>("FutureEventController");
    type.Operation("OnRulesClicked", &FutureEventController::OnRulesClicked);
}

void FutureEventController::OnRulesClicked() {
    const auto provider = TimedEventsProvider::Instance();
    if (!provider || !provider->AllowUIInteractions()) return;
    if (m_futureEvent && m_futureEvent->UIType() == TimedEventUIType::Generic)
        DialogDefinition_EventRules(m_futureEvent).EnqueueNow();
}

// --- For developers

void UIFutureTimedEvent::Describe(engine::TypeBuilder<UIFutureTimedEvent>& type) {
    type.Class<CachedComponent>("UIFutureTimedEvent");
    ENGINE_FIELDS(m_root, m_idText, m_startTimer, m_genericEventImages);
}

void UIFutureTimedEvent::Populate(const FutureTimedEventPtr& instance) {
    m_displayedEvent = instance;
    if (!instance) return;
    if (m_idText) m_idText->SetText(instance->EventID);
    if (m_startTimer) m_startTimer->Start(instance->StartTimeUTC);
    const bool hasTheme = instance->UIType() == TimedEventUIType::Generic;
    for (const engine::Ref<GenericEventUIImage>& image : m_genericEventImages) {
        if (!image) continue;
        image->sceneObject().SetActive(hasTheme);
        if (hasTheme) image->PopulateFromGenericEvent(instance);
    }
}
