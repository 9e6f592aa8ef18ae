/*
 * Gathers the active components that show something, once a frame, and turns them into one view
 * per camera. For each camera, models are sorted into solid and see-through lists, while lines,
 * trails and particles are built as fresh vertices that face it. The lists then go into the view
 * with the camera's canvases between them, and canvases without a camera form a last view of their
 * own. The views hold plain pointers to scene objects and to the vertex streams beside them, so
 * both have to stay in place until the renderer is done.
 */
#include "engine/window/frame_views.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <string_view>
#include <tuple>
#include <unordered_map>

#include "engine/base/process_state.h"
#include "engine/objects/layers.h"
#include "engine/objects/scene.h"
#include "engine/shown/models/frame_draws.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/still_mesh.h"
#include "engine/time/clock.h"
#include "engine/window/bounds.h"
#include "engine/window/draw_calls.h"
#include "engine/window/surface.h"

namespace engine {
namespace {

// --- What there is to see

struct Shown {
    std::vector<const Camera*> cameras;
    std::vector<const Light*> lights;
    std::vector<const Renderer*> models;
    std::vector<const LineRenderer*> lines;
    std::vector<const TrailRenderer*> trails;
    std::vector<ParticleSystem*> particles;
};

enum class Kind { NotShown, Camera, Light, Model, Line, Trail, Particles };

// Looked up once for each class: most components show nothing.
Kind KindOf(const Component& component) {
    // Keyed by the address of the type's description, so the casts below run once per class.
    // NotShown is stored first, which means that a class matching none of them is remembered too.
    static std::unordered_map<const TypeInfo*, Kind> kinds;
    const auto [known, isNew] = kinds.try_emplace(&component.Type(), Kind::NotShown);
    if (!isNew) return known->second;
    const auto is = [&]<class T>(std::type_identity<T>) { return dynamic_cast<const T*>(&component) != nullptr; };
    if (is(std::type_identity<Camera>())) return known->second = Kind::Camera;
    if (is(std::type_identity<Light>())) return known->second = Kind::Light;
    // Bands are tested before Renderer: a component that passes both tests would otherwise be
    // taken for a model and never reach AddBand.
    if (is(std::type_identity<LineRenderer>())) return known->second = Kind::Line;
    if (is(std::type_identity<TrailRenderer>())) return known->second = Kind::Trail;
    if (is(std::type_identity<Renderer>())) return known->second = Kind::Model;
    if (is(std::type_identity<ParticleSystem>())) return known->second = Kind::Particles;
    return Kind::NotShown;
}

// Sorts the active, enabled components into lists by kind. Cameras are ordered by the pair (no
// target, depth), where false comes before true: one with a target and depth 5 precedes one
// without a target and depth 0. Equal pairs keep the order in which they were found.
Shown FindShown() {
    Shown shown;
    Scenes::ForEachActive([&](Component& component) {
        const Kind kind = KindOf(component);
        if (kind == Kind::NotShown || !component.IsActiveAndEnabled()) return true;
        switch (kind) {
            case Kind::Camera:
                shown.cameras.push_back(static_cast<Camera*>(&component));
                break;
            case Kind::Light:
                shown.lights.push_back(static_cast<Light*>(&component));
                break;
            case Kind::Model:
                shown.models.push_back(static_cast<Renderer*>(&component));
                break;
            case Kind::Line:
                shown.lines.push_back(static_cast<LineRenderer*>(&component));
                break;
            case Kind::Trail:
                shown.trails.push_back(static_cast<TrailRenderer*>(&component));
                break;
            case Kind::Particles:
                shown.particles.push_back(static_cast<ParticleSystem*>(&component));
                break;
            case Kind::NotShown:
                break;
        }
        return true;
    });
    // What is drawn on a texture comes first, so that the others can show it.
    std::ranges::stable_sort(shown.cameras, {}, [](const Camera* c) { return std::pair(!c->target, c->depth); });
    return shown;
}

// The strongest directional light. Among equally strong ones the first found wins, since only a
// greater intensity replaces it; without a directional light the result is null.
const Light* SunAmong(const std::vector<const Light*>& lights) {
    const Light* sun = nullptr;
    for (const Light* light : lights) {
        if (light->kind == LightKind::Directional && (!sun || light->intensity > sun->intensity)) sun = light;
    }
    return sun;
}

// --- Meshes

const Mesh* MeshOf(const Renderer& renderer) {
    // A skinned renderer names its mesh itself; others rely on a MeshFilter on the same object.
    // Null means that there is nothing to draw, and AddModel then stops.
    if (const auto* const skinned = dynamic_cast<const SkinnedMeshRenderer*>(&renderer)) return skinned->SharedMesh();
    const MeshFilter* const filter = renderer.GetComponent<MeshFilter>();
    return filter ? filter->SharedMesh() : nullptr;
}

// Four sums side by side: the standard hash takes three times as long over a battle's megabytes.
std::uint64_t Checksum(std::span<const std::byte> bytes) {
    // Works in blocks of 32 bytes, four words of 8, and leaves the remainder to the standard hash.
    // Of 100 bytes, three rounds take 96 and the last 4 are hashed at the end. Copying with memcpy
    // avoids any demand on the alignment of the bytes.
    std::array<std::uint64_t, 4> sums{}, words{};
    for (; bytes.size() >= sizeof words; bytes = bytes.subspan(sizeof words)) {
        std::memcpy(words.data(), bytes.data(), sizeof words);
        // The added 1 makes zeros count. Without it a sum of 0 would stay 0 over zero words, and
        // 32 zero bytes would give the same result as 64.
        for (std::size_t i = 0; i < sums.size(); ++i)
            sums[i] = std::rotl((sums[i] + words[i] + 1) * 0x9E3779B97F4A7C15, 29);
    }
    const auto hashOf = [](std::span<const std::byte> few) {
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(few.data()), few.size()});
    };
    return hashOf(std::as_bytes(std::span(sums))) * 31 + hashOf(bytes);
}

