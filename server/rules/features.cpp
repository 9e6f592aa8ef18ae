#include "server/play/feature.h"

namespace server {

// A feature is one file of this folder, and one line here.
#define CORVANE_FEATURES(FEATURE) \
    FEATURE(Accounts)             \
    FEATURE(SocialAccounts)       \
    FEATURE(Configuration)        \
    FEATURE(Profiles)             \
    FEATURE(Collection)           \
    FEATURE(Rewards)              \
    FEATURE(Seasons)              \
    FEATURE(RankTrack)            \
    FEATURE(VictoryRewards)       \
    FEATURE(Residents)            \
    FEATURE(Feeds)                \
    FEATURE(Chat)                 \
    FEATURE(SharedBattles)        \
    FEATURE(Guilds)               \
    FEATURE(GuildRequests)        \
    FEATURE(Donations)            \
    FEATURE(CardRequestWaits)     \
    FEATURE(GuildComet)           \
    FEATURE(Presence)             \
    FEATURE(Reports)              \
    FEATURE(Store)                \
    FEATURE(Offers)               \
    FEATURE(DailyDeals)           \
    FEATURE(Events)               \
    FEATURE(Boards)               \
    FEATURE(Tournaments)          \
    FEATURE(Chests)               \
    FEATURE(ChestSlots)           \
    FEATURE(FreeChests)           \
    FEATURE(PromoCodes)           \
    FEATURE(WonChests)            \
    FEATURE(DeveloperAwards)      \
    FEATURE(Developers)           \
    FEATURE(Quests)               \
    FEATURE(Achievements)         \
    FEATURE(LoginWeek)            \
    FEATURE(Gifts)                \
    FEATURE(MatchResults)         \
    FEATURE(Matchmaking)          \
    FEATURE(Invitations)          \
    FEATURE(ComputerMatches)      \
    FEATURE(Replays)              \
    FEATURE(ClientLogs)           \
    FEATURE(Tutorial)

#define CORVANE_DECLARE_FEATURE(name) Feature name##Feature();
CORVANE_FEATURES(CORVANE_DECLARE_FEATURE)

std::vector<Feature>& Features() {
#define CORVANE_MAKE_FEATURE(name) name##Feature(),
    static std::vector<Feature> features = {CORVANE_FEATURES(CORVANE_MAKE_FEATURE)};
    return features;
}

}  // namespace server
