#include "game/social/ui/boards/leaderboard_display.h"

#include "engine/types/fields.h"

void SocialLeaderboardDisplay::Describe(engine::TypeBuilder<SocialLeaderboardDisplay>& type) {
    type.Class<CachedComponent>("SocialLeaderboardDisplay");
    ENGINE_FIELDS(m_displayTemplate, m_separatorTemplate);
}

void SocialLeaderboardDisplay::SetupLeaderboardForDisplay(const std::string& /*leaderboardId*/) {}
void SocialLeaderboardDisplay::HideAllEntries() {}
void SocialLeaderboardDisplay::ClearAllEntries() {}
void SocialLeaderboardDisplay::AddNewSeparator(bool /*appendToStart*/, bool /*enabled*/) {}
void SocialLeaderboardDisplay::AddNewEntryForDisplay(QM::SocialPlayer* /*player*/, int /*rank*/, bool /*isMe*/) {}
SocialLeaderboardEntry* SocialLeaderboardDisplay::AddNewEntryForDisplay(const IGSLeaderboardEntryData& /*entry*/) {
    return nullptr;
}
void SocialLeaderboardDisplay::ShowPopulatedEntriesOrMessage(UIState /*uiState*/) {}

void SocialLeaderboardDisplay::GoToTop() {}
void SocialLeaderboardDisplay::GoToEntry(int /*rank*/) {}
bool SocialLeaderboardDisplay::GetRanksVisibleInViewport(int& highestVisibleRank, int& lowestVisibleRank) const {
    highestVisibleRank = lowestVisibleRank = 0;
    return false;
}
