/*
 * Declares the list of timed events, the dialog that holds it, and the button that replays the
 * last match. The list is driven by messages for as long as it is enabled, and each change of the
 * data goes through Rebuild, which replaces all rows and does not edit single ones. The replay
 * button is independent of the list and works on a stored session id.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/devtools/menu/debug_event_rows.h"
#include "game/meta/events/ui/list/future_event.h"
#include "game/ui/dialogs/dialog.h"

namespace Messages {
// Heard only while a DebugEventsUI is enabled, because the listening ends in OnDisabled. It then
// switches on the list's m_root.
inline constexpr QM::Message<> OnTimedEventsRequestShowDevUI{"OnTimedEventsRequestShowDevUI"};
}  // namespace Messages

// Every timed event that the client knows, and the player's entries.
class DebugEventsUI : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<DebugEventsUI>& type);

    void UI_OnPressRefresh();
    void UI_OnPressInvalidate();
    void UI_OnPressClose();  // with the dialog around it
    void UI_OnPressDevKillParticipations() {}
    void UI_RequestFakeBattleWin() {}
    void UI_RequestFakeBattleLoss() {}

    void OnCreated() override;
    void OnEnabled() override;
    // The counterpart of OnEnabled, which subscribes again each time; without the stop, every
    // further enabling would add another set of listeners.
    void OnDisabled() override { m_listening.Stop(); }

private:
    void Rebuild();
    void RemoveRows();
    void AddSubtitle(const std::string& text);
    void AddEvents(const std::string& subtitle, const std::vector<TimedEventInstancePtr>& events);
    // The record is not needed, since the whole list is read again from the store.
    void OnPlayerEntryUpdated(const PlayerEventRecordPtr& /*record*/) { Rebuild(); }
    void OnRequestShowDevUI() { m_root->SetActive(true); }

    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<UIText> m_serverTimeText;
    engine::Ref<engine::SceneObject> m_eventInstanceListRoot, m_participationListRoot;
    engine::Ref<UIText> m_eventInstanceSubtitleTemplate;
    engine::Ref<DebugUITimedEventInstance> m_eventInstanceTemplate;
    engine::Ref<UIFutureTimedEvent> m_futureEventTemplate;
    engine::Ref<UITimedEventParticipation> m_playerEventRecordTemplate;

    // Holds what AddRow made, subtitles included, for both lists. The templates are not in it and
    // so outlive each rebuild.
    std::vector<engine::Ref<engine::SceneObject>> m_rows;
    QM::Listening m_listening;
};

class UIDialog_EventsDebug : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_EventsDebug>& type);

private:
    engine::Ref<DebugEventsUI> m_debugEventsUI;
};

// Plays the last match again.
class ViewReplayButtonController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ViewReplayButtonController>& type);

    static void RememberMatches();  // from here on
    static void ViewLastReplay();   // nothing without one
    void OnViewReplay() { ViewLastReplay(); }

    void OnEnabled() override;

private:
    engine::Event<> OnHideAllAssets, OnGameReplayAvailable, OnGameReplayUnavailable;
};
