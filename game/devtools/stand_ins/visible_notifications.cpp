/*
 * Keeps planned notifications in a list sorted by time and acts on it when the focus changes.
 * Schedule and Cancel edit the list; losing the focus writes it to the log, regaining it puts the
 * first entry on a card, whose tap goes to the listener given to Initialise.
 */
#include "game/devtools/stand_ins/visible_notifications.h"

#include <algorithm>
#include <utility>

#include "engine/time/loop.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/module_log.h"
#include "game/core/text/device_time.h"
#include "game/devtools/stand_ins/stand_in_card.h"

VisibleNotifications::VisibleNotifications() {
    QM::Messaging::AddListener(Messages::OnApplicationFocusChanged, this, &VisibleNotifications::OnFocusChanged);
}

void VisibleNotifications::Initialise(const Settings& settings, Listener listener) {
    m_listener = std::move(listener);
    m_isEnabled = m_isPushEnabled = settings.accepted;
}

void VisibleNotifications::Schedule(const Notification& notification) {
    if (!m_isEnabled) return;
    // The upper bound puts a notification behind those of the same time, so equal times keep the
    // order in which they were planned.
    const auto place = std::ranges::upper_bound(m_planned, notification.time, {}, &Notification::time);
    m_planned.insert(place, notification);
}

void VisibleNotifications::Cancel(int id) {
    // An id may be planned more than once, as Schedule doesn't look for it; all of them go.
    std::erase_if(m_planned, [id](const Notification& planned) { return planned.id == id; });
}

// Whoever plans hears of it in the same frame.
void VisibleNotifications::OnFocusChanged(bool hasFocus) {
    engine::Loop::Deliver([this, hasFocus] { hasFocus ? ShowNext() : ListPlan(); });
}

// As warnings: nothing less is seen on a terminal.
void VisibleNotifications::ListPlan() const {
    QM::ModuleLog& log = QM::ModuleLog::Get("Notifications");
    log.Warning(m_planned.empty() ? "Nothing is planned." : "These are planned:");
    for (const Notification& planned : m_planned) {
        log.Warning(QM::DeviceTime::ToText(QM::DeviceTime::FromUniversal(planned.time)) + "  " + planned.title + " - " +
                    planned.body);
    }
}

void VisibleNotifications::ShowNext() {
    if (m_planned.empty() || !m_isRunning) return;
    // A copy, as the plan may have changed by the time the card is tapped. The notification itself
    // stays in the plan.
    const Notification next = m_planned.front();
    const auto follow = [this, next] {
        if (m_listener.clicked) m_listener.clicked(next);
    };
    StandInCard::Open(next.title, {{next.body, follow}, {"x", [] {}}}, {}, "StandIns/Toast");
}
