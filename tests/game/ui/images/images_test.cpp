#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/device/device.h"
#include "engine/shown/models/renderer.h"
#include "game/core/services/bundle_delivery.h"
#include "game/ui/cameras/placement.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/cameras/ui_renderer.h"
#include "game/ui/images/autocropped_image.h"
#include "game/ui/images/choose_image_sprite.h"
#include "game/ui/images/detail_image.h"
#include "game/ui/images/mesh_effects.h"
#include "game/ui/images/qm_image.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class Images : public WidgetsTest {
protected:
    Images() {
        for (const char* name : {"resources/frame", "gem", "other"}) {
            Write(std::string(name) + ".svg",
                  R"(<svg width="100" height="100" data-border="20"><rect width="100" height="100"/></svg>)");
        }
    }

    // The object "It" of that size, on a canvas.
    template <class T>
    T& Drawn(engine::Vec2 size, const std::string& components) {
        Make(R"({"place": "fill", "components": [{"class": "Canvas"}],
                 "children": [{"name": "It", "place": {"size": [1, 1]}, "components": [)" +
             components + "]}]}");
        The<engine::RectTransform>("It").SetSizeDelta(size);
        Frames(2);
        return The<T>("It");
    }

    const std::vector<engine::CanvasVertex>& Vertices() const { return The<engine::Graphic>("It").Mesh().Vertices(); }
};

TEST_F(Images, DetailKeepsItsScaleOverStretchedSlices) {
    Drawn<DetailImage>({200, 300}, R"({"class": "DetailImage", "sprite": "gem", "type": "Sliced"})");
    ASSERT_EQ(Vertices().size(), 36u);
    EXPECT_EQ(Vertices()[0].uv1, (engine::Vec2{0, 0}));
    EXPECT_FLOAT_EQ(Vertices()[2].uv1.x, 0.2f);
    EXPECT_EQ(Vertices()[34].uv1, (engine::Vec2{2, 3}));
}

TEST_F(Images, TheMiddleRepeatsAWholeNumberOfTimes) {
    auto& image = Drawn<QMImage>(
        {300, 100}, R"({"class": "QMImage", "sprite": "gem", "type": "Sliced", "m_tileDirection": "Horizontal"})");
    ASSERT_EQ(Vertices().size(), 6u * 3 * 4);
    const engine::CanvasVertex &low = Vertices()[2 * 12], &high = Vertices()[2 * 12 + 2];  // the second middle column
    EXPECT_FLOAT_EQ(low.position.x, -65);
    EXPECT_FLOAT_EQ(high.position.x, 0);
    EXPECT_FLOAT_EQ(low.uv0.x, 0.2f);
    EXPECT_FLOAT_EQ(high.uv0.x, 0.8f);

    image.SetTileDirection(QMImage::TileDirection::Both);
    image.rectTransform().SetSizeDelta({1e6f, 1e6f});
    Frames();
    EXPECT_LE(image.Mesh().VertexCount(), engine::VertexStream::MaxVertices);
}

TEST_F(Images, APictureIsCroppedToItsRectangle) {
    const struct {
        int width, height;
        const char* more;
        engine::Rect shown;
    } cases[] = {
        {64, 32, "", {0.25f, 0, 0.5f, 1}},
        {32, 64, "", {0, 0.25f, 1, 0.5f}},
        {32, 64, R"(, "m_vAlign": 1)", {0, 0.5f, 1, 0.5f}},
        {64, 64, R"(, "m_atlasMode": "TopHalf")", {0.25f, 0.5f, 0.5f, 0.5f}},
        {32, 64, R"(, "m_atlasMode": "TopHalf")", {0, 0.5f, 1, 0.5f}},  // equal aspects
        {64, 64, R"(, "m_zoom": 2)", {0.25f, 0.25f, 0.5f, 0.5f}},
        {64, 32, R"(, "m_zoom": 2)", {0.5f, 0.25f, 0.25f, 0.5f}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.more);
        auto& image = Drawn<AutocroppedImage>(
            {300, 300}, std::string(R"({"class": "RawImage"}, {"class": "AutocroppedImage")") + c.more + "}");
        image.AssignTexture(engine::Texture::New(c.width, c.height));
        EXPECT_EQ(image.RawImage()->UvRect(), c.shown);
    }
}

TEST_F(Images, APictureFromABundleMayWaitAFrameAndAMissingOneLeavesIt) {
    struct Art : QM::BundleDelivery {
        engine::Object* LoadAssetSync(const std::string&, const std::string& asset, const engine::TypeInfo*) override {
            return engine::Content::Load(asset);
        }
    } art;
    QM::BundleDelivery::Set(&art);
    auto& image = Drawn<AutocroppedImage>({100, 50}, R"({"class": "RawImage"}, {"class": "AutocroppedImage"})");
    image.LoadAndAssignFromAssetBundle_UNTESTED("art", "gem", AutocroppedImage::AtlasModes::TopHalf, true);
    EXPECT_FALSE(image.GetTexture());
    Frames();
    image.LoadAndAssignFromAssetBundle_UNTESTED("art", "none", AutocroppedImage::AtlasModes::Full, false);
    EXPECT_TRUE(image.GetTexture());
    EXPECT_EQ(image.RawImage()->UvRect(), (engine::Rect{0, 0.5f, 1, 0.5f}));
    QM::BundleDelivery::Set(nullptr);
}

TEST_F(Images, ACropWaitsForARectangleAndFollowsIt) {
    auto& image = Drawn<AutocroppedImage>({0, 100}, R"({"class": "RawImage"}, {"class": "AutocroppedImage"})");
    image.LoadAndAssignResource("frame", AutocroppedImage::AtlasModes::Full, false);
    Frames(8);
    EXPECT_EQ(image.GetTexture(), nullptr);

    image.rectTransform().SetSizeDelta({50, 100});
    Frames();
    EXPECT_NE(image.GetTexture(), nullptr);
    EXPECT_EQ(image.RawImage()->UvRect(), (engine::Rect{0.25f, 0, 0.5f, 1}));

    image.SetLayoutParams({.FlipX = true, .Zoom = 7});
    EXPECT_FLOAT_EQ(image.RawImage()->UvRect().height, 0.2f);
    EXPECT_EQ(image.transform().LocalScale(), (engine::Vec3{-1, 1, 1}));

    image.SetZoom(2);
    EXPECT_FLOAT_EQ(image.RawImage()->UvRect().height, 0.5f);

    const engine::Texture& shared = *image.GetTexture();
    image.ClearTexture(true);
    EXPECT_FALSE(image.GetTexture() || image.LayoutNeedsUpdating());
    EXPECT_FALSE(shared.DrawnPixels().pixels.empty());  // whoever else shows it gets them again
}

TEST_F(Images, ACroppedPicturePaintsItsRawImageIfThereIsOne) {
    Write("paint.json", R"({"asset": "Material", "shader": "Unlit"})");
    for (const bool hasImage : {true, false}) {
        auto& image = Drawn<AutocroppedImage>(
            {100, 100}, std::string(hasImage ? R"({"class": "RawImage"}, )" : "") + R"({"class": "AutocroppedImage"})");
        auto* const paint = dynamic_cast<engine::Material*>(engine::Content::Load("paint"));
        engine::Texture& picture = engine::Texture::New(64, 64);
        image.SetMaterial(paint);
        image.SetTexture(picture);
        EXPECT_EQ(image.GetMaterial(), hasImage ? paint : nullptr);
        EXPECT_EQ(image.GetTexture(), hasImage ? &picture : nullptr);
    }
}

TEST_F(Images, AWideRectangleShowsAPartOfTheSprite) {
    auto& effect = Drawn<ClippedImageEffect>(
        {200, 100}, R"({"class": "Image", "sprite": "gem"}, {"class": "ClippedImageEffect", "m_offsetScale": 1})");
    EXPECT_FLOAT_EQ(Vertices()[0].uv0.y, 0.5f);
    EXPECT_FLOAT_EQ(Vertices()[1].uv0.y, 1);
    effect.SetOffsetScale(0);
    Frames();
    EXPECT_FLOAT_EQ(Vertices()[0].uv0.y, 0);
    EXPECT_FLOAT_EQ(Vertices()[1].uv0.y, 0.5f);

    effect.rectTransform().SetSizeDelta({0, 0});
    Frames();
    EXPECT_FLOAT_EQ(Vertices()[0].uv0.y, 0);
}

TEST_F(Images, AGradientTintsAlongItsAngle) {
    auto& gradient =
        Drawn<UIVertexGradient>({100, 100}, R"({"class": "Image"}, {"class": "UIVertexGradient", "m_angle": 90})");
    gradient.SetGradient({{{0, {1, 0, 0, 1}}, {1, {0, 0, 1, 0}}}});
    Frames();
    EXPECT_EQ(Vertices()[1].color, (engine::Color32{255, 0, 0, 255}));
    EXPECT_EQ(Vertices()[3].color, (engine::Color32{0, 0, 255, 0}));

    gradient.rectTransform().SetSizeDelta({0, 0});
    Frames();
    EXPECT_EQ(Vertices()[3].color, (engine::Color32{255, 0, 0, 255}));
}

TEST_F(Images, TheFirstMatchingEntryGivesTheSprite) {
    auto& chooser =
        Drawn<ChooseImageSprite>({1, 1}, R"({"class": "Image"}, {"class": "ChooseImageSprite", "m_fallback": "other",
        "m_entries": [{"Name": "Gold", "Sprite": "resources/frame"}, {"Name": "Gem", "Sprite": "gem", "AllowSubstringMatch": true}]})");
    for (const auto& [name, sprite] : {std::pair{"BigGem", "gem"}, {"Gold2", "other"}, {"Gold", "frame"}}) {
        chooser.Choose(name);
        EXPECT_EQ(The<engine::Image>("It").GetSprite()->Name(), sprite);
    }
}