// Changes with whatever is drawn of it. Code may write the lists of a mesh at any time, and need not tell.
std::uint64_t VersionOf(const Mesh& mesh) {
    // Multiplying by 31 before each addition makes the order of the lists matter, so equal bytes
    // moved from one list to another change the result. A list that affects the picture has to be
    // added here, or a change to it goes unnoticed.
    std::uint64_t version = 0;
    const auto add = [&version](const auto& items) {
        version = version * 31 + Checksum(std::as_bytes(std::span(items)));
    };
    add(mesh.vertices);
    add(mesh.normals);
    add(mesh.uv);
    add(mesh.uv2);
    add(mesh.colors);
    for (int part = 0; part < mesh.PartCount(); ++part) add(mesh.Triangles(part));
    return version;
}

// --- Bands and particles: quads that face the camera

struct BandPoint {
    Vec3 position;
    float along;  // from 0 to 1
};

// Lays two vertices across the band at each point and joins neighbouring pairs with two triangles,
// so 3 points give 6 vertices and 4 triangles. The indices assume one stream per band, as
// AddFacing provides. A band with too few points or too many vertices is left out as a whole.
void AddBand(VertexStream& stream, const std::vector<BandPoint>& points, const Curve& width, const Gradient& colors,
             Vec3 eye) {
    if (points.size() < 2 || points.size() * 2 > VertexStream::MaxVertices) return;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const auto& [position, along] = points[i];
        // Runs from the previous point to the next, which smooths the bends; at either end the
        // point itself stands in for the missing neighbour.
        const Vec3 direction = points[std::min(i + 1, points.size() - 1)].position - points[i > 0 ? i - 1 : 0].position;
        // At right angles to both the band and the line of sight, so the flat side turns to the
        // eye. Half the width goes to either side.
        const Vec3 side = Normalized(Cross(direction, position - eye)) * (width.Evaluate(along) / 2);
        const Color32 color = ToColor32(colors.Evaluate(along));
        stream.AddVertex({.position = position - side, .color = color, .uv0 = {along, 0}, .uv1 = {}});
        stream.AddVertex({.position = position + side, .color = color, .uv0 = {along, 1}, .uv1 = {}});
        if (i == 0) continue;
        // At the second point the last vertex is 3, which gives the triangles 0, 1, 3 and 0, 3, 2.
        const int last = stream.VertexCount() - 1;
        stream.AddTriangle(last - 3, last - 2, last);
        stream.AddTriangle(last - 3, last, last - 1);
    }
}

void AddLine(VertexStream& stream, const LineRenderer& line, Vec3 eye) {
    const Matrix4 toWorld = line.inWorldSpace ? Matrix4{} : line.transform().LocalToWorld();
    std::vector<BandPoint> points;
    for (const Vec3 point : line.points) {
        // The count is read before the point is added, so five points lie at 0, 0.25, 0.5, 0.75
        // and 1. A single point would divide 0 by 0, but AddBand drops it before using the value.
        points.push_back({toWorld.Point(point), static_cast<float>(points.size()) / (line.points.size() - 1.0f)});
    }
    AddBand(stream, points, line.width, line.color, eye);
}

