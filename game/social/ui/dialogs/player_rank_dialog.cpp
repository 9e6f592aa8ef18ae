#include "game/social/ui/dialogs/player_rank_dialog.h"

#include "engine/canvas/canvas_group.h"
#include "game/core/text/text.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/members/guild_views.h"
#include "game/ui/text/ui_text.h"

namespace {

bool MayGive(GuildRole own, GuildRole role) {
    return role < own || (own >= GuildRole::CoLeader && role <= own);
}

constexpr float c_alphaOfOthers = 0.45f;  // which can't be chosen

}  // namespace

void UIDialog_PlayerRank::ToggleMapping::Describe(engine::TypeBuilder<ToggleMapping>& type) {
    type.Record("UIDialog_PlayerRank.ToggleMapping");
    ENGINE_FIELDS(uiToggle, role);
}

void UIDialog_PlayerRank::Describe(engine::TypeBuilder<UIDialog_PlayerRank>& type) {
    type.Class<UIDialog>("UIDialog_PlayerRank");
    ENGINE_FIELDS(m_targetPlayerDisplayNameText, m_warningText, m_toggleMappings);
    type.Operation("OnSubmit", &UIDialog_PlayerRank::OnSubmit);
}

void UIDialog_PlayerRank::Initialise(const SocialPlayerPtr& targetPlayer) {
    m_targetPlayer = targetPlayer;
    m_targetPlayerDisplayNameText->SetText(ShownNameOf(*m_targetPlayer).written);
    const GuildRole own = SocialDataStore::Instance()->GetLocalPlayerGuildRole();
    for (const ToggleMapping& mapping : m_toggleMappings) Offer(mapping, MayGive(own, mapping.role));
    m_roleBefore = m_targetPlayer->Role();
    OnRankChosen(m_roleBefore);
}

void UIDialog_PlayerRank::Offer(const ToggleMapping& mapping, bool offered) {
    engine::Toggle& toggle = *mapping.uiToggle;
    toggle.SetInteractable(offered);
    if (auto* const look = toggle.GetComponent<engine::CanvasGroup>()) look->SetAlpha(offered ? 1 : c_alphaOfOthers);
    toggle.OnValueChanged().RemoveAll();
    toggle.SetOn(mapping.role == m_targetPlayer->Role());
    if (!offered) return;
    toggle.OnValueChanged().Add([dialog = engine::Ref(this), role = mapping.role](bool on) {
        if (dialog && on) dialog->OnRankChosen(role);
    });
}

void UIDialog_PlayerRank::OnRankChosen(GuildRole role) {
    m_selectedRole = role;
    PopulateOptionalText(m_warningText, role == m_targetPlayer->Role() ? std::string() : WarningFor(role));
}

std::string UIDialog_PlayerRank::WarningFor(GuildRole role) const {
    const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild();
    if (role == GuildRole::Leader) return QM::Text::Get("STR_USER_WARNING_GUILDS_NEW_LEADER_INLINE");
    if (role == GuildRole::CoLeader && guild && guild->GetCurrentCoLeader())
        return QM::Text::Get("STR_USER_WARNING_GUILDS_REPLACE_COLEADER_INLINE");
    return {};
}

void UIDialog_PlayerRank::OnSubmit() {
    if (m_selectedRole != m_roleBefore)  // another leader may have changed it meanwhile
        GuildsProvider::Instance()->RequestChangeRole(m_targetPlayer->PlayerId(), m_selectedRole);
    CloseNow();
}
