/*
 * Builds the debug list of timed events out of TimedEventsDataStore, and keeps the id of the last
 * match so that it can be played again. The list has one path: a message or an enabling calls
 * Rebuild, which destroys the rows and copies the hidden templates afresh. The replay half shares
 * only a stored setting: MatchMemory writes the session id there, from a server answer or from the
 * match results, and ViewReplayButtonController reads it.
 */
#include "game/devtools/menu/debug_events.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/device_time.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/online/requests/server_time.h"
#include "game/widgets/widget_surroundings.h"
#include "services/backend/traffic.h"

namespace {

// A visible copy of a template, which itself stays hidden.
template <class Row>
Row& AddRow(const engine::Ref<Row>& original, const engine::Ref<engine::SceneObject>& list, const std::string& name,
            std::vector<engine::Ref<engine::SceneObject>>& rows) {
    // The template is inactive, so the copy has to be switched on by hand. It is also entered in
    // rows, since RemoveRows destroys only what stands there; a copy left out would stay in the
    // list through each rebuild.
    engine::SceneObject& row = engine::Instantiate(original->sceneObject(), &*list);
    row.SetName(name);
    row.SetActive(true);
    rows.emplace_back(&row);
    return *row.GetComponent<Row>();
}

}  // namespace

void DebugEventsUI::Describe(engine::TypeBuilder<DebugEventsUI>& type) {
    type.Class<CachedComponent>("DebugEventsUI");
    ENGINE_FIELDS(m_root, m_serverTimeText, m_eventInstanceListRoot, m_participationListRoot,
                  m_eventInstanceSubtitleTemplate, m_eventInstanceTemplate, m_futureEventTemplate,
                  m_playerEventRecordTemplate);
    type.Operation("UI_OnPressRefresh", &DebugEventsUI::UI_OnPressRefresh);
    type.Operation("UI_OnPressInvalidate", &DebugEventsUI::UI_OnPressInvalidate);
    type.Operation("UI_OnPressClose", &DebugEventsUI::UI_OnPressClose);
    type.Operation("UI_OnPressDevKillParticipations", &DebugEventsUI::UI_OnPressDevKillParticipations);
    type.Operation("UI_RequestFakeBattleWin", &DebugEventsUI::UI_RequestFakeBattleWin);
    type.Operation("UI_RequestFakeBattleLoss", &DebugEventsUI::UI_RequestFakeBattleLoss);
}

// Hides the four templates, which are objects in the scene like their copies and would otherwise
// show as unfilled rows.
void DebugEventsUI::OnCreated() {
    m_eventInstanceSubtitleTemplate->sceneObject().SetActive(false);
    m_eventInstanceTemplate->sceneObject().SetActive(false);
    m_futureEventTemplate->sceneObject().SetActive(false);
    m_playerEventRecordTemplate->sceneObject().SetActive(false);
}

void DebugEventsUI::OnEnabled() {
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &DebugEventsUI::Rebuild);
    m_listening.To(Messages::OnTimedEventsInvalidate, this, &DebugEventsUI::Rebuild);
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &DebugEventsUI::OnPlayerEntryUpdated);
    m_listening.To(Messages::OnTimedEventsRequestShowDevUI, this, &DebugEventsUI::OnRequestShowDevUI);
    // Messages sent while this was disabled were not heard, as OnDisabled stops the listening, so
    // the rows are built once here without waiting for one.
    Rebuild();
}

// --- Its buttons

void DebugEventsUI::UI_OnPressRefresh() {
    // The old rows go at once, so nothing outdated stands there during the refresh. The list stays
    // empty until one of the messages from OnEnabled leads to Rebuild.
    RemoveRows();
    ServerTime::Refresh();
    TimedEventsProvider::Instance()->SoftRefreshTimedEventsData();
}

void DebugEventsUI::UI_OnPressInvalidate() {
    // Touches no rows itself; they change when a message that OnEnabled listens to brings about a
    // Rebuild.
    TimedEventsDataStore::Instance()->InvalidateTimedDeals();
}

void DebugEventsUI::UI_OnPressClose() {
    m_root->SetActive(false);
    // The search includes inactive objects because m_root was switched off just before, and that
    // can make objects around this one inactive too. With no dialog above, hiding the root is all
    // that happens.
    if (UIDialog* const dialog = sceneObject().GetComponentAbove<UIDialog>(engine::Inactive::Include))
        dialog->CloseNow();
}

// --- Its rows

void DebugEventsUI::RemoveRows() {
    // The exchange empties m_rows before the first row is destroyed, so no reference to a
    // destroyed row is left in it and a second call in a row does nothing.
    for (const engine::Ref<engine::SceneObject>& row : std::exchange(m_rows, {})) engine::Destroy(row.Get());
}

void DebugEventsUI::AddSubtitle(const std::string& text) {
    AddRow(m_eventInstanceSubtitleTemplate, m_eventInstanceListRoot, "Subtitle", m_rows).SetText(text);
}