void AddTrail(VertexStream& stream, const TrailRenderer& trail, Vec3 eye) {
    // Begins at the object's present place and walks the stored points from the back, placing them
    // by age: with a time of 2, a point aged 1.5 lies at 0.75. A time of 0 puts the stored points
    // at the end of the curves instead of dividing by it.
    std::vector<BandPoint> points = {{trail.transform().Position(), 0}};
    for (auto point = trail.Points().rbegin(); point != trail.Points().rend(); ++point) {
        points.push_back({point->position, trail.time > 0 ? point->age / trail.time : 1});
    }
    AddBand(stream, points, trail.width, trail.color, eye);
}

// Builds a square for each particle, with axes taken from the camera's rotation or, for flat ones,
// from a quarter turn about x. Outside world space the positions go through the whole placement,
// but the size follows the x scale alone.
void AddParticles(VertexStream& stream, ParticleSystem& system, const Transform& eye) {
    const Matrix4 toWorld = system.inWorldSpace ? Matrix4{} : system.transform().LocalToWorld();
    const float scale = system.inWorldSpace ? 1 : system.transform().LossyScale().x;
    // A flat one leans all the way, back or forwards.
    const Quat facing = system.liesFlat ? Quat::Euler({std::copysign(90.0f, system.startRotationX), 0, 0})
                                        : eye.Rotation() * Quat::Euler({system.startRotationX, 0, 0});
    for (const Particle& particle : system.Particles()) {
        // Checked before a square is begun, so a full stream ends with a whole one and the
        // remaining particles are left out.
        if (stream.VertexCount() + 4 > VertexStream::MaxVertices) return;
        const float lived = particle.lifetime > 0 ? particle.age / particle.lifetime : 1;
        // Half the side, as the corners lie at -1 and 1: a start size of 2, a curve at 0.5 and a
        // scale of 3 give 1.5.
        const float half = particle.startSize * system.sizeOverLifetime.Evaluate(lived) * scale / 2;
        const Quat turned = facing * Quat::AngleAxis(particle.rotation, {0, 0, 1});
        const Vec3 center = toWorld.Point(particle.position), right = turned * Vec3{half, 0, 0},
                   up = turned * Vec3{0, half, 0};
        const Color fading = system.colorOverLifetime.Evaluate(lived), start = particle.startColor;
        const Color32 color =
            ToColor32({start.r * fading.r, start.g * fading.g, start.b * fading.b, start.a * fading.a});
        const auto corner = [&](float x, float y) {
            return CanvasVertex{
                .position = center + right * x + up * y, .color = color, .uv0 = {(x + 1) / 2, (y + 1) / 2}, .uv1 = {}};
        };
        stream.AddQuad({corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)});
    }
}

// White, fading towards the edge.
const Texture& SoftDot() {
    // Made at the first call and kept in the process state, so the returned reference outlasts the
    // frame that asked for it.
    Ref<Texture>& dot = ProcessState<Ref<Texture>>();
    if (dot) return *dot;
    constexpr int c_size = 32;
    dot = Texture::New(c_size, c_size);
    std::vector<Color32> pixels;
    for (int i = 0; i < c_size * c_size; ++i) {
        // Maps pixel middles to the range from -1 to 1; the first column lies at 0.5 / 32 * 2 - 1
        // = -0.96875. The corners are farther than 1 from the middle and are clamped to 0 below.
        const Vec2 place{(i % c_size + 0.5f) / c_size * 2 - 1, (i / c_size + 0.5f) / c_size * 2 - 1};
        const float inside = std::clamp(1 - Length(place), 0.0f, 1.0f);
        // A smooth step without a visible rim: 0.5 gives 0.25 * 2 = 0.5, and the slope is flat at
        // both 0 and 1.
        pixels.push_back(ToColor32({1, 1, 1, inside * inside * (3 - 2 * inside)}));
    }
    dot->SetPixels(std::move(pixels));
    return *dot;
}

// --- What one camera sees

