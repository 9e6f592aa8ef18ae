#pragma once

#include <algorithm>
#include <functional>
#include <string>

#include "game/core/text/text.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/social/model/players/social_data_store.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/feed_dialogs.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/frontend/told_feed.h"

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
        LookAt(DialogDefinition_ConfigureGuild(nullptr), "guild_founding");
        LookAt(DialogDefinition_JoinGuild(LargestOpenGuild()), "guild_joining");
        Join();
        LookAtFeeds();
        LookAtCardRequests();
        Show("profile");
        m_look("guild");
        LookAtAMember();
        m_look("guild_led");
        m_client.Tap("Columns/ByCards");
        m_look("guild_sorted");
        Show("chest");
        SetComet({.startsIn = 30, .endsIn = 174});
        m_look("guild_comet_waiting");
        SetComet({.startsIn = -60, .endsIn = 84, .score = 172, .ownPoints = 12});
        m_look("guild_comet");
        SetComet({.startsIn = -160, .endsIn = -16, .score = 250, .ownPoints = 12});
        m_look("guild_comet_ready");
        GuildsProvider::Instance()->RequestLeave();
        m_client.Await("the end", [] { return !Store().LocalPlayerIsInGuild(); });
        m_client.GoHome();
    }

    // A hundred events, of which the newest are lines.
    void FillChat() {
        Join();
        const ToldFeed chat(FeedType::Guild);
        for (int minute = 100; minute > 0; --minute) {
            if (minute % 10 == 0) {
                chat.TellMatch(minute);
            } else {
                chat.Tell("chat", R"({"msg": "Who wants to fight a round with me before the comet is full?"})", minute);
            }
        }
    }
    void Show(const std::string& tab) {
        m_client.GoHome();
        ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{tab});
        m_client.Wait(1.5);
    }

