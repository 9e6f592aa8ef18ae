/*
 * Keeps what one graphic shows up to date with as little work as possible. Setters and notices
 * only mark what changed; the first mark puts the graphic into the queue of CanvasUpdate, and
 * Rebuild later builds masks, material and mesh, in that order. The mesh passes from BuildMesh
 * through the modifiers on the same object before its bounds are taken, and culling then compares
 * those bounds with the clip rectangle. Colour is part of the mesh, while group alpha and clip are
 * read anew at each drawing and need no rebuild.
 */
#include "engine/canvas/graphic.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/base/work_done.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/mask.h"

namespace engine {
namespace {

struct Defaults {
    Ref<Material> material;
    Ref<Texture> white;
};

// Depth is ignored. No vertices give an empty rectangle at the origin.
Rect BoundsOf(const std::vector<CanvasVertex>& vertices) {
    if (vertices.empty()) return {};
    Vec3 low = vertices.front().position, high = low;
    for (const CanvasVertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y), 0};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y), 0};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Sharing only an edge is not enough: 0 to 10 and 10 to 20 don't touch.
bool RectsTouch(const Rect& a, const Rect& b) {
    return a.x < b.XMax() && b.x < a.XMax() && a.y < b.YMax() && b.y < a.YMax();
}

}  // namespace

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Class<CanvasComponent>("Graphic");
    type.Field("color", &Graphic::m_color);
    type.Field("material", &Graphic::m_material);
    type.Field("raycastTarget", &Graphic::m_raycastTarget);
    type.Field("maskable", &Graphic::m_maskable);
    type.Member("color", &Graphic::GetColor, &Graphic::SetColor);
    type.Member("material", &Graphic::GetMaterial, &Graphic::SetMaterial);
    type.Member("maskable", &Graphic::IsMaskable, &Graphic::SetMaskable);
}

// The colour is written into the vertices, so a new one costs a new mesh.
void Graphic::SetColor(Color color) {
    if (color == m_color) return;
    m_color = color;
    MarkVertices();
}

void Graphic::SetMaskable(bool maskable) {
    if (maskable == m_maskable) return;
    m_maskable = maskable;
    MarkMasks();
}

Canvas* Graphic::GetCanvas() const {
    return Canvas::Above(sceneObject());
}

