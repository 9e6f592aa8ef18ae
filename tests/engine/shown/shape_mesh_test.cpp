/*
 * Builds meshes from JSON descriptions of simple shapes and checks their geometry: size, winding,
 * normals, colours and the copies made by mirroring or setting in a ring. Each test writes an
 * asset file into the data folder, opens that folder as content and reads the triangles of the
 * loaded mesh. Types are registered before each test and the process is reset after it.
 */
#include "engine/shown/models/shape_mesh.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/shown/shown_types.h"

using namespace engine;

namespace {

class ShapeMeshTest : public testing::Test {
protected:
    ShapeMeshTest() { RegisterShownTypes(); }
    ~ShapeMeshTest() override { ResetProcess(); }

    // Takes one or more parts, separated by commas. Each call overwrites the same file and opens
    // the content anew, so the tests are done with one mesh before they load the next.
    static const Mesh& Load(const std::string& parts) {
        std::ofstream(DataFolder::Path() / "body.json") << R"({ "asset": "ShapeMesh", "parts": [)" << parts << "] }";
        Content::Open(DataFolder::Path());
        return dynamic_cast<const Mesh&>(*Content::Load("body"));
    }
};

TEST_F(ShapeMeshTest, EverySurfaceLooksOutwards) {
    // Flat shapes have no inside, so a point behind them serves: with z = 1 the Quad has to look
    // towards -z, and with y = -1 the Disc upwards. In the last case the quarter turn swaps the
    // scales of x and z, so 2, 1, 3 becomes a size of 3, 1, 2.
    const struct {
        const char* part;
        Vec3 inside;  // every face looks away from it
        Vec3 size;
    } cases[] = {
        {R"({ "shape": "Box" })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Roof" })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Sphere" })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Capsule" })", {0, 0.5f, 0}, {1, 2, 1}},
        {R"({ "shape": "Drum" })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Drum", "top": 0.5, "sides": 4 })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Cone" })", {0, 0.5f, 0}, {1, 1, 1}},
        {R"({ "shape": "Quad" })", {0, 0.5f, 1}, {1, 1, 0}},
        {R"({ "shape": "Disc" })", {0, -1, 0}, {1, 0, 1}},
        {R"({ "shape": "Box", "position": [0, 5, 0], "rotation": [0, 90, 0], "scale": [2, 1, 3] })",
         {0, 5.5f, 0},
         {3, 1, 2}},
    };
    for (const auto& [part, inside, size] : cases) {
        SCOPED_TRACE(part);
        const Mesh& mesh = Load(part);
        EXPECT_LT(Length(mesh.GetBounds().extents * 2 - size), 1e-4f);
        const std::vector<int>& corners = mesh.Triangles();
        ASSERT_FALSE(corners.empty());
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            const Vec3 a = mesh.vertices[corners[i]], b = mesh.vertices[corners[i + 1]],
                       c = mesh.vertices[corners[i + 2]];
            // The order of the corners decides which side is the front. It has to point away from
            // the inside and agree with the stored normal, which on round shapes may lean a
            // little, hence 0.9 and not 1.
            const Vec3 front = Normalized(Cross(b - a, c - a));
            ASSERT_GT(Dot(front, (a + b + c) / 3 - inside), 0);
            ASSERT_GT(Dot(front, mesh.normals[corners[i]]), 0.9f);
        }
    }
}

TEST_F(ShapeMeshTest, APartIsAimedMirroredAndSetInARing) {
    const auto hasTipAt = [](const Mesh& mesh, Vec3 tip) {
        return std::ranges::any_of(mesh.vertices, [&](Vec3 vertex) { return Length(vertex - tip) < 0.001f; });
    };
    const Mesh& horns = Load(R"({ "shape": "Cone", "position": [1, 0, 0], "to": [3, 4, 5], "mirror": true })");
    EXPECT_TRUE(hasTipAt(horns, {3, 4, 5}) && hasTipAt(horns, {-3, 4, 5}));
    const Mesh& crown = Load(R"({ "shape": "Cone", "position": [0, 5, 2], "to": [0, -3, 2], "around": 4 })");
    // The part stands 2 away from the y axis, and four of them around it lie a quarter turn apart.
    for (const Vec3 tip : {Vec3{0, -3, 2}, {2, -3, 0}, {0, -3, -2}, {-2, -3, 0}}) EXPECT_TRUE(hasTipAt(crown, tip));
}

TEST_F(ShapeMeshTest, ALinedOneWearsADarkSkinInsideOut) {
    std::ofstream(DataFolder::Path() / "lined.json")
        << R"({ "asset": "ShapeMesh", "lined": true, "parts": [{ "shape": "Box" }, { "shape": "Quad" }] })";
    Content::Open(DataFolder::Path());
    const auto& mesh = dynamic_cast<const Mesh&>(*Content::Load("lined"));
    const Vec3 inside{0, 0.5f, 0};
    int skinTriangles = 0;
    const std::vector<int>& corners = mesh.Triangles();
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vec3 a = mesh.vertices[corners[i]], b = mesh.vertices[corners[i + 1]], c = mesh.vertices[corners[i + 2]];
        // Triangles of the skin are marked by an x other than 0 in uv2; a mesh or corner without
        // uv2 has none.
        if (static_cast<std::size_t>(corners[i]) >= mesh.uv2.size() || mesh.uv2[corners[i]].x == 0) continue;
        ++skinTriangles;
        // Wound the other way round, the skin is seen only from within, while its normals still
        // point outwards.
        EXPECT_LT(Dot(Cross(b - a, c - a), a - inside), 0);
        EXPECT_GT(Dot(mesh.normals[corners[i]], Normalized(a - inside)), 0.99f);  // as a corner looks, not as a side
        EXPECT_LT(mesh.colors[corners[i]].r, 80);
    }
    // Six sides of the box with two triangles each; the flat Quad gets no skin.
    EXPECT_EQ(skinTriangles, 12);
}

TEST_F(ShapeMeshTest, PartsKeepTheirColoursAndMaterials) {
    const Mesh& mesh = Load(R"({ "shape": "Quad", "color": "#ff0000" }, { "shape": "Quad", "material": 1 })");
    // Each material gets its own part of the mesh, in the order of its number. The second Quad
    // names no colour and keeps the default one.
    EXPECT_EQ(mesh.PartCount(), 2);
    EXPECT_EQ(mesh.colors[mesh.Triangles(0)[0]], (Color32{255, 0, 0, 255}));
    EXPECT_EQ(mesh.colors[mesh.Triangles(1)[0]], Color32{});
}

}  // namespace