// What equal models have in common.
auto LookOf(const DrawnMesh& mesh) {
    // Serves MoveInto both as sorting key and as test for merging, so the two can't disagree.
    // Merged models share one DrawnMesh and differ in placement alone; a new property that may
    // vary between them belongs in here, or the first one's value would hold for the whole group.
    return std::tuple(mesh.material, mesh.model, mesh.part, mesh.values, mesh.castsShadow, mesh.receivesShadow,
                      mesh.mirrored, mesh.inView);
}

// Wide and flat, like the ground: drawn last, much of it is hidden already.
bool LiesUnderMuch(const DrawnMesh& mesh) {
    // Uses the mesh's own extents, before placement. Extents of (50, 0.5, 50) qualify, as 50
    // exceeds max(10, 10); with a height of 4 the limit is 80 and they don't.
    const Vec3 half = mesh.bounds.extents;
    return std::min(half.x, half.z) > std::max(10.0f, 20 * half.y);
}

bool IsMirrored(const Matrix4& placement) {
    const auto row = [&](int i) { return Vec3{placement.m[i][0], placement.m[i][1], placement.m[i][2]}; };
    // The sign of the determinant. A scale of (-1, 1, 1) gives -1 and reverses the winding of
    // triangles; two negative axes cancel out, being no more than a rotation.
    return Dot(row(0), Cross(row(1), row(2))) < 0;
}

// Whether all of the box lies beyond one of the four sides of the picture.
bool IsOutOfView(const Bounds& box, const Matrix4& worldToClip) {
    const auto& m = worldToClip.m;
    for (int side = 0; side < 4; ++side) {
        // The four sides are w - x, w + x, w - y and w + y, each at least 0 inside the picture:
        // side / 2 picks the row and the lowest bit the sign.
        const auto plane = [&](int i) { return m[3][i] + (side & 1 ? m[side / 2][i] : -m[side / 2][i]); };
        const Vec3 inwards{plane(0), plane(1), plane(2)};
        // Highest of a vector and its negative is its absolute value, so this is how far the box
        // extends towards the inside. If even that point lies outside, the whole box does. A box
        // past a corner may still pass as visible, which merely costs a draw.
        const float reach = Dot(Highest(inwards, -inwards), box.extents);
        if (Dot(inwards, box.center) + plane(3) + reach < 0) return true;
    }
    return false;
}

std::vector<CameraHooks*> HooksBeside(const Camera& camera) {
    std::vector<CameraHooks*> all;
    for (Component* const component : camera.sceneObject().Components()) {
        auto* const hooks = dynamic_cast<CameraHooks*>(component);
        if (hooks && component->IsActiveAndEnabled()) all.push_back(hooks);
    }
    return all;
}

// Collects for one camera: Add fills the two lists, then MoveInto empties their meshes into the
// view, so both run once, in that order. The streams belong to the caller because the finished
// meshes point at them after this object is gone.
class CameraDrawing {
public:
    CameraDrawing(const Camera& camera, std::deque<VertexStream>& streams)
        : m_camera(camera), m_eye(camera.transform()), m_worldToClip(camera.WorldToClip()), m_streams(streams) {}

    void Add(const Shown& shown) {
        for (const Renderer* model : shown.models) AddModel(*model);
        for (const FrameDraw& draw : DrawnThisFrame()) {
            if (!draw.mesh || !Sees(draw.layer)) continue;
            for (int part = 0; part < draw.mesh->PartCount(); ++part) {
                Place(ModelPart(*draw.mesh, part, draw.material.Get()), draw.placement, 0);
            }
        }
        for (const LineRenderer* line : shown.lines) {
            AddFacing(*line, line->SharedMaterial(), line->SortingOrder(), nullptr,
                      [&](VertexStream& stream) { AddLine(stream, *line, m_eye.Position()); });
        }
        for (const TrailRenderer* trail : shown.trails) {
            AddFacing(*trail, trail->SharedMaterial(), trail->SortingOrder(), nullptr,
                      [&](VertexStream& stream) { AddTrail(stream, *trail, m_eye.Position()); });
        }
        for (ParticleSystem* system : shown.particles) {
            const Material* const material = system->DrawnMaterial();
            AddFacing(*system, material, 0, StandInForParticles(material),
                      [&](VertexStream& stream) { AddParticles(stream, *system, m_eye); });
        }
    }

