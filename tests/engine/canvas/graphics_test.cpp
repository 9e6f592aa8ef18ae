/*
 * Checks the meshes that canvas graphics build and the list of meshes that canvases hand on for
 * drawing. The fixture sets a screen of 800 x 600 and puts one root canvas on it, and each test
 * hangs its elements below that canvas. Setting a property is only half of a step: Built and Drawn
 * first run CanvasUpdate::UpdateNow and then read the result, so tests that read a graphic
 * directly mostly run the update themselves. The image tests read vertices and areas, while the
 * later ones compare mesh versions, clip rectangles and the order, depth and alpha of the drawn
 * meshes.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/canvas/image.h"
#include "engine/canvas/mask.h"
#include "engine/device/device.h"
#include "engine/shown/new_asset.h"
#include "tests/engine/witness.h"

namespace engine {
namespace {

class CanvasGraphicsTest : public ObjectsTest {
protected:
    // The screen size is set before the canvas is created, so that the canvas never exists with
    // another size.
    void SetUp() override {
        Device::Current().screenWidth = 800;
        Device::Current().screenHeight = 600;
        m_canvas = &NewElement(nullptr, {}).AddComponent<Canvas>();
    }

    // Static, like Drawn, so that lambdas without a capture can call it in the tests. With a null
    // parent the element is a root, which is how SetUp makes the object of the canvas.
    static SceneObject& NewElement(SceneObject* parent, Vec2 size) {
        SceneObject& object = SceneObject::New("element", parent);
        object.AddComponent<RectTransform>().SetSizeDelta(size);
        return object;
    }
    SceneObject& Screen() const { return m_canvas->sceneObject(); }

    // 100 x 80 pixels of a larger texture, with borders.
    static Sprite& NewSprite(const Edges& border) {
        // The sprite takes the right half of the width and the lower half of the height, so a
        // mistake in offset or scale shows in the texture coordinates: u runs from 100/200 = 0.5
        // to 1 and v from 0 to 80/160 = 0.5.
        Texture& texture = Texture::New(200, 160);
        Sprite& sprite = Sprite::New(texture, {100, 0, 100, 80}, border);
        return sprite;
    }

    // Its rectangle begins at its pivot, so that the mesh begins at 0.
    Image& NewImage(Sprite& sprite, Vec2 size, ImageType type) {
        SceneObject& object = NewElement(&Screen(), size);
        RectTransform::Of(object)->SetPivot({0, 0});
        Image& image = object.AddComponent<Image>();
        image.SetSprite(sprite);
        image.SetType(type);
        return image;
    }

    // Returns the graphic's mesh after the update, so read what you need before changing the
    // graphic and building again.
    static const VertexStream& Built(const Graphic& graphic) {
        CanvasUpdate::UpdateNow();
        return graphic.Mesh();
    }

    static std::vector<DrawnMesh> Drawn() {
        CanvasUpdate::UpdateNow();
        std::vector<DrawnMesh> meshes;
        AddCanvases(nullptr, meshes);
        return meshes;
    }

    Canvas* m_canvas = nullptr;
};

// --- Images

float AreaOf(const VertexStream& mesh) {
    float area = 0;
    const auto& at = mesh.Indices();
    for (std::size_t i = 0; i < at.size(); i += 3) {
        const Vec3 a = mesh.Vertex(at[i]).position, b = mesh.Vertex(at[i + 1]).position,
                   c = mesh.Vertex(at[i + 2]).position;
        area += std::abs(Cross(b - a, c - a).z) / 2;
    }
    return area;
}

TEST_F(CanvasGraphicsTest, AnImageFillsItsRectangleWithItsPartOfTheTexture) {
    Image& image = NewImage(NewSprite({}), {300, 300}, ImageType::Simple);
    const VertexStream& mesh = Built(image);
    ASSERT_EQ(mesh.VertexCount(), 4);
    // A quad has four vertices; vertex 0 is its lower left corner and vertex 2 the opposite one.
    EXPECT_EQ(mesh.Vertex(0).uv0, (Vec2{0.5f, 0}));
    EXPECT_EQ(mesh.Vertex(2).uv0, (Vec2{1, 0.5f}));
    EXPECT_EQ(mesh.Vertex(2).position, (Vec3{300, 300, 0}));

    // The sprite is 100 x 80, so a width of 300 allows a height of 300 * 80 / 100 = 240.
    image.SetPreserveAspect(true);
    EXPECT_EQ(Built(image).Vertex(2).position, (Vec3{300, 240, 0}));
}

TEST_F(CanvasGraphicsTest, SlicedBordersKeepTheirSizeUntilTheyMeet) {
    Image& image = NewImage(NewSprite({20, 10, 30, 10}), {300, 200}, ImageType::Sliced);
    const VertexStream& mesh = Built(image);
    ASSERT_EQ(mesh.VertexCount(), 9 * 4);
    const CanvasVertex& inner = mesh.Vertex(4 * 4);  // the lower left of the middle
    EXPECT_EQ(inner.position, (Vec3{20, 10, 0}));
    // The border moves the coordinates inwards from the sprite's corner: (100 + 20) / 200 = 0.6
    // and 10 / 160 = 0.0625.
    EXPECT_EQ(inner.uv0, (Vec2{0.6f, 0.0625f}));
    EXPECT_EQ(mesh.Vertex(4 * 4 + 2).position, (Vec3{270, 190, 0}));
    // The preferred width is what the left and right borders need together, 20 + 30.
    EXPECT_EQ(image.PreferredWidth(), 50);

    // Only the middle one of the nine quads is dropped.
    image.SetFillCenter(false);
    EXPECT_EQ(Built(image).VertexCount(), 8 * 4);

    // The borders want 20 + 30 = 50 but get 25, so both are halved and the left one ends at 10.
    // Quad 3 begins there because the quads run column by column, three to a column.
    image.rectTransform().SetSizeDelta({25, 200});
    EXPECT_EQ(Built(image).Vertex(3 * 4).position.x, 10) << "both borders shrink in proportion";
}

TEST_F(CanvasGraphicsTest, TilesAreRepeatedAndTheLastIsCut) {
    // Tiles of 60 x 60 inside borders of 20 and 10.
    Image& image = NewImage(NewSprite({20, 10, 20, 10}), {40 + 210, 20 + 120}, ImageType::Tiled);
    const VertexStream& mesh = Built(image);
    // The inner area of 210 x 120 takes 3.5 x 2 tiles, so 4 x 2 quads. To these come two tiles on
    // each of the left and right borders, four on each of the lower and upper ones, and four
    // corners: 24 quads.
    ASSERT_EQ(mesh.VertexCount(), (4 * 2 + 2 * 2 + 4 * 2 + 4) * 4);
    // The tiles of the middle come first, row by row, so quad 3 is the cut one at the end of the
    // lowest row. It ends at 20 + 210 = 230, and its u stops halfway between 0.6 and 0.9, at 0.75.
    EXPECT_EQ(mesh.Vertex(3 * 4 + 2).position, (Vec3{230, 70, 0}));
    EXPECT_EQ(mesh.Vertex(3 * 4 + 2).uv0.x, 0.75f) << "half a tile";
    EXPECT_FLOAT_EQ(AreaOf(mesh), 250 * 140);
}

TEST_F(CanvasGraphicsTest, TooManyTilesGrowUntilTheyFit) {
    std::string logged;
    // The sink writes to a local string, so the previous one must be put back before the test
    // ends. The loop uses EXPECT and not ASSERT, because a failed ASSERT would return before that.
    const LogSink before = SetLogSink([&](LogLevel, std::string_view line) { logged += line; });
    const struct {
        Vec2 tiles;
        bool fillCenter;
        int quads;
    } cases[] = {
        {{100, 1000}, true, 40 * 399},
        {{3000, 9000}, false, (2030 + 6092 + 2) * 2},
        {{1, 100000}, true, 3 * (5414 + 2)},  // too narrow for its proportion
    };
    for (const auto& test : cases) {
        Image& image =
            NewImage(NewSprite({49, 39, 49, 39}), {98 + 2 * test.tiles.x, 78 + 2 * test.tiles.y}, ImageType::Tiled);
        image.SetFillCenter(test.fillCenter);
        logged.clear();
        EXPECT_EQ(Built(image).VertexCount(), test.quads * 4);
        // Images of earlier cases stay on the canvas. The exact comparison therefore also shows
        // that they are not built again, since each would log its line once more.
        EXPECT_EQ(logged, "Too many tiles on image \"element\". The tile size is increased.");
    }
    SetLogSink(before);
}

TEST_F(CanvasGraphicsTest, AFilledImageShowsItsShare) {
    using enum FillMethod;
    // Brings the enumerators into scope, so that the table can name them without their type.
    const struct {
        FillMethod method;
        int origin;
        bool clockwise;
        float amount;
        float area;            // of a square of 100
        Vec2 inside, outside;  // points in it and not in it
    } cases[] = {
        {Horizontal, 1, true, 0.25f, 2500, {90, 50}, {70, 50}},
        {Vertical, 0, true, 0.25f, 2500, {50, 10}, {50, 30}},
        {Radial90, 0, true, 0.5f, 5000, {20, 80}, {80, 20}},
        {Radial90, 0, false, 0.5f, 5000, {80, 20}, {20, 80}},
        {Radial90, 1, true, 0.5f, 5000, {80, 80}, {20, 20}},
        {Radial180, 0, true, 0.5f, 5000, {20, 50}, {80, 50}},
        {Radial360, 0, true, 0.5f, 5000, {20, 50}, {80, 50}},
        {Radial360, 2, true, 0.25f, 2500, {80, 80}, {20, 80}},
        {Radial360, 2, false, 0.125f, 1250, {40, 90}, {60, 90}},
        {Radial360, 0, true, 1, 10000, {50, 50}, {-1, 0}},
        {Radial360, 0, true, 0.0005f, 0, {}, {}},
    };
    // A point is covered if it lies on the right of, or on, all three edges of some triangle. This
    // holds only for clockwise triangles, so a mesh wound the other way would fail here even
    // though AreaOf accepts it.
    const auto covers = [](const VertexStream& mesh, Vec2 point) {
        const auto& at = mesh.Indices();
        for (std::size_t i = 0; i < at.size(); i += 3) {
            int sides = 0;
            for (int edge = 0; edge < 3; ++edge) {
                const Vec3 a = mesh.Vertex(at[i + edge]).position, b = mesh.Vertex(at[i + (edge + 1) % 3]).position;
                sides += Cross(b - a, Vec3{point.x, point.y, 0} - a).z <= 0 ? 1 : 0;
            }
            if (sides == 3) return true;
        }
        return false;
    };
    // One image goes through all cases, so each case must set all four fill properties; otherwise
    // it would inherit them from the case before.
    Image& image = NewImage(NewSprite({}), {100, 100}, ImageType::Filled);
    for (const auto& test : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(test.method) << " from " << test.origin << ", "
                                        << test.amount);
        image.SetFillMethod(test.method);
        image.SetFillOrigin(test.origin);
        image.SetFillClockwise(test.clockwise);
        image.SetFillAmount(test.amount);
        const VertexStream& mesh = Built(image);
        // The last share, 0.0005 of a full turn, would still be a sliver of about 4 square units.
        // That exceeds the tolerance of 1, so it must vanish. An eighth of a turn from the top is
        // the triangle between the centre, the middle of the upper edge and a corner: 50 * 50 / 2
        // = 1250.
        EXPECT_NEAR(AreaOf(mesh), test.area, 1);
        if (test.area == 0) continue;
        EXPECT_TRUE(covers(mesh, test.inside));
        EXPECT_FALSE(covers(mesh, test.outside));
    }
}

TEST_F(CanvasGraphicsTest, TransparentPartsCanBeLeftOutOfHits) {
    Texture& texture = Texture::New(4, 1);
    // Two opaque pixels are followed by two transparent ones. Over a width of 400 each pixel
    // covers 100 units, so opacity ends at 200, between the points 190 and 210 tested below.
    texture.SetPixels({{0, 0, 0, 255}, {0, 0, 0, 255}, {0, 0, 0, 0}, {0, 0, 0, 0}});
    Image& image = NewImage(Sprite::New(texture, {}), {400, 100}, ImageType::Simple);
    CanvasUpdate::UpdateNow();
    const Vec3 corner = image.rectTransform().WorldCorners()[0];
    const auto hits = [&](float x) { return image.IsRaycastLocationValid({corner.x + x, corner.y + 50}, nullptr); };
    // Until a threshold is set, a transparent pixel is hit like any other.
    EXPECT_TRUE(hits(300));
    image.SetAlphaHitThreshold(0.5f);
    EXPECT_TRUE(hits(190));
    EXPECT_FALSE(hits(210));
}

// --- What is built again

TEST_F(CanvasGraphicsTest, OnlyWhatChangedIsBuiltAgain) {
    Image& still = NewImage(NewSprite({}), {100, 100}, ImageType::Simple);
    Image& moved = NewImage(NewSprite({}), {100, 100}, ImageType::Simple);
    CanvasUpdate::UpdateNow();
    const std::uint64_t stillVersion = still.MeshVersion();
    // Compares the version of the mesh before the change and after the next update, so it notices
    // a build even if the vertices come out the same.
    const auto isBuiltAgain = [&](const auto& change) {
        const std::uint64_t before = moved.MeshVersion();
        change();
        CanvasUpdate::UpdateNow();
        return moved.MeshVersion() != before;
    };
    // Vertices are relative to the pivot. Moving the element leaves them as they are, while a new
    // size or pivot, tested below, shifts them.
    EXPECT_FALSE(isBuiltAgain([&] { moved.rectTransform().SetAnchoredPosition({50, 0}); }));
    EXPECT_FALSE(isBuiltAgain([&] { moved.SetColor(moved.GetColor()); }));
    EXPECT_TRUE(isBuiltAgain([&] { moved.SetColor({1, 0, 0, 1}); }));
    EXPECT_TRUE(isBuiltAgain([&] { moved.rectTransform().SetSizeDelta({60, 60}); }));
    EXPECT_TRUE(isBuiltAgain([&] { moved.rectTransform().SetPivot({1, 1}); }));
    // An inactive graphic is not built, but the change is not lost: activating it builds the mesh,
    // which then has the new blue.
    EXPECT_FALSE(isBuiltAgain([&] {
        moved.sceneObject().SetActive(false);
        moved.SetColor({0, 0, 1, 1});
    }));
    EXPECT_TRUE(isBuiltAgain([&] { moved.sceneObject().SetActive(true); }));
    EXPECT_EQ(moved.Mesh().Vertex(0).color, (Color32{0, 0, 255, 255}));
    EXPECT_EQ(still.MeshVersion(), stillVersion);
}

// Scales and then shifts x, two steps whose result depends on the order in which several modifiers
// run.
class Shifted : public MeshModifier {
public:
    static void Describe(TypeBuilder<Shifted>& type) { type.Class<MeshModifier>("Shifted"); }
    void ModifyMesh(VertexStream& stream) override {
        for (int i = 0; i < stream.VertexCount(); ++i) {
            CanvasVertex vertex = stream.Vertex(i);
            vertex.position.x = vertex.position.x * factor + 1;
            stream.SetVertex(i, vertex);
        }
    }
    // A plain field that tells nobody of a change, so set it before the mesh is built.
    float factor = 1;
};

TEST_F(CanvasGraphicsTest, ModifiersChangeTheMeshInTheirOrder) {
    Image& image = NewImage(NewSprite({}), {100, 100}, ImageType::Simple);
    image.sceneObject().AddComponent<Shifted>();
    Shifted& second = image.sceneObject().AddComponent<Shifted>();
    second.factor = 10;
    // The modifier added first runs first: 0 becomes 1, then 1 * 10 + 1 = 11. The reverse order
    // would give 2.
    EXPECT_EQ(Built(image).Vertex(0).position.x, (0 + 1) * 10 + 1);
    second.SetEnabled(false);
    EXPECT_EQ(Built(image).Vertex(0).position.x, 1);
}

// --- Masks and drawing

TEST_F(CanvasGraphicsTest, ARectMaskClipsAndCullsWhatIsBelowIt) {
    SceneObject& list = NewElement(&Screen(), {200, 100});
    RectMask& mask = list.AddComponent<RectMask>();
    SceneObject& row = NewElement(&list, {50, 50});
    Graphic& graphic = row.AddComponent<Graphic>();
    CanvasUpdate::UpdateNow();
    ASSERT_TRUE(graphic.ClipRect());
    // The clip rectangle is measured from the centre of the canvas, where the list of 200 x 100
    // lies.
    EXPECT_EQ(*graphic.ClipRect(), (Rect{-100, -50, 200, 100}));
    EXPECT_EQ(Drawn().size(), 1u);

    // The row now spans 55 to 105 in height, above the mask's upper edge at 50, but is still on
    // the canvas. No update runs before IsCulled, so its answer must already follow the move.
    RectTransform::Of(row)->SetAnchoredPosition({0, 80});
    EXPECT_TRUE(graphic.IsCulled());
    EXPECT_EQ(Drawn().size(), 1u) << "it may be scrolled into view: its picture is made ready";
    // Another canvas height further up, the row is outside the canvas as well, and only then is
    // its mesh left out.
    RectTransform::Of(row)->SetAnchoredPosition({0, 80 + m_canvas->rectTransform().GetRect().height});
    EXPECT_TRUE(Drawn().empty());

    RectTransform::Of(list)->SetAnchoredPosition({10, 0});
    CanvasUpdate::UpdateNow();
    EXPECT_EQ(graphic.ClipRect()->x, -90) << "the mask takes its clipping along";

    SceneObject& inner = NewElement(&list, {300, 20});
    inner.AddComponent<RectMask>();
    row.SetParent(&inner);
    CanvasUpdate::UpdateNow();
    // The list spans -90 to 110 and the inner mask -140 to 160, so the width comes from the list
    // and the height of 20 from the inner mask.
    EXPECT_EQ(*graphic.ClipRect(), (Rect{-90, -10, 200, 20})) << "cut by both";

    Canvas& tooltip = row.AddComponent<Canvas>();
    tooltip.SetOverrideSorting(true);
    CanvasUpdate::UpdateNow();
    EXPECT_FALSE(graphic.ClipRect()) << "what has an order of its own lies over the mask";
    tooltip.SetOverrideSorting(false);
    CanvasUpdate::UpdateNow();
    EXPECT_TRUE(graphic.ClipRect());

    // Both masks must go, since either one alone would still give the graphic a clip rectangle.
    inner.GetComponent<RectMask>()->SetEnabled(false);
    mask.SetEnabled(false);
    CanvasUpdate::UpdateNow();
    EXPECT_FALSE(graphic.ClipRect());
}

TEST_F(CanvasGraphicsTest, ShapeMasksEncloseWhatTheyCut) {
    const auto add = [](SceneObject* parent) -> SceneObject& {
        SceneObject& object = NewElement(parent, {10, 10});
        object.AddComponent<Graphic>();
        return object;
    };
    SceneObject& outer = add(&Screen());
    outer.AddComponent<ShapeMask>().SetShowGraphic(false);
    SceneObject& inner = add(&outer);
    inner.AddComponent<ShapeMask>();
    add(&inner);
    add(&outer);
    add(&Screen());

    // Writes the drawn meshes as text: brackets for the begin and end of a mask, m for an ordinary
    // mesh, each followed by its depth. A mask's two brackets carry the same depth, and what lies
    // between them is at least one deeper.
    const auto inWords = [] {
        std::string words;
        for (const DrawnMesh& mesh : Drawn()) {
            words += mesh.maskStep == DrawnMesh::MaskStep::Begin ? "("
                     : mesh.maskStep == DrawnMesh::MaskStep::End ? ")"
                                                                 : "m";
            words += std::to_string(mesh.maskDepth);
        }
        return words;
    };
    // The outer mask hides its own graphic and so adds only brackets. The inner one shows its
    // graphic, which is the first m2; the second is its child.
    EXPECT_EQ(inWords(), "(0(1m2m2)1m1)0m0");
    inner.GetComponent<Graphic>()->SetEnabled(false);
    EXPECT_EQ(inWords(), "(0m1m1)0m0") << "a mask without shape cuts nothing";
}

TEST_F(CanvasGraphicsTest, GroupsFadeWhatIsDrawn) {
    SceneObject& panel = NewElement(&Screen(), {100, 100});
    CanvasGroup& group = panel.AddComponent<CanvasGroup>();
    NewElement(&panel, {10, 10}).AddComponent<Graphic>();
    EXPECT_EQ(Drawn()[0].alpha, 1);
    group.SetAlpha(0.25f);
    EXPECT_EQ(Drawn()[0].alpha, 0.25f);
    // A fully transparent group does not draw with alpha 0 but leaves its meshes out of the list.
    group.SetAlpha(0);
    EXPECT_TRUE(Drawn().empty());
}

TEST_F(CanvasGraphicsTest, APixelPerfectCanvasDrawsOnWholePixels) {
    m_canvas->SetPixelPerfect(true);
    m_canvas->SetScaleFactor(1.5f);
    // Size, position and scale are chosen to miss whole pixels: unrounded, the left edge would lie
    // (10.3 - 33.3 / 2) * 1.5 = -9.525 pixels from the centre of the canvas.
    SceneObject& object = NewElement(&Screen(), {33.3f, 20.9f});
    RectTransform::Of(object)->SetAnchoredPosition({10.3f, 7.7f});
    Graphic& graphic = object.AddComponent<Graphic>();
    // Drawn must come before the mesh is read below, because it runs the update that builds it.
    const std::vector<DrawnMesh> meshes = Drawn();
    for (const CanvasVertex& vertex : graphic.Mesh().Vertices()) {
        // The rounding is checked after placement, as the vertices themselves are in canvas units
        // and need not be whole numbers.
        const Vec3 pixel = meshes[0].placements[0].Point(vertex.position);
        EXPECT_NEAR(pixel.x, std::round(pixel.x), 0.001f);
        EXPECT_NEAR(pixel.y, std::round(pixel.y), 0.001f);
    }
}

}  // namespace
}  // namespace engine
