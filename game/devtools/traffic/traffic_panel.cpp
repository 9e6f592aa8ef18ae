/*
 * Shows the traffic log as a list of lines with a search, details on a tap and a choice of
 * disruptions. OnUpdate compares the search text and the log's count of changes with what was last
 * shown and calls Refresh when they differ. Refresh takes the entries from Found and hands each to
 * a TrafficLine, which calls back Open when tapped. The preset operations pass the choice to
 * CloudDisruptor and have the list drawn again.
 */
#include "game/devtools/traffic/traffic_panel.h"

#include <algorithm>
#include <chrono>
#include <sstream>

#include "engine/base/process_state.h"
#include "engine/content/palette.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/core/text/text_format.h"
#include "game/devtools/traffic/cloud_disruptor.h"

namespace {

// Shifts to local time, then takes off the whole days: 23:30:15.8 with an offset of two hours is
// 01:30:15 of the next day. Rounding down drops the fraction.
std::string TimeOfDay(QM::DateTime time) {
    const auto local = std::chrono::floor<std::chrono::seconds>(time + engine::Clock::LocalOffset());
    const std::chrono::hh_mm_ss parts(local - std::chrono::floor<std::chrono::days>(local));
    return QM::Format("{0:D2}:{1:D2}:{2:D2}", static_cast<int>(parts.hours().count()),
                      static_cast<int>(parts.minutes().count()), static_cast<int>(parts.seconds().count()));
}

// Empty for pushes and packets, which have no answer, and for requests still waiting. Parts of a
// millisecond are cut off: 12.9 reads "12 ms".
std::string MillisecondsOf(const BaseDisplayedEntry& entry) {
    const auto* const pair = dynamic_cast<const DisplayedRequestResponsePair*>(&entry);
    if (!pair || pair->InProgress()) return "";
    const auto duration = std::chrono::duration_cast<std::chrono::milliseconds>(pair->RequestResponseDuration());
    return std::to_string(duration.count()) + " ms";
}

// For 3.5 ms and two queries to a table "players": "3.50 ms in the server, which asked for players
// 2".
std::string ServersWorkFor(const DisplayedRequestResponsePair& pair) {
    if (pair.ProfilerTime < 0) return "";
    std::string work = QM::Format("{0:F2} ms in the server, which asked for", pair.ProfilerTime);
    for (const auto& [table, count] : pair.QueryCounts) work += " " + table + " " + std::to_string(count);
    return work + "\n";
}

std::string DetailsOf(BaseDisplayedEntry& entry) {
    if (auto* const pair = dynamic_cast<DisplayedRequestResponsePair*>(&entry))
        return pair->Message() + "\n" + pair->RequestStackTrace + "\n" + ServersWorkFor(*pair) + "\n" +
               pair->RequestJSONPretty() + "\n\n" + pair->ResponseJSONPretty();
    if (auto* const push = dynamic_cast<DisplayedMessage*>(&entry))
        return push->Message() + "\n\n" + push->RequestJSONPretty();
    // What is left has to be a packet. The cast to a reference throws for any other kind, so a new
    // kind of entry needs its own branch above.
    return entry.Message() + "\n\n" + dynamic_cast<DisplayedRealTimePacket&>(entry).PacketContents;
}

std::string StateOf(const CloudDisruptor& disruptor) {
    std::string state = disruptor.GlobalDisruption.Disrupts() ? "Requests are disrupted" : "Requests pass freely";
    for (const auto& disruption : disruptor.SpecificRequestDisruptions) {
        // An exception without any disruption is named too, since it shields its request from the
        // global config.
        state += "; " + disruption.RequestName + (disruption.Disrupts() ? " is disrupted" : " passes freely");
    }
    return state;
}

}  // namespace

// --- A line

void TrafficLine::Describe(engine::TypeBuilder<TrafficLine>& type) {
    type.Class<Component>("TrafficLine");
    ENGINE_FIELDS(m_time, m_caption, m_milliseconds, m_size);
}

// Called again and again on the same line, with other entries each time, so it has to set
// everything that shows. Sharing the entry keeps it alive for a tap even after the log has dropped
// it.
void TrafficLine::Show(std::shared_ptr<BaseDisplayedEntry> entry, TrafficPanel& panel) {
    m_entry = std::move(entry);
    m_panel = &panel;
    m_time->SetText(TimeOfDay(m_entry->InitialTime()));
    m_caption->SetText(m_entry->Message());
    m_milliseconds->SetText(MillisecondsOf(*m_entry));
    m_size->SetText(std::to_string(m_entry->SizeInBytes()));
    // Errors come first, then waiting.
    const char* const color = m_entry->HasErrors() ? "Ember+20" : m_entry->InProgress() ? "Muted/60" : "Text";
    m_caption->SetColor(engine::Palette::Get(color));
}

