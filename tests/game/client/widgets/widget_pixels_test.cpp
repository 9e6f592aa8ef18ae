/*
 * Draws interface graphics into a small picture and judges them by the pixels that come out. Add
 * builds a graphic below the canvas, Look runs one frame of the loop and reads the window back,
 * and ColouredPixels counts the pixels of such a frame that still have a hue. The tests change a
 * property between two looks, so each look shows the newest state. Where one test goes through
 * several graphics in turn, it destroys the earlier one first.
 */
#include <algorithm>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/pictures/picture.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/ui/tweens/paths/animatable_over_time.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/effects/scenery.h"
#include "game/widgets/display/rarity/recursive_saturation.h"
#include "tests/game/client/looks/studio.h"
#include "tests/game/client/widgets/widget_gallery.h"

namespace {

// A canvas over the studio's picture; every graphic fills it.
class WidgetPixelsTest : public Studio {
protected:
    WidgetPixelsTest() {
        m_canvas = engine::SceneObject::New("Canvas");
        m_canvas->AddComponent<engine::RectTransform>();
        m_canvas->AddComponent<engine::Canvas>().SetMode(engine::CanvasMode::Camera);
        // Camera mode draws the canvas through a camera. Given the studio's own, the graphics land
        // in the picture that Look reads.
        m_canvas->GetComponent<engine::Canvas>()->SetWorldCamera(camera);
        // Black has equal channels, so bare ground never counts as coloured, and a red of 0 means
        // that nothing red was drawn there.
        camera->background = {0, 0, 0, 1};
    }

    // Makes a new object with a rect of c_pixels on each side and puts a T on it, below parent or,
    // when that is null, below the canvas. The result belongs to its object and is gone once that
    // is destroyed.
    template <class T>
    T& Add(engine::Color color, engine::SceneObject* parent = nullptr) {
        engine::SceneObject& object = engine::SceneObject::New("Graphic", parent ? parent : m_canvas.Get());
        object.AddComponent<engine::RectTransform>().SetSizeDelta({c_pixels, c_pixels});
        T& graphic = object.AddComponent<T>();
        graphic.SetColor(color);
        return graphic;
    }
    // The frame has to run before the picture is taken, or changes made since the last look would
    // not be in it.
    static engine::Picture Look() {
        engine::Loop::RunFrame(0.02);
        return engine::Window::TakePicture();
    }
    static int ColouredPixels() {
        const engine::Picture picture = Look();
        int count = 0;
        for (int i = 0; i < c_pixels * c_pixels; ++i) {
            const engine::Color32 pixel = picture.At(i % c_pixels, i / c_pixels);
            // The gap between the strongest and the weakest channel is 0 for a pure grey, and up
            // to 3 is let pass as rounding. Red (255, 0, 0) has a gap of 255 and counts; (76, 76,
            // 76) does not.
            count += std::max({pixel.r, pixel.g, pixel.b}) - std::min({pixel.r, pixel.g, pixel.b}) > 3;
        }
        return count;
    }

