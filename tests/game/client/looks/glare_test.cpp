/*
 * Plays a small fight in the arena of each tier, sets off an explosion in its midst and measures
 * how much of the picture around it is nearly white. The battle runs first without a window. One
 * is opened just for the picture, with the High level set before it is taken, and closed again
 * before the next arena.
 */
#include <gtest/gtest.h>

#include "engine/objects/scene_object.h"
#include "engine/window/window.h"
#include "game/match/arena/arena_selector.h"
#include "game/platform/performance/performance_manager.h"
#include "tests/game/client/effects/cast_battle.h"

namespace {

// Halfway between the two columns of units, at x = 12 and 17.
constexpr engine::Vec3 c_onTheLawn{14.5f, 0, 0};

// Of the picture around that pixel.
double ShareOfWhite(const engine::Picture& picture, engine::Vec2 middle) {
    constexpr int c_width = 560, c_height = 240;
    constexpr double c_white = 0.96 * 255;
    int white = 0;
    // Nothing clips the rectangle, so the middle must lie at least 280 pixels from the left and
    // right edges and 120 from the top and bottom.
    const int left = static_cast<int>(middle.x) - c_width / 2;
    const int bottom = static_cast<int>(middle.y) - c_height / 2;
    for (int y = bottom; y < bottom + c_height; ++y) {
        for (int x = left; x < left + c_width; ++x) {
            const engine::Color32 pixel = picture.At(x, y);
            // The weights add up to 1, so a grey of 245 is above the limit of 244.8 and counts,
            // while 244 does not.
            white += 0.2126 * pixel.r + 0.7152 * pixel.g + 0.0722 * pixel.b > c_white;
        }
    }
    return static_cast<double>(white) / (c_width * c_height);
}

// Bloom, which only graphics cards draw, once made a white disc of snow, and units vanished in it.
TEST(Glare, AnExplosionLeavesAFightVisibleOnEachArenasLawn) {
    // The number of arenas is asked for once a battle is there, so the loop starts with a count of
    // 1, which the first round replaces.
    for (int tier = 1, arenas = 1; tier <= arenas; ++tier) {
        CastBattle battle({.tier = tier});
        arenas = ArenaSelector::NumTierArenas();
        for (const int side : {0, 1}) {
            for (const int x : {12, 17}) CastBattle::Cast(side, "uFootman", CastBattle::Ahead(side, -1, x));
        }
        battle.Run(2);
        const auto* const explosion = dynamic_cast<engine::SceneObject*>(engine::Content::Load("effects/explosion"));
        QM::PoolManager::AllocFromPool(*explosion, QM::PoolManager::Group::FX, c_onTheLawn, {});
        battle.RunFrame();
        battle.RunFrame();

        engine::Window::Open({.offscreen = true});
        PerformanceManager::StartForDrawing(PerformanceConfigType::High);
        // At most 6720 of the 134400 pixels.
        EXPECT_LE(ShareOfWhite(engine::Window::TakePicture(), CastBattle::PixelOf(c_onTheLawn)), 0.05)
            << battle.Match().GetArenaEnvironmentId();
        engine::Window::Close();
    }
}

}  // namespace