Rect Graphic::ScreenRect() const {
    const Canvas* const canvas = GetCanvas();
    const Camera* const camera = canvas ? canvas->EventCamera() : nullptr;
    // Without a camera, world units are taken as screen pixels.
    const auto onScreen = [camera](Vec3 world) { return camera ? camera->WorldToScreen(world) : world; };
    const std::array<Vec3, 4> corners = rectTransform().WorldCorners();
    const Vec3 low = onScreen(corners[0]), high = onScreen(corners[2]);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Its sides are whole pixels from the pivot, which itself is put on one when it is drawn.
Rect Graphic::DrawnRect() const {
    const Rect rect = rectTransform().GetRect();
    const Canvas* const canvas = GetCanvas();
    if (!canvas || !canvas->IsPixelPerfect()) return rect;
    const Vec3 own = transform().LossyScale(), root = canvas->RootCanvas().transform().LossyScale();
    // Pixels per unit of this graphic: its scale relative to the root canvas, times the canvas's
    // scale factor.
    const Vec2 pixels{own.x / root.x * canvas->ScaleFactor(), own.y / root.y * canvas->ScaleFactor()};
    // A scale of zero, or one that is infinite or not a number, would spoil the division in snap;
    // the rectangle then stays unsnapped.
    if (!std::isnormal(pixels.x) || !std::isnormal(pixels.y)) return rect;
    const auto snap = [](float value, float scale) { return std::round(value * scale) / scale; };
    // Both sides are rounded and the size follows from them. At 2 pixels to a unit, sides at 3.3
    // and 13.4 become 3.5 and 13.5, so the width is 10.
    const float x = snap(rect.x, pixels.x), y = snap(rect.y, pixels.y);
    return {x, y, snap(rect.XMax(), pixels.x) - x, snap(rect.YMax(), pixels.y) - y};
}

// --- How it looks

Material* Graphic::GetMaterial() const {
    if (m_ownMaterial) return m_ownMaterial.get();
    return m_material ? m_material.Get() : &StandardMaterial();
}

void Graphic::SetMaterial(Ref<Material> material) {
    // Compared with the own copy while there is one: setting the material it was copied from drops
    // the copy, and setting the copy itself does nothing, so it isn't destroyed while in use.
    if (material == (m_ownMaterial ? m_ownMaterial.get() : m_material.Get())) return;
    m_material = material;
    m_ownMaterial.reset();
    MarkMaterial();
}

// Copies once and returns the same copy from then on, until SetMaterial drops it. A reference to
// it must not outlive that.
Material& Graphic::OwnMaterial() {
    if (m_ownMaterial) return *m_ownMaterial;
    m_ownMaterial = GetMaterial()->Copy();
    MarkMaterial();
    return *m_ownMaterial;
}

Texture* Graphic::MainTexture() const {
    return &WhiteTexture();
}

Material& Graphic::DefaultMaterial() {
    Ref<Material>& material = ProcessState<Defaults>().material;
    if (!material) material = &Material::New("Canvas");
    return *material;
}

Texture& Graphic::WhiteTexture() {
    Ref<Texture>& white = ProcessState<Defaults>().white;
    if (!white) white = &Texture::New(1, 1);
    return *white;
}

// Looked up once and kept until the graphic is enabled, gets another parent or hears that the
// groups changed.
float Graphic::GroupAlpha() const {
    if (!m_groupAlpha) m_groupAlpha = CanvasGroup::Over(sceneObject()).alpha;
    return *m_groupAlpha;
}

// --- Marks

void Graphic::Mark(bool& mark) {
    // Read before the mark is set, as the mark is one of these four. Any of them being set stands
    // for a place in the queue, so a mark left behind outside the queue would keep the graphic
    // from ever being queued again.
    const bool isQueued = m_layoutMarked || m_verticesMarked || m_materialMarked || m_masksMarked;
    mark = true;
    if (!isQueued) CanvasUpdate::MarkGraphic(*this);
}

// Two things are told: the graphic's own queue, and the layout of its object, which is worked out
// elsewhere.
void Graphic::MarkLayout() {
    Mark(m_layoutMarked);
    CanvasUpdate::MarkLayout(sceneObject());
}

void Graphic::MarkVertices() {
    Mark(m_verticesMarked);
}

void Graphic::MarkMaterial() {
    Mark(m_materialMarked);
}

void Graphic::MarkMasks() {
    Mark(m_masksMarked);
}

void Graphic::MarkAll() {
    MarkLayout();
    MarkVertices();
    MarkMaterial();
}

// --- What is marked is built

void Graphic::Rebuild() {
    m_layoutMarked = false;
    if (std::exchange(m_masksMarked, false)) UpdateMasks();
    if (std::exchange(m_materialMarked, false)) UpdateMaterial();
    if (std::exchange(m_verticesMarked, false)) UpdateMesh();
}

void Graphic::UpdateMesh() {
    ++WorkDone::SoFar().meshes;
    ++m_meshVersion;  // first: a mesh that fails half-way is another one, too
    m_mesh.Clear();
    m_insets.clear();
    m_firstOpenInset = 0;
    BuildMesh(m_mesh);
    for (MeshModifier* modifier : sceneObject().GetComponents<MeshModifier>()) {
        if (modifier->IsActiveAndEnabled()) modifier->ModifyMesh(m_mesh);
    }
    // Taken after the modifiers, which may move vertices outwards. Insets don't pass through the
    // modifiers but count here: a mesh from 0 to 10 with an inset from 8 to 14 is 14 wide.
    m_meshBounds = BoundsOf(m_mesh.Vertices());
    for (const Inset& inset : m_insets) {
        const Rect own = BoundsOf(inset.mesh.Vertices()), all = m_meshBounds;
        const Vec2 low{std::min(own.x, all.x), std::min(own.y, all.y)};
        m_meshBounds = {low.x, low.y, std::max(own.XMax(), all.XMax()) - low.x,
                        std::max(own.YMax(), all.YMax()) - low.y};
    }
}

void Graphic::BuildMesh(VertexStream& stream) {
    const Rect rect = DrawnRect();
    stream.AddQuad({rect.x, rect.y}, {rect.XMax(), rect.YMax()}, ToColor32(m_color), {0, 0}, {1, 1});
}

// Looks only in the layer that is open now: an inset of an earlier one would put the new quads
// under what lies between. For a known texture the material of the first call stays. The reference
// holds until the next inset is added.
VertexStream& Graphic::InsetFor(Texture& texture, Ref<Material> material) {
    const auto known = std::find_if(m_insets.begin() + static_cast<std::ptrdiff_t>(m_firstOpenInset), m_insets.end(),
                                    [&](const Inset& inset) { return inset.texture == &texture; });
    return known != m_insets.end() ? known->mesh : m_insets.emplace_back(Inset{texture, material, {}}).mesh;
}

// Nothing to hand over here, since drawing asks for the material itself; subclasses add what
// depends on theirs.
void Graphic::UpdateMaterial() {}

// --- Masks

void Graphic::UpdateMasks() {
    ShapeMask* const own = GetComponent<ShapeMask>();
    // Of several graphics on one object, only the one that GetComponent finds is the mask's shape.
    m_ownMask = own && own->IsActiveAndEnabled() && own->GetComponent<Graphic>() == this ? own : nullptr;
    m_shapeMask = m_maskable ? ShapeMask::Around(*this) : nullptr;
    if (const RectMask* const mask = m_maskable ? RectMask::Over(sceneObject()) : nullptr) {
        SetClipRect(mask->CanvasRect(), true);
    } else if (m_clipped) {
        SetClipRect({}, false);
    }
}

void Graphic::SetClipRect(const Rect& rect, bool valid) {
    m_clipRect = rect;
    m_clipped = valid;
}

bool Graphic::IsCulled() const {
    const Canvas* const canvas = m_clipped ? GetCanvas() : nullptr;
    return canvas && IsCulled(canvas->RootCanvas().LocalToWorld().Inverse());
}

bool Graphic::IsCulled(const Matrix4& worldToCanvas, Vec2 around) const {
    if (!m_clipped) return false;
    // Grown on both sides: 100 wide with 50 around becomes 200.
    const Rect near{m_clipRect.x - around.x, m_clipRect.y - around.y, m_clipRect.width + 2 * around.x,
                    m_clipRect.height + 2 * around.y};
    // The bounds go from the graphic's space through the world into the root canvas, where the
    // clip rectangle lies.
    return !RectsTouch(BoundsIn(worldToCanvas * transform().LocalToWorld(), m_meshBounds), near);
}

// --- Notices

void Graphic::OnEnabled() {
    if (Canvas* const canvas = GetCanvas()) canvas->MarkOrder();
    m_groupAlpha.reset();
    ClearMarks();  // what was marked while it was inactive has left the queue
    // ClearMarks leaves this one out, yet by itself it would make Mark believe that the graphic is
    // queued.
    m_masksMarked = false;
    MarkMasks();
    MarkAll();
}

void Graphic::OnDisabled() {
    if (Canvas* const canvas = GetCanvas()) canvas->MarkOrder();
    // Only the layout is marked: the graphic itself has nothing to build while it is off.
    CanvasUpdate::MarkLayout(sceneObject());
}

void Graphic::OnParentChanged() {
    m_groupAlpha.reset();
    // Enabling marks everything anyway, so an inactive graphic only forgets its alpha.
    if (!IsActiveAndEnabled()) return;
    MarkMasks();
    MarkAll();
}

void Graphic::OnRectSizeChanged() {
    MarkVertices();
}

void Graphic::OnCanvasChanged() {
    MarkMasks();
    MarkAll();
}

void Graphic::OnCanvasGroupsChanged() {
    m_groupAlpha.reset();
}

// --- Mesh modifiers

void MeshModifier::Describe(TypeBuilder<MeshModifier>& type) {
    type.Class<CanvasComponent>("MeshModifier");
}

// The mesh is built from nothing each time, so switching a modifier on or off never applies it
// twice or leaves traces of it.
void MeshModifier::OnEnabled() {
    if (Graphic* const graphic = GetGraphic()) graphic->MarkVertices();
}

void MeshModifier::OnDisabled() {
    if (Graphic* const graphic = GetGraphic()) graphic->MarkVertices();
}

Graphic* MeshModifier::GetGraphic() const {
    return GetComponent<Graphic>();
}

}  // namespace engine