    static constexpr engine::Color c_red{1, 0, 0, 1};
    engine::Ref<engine::SceneObject> m_canvas;
};

TEST_F(WidgetPixelsTest, TextAndItsPicturesTurnGreyAndComeBack) {
    auto& label = Add<engine::TextLabel>(c_red);
    label.SetText(R"(Hi <sprite="CorvaneCurrency" name="hardCurrency">)");
    auto& saturation = m_canvas->AddComponent<RecursiveSaturation>();
    const int coloured = ColouredPixels();
    // Without enough colour at the start, the count of 0 below would prove nothing.
    ASSERT_GT(coloured, 300);
    saturation.SetSaturation(0);
    EXPECT_EQ(ColouredPixels(), 0);
    EXPECT_EQ(label.GetMaterial()->Shader(), "CanvasText");
    saturation.SetSaturation(1);
    EXPECT_EQ(ColouredPixels(), coloured);
}

TEST_F(WidgetPixelsTest, AHundredGreyCardsLeaveNoMaterialAndTheirNeighbourKeepsItsColour) {
    auto& neighbour = Add<engine::Image>(c_red);
    // Weak witnesses: a reference compares equal to null once its material is destroyed.
    std::vector<engine::Ref<engine::Material>> materials;
    for (int i = 0; i < 100; ++i) {
        auto& card = Add<engine::Image>(c_red);
        // Moved right by 64, the card leaves the neighbour in view at x = 20 and covers it at x =
        // 100.
        card.rectTransform().SetAnchoredPosition({64, 0});
        auto& picture = Add<engine::Image>(c_red, &card.sceneObject());
        // The inner component has no saturation set on it; the 0 given to the card's component
        // must reach it from above.
        auto& inner = picture.sceneObject().AddComponent<RecursiveSaturation>();
        card.sceneObject().AddComponent<RecursiveSaturation>().SetSaturation(0);
        const engine::Picture seen = Look();
        ASSERT_EQ(inner.Saturation(), 0);
        // 76 / 255 is about 0.3, the share of red in the brightness of a grey.
        ASSERT_EQ(seen.At(100, 64), (engine::Color32{76, 76, 76, 255}));
        ASSERT_EQ(seen.At(20, 64), ToColor32(c_red));
        materials.insert(materials.end(), {card.GetMaterial(), picture.GetMaterial()});
        engine::DestroyNow(&card.sceneObject());
    }
    // One more frame lets the last card's leavings go before the count: 100 rounds of two
    // materials make 200.
    Look();
    EXPECT_EQ(std::count(materials.begin(), materials.end(), nullptr), 200);
    // The neighbour's material must not have gained the property, so the cards' grey was not
    // written into a material it uses.
    EXPECT_FALSE(neighbour.GetMaterial()->Has("_Saturation"));
}

TEST_F(WidgetPixelsTest, ARevealAMaskAndABurnUncoverTheirParts) {
    auto& reveal = Add<ImageReveal>(c_red);
    reveal.SetMaterial(Load<engine::Material>("ui/materials/reveal"));
    // Half revealed, the left side shows and the right stays bare; turning by 180 degrees brings
    // out the right.
    reveal.SetRevealAmount(0.5f);
    EXPECT_GT(Look().At(20, 64).r, 200);
    EXPECT_EQ(Look().At(108, 64).r, 0);
    reveal.SetRotation(180);
    EXPECT_GT(Look().At(108, 64).r, 200);
    // Destroyed at once, as it would otherwise lie under the next graphic and colour its bare
    // pixels.
    engine::DestroyNow(&reveal.sceneObject());

    auto& masked = Add<engine::Image>(c_red);
    masked.SetMaterial(Load<engine::Material>("ui/materials/masked"));
    masked.sceneObject().AddComponent<ImageMaskUsingUV1>();
    EXPECT_GT(Look().At(64, 64).r, 200);
    EXPECT_EQ(Look().At(4, 4).r, 0);
    engine::DestroyNow(&masked.sceneObject());

    auto& burn = Add<BurnReveal>(c_red);
    burn.SetMaterial(Load<engine::Material>("ui/materials/burn"));
    burn.SetProgress(0.5f);
    EXPECT_NEAR(ColouredPixels(), c_pixels * c_pixels / 2, 1500);
    // The progress must not be written into the loaded asset, which others may share.
    EXPECT_FALSE(Load<engine::Material>("ui/materials/burn").Has("_Reveal"));
    burn.SetProgress(1.5f);
    EXPECT_EQ(ColouredPixels(), 0);
}

TEST_F(WidgetPixelsTest, AnArcIsAsThickAsItsIntensity) {
    auto& arc =
        Square(Load<engine::Material>("ui/materials/arc"), {0, 0, 5}).sceneObject().AddComponent<FrontEndArcScaler>();
    arc.SetIntensity(1);
    // The point 20 rows from the centre is covered at full intensity and bare at 0.4, while the
    // centre is still covered then.
    EXPECT_GT(Look().At(64, 84).r, 50);
    arc.SetIntensity(0.4f);
    EXPECT_EQ(Look().At(64, 84).r, 0);
    EXPECT_GT(Look().At(64, 64).r, 50);
}

TEST_F(WidgetPixelsTest, AConveysIconsLieOverTheCanvas) {
    // The blue ground has no red, so red in the middle of the picture can only come from the
    // icons.
    Add<engine::Image>({0, 0, 1, 1});
    auto& convey =
        engine::Instantiate(*Load<engine::SceneObject>("ui/widgets/convey").GetComponent<engine::ParticleSystem>());
    convey.GetComponent<BaseAnimatableOverTime>()->SetEnabled(false);
    convey.transform().SetPosition({0, 0, 150});
    convey.sceneObject().SetActive(true);
    // Moves the particles on by 0.2 seconds, as the single frame in Look adds only 0.02.
    convey.Simulate(0.2f);
    EXPECT_GT(Look().At(64, 64).r, 150);
}

}  // namespace
