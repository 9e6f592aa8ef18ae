#include "game/social/ui/boards/leaderboard_entry.h"

void SocialLeaderboardEntry::Describe(engine::TypeBuilder<SocialLeaderboardEntry>& type) {
    type.Class<CachedComponent>("SocialLeaderboardEntry");
}

void SocialLeaderboardEntry::SetupEntry(SocialPlatform /*platform*/, const std::string& /*leaderboardId*/,
                                        QM::SocialPlayer* /*player*/, int /*rank*/) {}
void SocialLeaderboardEntry::SetupEntry(const IGSLeaderboardEntryData& /*entry*/) {}

bool SocialLeaderboardEntry::IsPopulated() const {
    return false;
}
int SocialLeaderboardEntry::DisplayedRank() const {
    return 0;
}
void SocialLeaderboardEntry::AvatarUpdated(const QM::SocialPlayer* /*player*/, engine::Texture* /*avatar*/) {}

void SocialLeaderboardEntry::PopulateTextWithAlternate(UIText* /*styledLabel*/, engine::TextLabel* /*plainLabel*/,
                                                       const std::string& /*text*/) {}
