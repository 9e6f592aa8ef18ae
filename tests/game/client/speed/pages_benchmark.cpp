// What the menus' pages and the opening of a comet cost, beside home without comets and the deck page, and long
// lists while they are scrolled. See docs/speed.md.

#include <benchmark/benchmark.h>

#include <cmath>
#include <string>
#include <utility>

#include "engine/canvas/scroll_view.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/display/emblem/guild_emblem_instance.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "tests/game/client/frontend/guild_visit.h"
#include "tests/game/client/speed/measured_client.h"

namespace {

void FillSlots(MeasuredClient& client) {
    for (int slot = 0; slot < 4; ++slot) {
        GachaManager::Dev_AwardNextMatchWinBox();
        client.Await("a comet", [&] { return PlayerManager::Player().Inventory()->GetCometForMatchWinSlot(slot); });
    }
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    client.Wait(2);
}

// From end to end and back, which takes about three seconds.
void ScrollThrough(MeasuredClient& client, const std::string& list) {
    engine::ScrollView& view = *client.Find(list)->GetComponent<engine::ScrollView>();
    const engine::Axis axis = view.ScrollsHorizontally() ? engine::Axis::Horizontal : engine::Axis::Vertical;
    for (int frame = 0; frame < 90; ++frame) {
        view.SetNormalizedPosition(axis, 1 - std::abs(static_cast<float>(frame) / 45 - 1));
        client.Frame();
    }
}

// As long as they can be. The server knows nothing of them.
void MeasureGuilds(MeasuredClient& client, double reference) {
    constexpr int c_guilds = 50, c_members = 15;
    const auto store = SocialDataStore::Instance();
    ScreenManager::Instance()->Show("SocialScreen");
    client.Wait(4);
    std::vector<GuildProfileData> guilds;
    for (int i = 0; i < c_guilds; ++i) {
        guilds.push_back({.teamId = std::to_string(i),
                          .displayName = "Company " + std::to_string(i),
                          .emblemConfig = GuildEmblemInstance().EncodeToString(),
                          .rankPointsWeighted = 1000,
                          .numMembers = i % c_members});
    }
    store->ApplyKnownGuilds(GuildSource::Recommended, guilds);
    client.Wait(1);
    client.PrintFrames("fifty guilds", reference, [&] { ScrollThrough(client, "SocialScreen/Guilds"); });

    GuildsProvider::Instance()->RequestJoin("embers");
    client.Await("the guild", [&] { return store->LocalPlayerIsInGuild(); });
    client.Wait(3);
    std::vector<SocialPlayerData> members;
    for (int i = 1; i < c_members; ++i)
        members.push_back({.id = "m" + std::to_string(i), .displayName = "Ada", .role = GuildRole::Member});
    members.push_back({.id = GameServerBackend::Instance()->UserId(), .role = GuildRole::Leader});
    store->UpdateGuildMemberList(store->CurrentGuildId(), members);
    client.Wait(1);
    client.PrintFrames("a guild's members", reference, [&] { client.Wait(3); });
    client.PrintFrames("its members, scrolled", reference, [&] { ScrollThrough(client, "Members/List"); });
}

void Pages(benchmark::State& state) {
    const double reference = ReferenceFrame();
    for (auto _ : state) {
        MeasuredClient client;
        client.Start();
        LockedCarouselScreens::Instance()->m_entries.clear();
        client.EnterFrontEnd();
        client.Wait(2);
        client.PrintFrames("home", reference, [&] { client.Wait(3); });
        FillSlots(client);
        client.PrintFrames("home with four comets", reference, [&] { client.Wait(3); });
        for (const char* const page : {"DeckScreen", "QuestsScreen", "EventsScreen"}) {
            ScreenManager::Instance()->Show(page);
            client.Wait(2);
            client.PrintFrames(page, reference, [&] { client.Wait(3); });
        }
        MeasureGuilds(client, reference);
        ScreenManager::Instance()->Show<EventDetailsScreen>(TimedEventsDataStore::Instance()->RunningEvents().front());
        client.Wait(2);
        client.PrintFrames("an event's details", reference, [&] { client.Wait(3); });
        constexpr std::pair<const char*, const char*> c_lists[] = {{"TierProgressionScreen", "Road"},
                                                                   {"VictoryRewardProgressionScreen", "Lanes"},
                                                                   {"GlobalLeaderboardScreen", "Players/Rows"}};
        for (const auto& [screen, list] : c_lists) {
            ScreenManager::Instance()->Show(screen);
            client.Wait(4);
            client.PrintFrames(screen, reference, [&] { ScrollThrough(client, std::string(screen) + "/" + list); });
        }
        GuildVisit guild(client, {});
        guild.FillChat();
        client.PrintFrames("a feed of a hundred events, first shown", reference, [&] { guild.Show("chat"); });
        client.Await("its panels", [&] {
            return client.Find("SocialScreen/Feed")->GetComponent<UIPanel_Feed>()->EventPanels().size() >= 100;
        });
        client.PrintFrames("a feed of a hundred events", reference, [&] { client.Wait(3); });
        client.PrintFrames("a feed of a hundred events, scrolled", reference,
                           [&] { ScrollThrough(client, "SocialScreen/Feed"); });
        ScreenManager::Instance()->Show("HomeScreen", {}, StackInteraction::Reset);
        client.Wait(2);
        GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic);
        client.Await("a comet that opens", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
        client.PrintFrames("the comet", reference, [&] { client.Wait(1.5); });
        client.PrintFrames("its rewards", reference, [&] {
            for (int tap = 0; tap < 8; ++tap) {
                client.Wait(1);
                if (GachaTapSequence* const opening = engine::Scenes::FindFirst<GachaTapSequence>())
                    opening->HandleTap();
            }
        });
        client.PrintFrames("its summary", reference, [&] { client.Wait(3); });
        if (!client.errors.empty()) state.SkipWithError(client.errors.front().c_str());
    }
}
BENCHMARK(Pages)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
