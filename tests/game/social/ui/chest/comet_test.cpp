#include <algorithm>
#include <chrono>

#include "game/core/text/text.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/ui/chest/guild_chest_panel.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

using std::chrono::days;
using std::chrono::hours;
using testing::StartsWith;

constexpr const char* c_claim = "Gacha_ClaimBoxContents";

// A member of a guild of residents looks at its comet, from a Monday noon on.
class GuildComet : public GuildLife {
protected:
    void SetUp() override {
        Start();
        const auto now = std::chrono::floor<std::chrono::milliseconds>(engine::Clock::UtcNow());
        const auto today = std::chrono::floor<days>(now);
        Pass(today + (std::chrono::Monday - std::chrono::weekday(today)) + days(7) + hours(12) - now);
        EnterAsFounder();
        Join("kettle");
        m_page = &CopyOf("frontend/guild/comet/page", &At("HomeScreen"));
        m_page->SetName("Comet");
        Wait(0.5);
    }
    void Pass(std::chrono::milliseconds time) {
        Levers().MoveClock(time.count());
        if (!GameServerBackend::IsSignedIn()) return;
        ServerTime::Refresh();
        Wait(2);
    }
    void Fight(int points) {
        GSRequestTracker::Send(services::BackendRequest::Event(
            "DEV_ContributeToGuildChest", R"({"player": "", "points": )" + std::to_string(points) + "}"));
        Wait(1);
    }
    static std::string Says(const std::string& label) { return TextAt("HomeScreen/Comet/" + label); }
    static std::string Phase() {
        for (const char* const phase : {"Waiting", "Filling", "Claimable"}) {
            if (m_page->FindChild(phase)->IsActive()) return phase;
        }
        return "";
    }
    static void Claim() { m_page->GetComponent<GuildChestPanel>()->AttemptClaimChest(); }
    int Claims() {
        return static_cast<int>(
            std::ranges::count(Levers().RequestsSeen(), c_claim, &server::Levers::SeenRequest::key));
    }
    static void LookThrough() {
        Await("the comet", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
        Await("the summary", [] {
            The<GachaTapSequence>().SkipTapSequence();
            return CometScreen::Instance()->CurrentScreenState() == CometScreen::ScreenState::Summary;
        });
        Tap("Done");
        Await("home", [] { return IsAtHome(); });
        Wait(1);
    }

    static inline engine::Ref<engine::SceneObject> m_page;
};

TEST_F(GuildComet, ComesFillsEndsAndIsOpened) {
    EXPECT_EQ(Phase(), "Waiting");
    EXPECT_THAT(Says("UntilNext"), StartsWith("11h"));
    Pass(hours(12));
    ASSERT_EQ(Phase(), "Filling");
    EXPECT_THAT(Says("TimeLeft"), StartsWith("5d"));
    EXPECT_EQ(Says("Towards"), "On the way to level 1");
    Fight(65);
    EXPECT_EQ(Says("Towards"), "On the way to level 2");
    EXPECT_EQ(Says("Level"), "Level 1");
    Step("filling");
    Pass(days(6));
    ASSERT_EQ(Phase(), "Claimable");
    Step("claimable");
    Claim();
    LookThrough();
    EXPECT_EQ(Phase(), "Waiting");
    Claim();
    Wait(1);
    EXPECT_EQ(Claims(), 1);
}

TEST_F(GuildComet, StillWaitsAfterTheNextWeeksFirstBattle) {
    Pass(hours(12));
    Fight(65);
    Pass(days(7));
    Fight(3);
    ASSERT_EQ(Phase(), "Claimable");
    Claim();
    LookThrough();
    ASSERT_EQ(Phase(), "Filling");
    EXPECT_FALSE(m_page->FindChild("Filling/NoPart")->IsActive());
}

TEST_F(GuildComet, OpensOnceWhateverIsLost) {
    Pass(hours(12));
    Fight(65);
    Pass(days(6));
    Levers().LoseNextRequest(c_claim);
    Claim();
    Claim();
    Await("the excuse", [] { return !Dialog().empty(); });
    GoHome();
    ASSERT_EQ(Phase(), "Claimable");
    Levers().LoseNextAnswer(c_claim);
    Claim();
    LookThrough();
    EXPECT_EQ(Phase(), "Waiting");
}

TEST_F(GuildComet, IsOpenedAtHomeWhenTheClientDiedOnTheWay) {
    Pass(hours(12));
    Fight(65);
    Pass(days(6));
    Levers().LoseNextAnswer(c_claim);
    Claim();
    Wait(1);
    Kill();
    EnterFrontEnd();
    Await("the delayed comet", [] {
        GoOn();
        return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr;
    });
    LookThrough();
    EXPECT_FALSE(Store().GetClaimableGuildChestEvent());
}

}  // namespace
