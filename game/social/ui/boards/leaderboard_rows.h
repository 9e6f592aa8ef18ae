/*
 * Declares the row types for players, guilds and a tournament's players, with two helpers beside
 * them. The rows override the SetupEntry that takes a fetched entry, and a list reaches them
 * through that virtual call without knowing their type. The override alone would hide the base's
 * overload for social players, so each class brings it back with a using declaration.
 */
#pragma once

#include <vector>

#include "engine/types/type_info.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/social/ui/boards/leaderboard_display.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

// The rows of the game's three boards.

class SocialLeaderboardEntry_CorvanePlayer : public SocialLeaderboardEntry {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardEntry_CorvanePlayer>& type);

    using SocialLeaderboardEntry::SetupEntry;
    void SetupEntry(const IGSLeaderboardEntryData& entry) override;  // a GSLeaderboardEntryData_Player

private:
    engine::Ref<UIText> m_levelText, m_guildNameText;
    // Takes the guild's name when the styled label's font lacks one of its characters.
    engine::Ref<engine::TextLabel> m_guildNameAltText;
    engine::Ref<GuildEmblemDisplay> m_guildEmblem;
};

// Shows a guild as the entrant: its emblem, its leader and how full it is.
class SocialLeaderboardEntry_CorvaneGuild : public SocialLeaderboardEntry {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardEntry_CorvaneGuild>& type);

    using SocialLeaderboardEntry::SetupEntry;
    void SetupEntry(const IGSLeaderboardEntryData& entry) override;  // a GSLeaderboardEntryData_Guild

private:
    engine::Ref<UIText> m_memberCountText, m_leaderNameText;
    engine::Ref<engine::TextLabel> m_leaderNameAltText;
    engine::Ref<GuildEmblemDisplay> m_guildEmblem;
};

class SocialLeaderboardEntry_CorvanePlayerTournament : public SocialLeaderboardEntry {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardEntry_CorvanePlayerTournament>& type);

    using SocialLeaderboardEntry::SetupEntry;
    void SetupEntry(const IGSLeaderboardEntryData& entry) override;
    // Remembered in the row, so it may be called before or after SetupEntry.
    void SetFinished(bool finished);
    void PopulateAvailableRewards(const std::vector<RewardItem>& rewards);  // what this place brings

private:
    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<engine::SceneObject> m_finishedState;
    bool m_finished = false;
};

// The hexagon behind a rank. A long rank goes without.
class LeaderboardRankHex : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LeaderboardRankHex>& type);
    void OnEnabled() override;

private:
    engine::Ref<UIText> m_rankText;
    engine::Ref<engine::Image> m_hexImage;
    // The longest rank text that still gets the hexagon; a "#" or a comma in it counts too.
    int m_characterLimit = 3;
};

// Knows the list below its object.
class CorvaneLeaderboardController : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<CorvaneLeaderboardController>& type);
    void OnCreated() override;

    // Filled in OnCreated, so don't ask for it earlier.
    SocialLeaderboardDisplay* Display() const { return m_display.Get(); }

private:
    engine::Ref<SocialLeaderboardDisplay> m_display;
};