    // Nearer models hide the farther ones, so their order is free: equal ones stand together and are drawn at once.
    // Through the others one sees what is behind them, so that has to be there first.
    void MoveInto(DrawnView& view) {
        // The queue outranks the rest. Within it, grouping by shader and then by look brings equal
        // models side by side, which the merging below depends on, as it compares with the last
        // mesh alone.
        std::ranges::sort(m_solid, {}, [](const Placed& p) {
            return std::tuple(p.queue, LiesUnderMuch(p.mesh), p.shader, LookOf(p.mesh));
        });
        // The negated distance puts the farthest first, but the sorting order goes before it: a
        // model with order 1 at distance 50 is drawn after one with order 0 at distance 2. Ties
        // keep the order of adding.
        std::ranges::stable_sort(m_seeThrough, {},
                                 [](const Placed& p) { return std::tuple(p.queue, p.sortingOrder, -p.distance); });
        std::vector<DrawnMesh>& meshes = view.meshes;
        for (Placed& solid : m_solid) {
            const DrawnMesh& mesh = solid.mesh;
            const bool equal = !meshes.empty() && mesh.model && LookOf(mesh) == LookOf(meshes.back());
            if (!equal) meshes.push_back(std::move(solid.mesh));
            meshes.back().placements.push_back(solid.placement);
        }
        // Marks where the solid meshes end, so it has to be taken before anything else is
        // appended.
        view.solids = meshes.size();
        // The binary search works because the queue is the first sorting key. Queue 3000 goes
        // below the camera's canvases, 5000 and up above them.
        const auto overlay = std::ranges::lower_bound(m_seeThrough, c_overCanvasQueue, {}, &Placed::queue);
        const auto append = [&](Placed& placed) {
            meshes.push_back(std::move(placed.mesh));
            meshes.back().placements.push_back(placed.placement);
        };
        std::for_each(m_seeThrough.begin(), overlay, append);
        AddCanvases(&m_camera, meshes);
        std::for_each(overlay, m_seeThrough.end(), append);
    }

private:
    static constexpr int c_overCanvasQueue = 5000;  // from here on, over the camera's canvases

    struct Placed {
        DrawnMesh mesh;
        Matrix4 placement;
        int queue;
        int sortingOrder;
        float distance;
        std::uint64_t shader = 0;
    };

    struct KnownMesh {
        std::uint64_t version;
        Bounds bounds;
    };

    // Remembers version and bounds per mesh for this camera, so a mesh used by many models is read
    // through once. A StillMesh skips the checksum and has the fixed version 1, which doesn't
    // reveal changes to its lists.
    const KnownMesh& Know(const Mesh& mesh) {
        const auto [known, isNew] = m_known.try_emplace(&mesh);
        if (!isNew) return known->second;
        if (const auto* const still = dynamic_cast<const StillMesh*>(&mesh)) {
            return known->second = {1, still->StillBounds()};
        }
        return known->second = {VersionOf(mesh), mesh.GetBounds()};
    }

    bool Sees(int layer) const { return m_camera.layers & LayerMask(layer); }

    static DrawnMesh ModelPart(const Mesh& model, int part, const Material* material) {
        DrawnMesh mesh;
        mesh.model = &model;
        mesh.part = part;
        mesh.material = material;
        return mesh;
    }

    void AddModel(const Renderer& renderer) {
        const Mesh* const mesh = Sees(renderer.sceneObject().Layer()) ? MeshOf(renderer) : nullptr;
        if (!mesh) return;
        const Matrix4 placement = renderer.transform().LocalToWorld();
        if (placement.Point({1, 1, 1}) == placement.Point({})) return;  // hidden by a scale of 0
        const std::vector<Ref<Material>> materials = renderer.DrawnMaterials();
        const int last = static_cast<int>(materials.size()) - 1;
        for (int part = 0; part < mesh->PartCount(); ++part) {
            // Parts beyond the list share the last material: two materials on four parts are used
            // as 0, 1, 1, 1. An empty list gives null.
            const Material* const material =
                last < 0 ? nullptr : materials[static_cast<std::size_t>(std::min(part, last))].Get();
            DrawnMesh drawn = ModelPart(*mesh, part, material);
            if (!renderer.Values().IsEmpty()) drawn.values = &renderer.Values();
            drawn.castsShadow = renderer.CastsShadows();
            drawn.receivesShadow = renderer.ReceivesShadows();
            Place(std::move(drawn), placement, renderer.SortingOrder());
        }
    }

