/*
 * Tests the effects laid over a finished picture by comparing pictures pixel by pixel. The fixture
 * photographs a plain scene before the effect manager exists, and that picture is the measure for
 * what comes after. Tests then change the profile, the level or the blur, take another picture and
 * ask what share of a rectangle has changed, where 0 means nothing and 1 every pixel. The fade
 * between two profiles is read from the manager instead, one time step after another.
 */
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/image.h"
#include "engine/device/render_settings.h"
#include "engine/shown/new_asset.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/platform/performance/performance_manager.h"
#include "tests/game/client/looks/studio.h"

namespace {

using engine::Picture;
using engine::Rect;
using engine::Window;

// A white square on a dark ground.
class PostEffects : public Studio {
protected:
    PostEffects() {
        Square(engine::Material::New("Unlit"), {0, 0, 3});
        // Must be taken before the manager is added, or the comparisons would start from a picture
        // with effects.
        plain = Window::TakePicture();
        effects = &camera->sceneObject().AddComponent<PostFXManager>();
        effects->m_sharedAssets = Load<PostFXSharedAssets>("post/shared");
        effects->SwitchProfile(&profile, 0);
        engine::Loop::RunFrame(0.01);
    }

    // The middle lies well inside the square. The strip beside it starts where the square ends, so
    // light or blur that spreads outwards reaches it first.
    static constexpr Rect c_all{0, 0, 128, 128}, c_middle{60, 60, 8, 8}, c_corner{0, 0, 3, 3}, c_beside{96, 60, 2, 8};

