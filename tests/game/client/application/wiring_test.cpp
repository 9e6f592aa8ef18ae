#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/appflow/downloads/runtime_downloader.h"
#include "game/appflow/root/content_on_device.h"
#include "game/core/services/installed.h"
#include "game/devtools/dev_tools.h"
#include "game/frontend/details/details_screen.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/online/providers/online_surroundings.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/screens/url_scheme_processor.h"
#include "services/disk_space.h"
#include "tests/game/client/application/real_client.h"

namespace {

class Wiring : public testing::Test, public RealClient {};

// A service that nobody hands in does nothing, without a word.
TEST_F(Wiring, EveryServiceIsHandedInAtHomeOrInABattle) {
    // Some belong to the developers' tools.
    beforeApplication = DevTools::Register;
    beforeFirstFrame = [] { DevTools::Start(); };
    EnterFrontEnd();
    const std::vector<std::string> missedAtHome = QM::InstalledServices::NotHandedIn();
    EnterBattle();
    std::vector<std::string> missed;
    std::ranges::set_intersection(missedAtHome, QM::InstalledServices::NotHandedIn(), std::back_inserter(missed));

    EXPECT_THAT(missed, testing::IsEmpty());
}

TEST_F(Wiring, ALinkLeadsToItsScreenAndTellsItTheQuery) {
    GoHome();
    for (const char* url : {"corvane://elsewhere/CreditsScreen", "goto/CreditsScreen", "corvane://goto", "://"}) {
        ScreenManager::Instance()->OnURLSchemeReceived(url, StackInteraction::PushOnto);
        Frame();
        EXPECT_TRUE(IsAtHome()) << url;
    }
    ScreenManager::Instance()->OnURLSchemeReceived("corvane://GoTo//UnitDetailsScreen/?unitId=u%46ootman#top",
                                                   StackInteraction::PushOnto);
    Await("the footman's details", [] {
        const auto* const details = dynamic_cast<UnitDetailsScreen*>(ScreenManager::Instance()->CurrentScreen());
        return details && details->ActiveUnitDefinition() && details->ActiveUnitDefinition()->UnitId() == "uFootman";
    });

    EXPECT_EQ(QM::URLSchemeProcessor::ParseQueryString("?? a =old&&a=+x+%C3%A4%u00e4%zz%4&b&c=1=2&=&d=="),
              (QM::URLSchemeProcessor::Query{{"a", "x ää%zz%4"}, {"b", ""}, {"c", ""}, {"d", ""}}));
}

// As a lesson is while the connection is away.
TEST_F(Wiring, ABattleIsFrozenAndGoesOnWhereItWas) {
    EnterFrontEnd();
    EnterBattle();
    const auto frame = [] { return LockstepManager::Instance()->CurrentFrame(); };
    RunningMatch& match = RunningMatch::Get();
    match.FreezeGame(true);
    match.BlockPlayerInteraction(true);
    Frame();
    const int frozenAt = frame();
    Wait(2);
    EXPECT_TRUE(match.IsFrozen());
    EXPECT_EQ(frame(), frozenAt);
    match.FreezeGame(false);
    match.BlockPlayerInteraction(false);
    Wait(1);
    EXPECT_NEAR(frame(), frozenAt + LockstepManager::c_fps, 3);
}

TEST_F(Wiring, MatchmakingAndReplaysFindThePackagedContent) {
    EnterFrontEnd();
    const MatchContent& content = MatchContent::Get();
    const BundleBits deck = content.OfEquippedDeck();
    EXPECT_TRUE(content.HasUnit(deck, "uFootman"));
    EXPECT_FALSE(content.HasUnit(deck, "hHaldor"));
    EXPECT_FALSE(content.HasArena(deck, "meadow"));
    EXPECT_TRUE(content.HasUnit(content.OnDevice(), "hHaldor"));
    for (const TieredArenaDefinition& arena : ArenaDefinitionData::Instance().TieredArenas()) {
        if (!arena.IsPlayable()) continue;
        EXPECT_TRUE(content.HasArena(content.OnDevice(), arena.ArenaEnvironment())) << arena.ArenaEnvironment();
    }
    EXPECT_TRUE(ReplayContentCheck::Get().IsOnDevice({6, {"hHaldor"}}));

    services::DiskSpace::SetFreeMegabytes(10);
    EXPECT_FALSE(MatchContent::Get().HasRoomFor(100));
    services::DiskSpace::SetFreeMegabytes(std::nullopt);
    EXPECT_TRUE(MatchContent::Get().HasRoomFor(100));

    ReplayContentCheck::Get().OfferDownload({6, {"hHaldor"}}, false);
    Tap("DLG_General/Second");
    Await("the download", [] { return !BundledContentManagerRuntime::Instance()->DownloadRequests().empty(); });
    const BundlesSet_QM& asked = BundledContentManagerRuntime::Instance()->DownloadRequests().front()->BundleSet;
    EXPECT_TRUE(content.HasArena(asked.GetIntArray(), "starfall"));
    EXPECT_TRUE(content.HasUnit(asked.GetIntArray(), "hHaldor"));
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