    template <class Build>
    void AddFacing(const Component& component, const Material* material, int sortingOrder, const Texture* texture,
                   const Build& build) {
        if (!Sees(component.sceneObject().Layer())) return;
        // A deque leaves its elements in place when it grows at the end, so the addresses stored
        // in earlier meshes stay valid. A stream that stays empty remains in it but gets no mesh.
        VertexStream& stream = m_streams.emplace_back();
        build(stream);
        if (stream.Indices().empty()) return;
        DrawnMesh drawn;
        drawn.graphic = &stream;
        drawn.owner = component.InstanceId();
        // The vertices are rebuilt for each camera and frame, so they take a new number instead of
        // a checksum.
        drawn.version = NextVersion();
        drawn.material = material;
        drawn.texture = texture;
        const Vec3 place = component.transform().Position();
        // The default placement suffices, as the vertices are already in world space.
        m_seeThrough.push_back({std::move(drawn), {}, QueueOf(material, true), sortingOrder, DistanceTo(place)});
    }

    // Needs a mesh with a model. Completes what depends on mesh, shader and placement, then picks
    // the list. Models out of view are marked, not dropped.
    void Place(DrawnMesh mesh, const Matrix4& placement, int sortingOrder) {
        mesh.owner = mesh.model->InstanceId();
        const KnownMesh& known = Know(*mesh.model);
        mesh.version = known.version;
        mesh.bounds = known.bounds;
        mesh.mirrored = IsMirrored(placement);
        const ShaderSource& shader = ShaderOf(mesh.material, false);
        // Such a shader may carry vertices outside the mesh's box, so the box can't prove that the
        // model is out of view.
        const bool movesVertices = !shader.vertexText.empty();
        mesh.inView = movesVertices || !IsOutOfView(Transformed(mesh.bounds, placement), m_worldToClip);
        const bool seeThrough = IsSeeThrough(shader, mesh.material, mesh.values);
        const int queue = QueueOf(mesh.material, seeThrough);
        mesh.castsShadow &= !seeThrough;
        std::vector<Placed>& list = seeThrough ? m_seeThrough : m_solid;
        list.push_back({std::move(mesh), placement, queue, sortingOrder, DistanceTo(placement.Point({})), shader.id});
    }

    // A see-through material that names no queue of its own joins the others that are.
    static int QueueOf(const Material* material, bool seeThrough) {
        // See-through at 2000 or without a material becomes 3000, while 2450 stays as it is; solid
        // ones keep their number.
        const int queue = material ? material->RenderQueue() : 0;
        return seeThrough && queue <= 2000 ? 3000 : queue;
    }

    static std::uint64_t NextVersion() {
        struct Versions {
            std::uint64_t last = 0;
        };
        return ++ProcessState<Versions>().last;
    }

    // Depth along the line of sight, not the straight distance: a point 3 to the right and 4 ahead
    // counts as 4. Behind the camera it is negative.
    float DistanceTo(Vec3 point) const { return Dot(point - m_eye.Position(), m_eye.Forward()); }

    const Camera& m_camera;
    const Transform& m_eye;
    Matrix4 m_worldToClip;
    std::deque<VertexStream>& m_streams;
    std::vector<Placed> m_solid;
    std::vector<Placed> m_seeThrough;
    std::unordered_map<const Mesh*, KnownMesh> m_known;
};

}  // namespace

// Searches the scene once and sorts its finds anew for each camera. The views follow the order of
// the cameras; the one for canvases without a camera comes last, has no camera set and is added
// only if it holds something.
FrameViews::FrameViews() {
    const Shown shown = FindShown();
    const Light* const sun = SunAmong(shown.lights);
    for (const Camera* camera : shown.cameras) {
        CameraDrawing drawing(*camera, m_streams);
        drawing.Add(shown);
        DrawnView& view = m_views.emplace_back();
        view.camera = camera;
        view.sun = sun;
        view.hooks = HooksBeside(*camera);
        drawing.MoveInto(view);
    }
    DrawnView screen;
    AddCanvases(nullptr, screen.meshes);
    if (!screen.meshes.empty()) m_views.push_back(std::move(screen));
}

const Texture* StandInForParticles(const Material* material) {
    return material && material->MainTexture() ? nullptr : &SoftDot();
}

void DrawFrame() {
    // Has to live through Draw, since the views point into its streams. EndFrame follows the
    // drawing, so that this frame's calls are in the count it closes.
    const FrameViews frame;
    FrameRenderer::Current().Draw(frame.Views());
    DrawCalls::EndFrame();
}

}  // namespace engine
