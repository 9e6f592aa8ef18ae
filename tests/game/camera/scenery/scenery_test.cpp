/*
 * Builds a small painted landscape from content and examines the meshes that come out of it. The
 * fixture writes a "summer" environment with ground, hill, patches, inlays and strewn posts, and
 * each test makes a part of it or of an environment that extends it. Ground is probed from above
 * by ColoursAt, and props are checked corner by corner.
 */
#include "engine/shown/models/renderer.h"
#include "game/camera/scenery/ground.h"
#include "game/camera/scenery/props.h"
#include "tests/game/camera/camera_content.h"

using engine::Vec3;

namespace {

class SceneryTest : public CameraContentTest {
protected:
    SceneryTest() {
        Write("post", R"({"asset": "ShapeMesh", "parts": [{"shape": "Box", "scale": [0.01, 1, 0.01]}]})");
        Write(
            "summer",
            R"({"components": [{"class": "Scenery", "m_paints": {"Grass": "#00c800", "Sand": "#c80000", "Stone": "#0000c8"}}],
            "children": [
                {"name": "Ground", "components": [{"class": "SceneryGround", "m_fineArea": [-20, -20, 40, 40], "m_margin": 5, "m_paint": "Grass",
                    "m_hills": [{"area": [14, -99, 99, 198], "height": 3}],
                    "m_patches": [{"paint": "Sand", "area": [-10, 4, 20, 12], "round": 3, "ragged": 0.6, "mirrored": true}],
                    "m_inlays": [{"paint": "Stone", "area": [-3, -0.2, 6, 0.4]}, {"paint": "Stone", "area": [-4, 6, 8, 8], "stoneSize": 2}]}]},
                {"name": "Posts", "components": [{"class": "SceneryProps", "m_kinds": [{"mesh": "post"}], "m_strewnOn": ["Grass"],
                    "m_strewn": [{"area": [-20, -20, 40, 40], "count": 200}]}]}]})");
    }
    static const engine::Mesh& MeshOf(const engine::Component& part) {
        return *part.GetComponent<engine::MeshFilter>()->SharedMesh();
    }

    // Of each face above or below the place that is seen from above.
    static std::vector<engine::Color32> ColoursAt(const engine::Mesh& mesh, Vec3 place) {
        std::vector<engine::Color32> found;
        const std::vector<int>& corners = mesh.Triangles();
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            // Only the y part of the cross product is used, so heights play no role. A place is
            // inside when it lies on the same side of all three edges; the remainder by 3 leads
            // the last edge back to the first corner. A place exactly on an edge belongs to no
            // face.
            const auto isInside = [&](std::size_t side) {
                const Vec3 from = mesh.vertices[corners[i + side]], to = mesh.vertices[corners[i + (side + 1) % 3]];
                return Cross(to - from, place - from).y > 0;
            };
            if (isInside(0) && isInside(1) && isInside(2)) found.push_back(mesh.colors[corners[i]]);
        }
        return found;
    }
};

TEST_F(SceneryTest, GroundIsOneLevelLayerWhateverIsPaintedOnIt) {
    const engine::Mesh& ground = MeshOf(Make<SceneryGround>(R"({"extends": "summer"})"));
    // Each probe must hit exactly one face: none would be a hole, and two would be paint laid over
    // the ground. The range ends at 12, short of the hill that begins at 14.
    for (float x = -11.93f; x < 12; x += 1.37f) {
        for (float z = -17.91f; z < 18; z += 1.13f)
            ASSERT_EQ(ColoursAt(ground, {x, 0, z}).size(), 1u) << x << ", " << z;
    }
    for (const Vec3 vertex : ground.vertices) ASSERT_TRUE(vertex.x > 11 || vertex.y == 0);
    // The patch was painted from 4 to 16 in z, so sand at -9.3 can only come from its mirrored
    // copy.
    EXPECT_GT(ColoursAt(ground, {1.1f, 0, -9.3f}).at(0).r, 150) << "sand, on the other half too";
    // The stone line reaches from -0.2 to 0.2 in z: 0.15 is still on it, and 0.25 is grass again.
    EXPECT_GT(ColoursAt(ground, {1.1f, 0, 0.15f}).at(0).b, 150) << "a line narrower than a cell";
    EXPECT_GT(ColoursAt(ground, {1.1f, 0, 0.25f}).at(0).g, 150);
}

TEST_F(SceneryTest, EnvironmentThatExtendsAnotherChangesOnlyThePaintsThatItNames) {
    const engine::Mesh& ground = MeshOf(Make<SceneryGround>(
        R"({"extends": "summer", "components": [{"class": "Scenery", "m_paints": {"Grass": "#c8c8c8"}}]})"));
    // Grass had no blue before, so blue here proves the new paint, while the sand below keeps the
    // colour it inherits.
    EXPECT_GT(ColoursAt(ground, {1.1f, 0, 2.1f}).at(0).b, 150);
    EXPECT_EQ(ColoursAt(ground, {1.1f, 0, -9.3f}).at(0).b, 0);
}

TEST_F(SceneryTest, PropsAreStrewnOnTheirGroundAndStandOnItsHills) {
    const engine::Mesh& posts = MeshOf(Make<SceneryProps>(R"({"extends": "summer"})"));
    // Five sides of two triangles with three corners each make 30 vertices for a post; the
    // underside is left out.
    EXPECT_EQ(posts.vertices.size(), 200u * 30) << "five sides of each";
    for (const Vec3 corner : posts.vertices) {
        // The tested area is smaller than the patch, 7 instead of 10 in x and 5 instead of 6
        // around the middle in z, because the patch has round and ragged edges.
        ASSERT_FALSE(std::abs(corner.x) < 7 && std::abs(std::abs(corner.z) - 10) < 5) << "on the sand";
        // The hill begins at 14 and is 3 high, so beyond 15.1 even the foot of a post must be up
        // there.
        ASSERT_TRUE(corner.x < 15.1f || corner.y > 2.99f);
    }
}

}  // namespace
