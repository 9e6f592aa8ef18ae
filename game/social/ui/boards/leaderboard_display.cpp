/*
 * Manages the rows, separators and message panels of one scrolling leaderboard. A caller clears or
 * hides the entries, adds rows and separators, calls ShowPopulatedEntriesOrMessage and scrolls
 * last, when the heights are known. New rows are created inactive and handed out in order, with
 * m_numItemsToDisplay counting those in use. HideAllEntries only resets that count and leaves the
 * rows for reuse, whereas ClearAllEntries destroys them.
 */
#include "game/social/ui/boards/leaderboard_display.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/canvas_update.h"
#include "game/ui/text/string_id.h"
#include "game/widgets/parts.h"

void SocialLeaderboardDisplay::Describe(engine::TypeBuilder<SocialLeaderboardDisplay>& type) {
    type.Class<CachedComponent>("SocialLeaderboardDisplay");
    ENGINE_FIELDS(m_displayTemplate, m_separatorTemplate, m_parentTo, m_normalDisplay, m_refreshingDisplay,
                  m_noEntriesDisplay, m_initialEntriesInPool, m_scrollRect, m_platforms);
}

// --- Its rows

void SocialLeaderboardDisplay::OnCreated() {
    for (int entry = 0; entry < m_initialEntriesInPool; ++entry) AddEntryToPool();
}

void SocialLeaderboardDisplay::AddEntryToPool() {
    SocialLeaderboardEntry& entry = engine::Instantiate(*m_displayTemplate, &m_parentTo->sceneObject());
    entry.transform().SetLocalScale({1, 1, 1});
    entry.sceneObject().SetActive(false);
    m_leaderboardEntries.emplace_back(entry);
}

SocialLeaderboardEntry& SocialLeaderboardDisplay::TakeNextEntry() {
    const auto place = static_cast<std::size_t>(m_numItemsToDisplay++);
    // The pool grows by one when it is used up: with 10 rows, the eleventh call gets place 10,
    // which equals the size, and a row is added first. The count rises by one per call, so it
    // can't skip past the end.
    if (place == m_leaderboardEntries.size()) AddEntryToPool();
    return *m_leaderboardEntries[place];
}

void SocialLeaderboardDisplay::AddNewEntryForDisplay(QM::SocialPlayer* player, int rank, bool /*isMe*/) {
    // A null player uses up no row. For any other, m_platforms has to hold at least one platform.
    if (player) TakeNextEntry().SetupEntry(m_platforms.at(0), m_leaderboardId, player, rank);
}

SocialLeaderboardEntry* SocialLeaderboardDisplay::AddNewEntryForDisplay(const IGSLeaderboardEntryData& entry) {
    SocialLeaderboardEntry& row = TakeNextEntry();
    row.SetupEntry(entry);
    return &row;
}

void SocialLeaderboardDisplay::AddNewSeparator(bool appendToStart, bool enabled) {
    if (!m_separatorTemplate) return;
    engine::SceneObject& separator = engine::Instantiate(*m_separatorTemplate, &m_parentTo->sceneObject());
    separator.transform().SetLocalScale({1, 1, 1});
    if (appendToStart) separator.SetSiblingIndex(0);
    m_leaderboardSeparatorEntries.emplace_back(separator);
    separator.SetActive(enabled);
}

// --- What it shows

void SocialLeaderboardDisplay::SetupLeaderboardForDisplay(const std::string& leaderboardId) {
    m_leaderboardId = leaderboardId;
    HideAllEntries();
    ShowPart(m_refreshingDisplay, true);
}

void SocialLeaderboardDisplay::HideAllEntries() {
    m_numItemsToDisplay = 0;
    for (const auto& panel : {m_normalDisplay, m_refreshingDisplay, m_noEntriesDisplay}) ShowPart(panel, false);
}

void SocialLeaderboardDisplay::ClearAllEntries() {
    HideAllEntries();
    // The list is emptied before the first row is destroyed, so nothing that runs meanwhile can
    // find a dying row in it. The count is zero by then, too, and the next TakeNextEntry makes a
    // fresh row.
    for (const auto& entry : std::exchange(m_leaderboardEntries, {})) {
        if (entry) engine::Destroy(&entry->sceneObject());
    }
    for (const auto& separator : std::exchange(m_leaderboardSeparatorEntries, {})) engine::Destroy(separator.Get());
}