    PostFXProfile& profile = engine::NewAsset<PostFXProfile>();
    PostFXManager* effects = nullptr;
    Picture plain;
};

TEST_F(PostEffects, EachChangesThePixelsThatItShouldAndNoOthers) {
    const struct {
        const char* name;
        std::function<void(PostFXProfile&)> set;
        Rect changes, keeps;
        // The lowest level that shows the effect. One level below, the picture must be the plain
        // one.
        PerformanceConfigType from;
    } cases[] = {
        {"bloom", [](auto& p) { p.m_bloomEnabled = true, p.m_bloomDownscaleBoost = 1; }, c_beside, c_corner,
         PerformanceConfigType::Medium},
        {"blur", [](auto& p) { p.m_blurEnabled = true; }, c_beside, c_middle, PerformanceConfigType::Medium},
        {"radial blur", [](auto& p) { p.m_blurEnabled = p.m_blurRadial = true, p.m_blurBufferCount = 3; }, c_beside,
         c_middle, PerformanceConfigType::Medium},
        {"vignette", [](auto& p) { p.m_vignetteTexture = Load<engine::Texture>("post/vignette"); }, c_corner, c_middle,
         PerformanceConfigType::Low},
        {"grading",
         [](auto& p) { p.m_lutTexture = Load<engine::Texture3D>("post/sunny"); },
         c_all,
         {},
         PerformanceConfigType::Higher},
    };
    EXPECT_EQ(Changed(plain, Window::TakePicture(), c_all), 0) << "an empty profile";
    for (const auto& row : cases) {
        // A new profile for every row, so that the effects don't pile up.
        PostFXProfile& one = engine::NewAsset<PostFXProfile>();
        row.set(one);
        effects->SwitchProfile(&one, 0);
        PerformanceManager::StartForDrawing(row.from);
        const Picture picture = Window::TakePicture();
        EXPECT_EQ(Changed(plain, picture, row.changes), 1) << row.name;
        // Grading changes the whole picture, so its rectangle to keep is empty and there is
        // nothing in it to change.
        EXPECT_EQ(Changed(plain, picture, row.keeps), 0) << row.name;
        // There is no level below Low to try. The line after this relies on the levels being
        // numbered in rising order.
        if (row.from == PerformanceConfigType::Low) continue;
        PerformanceManager::StartForDrawing(static_cast<PerformanceConfigType>(static_cast<int>(row.from) - 1));
        EXPECT_EQ(Changed(plain, Window::TakePicture(), c_all), 0) << row.name << ", a level lower";
    }
}

TEST_F(PostEffects, WhatIsDrawnOverABlurredArenaStaysSharp) {
    engine::SceneObject& canvas = engine::SceneObject::New("canvas");
    canvas.AddComponent<engine::RectTransform>();
    canvas.AddComponent<engine::Canvas>();
    engine::SceneObject& label = engine::SceneObject::New("label", &canvas);
    label.AddComponent<engine::RectTransform>().SetSizeDelta({16, 16});
    label.AddComponent<engine::Image>().SetColor({1, 0, 0, 1});
    // Lays out the canvas now, as no frame of the loop runs before the picture.
    engine::CanvasUpdate::UpdateNow();
    const Picture sharp = Window::TakePicture();
    const engine::Vec3 point = camera->WorldToScreen({1, 1, 3});

    effects->SetBlurOverride(0.5f);
    const Picture blurred = Window::TakePicture();
    // The label covers pixels 56 to 71, so this one is just inside its left edge, where a blur
    // would mix in white first.
    EXPECT_EQ(blurred.At(57, 64), (engine::Color32{255, 0, 0, 255}));
    // Reaches four pixels past the label on each side. The white there is far enough from the
    // square's edge to stay white.
    EXPECT_EQ(Changed(sharp, blurred, {52, 52, 24, 24}), 0);
    EXPECT_EQ(Changed(sharp, blurred, c_beside), 1);
    // The blur must not disturb how the camera maps places to pixels, which was noted before it
    // began.
    EXPECT_EQ(camera->WorldToScreen({1, 1, 3}), point);
    effects->SetEnable(false);
    EXPECT_EQ(Changed(sharp, Window::TakePicture(), c_all), 0);
}

TEST_F(PostEffects, ThePictureOfAnEarlierCameraStaysWhereNothingIsDrawnOverIt) {
    auto& earlier = engine::SceneObject::New("earlier").AddComponent<engine::Camera>();
    // The lower depth makes it draw first. It has no layers, so it gives nothing but its red
    // background.
    earlier.depth = camera->depth - 1;
    earlier.layers = 0;
    earlier.clearMode = engine::ClearMode::Color;
    earlier.background = {1, 0, 0, 1};
    // Clears depth alone, so the red stays wherever this camera draws nothing.
    camera->clearMode = engine::ClearMode::Depth;
    PerformanceManager::StartForDrawing(PerformanceConfigType::High);
    const Picture plainWithBoth = Window::TakePicture();
    EXPECT_EQ(plainWithBoth.At(1, 1), (engine::Color32{255, 0, 0, 255}));
    effects->SetBlurOverride(1);
    EXPECT_EQ(Changed(plainWithBoth, Window::TakePicture(), c_corner), 0);
}

TEST_F(PostEffects, AProfileFadesOutInAFifthOfTheTimeAndTheNextOneInDuringTheRest) {
    PostFXProfile& results = Load<PostFXProfile>("post/results");
    // Of the 1.25 seconds, 0.25 go to fading out and 1 to fading in. After 0.125 the old profile
    // is at half strength, and after 0.25 the new one is in place.
    effects->SwitchProfile(&results, 1.25f);
    engine::Loop::RunFrame(0.125);
    EXPECT_EQ(effects->Profile(), &profile);
    EXPECT_FLOAT_EQ(effects->MasterStrength(), 0.5f);
    engine::Loop::RunFrame(0.125);
    EXPECT_EQ(effects->Profile(), &results);
    // Eight steps of an eighth bring the full strength. The ninth shows that it stays there.
    for (int frame = 1; frame <= 9; ++frame) {
        engine::Loop::RunFrame(0.125);
        EXPECT_FLOAT_EQ(effects->MasterStrength(), std::min(frame / 8.0f, 1.0f));
    }
}

TEST_F(PostEffects, FollowAScreenThatShrinksToAFewPixels) {
    profile.m_blurEnabled = true;
    // If each buffer has half the size of the one before, a width of 8 is down to one pixel after
    // three, so nine ask for more than there is.
    profile.m_blurBufferCount = 9;
    engine::RenderSettings::Current().SetRenderSize(8, 2);
    const Picture tiny = Window::TakePicture();
    EXPECT_GT(tiny.At(4, 1).r, 51) << "the square lightens the ground";
    // Less than white and more than the ground: the pixel has to be a mixture of both, which shows
    // that the blur still works.
    EXPECT_LT(tiny.At(4, 1).r, 255);
}

}  // namespace
