/*
 * Checks the notices that a battle lays over the field: which text is announced and for how long,
 * when catching up is covered, and that notices shown together don't overlap. The tests start a
 * quiet battle, raise the notices through the HUD, the dispatcher or the match view, and then run
 * frames and read the scene. Announced().Showing() gives the text on display, empty when there is
 * none. The last test compares boxes of what is really drawn, measured by DrawnBox and compared by
 * Meet.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/objects/object_life.h"
#include "engine/objects/scene.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/notices/banners.h"
#include "game/battleview/notices/messages.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/commands/lockstep_manager.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

TEST_F(BattleHUD, DigitsReplaceEachOtherAndATextIsNeverCutShort) {
    BeginQuiet();
    HUDGameMode& mode = *HUD::Instance()->GameModeHUD();
    // Only 0.3 s lie between two numbers, and each must be on display by then: a new number does
    // not wait until the one before it has had its time.
    for (const int seconds : {30, 10, 3}) {
        mode.OnTimeRemainingThresholdReached(seconds);
        RunFor(0.3f);
        EXPECT_EQ(Announced().Showing(), std::to_string(seconds));
        LeavePicture("count_" + std::to_string(seconds));
    }
    RunFor(1);
    EXPECT_EQ(Announced().Showing(), "");
    HUD::Instance()->ShowMessage("STR_YOU_CONTROL_RIFTDOOR");
    RunFor(0.3f);
    EXPECT_EQ(Announced().Showing(), QM::Text::Get("STR_YOU_CONTROL_RIFTDOOR"));
    RunUntil([] { return Announced().Showing().empty(); });

    // Three notices are raised in the same frame. After 0.8 + 1.2 = 2 s the text of the sudden
    // death still stands, and a second later the 9 is there: a number waits for a text, though it
    // replaces another number.
    mode.OnExtraTimeReached();
    mode.OnTimeRemainingThresholdReached(9);
    Messaging::Dispatch(Messages::OnExtraPowerGranted);
    RunFor(0.8f);
    LeavePicture("overtime");
    RunFor(1.2f);
    EXPECT_EQ(Announced().Showing(), QM::Text::Get("STR_SUDDEN_DEATH"));
    RunFor(1);
    EXPECT_EQ(Announced().Showing(), "9");
}

TEST_F(BattleHUD, CatchingUpIsCoveredOnlyAfterAPause) {
    BeginQuiet();
    const engine::SceneObject& cover = *Named("Resume").FindChild("Black");
    // The round without a pause comes first, so that no earlier pause can account for what it
    // sees.
    for (const bool paused : {false, true}) {
        if (paused) {
            engine::ObjectLife::NotifyPaused(true);
            engine::ObjectLife::NotifyPaused(false);
        }
        LockstepManager::Instance()->SetFastForwardDuration(20);
        RunFrame();
        RunFrame();
        ASSERT_TRUE(LockstepManager::Instance()->IsFastForwarding());
        EXPECT_EQ(cover.IsActiveInHierarchy(), paused);
        if (paused) LeavePicture("resuming");
        RunUntil([] { return !LockstepManager::Instance()->IsFastForwarding(); });
        // The cover gets 0.4 s to go away after the catching up has ended.
        RunFor(0.4f);
        EXPECT_FALSE(cover.IsActiveInHierarchy());
    }
}

TEST_F(BattleHUD, WhoIsLeftAloneIsTold) {
    BeginQuiet();
    // A name that holds markup. It has to appear escaped, as plain characters, or the tag would
    // change the size of the text around it.
    const std::string name = "<size=999>██";
    Match().GetRemotePlayer()->InitMetaData(name, "Comet Chasers", "", 1200, 1, 1);
    Match().GetMatchController()->EndByServer(Match().GetLocalPlayer());
    MatchView::Get().OnOpponentLeft(*Match().GetRemotePlayer());
    RunFor(1);
    EXPECT_THAT(Announced().Showing(), testing::HasSubstr(engine::EscapeMarkup(name))) << "as he wrote it";
    LeavePicture("left_alone");
}

// Of all that is drawn of it: its least and its greatest corner. The same point twice for nothing.
std::pair<engine::Vec3, engine::Vec3> DrawnBox(const engine::SceneObject& object) {
    std::optional<std::pair<engine::Vec3, engine::Vec3>> box;
    for (const engine::Graphic* graphic : object.GetComponentsBelow<engine::Graphic>()) {
        // What is disabled or fully transparent takes no room, though its object may be active.
        if (!graphic->Enabled() || engine::CanvasGroup::Over(graphic->sceneObject()).alpha == 0) continue;
        for (const engine::Vec3 corner : engine::RectTransform::Of(graphic->sceneObject())->WorldCorners()) {
            // The first corner starts the box. Starting from zero would stretch it to the origin:
            // corners from 3 to 5 would give 0 to 5.
            if (!box) box.emplace(corner, corner);
            auto& [least, greatest] = *box;
            least = {std::min(least.x, corner.x), std::min(least.y, corner.y), 0};
            greatest = {std::max(greatest.x, corner.x), std::max(greatest.y, corner.y), 0};
        }
    }
    return box.value_or(std::pair<engine::Vec3, engine::Vec3>());
}

// Two boxes meet if they overlap in both x and y; depth plays no part. The comparison is strict,
// so boxes that merely touch don't meet: with x from 0 to 2 and from 2 to 4, the test 2 < 2 fails.
bool Meet(const engine::SceneObject& one, const engine::SceneObject& other) {
    const auto [a, aEnd] = DrawnBox(one);
    const auto [b, bEnd] = DrawnBox(other);
    return a.x < bEnd.x && b.x < aEnd.x && a.y < bEnd.y && b.y < aEnd.y;
}

TEST_F(BattleHUD, AllNoticesAtOnceCoverNeitherEachOtherNorTheHand) {
    BeginQuiet({"generalVesperine", {"uFootman"}}, [](MatchConfiguration& config) {
        config.m_type = MatchConfiguration::MatchType::Ranked;
        config.m_botInitData.botDeck = {"generalDuskAugur", {"uFootman"}};
    });
    const auto announce = [](HUDMessageAnimation animation) {
        Announced().QueueMessage(QM::Text::Get("STR_ENEMY_CONTROLS_RIFTDOOR"), HUDInfoMessageStyle::Negative, animation,
                                 0, "", false);
    };
    const std::function<void()> messages[] = {
        [&] { announce(HUDMessageAnimation::Tweener); },
        [&] { announce(HUDMessageAnimation::SuddenDeath); },
        [&] { announce(HUDMessageAnimation::MatchOver); },
        [] { Announced().QueueMessage(60, HUDMessageAnimation::SlowCountdown, 0, "", false); },
        [] { Announced().QueueMessage(10, HUDMessageAnimation::FastCountdown, 0, "", false); },
    };
    int kind = 0;
    for (const std::function<void()>& announceOne : messages) {
        // A square screen has more room above the field; and a face is higher than words.
        engine::Device::Current().screenWidth = kind % 2 == 0 ? 1280 : 960;
        // Kinds 0, 2 and 4 take the wide screen and emote 0, kinds 1 and 3 the narrow one and
        // emote 7. Both sides show an emote and a warning at once, so each half of the screen is
        // as full as it gets here.
        for (const bool own : {true, false}) {
            HUD::Instance()->ShowEmote(SidePlayer(own)->Emotes().at(kind % 2 == 0 ? 0 : 7), *SidePlayer(own));
            The<HUDAbilityWarnings>().Trigger(*SidePlayer(own));
        }
        announceOne();
        Messaging::Dispatch(Messages::OnExtraPowerGranted);
        std::set<std::string> seen;
        for (int frame = 0; frame < 80; ++frame) {
            RunFrame();
            std::vector<const engine::SceneObject*> notices;
            for (const char* name :
                 {"LocalWarning", "RemoteWarning", "Motion", "Banner", "BubbleLocal", "BubbleRemote", "Panel"}) {
                const engine::SceneObject* const notice = engine::Scenes::FindObject(name);
                if (notice && notice->IsActiveInHierarchy()) notices.push_back(notice);
            }
            for (auto one = notices.begin(); one != notices.end(); ++one) {
                seen.insert((*one)->Name());
                // Starts behind `one`, so each pair is compared once and nothing with itself;
                // seven notices make 21 pairs a frame.
                for (auto other = one + 1; other != notices.end(); ++other) {
                    ASSERT_FALSE(Meet(**one, **other))
                        << (*one)->Name() << " and " << (*other)->Name() << ", frame " << frame << " of " << kind;
                }
            }
            if (frame == 18) LeavePicture("notices_" + std::to_string(kind));
        }
        // All seven must have been active in some frame of this round, or the lack of overlaps
        // would prove little.
        EXPECT_EQ(seen.size(), 7u);
        ++kind;
        // Time for these notices to pass before the next round raises its own.
        RunFor(10);
    }
}

}  // namespace
