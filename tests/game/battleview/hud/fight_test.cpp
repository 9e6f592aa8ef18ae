/*
 * Plays short fights offline and checks what the living scene shows of the units: health bars for
 * the hurt alone once the first seconds are over, and a spawned footman growing with his legs in
 * step with his body. Both tests begin a battle, let it come through its intro, spawn units and
 * then read the bars or the models between frames. PlayedBattle gathers the errors logged
 * meanwhile, and the fixture demands that there are none.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/hud/hud.h"
#include "game/units/health/lockstep_attackable.h"
#include "tests/game/battleview/hud/played_battle.h"

namespace {

class Fight : public testing::Test, public PlayedBattle {
public:
    // Runs before the destructor of PlayedBattle, so `errors` is still alive here, but what the
    // teardown logs is not looked at.
    ~Fight() override { EXPECT_THAT(errors, testing::IsEmpty()); }
};

TEST_F(Fight, AmongTenAtATowerExactlyTheHurtWearBars) {
    Begin(DeckData("generalBrugnarr", {"uFootman", "uArcher", "uLancer", "uBulwark", "uSquad"}));
    RunPastIntro();
    Spawn("uSquad", true, 10, 9);  // four grunts
    RunFor(1);
    Spawn("uFootman", true, 15, 13);
    Spawn("uBulwark", true, 12, 13);
    Spawn("uLancer", true, 10, 4);
    Spawn("uFootman", false, 9, 17);
    Spawn("uFootman", false, 15, 17);
    Spawn("uArcher", false, 12, 21);

    int hurt = 0, whole = 0;
    for (int second = 1; second <= 5; ++second) {
        RunFor(1);
        LeavePicture("fight_" + std::to_string(second));
        std::vector<const HUDHealthBar*> bars;
        for (const engine::Ref<HUDBarBase>& bar : HUD::Instance()->HealthBarManager().Bars()) {
            const auto* const health = dynamic_cast<const HUDHealthBar*>(bar.Get());
            if (health && health->BarType() < HUDBarType::HealthBar_Tower) bars.push_back(health);
        }
        // The four of the squad and the six spawned after it make ten bars.
        if (second == 1) {
            EXPECT_EQ(bars.size(), 10);
        }
        if (second < 3) continue;  // until then everybody shows whose and how strong they are
        for (const HUDHealthBar* bar : bars) {
            const EntityHandle& fighter = bar->TrackedEntities().front();
            const LockstepAttackable* const health = fighter ? LockstepAttackable::Of(*fighter.Get()) : nullptr;
            if (!health || health->IsDead) continue;
            const bool isHurt = health->GetHealthBarPercentage() < 1;
            // A bar that is still fading in counts as shown, since its unit may have been hit only
            // just before this second ended.
            const bool shows = bar->CurrentVisibilityState() == HUDBarBase::FadeState::Active ||
                               bar->CurrentVisibilityState() == HUDBarBase::FadeState::FadingIn;
            EXPECT_EQ(shows, isHurt) << fighter->Name() << " after " << second << " s";
            ++(isHurt ? hurt : whole);
        }
    }
    // Summed over seconds 3 to 5. Without one of each kind the comparison above would have tried
    // only half of the rule.
    EXPECT_GT(hurt, 0);
    EXPECT_GT(whole, 0);
}

TEST_F(Fight, WhoAppearsGrowsAsAWholeAndAGeneralNotAtAll) {
    Begin(DeckData("generalBrugnarr", {"uFootman", "uArcher", "uLancer", "uDrake", "uGunner"}));
    const auto sizeOf = [](const LockstepEntity& unit, const char* part) {
        return unit.sceneObject().FindChild(std::string("Model/") + part)->transform().LocalScale().x;
    };
    for (int frame = 0; !Match().IsInGameplayState(); ++frame) {
        for (const bool own : {true, false}) {
            const GeneralUnit& general = *SidePlayer(own)->GetGeneralUnit();
            for (const char* part : {"Body", "LegL", "LegR"}) ASSERT_EQ(sizeOf(general, part), 1) << frame;
        }
        if (frame == 110) LeavePicture("fight_general");
        RunFrame();
    }
    const LockstepEntity& footman = Spawn("uFootman", true, 9, -12);
    float smallest = 1;
    for (int frame = 0; frame < LockstepManager::c_fps; ++frame) {
        RunFrame();
        smallest = std::min(smallest, sizeOf(footman, "Body"));
        for (const char* leg : {"LegL", "LegR"}) ASSERT_EQ(sizeOf(footman, leg), sizeOf(footman, "Body")) << frame;
    }
    EXPECT_LT(smallest, 0.5f);
}

}  // namespace
