#pragma once

#include <string>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "tests/game/client/frontend/front_end_client.h"

// A player at home who may found a guild, and the server's own guilds.
class GuildLife : public FrontEndClient {
protected:
    void EnterAsFounder() {
        EnterFrontEnd();
        PlayerManager::Instance()->DEV_AwardXP(60);
        Await("level 3", [] { return Me().Level() >= 3; });
        GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, 500);
        Await("the gold", [] { return Me().GetCurrencyCount(CurrencyType::softCurrency) >= 500; });
        GoHome();
        Await("the guilds", [] { return Store().PlayerGuildState() == PlayerGuildState::NotInGuild; });
    }
    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static GuildsProvider& Guilds() { return *GuildsProvider::Instance(); }

    void Join(const std::string& guildId) {
        Guilds().RequestJoin(guildId);
        Await("the guild", [&] { return Store().CurrentGuildId() == guildId; });
    }
};
