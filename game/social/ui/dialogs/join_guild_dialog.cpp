#include "game/social/ui/dialogs/join_guild_dialog.h"

#include "game/core/text/text.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/ui/text/wording.h"
#include "game/widgets/navigation/locked_carousel_screens.h"

void UIDialog_JoinGuild::Describe(engine::TypeBuilder<UIDialog_JoinGuild>& type) {
    type.Class<UIDialog>("UIDialog_JoinGuild");
    ENGINE_FIELDS(m_guildProfileView, m_rankPointsTextLabel, m_rankPointsValueLabel, m_joinButton,
                  m_joinableGuildPanel);
    type.Operation("OnJoinClicked", &UIDialog_JoinGuild::OnJoinClicked);
    type.Operation("OnReportClicked", &UIDialog_JoinGuild::OnReportClicked);
}

void UIDialog_JoinGuild::Init(const GuildProfilePtr& targetGuildProfile) {
    m_guild = targetGuildProfile;
    m_guildProfileView->Init(m_guild->GuildId());
    const int rankPoints = PlayerManager::Player().RankPoints();
    const bool hasEnough = rankPoints >= m_guild->MinRankPointsToJoin();
    m_joinButton->sceneObject().SetActive(hasEnough);
    hasEnough ? OfferToJoin() : ShowWhatIsMissing(rankPoints);
    if (!LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel("SocialScreen")) ShowIf(m_joinableGuildPanel, false);
}

void UIDialog_JoinGuild::ShowWhatIsMissing(int rankPoints) {
    m_rankPointsTextLabel->SetText(QM::Text::Get("STR_SOCIAL_GUILDS_JOINSTATS_MINRANK_HEADER_TOO_LOW"));
    m_rankPointsValueLabel->SetText(QM::Text::GetFormatted("STR_SOCIAL_GUILDS_JOINSTATS_MINRANK_VALUE_TOO_LOW",
                                                           rankPoints, m_guild->MinRankPointsToJoin()));
}

void UIDialog_JoinGuild::OfferToJoin() {
    m_joinButton->SetInteractable(m_guild->GuildId() != PlayerManager::Player().GuildId());
    m_joinButton->SetStringID(m_guild->IsPrivate() ? "STR_SOCIAL_GUILDS_BTN_JOIN_REQUEST"
                                                   : "STR_SOCIAL_GUILDS_BTN_JOIN");
    m_rankPointsTextLabel->SetText(QM::Text::Get("STR_SOCIAL_GUILDS_JOINSTATS_MINRANK_HEADER_ACHIEVED"));
    m_rankPointsValueLabel->SetText(QM::Format("{0:n0}", m_guild->MinRankPointsToJoin()));
}

void UIDialog_JoinGuild::OnJoinClicked() {
    GuildsProvider::Instance()->RequestJoin(m_guild->GuildId());
    CloseNow();
}

void UIDialog_JoinGuild::OnReportClicked() {
    CloseNow();
    DialogDefinition_ReportToCS(true, QM::Text::Get("STR_CS_REPORT_GUILD"),
                                Wording("STR_CS_REPORT_PLEASETELL", Words(m_guild->GuildDisplayName())).ForLabel(),
                                ReportEntityType::Guild, m_guild->GuildId())
        .EnqueueNow();
}