TEST_F(Images, ADynamicPictureIsThereOnlyWhileActive) {
    auto& image =
        Drawn<engine::Image>({1, 1}, R"({"class": "Image"}, {"class": "UIDynamicLoad", "m_resourcePath": "frame"})");
    EXPECT_NE(image.GetSprite(), nullptr);
    image.sceneObject().SetActive(false);
    EXPECT_EQ(image.GetSprite(), nullptr);

    auto* const other = dynamic_cast<engine::Sprite*>(engine::Content::Load("other"));
    image.SetSprite(other);
    image.sceneObject().SetActive(true);
    EXPECT_EQ(image.GetSprite(), other);
}

TEST_F(Images, ContentTintsAndScalesByName) {
    Write("ui/palette.json", R"({"asset": "Palette", "colors": {"Red": "#ff0000"}})");
    auto& button =
        Drawn<engine::Button>({1, 1}, R"({"class": "Image"}, {"class": "UITintable", "m_tintableGraphic": "*/It"},
        {"class": "UniformScale", "m_scale": 2},
        {"class": "Button", "onClick": [{"target": "*/It", "operation": "Tint", "argument": "Red"}]})");
    button.OnClick().Raise();
    EXPECT_EQ(The<engine::Image>("It").GetColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(button.transform().LocalScale(), (engine::Vec3{2, 2, 2}));
}

using UICameras = WidgetsTest;

TEST_F(UICameras, TheLastOfALayerCountsAndTheMainOneClearsWhenNothingLiesBelow) {
    Make(R"({"children": [
        {"name": "Old", "components": [{"class": "Camera"}, {"class": "UICamera"}]},
        {"name": "Main", "components": [{"class": "Camera"}, {"class": "UICamera", "m_isMainUICamera": true}]},
        {"name": "Models", "position": [0, 9, 5], "components": [{"class": "Camera"}, {"class": "UICamera", "m_activeLayer": "UI3D1"}]},
        {"name": "Sign", "components": [{"class": "BillboardTransform", "m_cylindricalBillboard": true}]},
        {"name": "Menu", "place": "fill", "components": [
            {"class": "Canvas"}, {"class": "CanvasCameraConnector"}, {"class": "UICameraDependentClearFlags"}]}]})");
    const engine::Camera& main = The<engine::Camera>("Main");
    Frames();
    EXPECT_EQ(The<engine::Canvas>("Menu").WorldCamera(), &main);
    EXPECT_EQ(main.clearMode, engine::ClearMode::Depth);
    EXPECT_NEAR(The<engine::Transform>("Sign").Forward().z, 1, 1e-5);

    UICamera::DisableCamera(UICamera::Layer::UI3D1);
    Frames();
    EXPECT_EQ(main.clearMode, engine::ClearMode::Color);
    engine::DestroyNow(m_made->FindChild("Menu"));
    EXPECT_EQ(main.clearMode, engine::ClearMode::Depth);

    engine::DestroyNow(m_made->FindChild("Main"));
    EXPECT_EQ(UICamera::GetCameraForLayer(UICamera::Layer::UI2), nullptr);
}

