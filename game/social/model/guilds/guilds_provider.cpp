#include "game/social/model/guilds/guilds_provider.h"

#include "game/social/model/players/social_data_store.h"

void GuildsProvider::Describe(engine::TypeBuilder<GuildsProvider>& type) {
    type.Class<Provider<GuildsProvider>>("GuildsProvider");
}

bool GuildsProvider::PlayerIsInGuild() {
    return SocialDataStore::IsInstanceValid() &&
           SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::InGuild;
}

// --- Not there yet

void GuildsProvider::RefreshMembers() {}
void GuildsProvider::RefreshGuildList() {}
void GuildsProvider::RefreshAll() {}
void GuildsProvider::SetSearchQuery(const std::string& /*searchQuery*/) {}

void GuildsProvider::RequestCreate(const GuildConfig& /*config*/, GuildUpdateResults resultCallback) {
    resultCallback(false, {});
}

void GuildsProvider::RequestUpdate(const GuildConfig& /*config*/, GuildUpdateResults resultCallback) {
    resultCallback(false, {});
}

void GuildsProvider::RequestJoin(const std::string& /*teamId*/) {}
void GuildsProvider::RequestLeave() {}
void GuildsProvider::RequestDisband() {}
void GuildsProvider::RequestChangeRole(const std::string& /*targetPlayerId*/, GuildRole /*newRole*/) {}
void GuildsProvider::RequestInvitePlayerIntoGuild(const std::string& /*targetPlayerId*/) {}
void GuildsProvider::RequestKick(const std::string& /*targetPlayerId*/) {}
void GuildsProvider::RequestPrivateUnrankedMatch(const SocialPlayer& /*invitedPlayer*/) {}

bool GuildsProvider::ShouldRun() const {
    return false;
}

void GuildsProvider::BeginPerformOperation() {}
void GuildsProvider::PerformOperation() {}
void GuildsProvider::EndPerformOperation() {}