// The subtitle is added even when there are no events, so an empty group still shows its heading.
void DebugEventsUI::AddEvents(const std::string& subtitle, const std::vector<TimedEventInstancePtr>& events) {
    AddSubtitle(subtitle);
    for (const TimedEventInstancePtr& event : events) {
        // The id goes into the object's name to make the row easy to find in the scene: an event
        // with the id "A7" becomes "Event__A7".
        AddRow(m_eventInstanceTemplate, m_eventInstanceListRoot, "Event__" + event->EventInstanceID, m_rows)
            .Popuplate(event);
    }
}

// Rows are removed before the data is checked, so without good data the list is empty and not
// outdated. Subtitles, events and future events share one parent and are added in the order of
// these calls; the player's entries go under a parent of their own. Both lists end up in m_rows
// and are cleared together.
void DebugEventsUI::Rebuild() {
    RemoveRows();
    const TimedEventsDataStore& events = *TimedEventsDataStore::Instance();
    if (!events.HasGoodData()) return;
    AddEvents("Running Events", events.RunningEvents());
    AddEvents("Closed Events", events.ClosedEvents());
    AddSubtitle("Future Events");
    for (const FutureTimedEventPtr& event : events.FutureEvents()) {
        // The start time is part of the name so that two future runs of the same EventID can be
        // told apart.
        const std::string name = "FutureEvent__" + event->EventID + "_" + QM::DeviceTime::ToText(event->StartTimeUTC);
        AddRow(m_futureEventTemplate, m_eventInstanceListRoot, name, m_rows).Populate(event);
    }
    for (const PlayerEventRecordPtr& entry : events.PlayerEntries()) {
        AddRow(m_playerEventRecordTemplate, m_participationListRoot, "EventParticipation__" + entry->UniqueEntryId(),
               m_rows)
            .Populate(entry);
    }
}

void UIDialog_EventsDebug::Describe(engine::TypeBuilder<UIDialog_EventsDebug>& type) {
    type.Class<UIDialog>("UIDialog_EventsDebug");
    ENGINE_FIELDS(m_debugEventsUI);
}

// --- The last match

namespace {

// One key for the writer, MatchMemory, and the reader, ViewReplayButtonController.
// DevMenuScreen::ResetStoredSettings deletes it along with the other settings.
constexpr const char* c_lastReplayKey = "LastReplayDataID";

// Who plays against the computer sends the recording himself; the relay keeps that of an online match.
class MatchMemory : public QM::MessageTarget {
public:
    // The handlers capture this and are not taken off again, so the object has to live as long as
    // the traffic it listens to. Each call adds them anew, so one call is enough.
    void Begin() {
        services::Traffic& traffic = services::Traffic::Instance();
        traffic.requestSent.Add(
            [this](std::int64_t number, const services::BackendRequest& request, const std::source_location&) {
                // An answer carries no key here, only its number, so the number is what ties it to
                // the request. If the recording goes out as request 41, the answer numbered 41 is
                // read, and 40 and 42 are passed over. A later recording replaces the number.
                if (request.key == "Replay_PostClientReplay") m_sentReplay = number;
            });
        traffic.requestAnswered.Add([this](std::int64_t number, const services::BackendAnswer& answer) {
            if (number == m_sentReplay) Remember(answer.ScriptData()["sessionId"].AsString());
        });
        QM::Messaging::AddListener(Messages::OnQuitMatch, this, &MatchMemory::OnQuitMatch);
    }

private:
    static void Remember(const std::string& sessionId) {
        // An empty id is dropped, so the match remembered before it stays available.
        if (!sessionId.empty()) engine::StoredSettings::SetText(c_lastReplayKey, sessionId);
    }
    void OnQuitMatch(GameManager::QuitType) {
        const auto& results = GameManager::Instance()->MatchResults();
        // A match can be quit with no results, and then the stored id stays as it is. A match that
        // is not multiplayer is left to the answer handler in Begin, which gets its id from the
        // server.
        if (results && LockstepManager::Instance()->IsMultiplayer()) Remember(results->SessionId());
    }

    std::int64_t m_sentReplay = -1;
};

}  // namespace

void ViewReplayButtonController::Describe(engine::TypeBuilder<ViewReplayButtonController>& type) {
    type.Class<Component>("ViewReplayButtonController");
    ENGINE_FIELDS(OnHideAllAssets, OnGameReplayAvailable, OnGameReplayUnavailable);
    type.Operation("OnViewReplay", &ViewReplayButtonController::OnViewReplay);
}

// To be called once and early: a match that ends before this call is not remembered.
void ViewReplayButtonController::RememberMatches() {
    engine::ProcessState<MatchMemory>().Begin();
}

void ViewReplayButtonController::OnEnabled() {
    // Everything is hidden first, so the look from an earlier enabling cannot stay beside the new
    // one; then exactly one of the other two events is raised. The setting is looked at only here,
    // so a match remembered while the button is enabled shows at the next enabling.
    OnHideAllAssets.Raise();
    (engine::StoredSettings::Has(c_lastReplayKey) ? OnGameReplayAvailable : OnGameReplayUnavailable).Raise();
}

void ViewReplayButtonController::ViewLastReplay() {
    const std::string sessionId = engine::StoredSettings::GetText(c_lastReplayKey);
    // Checks for itself, since it is public and static and can be called without the button having
    // looked for a replay.
    if (!sessionId.empty()) FrontEndCarouselListener::LaunchDebugReplay(sessionId);
}