TEST_F(UICameras, AModelFollowsTheMasksAndGroupsAbove) {
    Write("paint.json", R"({"asset": "Material", "shader": "Unlit"})");
    Make(R"({"place": "fill", "components": [{"class": "Canvas"}, {"class": "CanvasGroup", "alpha": 0.5}], "children": [
        {"name": "Window", "place": {"at": "BottomLeft", "size": [200, 100], "margin": 10},
         "components": [{"class": "RectMask"}, {"class": "CanvasGroup", "alpha": 0.5}], "children": [
            {"name": "Model", "place": "fill", "components": [{"class": "MeshRenderer", "materials": ["paint"]}, {"class": "UIRenderer"}]}]}]})");
    Frames();
    const engine::Material& material = *The<engine::MeshRenderer>("Window/Model").OwnMaterial();
    EXPECT_FLOAT_EQ(material.GetFloat("_Alpha"), 0.25f);
    EXPECT_TRUE(material.IsKeywordEnabled("UI_CLIP_RECT"));
    EXPECT_EQ(material.GetVector("_ClipRect"), (engine::Vec4{10, 10, 210, 110}));

    The<engine::CanvasGroup>("Window").SetIgnoreParentGroups(true);
    m_made->FindChild("Window")->Components()[1]->SetEnabled(false);
    Frames();
    EXPECT_FLOAT_EQ(material.MainColor().a, 0.5f);
    EXPECT_FALSE(material.IsKeywordEnabled("UI_CLIP_RECT"));
}

