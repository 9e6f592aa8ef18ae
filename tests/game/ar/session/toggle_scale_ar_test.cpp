/*
 * Checks that two scaled variants of one thing swap visibility with the AR view. One is marked for
 * AR and the other keeps its default; the test changes the view's flags, raises the matching event
 * and compares the x scales, where 1 means shown.
 */
#include "game/ar/session/toggle_scale_ar.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "game/ar/session/ar_view.h"

namespace {

// A tower has parts for the arena and parts for the slab on the table. They change places in the middle of a battle.
TEST(ToggleScaleAR, ShowsOneOfTwoVariantsAsTheViewChanges) {
    engine::ResetProcess();
    auto& onTheTable = engine::SceneObject::New("Table").AddComponent<ToggleScaleAR>();
    auto& inTheArena = engine::SceneObject::New("Arena").AddComponent<ToggleScaleAR>();
    onTheTable.SetShowWhenInAR(true);
    const auto shown = [&] {
        // The two scales must differ at every call, so both variants shown or both hidden fails as
        // well.
        EXPECT_NE(onTheTable.transform().LocalScale().x, inTheArena.transform().LocalScale().x);
        return onTheTable.transform().LocalScale().x == 1;
    };
    const auto switchTo = [](bool on) {
        // The flag is set before the event is raised, so a listener finds the same answer in the
        // view as in the argument.
        ARView::Instance().isOn = on;
        ARView::Instance().OnARModeChanged.Raise(on);
    };
    const auto showEnvironment = [](bool normal) {
        ARView::Instance().showsNormalEnvironment = normal;
        ARView::Instance().OnEnvironmentChanged.Raise();
    };

    EXPECT_FALSE(shown());
    switchTo(true);
    EXPECT_TRUE(shown());
    // Without the normal environment the arena's variant is shown, although AR is still on.
    showEnvironment(false);
    EXPECT_FALSE(shown());
    showEnvironment(true);
    EXPECT_TRUE(shown());
    switchTo(false);
    EXPECT_FALSE(shown());
    engine::ResetProcess();
}

}  // namespace
