#include "game/social/ui/members/guild_members_panel.h"

#include "game/online/session/game_server_backend.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/players/social_presence.h"
#include "game/ui/standard_dialogs/ask.h"

namespace {

bool IsInGuildAndSignedIn() {
    return SocialDataStore::Instance()->CurrentGuild() && GameServerBackend::Instance()->IsAuthenticated();
}

void AskAboutGuild(const char* warning, void (GuildsProvider::*request)()) {
    Ask({.title = "STR_USER_WARNING", .body = warning, .buttons = {No("STR_NO"), Yes("STR_YES")}}, [request](bool yes) {
        const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance();
        if (yes && guilds && GameServerBackend::Instance()->IsAuthenticated()) ((*guilds).*request)();
    });
}

}  // namespace

void GuildMembersPanel::Describe(engine::TypeBuilder<GuildMembersPanel>& type) {
    type.Class<UIPanel>("GuildMembersPanel");
}

void GuildMembersPanel::OnEnabled() {
    const engine::Ref<SocialPresenceModel> presence = SocialPresenceModel::Instance();
    if (!presence) return;
    const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance();
    if (!presence->IsInterested() && guilds && SocialDataStore::Instance()->LocalPlayerIsInGuild())
        guilds->RefreshMembers();
    presence->MarkInterested(true);
}

void GuildMembersPanel::OnDisabled() {
    if (SocialPresenceModel::IsInstanceValid()) SocialPresenceModel::Instance()->MarkInterested(false);
}

void GuildProfileActions::Describe(engine::TypeBuilder<GuildProfileActions>& type) {
    type.Class<engine::Component>("GuildProfileActions");
    type.Operation("LeaveClan", &GuildProfileActions::LeaveClan);
    type.Operation("DisbandClan", &GuildProfileActions::DisbandClan);
}

void GuildProfileActions::LeaveClan() {
    if (!IsInGuildAndSignedIn()) return;
    const bool isLast = SocialDataStore::Instance()->CurrentGuild()->MemberCount() < 2;
    AskAboutGuild(isLast ? "STR_USER_WARNING_GUILDS_LEAVE_FINAL" : "STR_USER_WARNING_GUILDS_LEAVE",
                  &GuildsProvider::RequestLeave);
}

void GuildProfileActions::DisbandClan() {
    if (IsInGuildAndSignedIn()) AskAboutGuild("STR_USER_WARNING_GUILDS_DISBAND", &GuildsProvider::RequestDisband);
}
