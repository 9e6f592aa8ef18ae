/*
 * Plays short quiet battles to check that a victory point is counted on the HUD once its flight is
 * over, and that a point starts near the same spot whether or not the unit has a health bar.
 */
#include <gmock/gmock.h>

#include "engine/base/math.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/score/victory_points.h"
#include "game/match/surroundings/match_services.h"
#include "game/units/kinds/unit_base.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

TEST_F(BattleHUD, AWoundSendsAPointFlyingAndALateOneTakesNoneAway) {
    BeginQuiet();
    auto& own = *Named("LocalScore").GetComponent<HUDVictoryPoints>();
    Hurt(*Match().GetRemotePlayer()->GetGeneralUnit(), 0.4f);
    RunFor(0.7f);
    EXPECT_EQ(own.ShownPoints(), 0);
    LeavePicture("point");
    // At 0.7 seconds the point is still on its way; 1.9 seconds after the wound it has been added.
    RunFor(1.2f);
    EXPECT_EQ(own.ShownPoints(), 1);
    // A lower total that comes in late must not pull the shown number down.
    own.UpdateVictoryPointCount(0);
    EXPECT_EQ(own.ShownPoints(), 1);
}

TEST_F(BattleHUD, APointFromAUnitWithoutABarBeginsWhereThatStands) {
    BeginQuiet();
    UnitBase& unit = *Spawn("uFootman", true, -2, -8).AsUnit();
    RunFor(1);
    HUDHealthBar* const bar = Bars().HealthBarOf(&unit);
    ASSERT_TRUE(bar && bar->CrownTransform());
    const engine::Vec3 above = MatchView::Get().CrownPositionOf(unit);
    // From here on the bar can't supply the crown position, so the next reading is the fallback.
    Bars().ReleaseBar(*bar);
    const engine::Vec3 place = MatchView::Get().CrownPositionOf(unit);
    const auto corners =
        Named("Overlay").GetComponentAbove<engine::Canvas>()->GetComponent<engine::RectTransform>()->WorldCorners();
    const float height = corners[2].y - corners[0].y;
    EXPECT_NEAR(place.x, above.x, height * 0.03f);
    EXPECT_LT(place.y, above.y);
    EXPECT_NEAR(place.y, above.y, height * 0.15f);
}

}  // namespace
