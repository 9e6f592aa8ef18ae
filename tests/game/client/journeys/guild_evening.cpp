#include "tests/game/client/journeys/guild_evening.h"

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/players/social_data_store.h"

namespace {

SocialDataStore& Guilds() {
    return *SocialDataStore::Instance();
}

bool Leads() {
    return Guilds().GetLocalPlayerGuildRole() == GuildRole::Leader;
}

// Level 3, and the gold for one guild.
void GetReadyForGuilds(RealClient& client) {
    constexpr int c_level = 3, c_gold = 500;
    const auto gold = [] { return PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency); };
    if (PlayerManager::Player().Level() < c_level) {
        PlayerManager::Instance()->DEV_AwardXP(60);
        client.Await("level 3", [] { return PlayerManager::Player().Level() >= c_level; });
    }
    if (!Leads() && gold() < c_gold) {
        GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, c_gold);
        client.Await("gold", [&] { return gold() >= c_gold; });
    }
}

void OpenGuildsPage(RealClient& client) {
    client.GoHome();
    client.Tap("SocialNavButton");
    client.Await("the guilds", [] { return Guilds().PlayerGuildState() != PlayerGuildState::Unknown; });
    client.Wait(2);
}

void Leave(RealClient& client) {
    client.Tap("Tabs/ProfileTab");
    client.Tap("Actions/Leave");
    client.Tap("DLG_General/Second");
    client.Await("the end", [] { return !Guilds().LocalPlayerIsInGuild(); });
}

void Found(RealClient& client) {
    client.Tap("Guildless/Found");
    client.Tap("DLG_ConfigureGuild/Name/Field");
    client.Type("Owls");
    client.Tap("DLG_ConfigureGuild/Info/Field");
    client.Type("We hoot.");
    client.Tap("DLG_ConfigureGuild/AnotherEmblem");
    client.Tap("DLG_ConfigureGuild/Found");
    client.Await("the guild", Leads);
}

void Close(RealClient& client) {
    client.Tap("Tabs/ProfileTab");
    client.Tap("Actions/Edit");
    client.Tap("DLG_ConfigureGuild/Private");
    client.Tap("DLG_ConfigureGuild/Save");
    client.Await("the change", [] { return Guilds().CurrentGuild() && Guilds().CurrentGuild()->IsPrivate(); });
}

}  // namespace

void JoinAGuild(RealClient& client) {
    GetReadyForGuilds(client);
    OpenGuildsPage(client);
    if (!Guilds().LocalPlayerIsInGuild()) {
        client.Tap("Guilds/Guild");
        client.Tap("DLG_JoinGuild/Join");
        client.Await("the guild", [] { return Guilds().LocalPlayerIsInGuild(); });  // residents may think it over
    }
    client.GoHome();
}

void LeadAGuild(RealClient& client) {
    GetReadyForGuilds(client);
    OpenGuildsPage(client);
    if (Guilds().LocalPlayerIsInGuild() && !Leads()) Leave(client);
    if (!Leads()) Found(client);
    if (!Guilds().CurrentGuild()->IsPrivate()) Close(client);
    client.GoHome();
}
