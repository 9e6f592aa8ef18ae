/*
 * Builds the meshes that show where a card is aimed and checks their shape through vertex counts,
 * texture coordinates and bounds. Each test makes one component on a new scene object, sets its
 * measures and has it rebuilt or shown. The fixture registers the types first and resets the
 * process after each test.
 */
#include "game/match/placement/aiming_meshes.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "engine/objects/scene_object.h"
#include "game/match/match_types.h"

namespace {

class AimingMeshesTest : public testing::Test {
protected:
    AimingMeshesTest() { RegisterMatchTypes(); }
    ~AimingMeshesTest() override { engine::ResetProcess(); }

    template <class Shape>
    static Shape& New() {
        return engine::SceneObject::New("shape").AddComponent<Shape>();
    }
};

}  // namespace

TEST_F(AimingMeshesTest, ABoxIsRoundedByItsSizeAndCarriesWholeRepeatsOfItsTexture) {
    struct Case {
        float width, height, radius;
        int segments;  // of a corner
        float repeats;
    };
    // The repeats are the length of the rounded outline, to the nearest whole: 5 by 7 with radius
    // 1 gives 2 * (3 + 5) + 2 * pi = 22.28, so 22; radius 2.5 gives 19.7, so 20.
    const Case cases[] = {{5, 7, 1, 8, 22}, {5, 7, 2.5f, 18, 20}, {4, 4, 0.5f, 8, 15}};
    auto& box = New<AimingBoxMesh>();
    for (const Case& shape : cases) {
        SCOPED_TRACE(shape.radius);
        box.m_width = shape.width;
        box.m_height = shape.height;
        box.m_radius = shape.radius;
        box.RebuildMesh();
        const engine::Mesh& mesh = *box.GetMesh();
        // The extra vertex lies on the first one but has its own texture coordinate, which ends at
        // the full count of repeats. With 8 segments a ring has 33 vertices and the mesh 100.
        const std::size_t ring = static_cast<std::size_t>(4 * shape.segments + 1);
        ASSERT_EQ(mesh.vertices.size(), 3 * ring + 1);
        EXPECT_EQ(mesh.vertices[0], mesh.vertices[ring - 1]) << "the outline is closed";
        EXPECT_NEAR(mesh.uv[ring - 1].y, shape.repeats, 0.01f);
        EXPECT_NEAR(mesh.GetBounds().extents.x, shape.width / 2 + box.m_outerEdgeWidth, 0.05f);
        EXPECT_NEAR(mesh.GetBounds().extents.z, shape.height / 2 + box.m_outerEdgeWidth, 0.05f);
    }
}

TEST_F(AimingMeshesTest, AConeGetsAColumnForEachUnitOfItsWidth) {
    auto& cone = New<AimingConeMesh>();
    // The same cone is rebuilt, so its 88 vertices must give way to 96 and not be added to them.
    for (const auto& [width, columns] : {std::pair{4.9f, 11u}, {5.0f, 12u}}) {
        cone.m_outerWidth = width;
        cone.RebuildMesh();
        EXPECT_EQ(cone.GetMesh()->vertices.size(), 8 * columns);
    }
}

TEST_F(AimingMeshesTest, AnArrowReachesFromOnePlaceToTheOther) {
    auto& arrow = New<AimingArrowMesh>();
    arrow.Show({1, 0, 1}, {1, 0, 6}, {}, 1);
    // The tip is given in the mesh's own space; the transform has to turn, move and stretch it
    // onto the target.
    const engine::Vec3 tip = arrow.transform().TransformPoint({0, 0, arrow.m_baseLength});
    EXPECT_NEAR(tip.x, 1, 0.001f);
    EXPECT_NEAR(tip.z, 6, 0.001f);
    arrow.Show({}, {0, 0, 5}, {}, 0);
    EXPECT_FALSE(arrow.GetRenderer().Enabled());
}
