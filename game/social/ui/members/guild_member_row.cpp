#include "game/social/ui/members/guild_member_row.h"

#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text_format.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/members/guild_views.h"
#include "game/social/ui/page/social_screen.h"
#include "game/widgets/parts.h"

namespace {

constexpr int c_cardDonationsMaximumDisplayedValue = 999;

}  // namespace

void GuildMemberRow::Describe(engine::TypeBuilder<GuildMemberRow>& type) {
    type.Class<AbstractSocialRow>("GuildMemberRow");
    ENGINE_FIELDS(m_contentRoot, m_displayName, m_posInList, m_rankPoints, m_victoryPoints, m_cardDonations, m_level,
                  m_guildRole, m_presenceIndicator, m_bgPanelLocalPlayer, m_bgPanelOtherPlayer, m_guildRoleSprites,
                  m_localPlayerTextColor, m_levelColor, m_rankPointsColor, m_victoryPointsColor,
                  m_victoryPointsZeroColor, m_cardDonationsColor, m_cardDonationsZeroColor, m_audioOnClick);
    type.Operation("OnClicked", &GuildMemberRow::OnClicked);
}

void GuildMemberRow::Refresh(int rowIdx, const std::any& dataObject, engine::ScrollView* parentScrollView) {
    m_rowIdx = rowIdx;
    m_player = std::any_cast<SocialPlayerPtr>(dataObject);
    m_guildScrollView = parentScrollView ? parentScrollView->GetComponent<GuildScrollView>() : nullptr;
    Refresh();
}

void GuildMemberRow::OnEnabled() {
    m_listening.To(Messages::OnSocialPlayerUpdate, this, &GuildMemberRow::OnSocialPlayerUpdate);
}

void GuildMemberRow::OnSocialPlayerUpdate(const std::string& playerId) {
    if (m_player && m_player->PlayerId() == playerId) Refresh();
}

void GuildMemberRow::Refresh() {
    const GuildChestEventPtr event = SocialDataStore::Instance()->GetChestEventForMemberList();
    const int eventIdx = event ? event->ChestIdx() : -1;
    const int chestPoints = m_player->GetGuildChestContribution(eventIdx);
    const int donated = m_player->TotalDonatedCards();

    ShowPart(m_bgPanelLocalPlayer, m_player->IsLocalPlayer());
    ShowPart(m_bgPanelOtherPlayer, !m_player->IsLocalPlayer());
    ShowColors(m_player->IsLocalPlayer(), chestPoints);
    m_displayName->SetText(ShownNameOf(*m_player).written);
    m_posInList->SetText(QM::Format("{0}", m_rowIdx + 1));
    m_rankPoints->SetText(QM::Format("{0}", m_player->RankPoints()));
    m_level->SetText(QM::Format("{0}", m_player->Level()));
    m_victoryPoints->SetText(m_player->GetEligibleForGuildChest(eventIdx) ? QM::Format("{0}", chestPoints) : "-");
    m_cardDonations->SetText(donated < c_cardDonationsMaximumDisplayedValue
                                 ? QM::Format("{0}", donated)
                                 : QM::Format("{0}+", c_cardDonationsMaximumDisplayedValue));

    engine::Sprite* const role = SpriteOf(m_player->Role(), m_guildRoleSprites);
    m_guildRole->SetSprite(role);
    m_guildRole->SetEnabled(role != nullptr);
    RefreshPresence();
}

void GuildMemberRow::ShowColors(bool isLocalPlayer, int chestPoints) const {
    const auto colorOf = [&](engine::Color color) { return isLocalPlayer ? m_localPlayerTextColor : color; };
    m_rankPoints->SetColor(colorOf(m_rankPointsColor));
    m_level->SetColor(colorOf(m_levelColor));
    m_victoryPoints->SetColor(colorOf(chestPoints < 1 ? m_victoryPointsZeroColor : m_victoryPointsColor));
    m_cardDonations->SetColor(
        colorOf(m_player->TotalDonatedCards() < 1 ? m_cardDonationsZeroColor : m_cardDonationsColor));
}

void GuildMemberRow::RefreshPresence() {
    if (m_presenceIndicator) m_presenceIndicator->Refresh(m_player.get());
}

void GuildMemberRow::OnUpdate() {
    if (!m_player) return;
    ShowPart(m_contentRoot, IsInSight());
    if (!m_player->IsOnline()) RefreshPresence();  // how long ago he was here
}

bool GuildMemberRow::IsInSight() const {
    return !m_guildScrollView ||
           LiesBetween(*engine::RectTransform::Of(sceneObject()), m_guildScrollView->FeedCullingBottom(),
                       m_guildScrollView->FeedCullingTop());
}

void GuildMemberRow::OnClicked() {
    if (m_player) SocialScreen::ShowGuildMemberProfile(m_player->PlayerId());
    AudioController::Play(m_audioOnClick);
}