private:
    struct Comet {
        int startsIn, endsIn;  // hours
        int score = 0, ownPoints = 0;
    };

    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static GuildProfilePtr LargestOpenGuild() {
        const auto known = Store().GetSortedListOfKnownGuilds(GuildSource::Recommended);
        const auto rank = [](const GuildProfilePtr& guild) { return guild->IsPrivate() ? -1 : guild->NumMembers(); };
        return *std::ranges::max_element(known, {}, rank);
    }
    void Join() {
        if (Store().LocalPlayerIsInGuild()) return;
        GuildsProvider::Instance()->RequestJoin(LargestOpenGuild()->GuildId());
        m_client.Await("the guild", [] { return Store().LocalPlayerIsInGuild(); });
    }

    template <class Definition>
    void LookAt(const Definition& definition, const std::string& name) {
        const DialogInstancePtr shown = definition.EnqueueNow();
        m_client.Wait(1);  // what it asks for has come
        m_look(name);
        shown->CloseNow();
        m_client.Wait(0.5);
    }
    void LookAtFeeds() {
        const ToldFeed chat(FeedType::Guild), own(FeedType::Player);
        Show("chat");
        chat.Tell("rename", R"({"nameBefore": "Ada", "nameAfter": "Lady Ada"})", 0);
        chat.Tell("roleChange", R"({"isPromoted": true, "newRole": 1, "actingPlayerName": "Morgan"})", 0);
        chat.Tell("membershipInvite", "{}", 0);
        chat.Tell("chat", R"({"msg": "Welcome! Who wants to fight a round with me before the comet is full?"})", 0);
        m_look("guild_chat");
        chat.TellMatch(0);
        chat.TellCardRequest(0);
        m_look("guild_chat_cards");
        own.Tell("tierChange", R"({"tierBefore": 1, "tierAfter": 2, "tierDiff": 1})", 1);
        const FeedPtr battles = Store().GetFeed(FeedType::Player, GameServerBackend::Instance()->UserId());
        if (battles->GetCountOfEventTypeInFeed<FeedEventMatch>() == 0) own.TellMatch(0);
        LookAtOwnFeed();
        own.TellChallenge();
        m_client.Wait(1);
        m_look("challenge");
        m_client.Tap("Strip/No");
        m_client.Wait(1);
    }
    // With the last battle unfolded.
    void LookAtOwnFeed() {
        const DialogInstancePtr feed =
            DialogDefinition_PlayerFeed(GameServerBackend::Instance()->UserId()).EnqueueNow();
        m_client.Wait(1.5);
        const engine::Vec2 battle = m_client.MiddleOf(*m_client.FindAll("DLG_PlayerFeed/Head").back());
        m_client.Drag(battle, battle);
        m_client.Wait(1);
        m_client.Drag(battle, battle + engine::Vec2(0, 200));  // what is newer lies below it
        m_client.Wait(1);
        m_look("own_feed");
        feed->CloseNow();
        m_client.Wait(0.5);
    }
    void LookAtCardRequests() {
        LookAt(DialogDefinition_CardRequestUnitPicker(), "card_choice");
        LookAtTheWeekendsDialog();
        LookAt(DialogDefinition_CardRequestConfirmation("uFootman"), "card_confirmation");
        LookAt(DialogDefinition_CardRequestCompletedNotice("uFootman", 5, 8, 0, {{"p", "Ada"}, {"q", "Ben"}}),
               "card_request_over");
        const std::int64_t end = ServerTime::UnixMillisecondsNow() + 8 * 3'600'000LL;
        const auto wait = services::Json::Object({{"endTime", end}});
        GameServerBackend::Instance()->SetPlayerScriptData("cardRequestBlockData", wait);
        LookAt(DialogDefinition_CardRequestRushTimer(), "card_wait");
        GameServerBackend::Instance()->SetPlayerScriptData("cardRequestBlockData", {});
    }
    // At the weekend it closes itself.
    void LookAtTheWeekendsDialog() {
        const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(ServerTime::UTCTimeNow()));
        const auto untilWednesday = std::chrono::duration_cast<std::chrono::hours>(std::chrono::Wednesday - today);
        ServerTime::SetClientOffset(static_cast<float>(untilWednesday.count()));
        LookAt(DialogDefinition_CardRequestWeekendConstraint(), "card_weekend");
        ServerTime::SetClientOffset(0);
    }
    // As its leader does.
    void LookAtAMember() {
        using Profile = DialogDefinition_RemotePlayerProfile;
        TellOfMe({});
        const SocialPlayerPtr member =
            Store().CurrentGuild()->Members().at(Store().CurrentGuild()->Members().size() - 2);
        LookAt(Profile(member, Store().CurrentGuild()->Profile(), Profile::View::Guild), "guild_member");
        LookAt(DialogDefinition_PlayerRank(member), "guild_role");
        LookAt(DialogDefinition_ReportToCS(true, QM::Text::Get("STR_CS_REPORT_PLAYER"),
                                           QM::Text::GetFormatted("STR_CS_REPORT_PLEASETELL", member->DisplayName()),
                                           ReportEntityType::Player, member->PlayerId()),
               "guild_report");
    }
    static void TellOfMe(const GuildChestPlayerData& part) {
        const SocialPlayerPtr me = Store().GetLocalPlayer();
        Store().UpdateSocialPlayer({.id = me->PlayerId(),
                                    .hasName = me->HasName(),
                                    .displayName = me->DisplayName(),
                                    .role = GuildRole::Leader,
                                    .guildChest = part,
                                    .rankPoints = me->RankPoints(),
                                    .level = me->Level()});
    }
    // The week's event as if it were another day; the others are long over.
    static void SetComet(const Comet& comet) {
        const auto inHours = [](int hours) { return ServerTime::UnixMillisecondsNow() + hours * 3'600'000LL; };
        const int idx = Store().CurrentGuild()->GetChestEvents().at(0)->ChestIdx();
        std::vector<GuildChestEventData> events;
        for (const GuildChestEventPtr& event : Store().CurrentGuild()->GetChestEvents()) {
            events.emplace_back().chestIdx = event->ChestIdx();
        }
        events.at(0) = {.chestIdx = idx,
                        .score = comet.score,
                        .startTimeStamp = inHours(comet.startsIn),
                        .endTimeStamp = inHours(comet.endsIn),
                        .levels = {60, 80, 100, 120, 140},
                        .rewardGachaIdBase = "GuildChestLvl"};
        TellOfMe({.idx = idx, .points = comet.ownPoints});
        Store().UpdateGuildChestEvents(Store().CurrentGuildId(), events);
    }

    RealClient& m_client;
    Look m_look;
};