void SocialLeaderboardDisplay::ShowPopulatedEntriesOrMessage(UIState uiState) {
    ShowPart(m_normalDisplay, true);
    ShowPart(m_refreshingDisplay, false);
    // Switches on the rows handed out since the last reset; spare ones in the pool are left as
    // they are.
    for (int entry = 0; entry < m_numItemsToDisplay; ++entry)
        m_leaderboardEntries[static_cast<std::size_t>(entry)]->sceneObject().SetActive(true);
    if (m_numItemsToDisplay == 0 && m_noEntriesDisplay) {
        // The panel may still be hidden while its text is set, so the search has to include
        // inactive objects.
        if (auto* const text = m_noEntriesDisplay->GetComponentBelow<UIStringID>(engine::Inactive::Include))
            text->SetStringID(uiState == UIState::GotData ? c_strId_noEntries_Fetched : c_strId_noEntries_Fetching);
        m_noEntriesDisplay->SetActive(true);
    }
    engine::CanvasUpdate::UpdateNow();
}

// --- Where it stands

void SocialLeaderboardDisplay::GoToTop() {
    ScrollTo(0);
}

void SocialLeaderboardDisplay::GoToEntry(int rank) {
    if (!m_scrollRect || m_leaderboardEntries.empty()) return;
    const int first = m_leaderboardEntries.front()->DisplayedRank();
    const int last = m_leaderboardEntries.back()->DisplayedRank();
    // A rank beyond the rows moves to the nearer end: with rows 10 to 30, rank 45 becomes 30.
    // Taking min and max allows for rows in descending order.
    rank = std::clamp(rank, std::min(first, last), std::max(first, last));
    const auto found =
        std::ranges::find_if(m_leaderboardEntries, [&](const auto& entry) { return entry->DisplayedRank() == rank; });
    // Ranks may have gaps; if no row has this one, the list stays where it is.
    if (found == m_leaderboardEntries.end()) return;
    const auto count = static_cast<float>(m_leaderboardEntries.size());
    const float along = static_cast<float>(found - m_leaderboardEntries.begin()) / count;
    const float rowHeight = engine::RectTransform::Of(m_leaderboardEntries.front()->sceneObject())->GetRect().height;
    // With 50 rows of height 100 and a viewport of 800, the row at index 25 gives (5000 - 400) *
    // 0.5 = 2300. Without gaps between rows it starts at 2500, so it appears 200 below the top
    // edge. Rows further down the list sit lower in the view, up to about half its height.
    ScrollTo((rowHeight * count - 0.5f * m_scrollRect->Viewport().GetRect().height) * along);
}

// No farther than its content reaches, or it would spring back.
void SocialLeaderboardDisplay::ScrollTo(float distance) {
    if (!m_scrollRect || !m_scrollRect->Content()) return;
    engine::RectTransform& content = *m_scrollRect->Content();
    const float farthest = content.GetRect().height - m_scrollRect->Viewport().GetRect().height;
    m_scrollRect->StopMovement();
    // Content shorter than the viewport makes farthest negative; raising it to 0 keeps the list at
    // the top and the bounds of the clamp in order.
    content.SetAnchoredPosition({0, std::clamp(distance, 0.0f, std::max(0.0f, farthest))});
}

bool SocialLeaderboardDisplay::GetRanksVisibleInViewport(int& highestVisibleRank, int& lowestVisibleRank) const {
    // On a false return both ranks are 0.
    highestVisibleRank = lowestVisibleRank = 0;
    if (!m_scrollRect || !m_scrollRect->Content()) return false;
    const float top = m_scrollRect->Content()->AnchoredPosition().y;
    const float height = engine::RectTransform::Of(m_scrollRect->sceneObject())->GetRect().height;
    const auto isInView = [&](const engine::Ref<SocialLeaderboardEntry>& entry) {
        // Rows lie at negative y below the top of the content, so the sign is turned to compare
        // with the scrolled distance. Scrolled by 300 with a height of 800, a row at -350 is in
        // view and one at -1200 is not. Only this one point of a row is tested, not its whole
        // height.
        const float place = -engine::RectTransform::Of(entry->sceneObject())->AnchoredPosition().y;
        return top < place && place < top + height;
    };
    const auto first = std::ranges::find_if(m_leaderboardEntries, isInView);
    if (first == m_leaderboardEntries.end()) return false;
    // Searching from the back can't fail here, since the search from the front found a row.
    const auto last = std::find_if(m_leaderboardEntries.rbegin(), m_leaderboardEntries.rend(), isInView);
    highestVisibleRank = (*first)->DisplayedRank();
    // Reports one rank less than the last row in view, but at least 1. If that row has rank 12,
    // the result is 11, and a local player ranked 12 already gets the projected copy below.
    lowestVisibleRank = std::max(1, (*last)->DisplayedRank() - 1);
    return true;
}