void TrafficLine::OnPointerClick(engine::PointerEvent& /*event*/) {
    // Both are empty on a line that hasn't been through Show.
    if (m_panel && m_entry) m_panel->Open(*m_entry);
}

// --- The panel

void TrafficPanel::Describe(engine::TypeBuilder<TrafficPanel>& type) {
    type.Class<Component>("TrafficPanel");
    ENGINE_FIELDS(m_search, m_lineParent, m_lineTemplate, m_details, m_detailsPresets, m_detailsText, m_disruption);
    type.Operation("ChoosePreset", &TrafficPanel::ChoosePreset);
    type.Operation("ChoosePresetForThis", &TrafficPanel::ChoosePresetForThis);
    type.Operation("CloseDetails", &TrafficPanel::CloseDetails);
}

// The first call creates the panel, later ones hide and show it. If the resource can't be loaded
// nothing is kept, so the next call tries again.
void TrafficPanel::Toggle() {
    auto& panel = engine::ProcessState<engine::Ref<engine::SceneObject>>();
    if (panel) return panel->SetActive(!panel->IsActive());
    const auto* const original = engine::Resources::Load<engine::SceneObject>("Traffic");
    if (!original) return;
    panel = &engine::Instantiate(*original);
    // Keeps the panel when the scene changes.
    engine::Scenes::Persist(*panel);
}

// The number comes from the operation and is the preset's place in the enum: 2 is ExtremeDelays.
void TrafficPanel::ChoosePreset(int preset) {
    if (CloudDisruptor* const disruptor = CloudDisruptor::Instance())
        disruptor->Choose(static_cast<CloudDisruptor::DisruptionPreset>(preset));
    // A new choice doesn't change the log. As the log's count is never negative, -1 differs from
    // it and gets the state text redrawn at the next due update.
    m_shownChanges = -1;
}

void TrafficPanel::ChoosePresetForThis(int preset) {
    if (CloudDisruptor* const disruptor = CloudDisruptor::Instance())
        disruptor->ChooseFor(m_openRequest, static_cast<CloudDisruptor::DisruptionPreset>(preset));
    m_shownChanges = -1;
}

void TrafficPanel::Open(BaseDisplayedEntry& entry) {
    const auto* const pair = dynamic_cast<const DisplayedRequestResponsePair*>(&entry);
    // Only requests have a name to disrupt. For pushes and packets it is empty, which hides the
    // presets below, so ChoosePresetForThis can't be offered without a request.
    m_openRequest = pair ? pair->RequestEventKey : "";
    m_detailsPresets->SetActive(!m_openRequest.empty());
    m_details->SetActive(true);
    // The text is made at this moment; Refresh doesn't touch it.
    m_detailsText->SetText(DetailsOf(entry));
}

void TrafficPanel::CloseDetails() {
    m_details->SetActive(false);
}

void TrafficPanel::OnUpdate() {
    const bool searchesAnew = m_search->Text() != m_shownSearch;
    // A changed search is answered in the same frame. New traffic has to wait until m_write is
    // due, so a burst of packets doesn't rebuild the list each frame.
    if (!searchesAnew && (!m_write.IsDue() || m_shownChanges == TrafficLog::Instance().Changes())) return;
    m_shownSearch = m_search->Text();
    m_shownChanges = TrafficLog::Instance().Changes();
    Refresh();
}

std::vector<std::shared_ptr<BaseDisplayedEntry>> TrafficPanel::Found() const {
    std::vector<std::string> terms;
    std::istringstream words(m_shownSearch);
    // Splits at white space, so a search of blanks has no terms and shows everything.
    for (std::string word; words >> word;) terms.push_back(word);
    std::vector<std::shared_ptr<BaseDisplayedEntry>> found;
    for (const auto& entry : TrafficLog::Instance().Entries()) {
        if (terms.empty() || entry->MatchesSearch(terms)) found.push_back(entry);
    }
    // Newest first. Sorting is needed since entries from an opened file are added last but carry
    // their old times; stable, so equal times keep the log's order.
    std::ranges::stable_sort(found, std::greater(), [](const auto& entry) { return entry->InitialTime(); });
    // Cut after sorting, so the oldest are what falls away.
    if (found.size() > c_mostLines) found.resize(c_mostLines);
    return found;
}

void TrafficPanel::Refresh() {
    const auto found = Found();
    // Lines are created as needed and then reused, not destroyed. Found limits their number to
    // c_mostLines.
    while (m_lines.size() < found.size()) {
        engine::SceneObject& line = engine::Instantiate(*m_lineTemplate, &m_lineParent->sceneObject());
        m_lines.emplace_back(line.GetComponent<TrafficLine>());
    }
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
        m_lines[i]->sceneObject().SetActive(i < found.size());
        if (i < found.size()) m_lines[i]->Show(found[i], *this);
    }
    if (const CloudDisruptor* const disruptor = CloudDisruptor::Instance()) m_disruption->SetText(StateOf(*disruptor));
}
