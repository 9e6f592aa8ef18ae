#include "tests/game/client/journeys/guild_evening.h"

#include <algorithm>
#include <chrono>
#include <functional>

#include "engine/canvas/text_input.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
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
    client.TapIfInReach("DLG_CardRequestCompletedNotice/Close");  // an earlier request has run out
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

// --- The chat

template <class Kind>
bool HasEvent(const std::function<bool(const Kind& event)>& isMeant) {
    const FeedPtr feed = Guilds().GetFeed(FeedType::Guild, Guilds().CurrentGuildId());
    return feed && std::ranges::any_of(feed->EventList(), [&](const FeedEventPtr& event) {
               const auto* const one = dynamic_cast<const Kind*>(event.get());
               return one && isMeant(*one);
           });
}

void LetAnHourPass(RealClient& client) {
    client.Levers().MoveClock(std::chrono::milliseconds(std::chrono::minutes(61)).count());
    GameServerBackend::Instance()->RefreshPlayerDetails();  // any answer tells the time
    client.Wait(2);
}

// Until then nobody may ask for cards.
void BelongForAnHour(RealClient& client) {
    if (!CardDonationHelper::MeetsCardDonationRequestRequirements()) LetAnHourPass(client);
    client.Await("an hour in the guild", CardDonationHelper::MeetsCardDonationRequestRequirements);
}

void WriteALine(RealClient& client) {
    client.Tap("SocialScreen/Line");
    client.Find("SocialScreen/Line")->GetComponent<engine::TextInput>()->SetText("");
    client.Type("Good evening");
    client.Press(engine::Key::Enter);
    client.Await("the line", [] {
        return HasEvent<FeedEventChat>([](const auto& line) { return line.ChatMessage() == "Good evening"; });
    });
}

bool HasAskedFor(const std::string& unitId) {
    return HasEvent<FeedEventCardDonationRequest>([&](const auto& request) {
        return request.PlayerId() == GameServerBackend::Instance()->UserId() && request.UnitDef()->UnitId() == unitId;
    });
}

void AskFor(RealClient& client, const std::string& unitId) {
    if (HasAskedFor(unitId)) return;
    constexpr int c_gems = 100;
    if (PlayerManager::Player().GetCurrencyCount(CurrencyType::hardCurrency) < c_gems) {
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, c_gems);
        client.Wait(1);
    }
    const auto hasToWait = [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); };
    if (hasToWait()) {
        client.Tap("SocialScreen/Hurry");
        client.Tap("DLG_CardRequestRushTimer/Hurry");
    } else {
        client.Tap("SocialScreen/Ask");
    }
    client.Tap("DLG_CardRequestUnitPicker/Card-" + unitId);
    client.Await("the request", [&] { return HasAskedFor(unitId) && hasToWait(); });
}

// A resident's request ends once everybody who is there has given his share, and an hour later another one asks.
void GiveCards(RealClient& client) {
    const auto hasGiven = [] {
        return HasEvent<FeedEventCardDonationRequest>(
            [](const auto& request) { return request.GetCountDonatedByLocalPlayer() > 0; });
    };
    if (hasGiven()) return;
    if (!client.FindInReach("SocialScreen/Give")) LetAnHourPass(client);
    const engine::Vec2 button = client.MiddleOf(client.AwaitInReach("SocialScreen/Give"));
    client.Finger(engine::TouchPhase::Began, button);
    client.Wait(1);
    client.Finger(engine::TouchPhase::Ended, button);
    client.Await("thanks", [&] { return hasGiven() || !client.Find("SocialScreen/Give"); });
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

void TalkInAGuild(RealClient& client) {
    JoinAGuild(client);
    BelongForAnHour(client);
    OpenGuildsPage(client);
    client.Tap("Tabs/ChatTab");
    WriteALine(client);
    GiveCards(client);
    AskFor(client, "uFootman");
    AskFor(client, "uArcher");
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
