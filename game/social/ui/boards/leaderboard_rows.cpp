/*
 * Adds to the common row what each of the game's boards needs: level and guild for players, leader
 * and member count for guilds, rewards and a finished mark for a tournament. Each SetupEntry lets
 * the base fill its share first and then fills its own labels, leaving out those that aren't set.
 * The player and guild rows need their own kind of entry, the tournament row takes any. Two small
 * components follow, one that hides the hexagon behind long ranks and one that finds the board's
 * list.
 */
#include "game/social/ui/boards/leaderboard_rows.h"

#include "engine/text/utf8.h"
#include "game/core/components/auto_component.h"
#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/parts.h"

// --- Players

void SocialLeaderboardEntry_CorvanePlayer::Describe(engine::TypeBuilder<SocialLeaderboardEntry_CorvanePlayer>& type) {
    type.Class<SocialLeaderboardEntry>("SocialLeaderboardEntry_CorvanePlayer");
    ENGINE_FIELDS(m_levelText, m_guildNameText, m_guildNameAltText, m_guildEmblem);
}

void SocialLeaderboardEntry_CorvanePlayer::SetupEntry(const IGSLeaderboardEntryData& entry) {
    SocialLeaderboardEntry::SetupEntry(entry);
    // A cast to a reference throws std::bad_cast when the entry is of another kind, so a board
    // must pair its row template with its data.
    const auto& player = dynamic_cast<const GSLeaderboardEntryData_Player&>(entry);
    if (m_levelText) m_levelText->SetText(std::to_string(player.level));
    // Written at once, while the entrant's own name waits for the late update.
    PopulateTextWithAlternate(
        m_guildNameText.Get(), m_guildNameAltText.Get(),
        player.guildName.empty() ? QM::Text::Get("STR_SOCIAL_GUILDS_NO_GUILD") : player.guildName);
    if (m_guildEmblem) m_guildEmblem->SetEmblemConfig(player.guildEmblemConfig);
}

// --- Guilds

void SocialLeaderboardEntry_CorvaneGuild::Describe(engine::TypeBuilder<SocialLeaderboardEntry_CorvaneGuild>& type) {
    type.Class<SocialLeaderboardEntry>("SocialLeaderboardEntry_CorvaneGuild");
    ENGINE_FIELDS(m_memberCountText, m_leaderNameText, m_leaderNameAltText, m_guildEmblem);
}

void SocialLeaderboardEntry_CorvaneGuild::SetupEntry(const IGSLeaderboardEntryData& entry) {
    SocialLeaderboardEntry::SetupEntry(entry);
    const auto& guild = dynamic_cast<const GSLeaderboardEntryData_Guild&>(entry);
    if (m_guildEmblem) m_guildEmblem->SetEmblemConfig(guild.emblemConfig);
    PopulateTextWithAlternate(m_leaderNameText.Get(), m_leaderNameAltText.Get(), guild.leaderDisplayName);
    // The count comes last, so leaving here skips nothing else.
    if (!m_memberCountText) return;
    const GuildConfigInfo* const settings = PropertyProvider::GuildConfigInfo();
    // With 12 members and a limit of 50 it reads "12/50"; while the settings aren't there, just
    // "12".
    m_memberCountText->SetText(settings ? FormatLabel("{0}/{1}", guild.numMembers, settings->maxSize)
                                        : std::to_string(guild.numMembers));
}

// --- A tournament's players

void SocialLeaderboardEntry_CorvanePlayerTournament::Describe(
    engine::TypeBuilder<SocialLeaderboardEntry_CorvanePlayerTournament>& type) {
    type.Class<SocialLeaderboardEntry>("SocialLeaderboardEntry_CorvanePlayerTournament");
    ENGINE_FIELDS(m_rewardsList, m_finishedState);
}

void SocialLeaderboardEntry_CorvanePlayerTournament::SetupEntry(const IGSLeaderboardEntryData& entry) {
    SocialLeaderboardEntry::SetupEntry(entry);
    // SetFinished may come before the row is filled, so a finished state is shown again here. An
    // unfinished one is left to SetFinished.
    if (m_finished) ShowPart(m_finishedState, true);
}

void SocialLeaderboardEntry_CorvanePlayerTournament::SetFinished(bool finished) {
    m_finished = finished;
    ShowPart(m_finishedState, finished);
}

void SocialLeaderboardEntry_CorvanePlayerTournament::PopulateAvailableRewards(const std::vector<RewardItem>& rewards) {
    if (m_rewardsList) m_rewardsList->ShowGenericRewards(rewards);
}

// --- Parts

void LeaderboardRankHex::Describe(engine::TypeBuilder<LeaderboardRankHex>& type) {
    type.Class<engine::Component>("LeaderboardRankHex");
    ENGINE_FIELDS(m_rankText, m_hexImage, m_characterLimit);
}

void LeaderboardRankHex::OnEnabled() {
    // Counts characters, not bytes. With a limit of 3, "100" keeps its hexagon and "1,000" loses
    // it; a negative limit counts as 0. It is measured on enabling, so the text has to be set by
    // then.
    if (m_rankText && m_hexImage)
        m_hexImage->SetEnabled(std::ssize(engine::CharactersOf(m_rankText->Text())) <= std::max(0, m_characterLimit));
}

void CorvaneLeaderboardController::Describe(engine::TypeBuilder<CorvaneLeaderboardController>& type) {
    type.Class<CachedComponent>("CorvaneLeaderboardController");
    type.Wire("m_display", &CorvaneLeaderboardController::m_display, engine::SearchDirection::Down, true);
}

void CorvaneLeaderboardController::OnCreated() {
    // m_display is declared with Wire in Describe, not as a field, and gets its value here.
    QM::AutoComponent::Setup(*this);
}
