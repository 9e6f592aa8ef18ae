#pragma once

#include <algorithm>
#include <functional>
#include <string>

#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"

// Leads a player without a guild through the page: the ways into one, and all that is seen in an open guild of
// residents, which he leaves again.
class GuildVisit {
public:
    using Look = std::function<void(const std::string& name)>;

    GuildVisit(RealClient& client, Look look) : m_client(client), m_look(std::move(look)) {
        if (PlayerManager::Player().Level() >= 3) return;
        PlayerManager::Instance()->DEV_AwardXP(60);
        m_client.Await("level 3", [] { return PlayerManager::Player().Level() >= 3; });
        m_client.GoHome();
    }

    void SeeAll() {
        Show({});
        m_client.Await("the guilds", [] { return Store().HasAnyGuildsFromSource(GuildSource::Recommended); });
        m_look("guilds");
        Join();
        Show("profile");
        m_look("guild");
        Show("chest");
        m_look("guild_comet");
        GuildsProvider::Instance()->RequestLeave();
        m_client.Await("the end", [] { return !Store().LocalPlayerIsInGuild(); });
        m_client.GoHome();
    }

private:
    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    void Show(const std::string& tab) {
        m_client.GoHome();
        ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{tab});
        m_client.Wait(1.5);
    }
    // The one with the most members.
    void Join() {
        const auto known = Store().GetSortedListOfKnownGuilds(GuildSource::Recommended);
        const auto rank = [](const GuildProfilePtr& guild) { return guild->IsPrivate() ? -1 : guild->NumMembers(); };
        GuildsProvider::Instance()->RequestJoin((*std::ranges::max_element(known, {}, rank))->GuildId());
        m_client.Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    }

    RealClient& m_client;
    Look m_look;
};
