#include "tests/game/client/journeys/stages.h"

#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "tests/game/client/journeys/event_evening.h"

namespace {

void EnterTheFirstLesson(RealClient& client) {
    client.changeServerSettings = [](server::HostSettings& settings) { settings.server.teachesNewPlayers = true; };
    client.Start();
    client.Await("the lesson", [] {
        RealClient::GoOn();
        return GameManager::Instance()->IsInGameplayState();
    });
}

void WinAComet(RealClient& client) {
    client.GoHome();
    GachaManager::Dev_AwardNextMatchWinBox();
    client.Await("the comet", [] { return PlayerManager::Player().Inventory()->GetOwnedCometNumber() > 0; });
    client.Wait(1);
}

void EnterEveryEvent(RealClient& client) {
    client.Start();
    UnlockEventsPage();
    client.GoHome();
    client.Await("the events", [] { return TimedEventsDataStore::Instance()->HasGoodData(); });
    for (const TimedEventInstancePtr& event : TimedEventsDataStore::Instance()->RunningEvents())
        TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(event->EventInstanceID, std::nullopt);
    client.Wait(2);
}

void JoinTheFoxes(RealClient& client) {
    client.GoHome();
    PlayerManager::Instance()->DEV_AwardXP(60);
    client.Await("level 3", [] { return PlayerManager::Player().Level() >= 3; });
    client.GoHome();
    GuildsProvider::Instance()->RequestJoin("foxes");
    client.Await("the guild", [] { return SocialDataStore::Instance()->LocalPlayerIsInGuild(); });
}

void ReachTheLeague(RealClient& client) {
    client.GoHome();
    PlayerManager::Instance()->DEV_AwardRankPoints(2850);
    client.Await("the league", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
    client.GoHome();
}

}  // namespace

void BeginAt(Stage stage, RealClient& client) {
    switch (stage) {
        case Stage::Learner:
            return EnterTheFirstLesson(client);
        case Stage::Beginner:
            return WinAComet(client);
        case Stage::Events:
            return EnterEveryEvent(client);
        case Stage::Guild:
            return JoinTheFoxes(client);
        case Stage::League:
            return ReachTheLeague(client);
    }
}
