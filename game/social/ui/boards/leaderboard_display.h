/*
 * Declares the scrolling list a board is shown in, its rows and gaps each made from a template of
 * their own. A caller empties it, adds entries and gaps, then ends with
 * ShowPopulatedEntriesOrMessage, saying whether the data is still on its way. Rows are kept
 * between fillings, so a row must be able to take a new entrant at any time.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/types/enum_table.h"
#include "game/core/components/cached_component.h"
#include "game/platform/social_platform_table.h"
#include "game/social/ui/boards/leaderboard_entry.h"

// A scrolling list of rows and gaps. Its rows come from a template and are used again.
//
//     display.ClearAllEntries();
//     for (const LeaderboardEntryPtr& entry : data.LeaderboardEntries) display.AddNewEntryForDisplay(*entry);
//     display.ShowPopulatedEntriesOrMessage(SocialLeaderboardDisplay::UIState::GotData);
class SocialLeaderboardDisplay : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardDisplay>& type);
    enum class UIState { Fetching, GotData };
    static constexpr const char* c_strId_noEntries_Fetched = "STR_LEADERBOARD_NO_ENTRIES";
    static constexpr const char* c_strId_noEntries_Fetching = "STR_LEADERBOARD_FETCHING";

    SocialLeaderboardEntry* EntryTemplate() const { return m_displayTemplate.Get(); }
    engine::SceneObject* SeparatorTemplate() const { return m_separatorTemplate.Get(); }

    virtual void SetupLeaderboardForDisplay(const std::string& leaderboardId);  // empty, and being fetched
    void HideAllEntries();                                                      // keeps the rows for later
    void ClearAllEntries();
    void AddNewSeparator(bool appendToStart, bool enabled);
    virtual void AddNewEntryForDisplay(QM::SocialPlayer* player, int rank, bool isMe);
    // Taken by reference to the base, so that a row can get back to the fuller entry behind it, as
    // the player and guild rows do with dynamic_cast.
    virtual SocialLeaderboardEntry* AddNewEntryForDisplay(const IGSLeaderboardEntryData& entry);  // the row it filled
    void ShowPopulatedEntriesOrMessage(UIState uiState);

    void GoToTop();
    void GoToEntry(int rank);  // or the nearest that is listed
    bool GetRanksVisibleInViewport(int& highestVisibleRank, int& lowestVisibleRank) const;

    // The vector itself, not a copy: adding a row may move its contents, so don't add while
    // walking through it. Rows kept for later may be among them; IsPopulated tells which are in
    // use.
    const std::vector<engine::Ref<SocialLeaderboardEntry>>& Entries() const { return m_leaderboardEntries; }

    void OnCreated() override;

private:
    void AddEntryToPool();
    SocialLeaderboardEntry& TakeNextEntry();
    void ScrollTo(float distance);

    engine::Ref<SocialLeaderboardEntry> m_displayTemplate;
    engine::Ref<engine::SceneObject> m_separatorTemplate;
    engine::Ref<engine::Transform> m_parentTo;
    engine::Ref<engine::SceneObject> m_normalDisplay, m_refreshingDisplay, m_noEntriesDisplay;
    int m_initialEntriesInPool = 8;
    engine::Ref<engine::ScrollView> m_scrollRect;
    std::vector<SocialPlatform> m_platforms;

    // Gaps are kept apart from the rows, so Entries() gives rows alone.
    std::vector<engine::Ref<SocialLeaderboardEntry>> m_leaderboardEntries;
    std::vector<engine::Ref<engine::SceneObject>> m_leaderboardSeparatorEntries;
    int m_numItemsToDisplay = 0;
    std::string m_leaderboardId;
};
