#include "game/social/ui/members/guild_views.h"

void GuildProfileView::Describe(engine::TypeBuilder<GuildProfileView>& type) {
    type.Class<DataBindingView>("GuildProfileView");
}

void GuildView::Describe(engine::TypeBuilder<GuildView>& type) {
    type.Class<DataBindingView>("GuildView");
}

// --- Not there yet

void GuildProfileView::Init(const std::string& /*guildId*/) {}
void GuildProfileView::Refresh() {}
void GuildView::Init(SocialPlayerPtr /*player*/, GuildProfilePtr /*guildProfile*/) {}