TEST_F(UICameras, ACameraAndAPanelFitANarrowScreen) {
    engine::Device::Current().screenWidth = 1024;
    engine::Device::Current().screenHeight = 768;
    Make(R"({"children": [
        {"name": "Eye", "components": [{"class": "Camera"}, {"class": "UICamera"}]},
        {"name": "Menu", "place": "fill", "components": [{"class": "Canvas", "mode": "Camera"}, {"class": "CanvasCameraConnector"}], "children": [
            {"name": "Frame", "place": {"at": "TopRight", "size": [512, 192]}},
            {"name": "Wide", "place": "fill", "components": [{"class": "UIScaleToFit"}]}]},
        {"name": "Inset", "active": false, "components": [{"class": "Camera"},
            {"class": "AlignCameraToRectTransform", "m_targetRectTransform": "*/Frame", "m_canvas": "*/Menu"}]}]})");
    Frames();
    m_made->FindChild("Inset")->SetActive(true);
    const engine::Rect pixels = The<engine::Camera>("Inset").PixelRect();
    EXPECT_NEAR(pixels.x, 512, 0.1);
    EXPECT_NEAR(pixels.y, 576, 0.1);
    EXPECT_NEAR(pixels.width, 512, 0.1);
    EXPECT_NEAR(pixels.height, 192, 0.1);
    EXPECT_NEAR(The<engine::Transform>("Menu/Wide").LocalScale().y, 0.75, 1e-5);
}

}  // namespace
