/*
 * Turns the canvases of one camera into a flat list of meshes in drawing order, and holds the
 * renderer that draws such lists. AddCanvases makes a short-lived CanvasDrawing for each canvas
 * that fits, which walks the canvas's graphics once. The walk carries a stack of open shape masks:
 * a maskable graphic first ends those that don't surround it, then adds its own meshes. The list
 * points into the graphics instead of copying their meshes, so these must not be rebuilt before it
 * is drawn.
 */
#include "engine/canvas/frame_renderer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/process_state.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/mask.h"

namespace engine {
namespace {

class DrawsNothing final : public FrameRenderer {
    void Draw(std::span<const DrawnView>) override {}
};

std::unique_ptr<FrameRenderer>& TheRenderer() {
    return ProcessState<std::unique_ptr<FrameRenderer>>();
}

// The meshes of one canvas. Shape masks begin before what they cut and end after it.
class CanvasDrawing {
public:
    CanvasDrawing(const Canvas& canvas, std::vector<DrawnMesh>& meshes)
        : m_canvas(canvas),
          m_root(canvas.RootCanvas()),
          m_rootToWorld(m_root.LocalToWorld()),
          m_worldToRoot(m_rootToWorld.Inverse()),
          m_pixelPerfect(canvas.IsPixelPerfect()),
          m_comingNext(NextScreenOf(canvas)),
          m_meshes(meshes) {}

    // Masks still open after the last graphic are ended here, so that none reaches into the next
    // canvas.
    void AddAll() {
        m_meshes.reserve(m_meshes.size() + m_canvas.Graphics().size());
        for (const Ref<Graphic>& graphic : m_canvas.Graphics()) {
            if (graphic) Add(*graphic);
        }
        while (!m_masks.empty()) EndMask();
    }

private:
    void Add(const Graphic& graphic) {
        if (graphic.IsMaskable()) EndMasksBefore(graphic);
        const bool isMask = graphic.OwnMask() != nullptr;
        if (isMask) {
            // Added before the push, so that its depth counts only the masks around it, not
            // itself.
            AddMesh(graphic, DrawnMesh::MaskStep::Begin);
            m_masks.push_back(&graphic);
        }
        // A mask that hides its own graphic, or is culled below, has begun all the same and cuts
        // what follows.
        if (isMask && !graphic.OwnMask()->ShowsGraphic()) return;
        if (graphic.GroupAlpha() == 0 || graphic.IsCulled(m_worldToRoot, m_comingNext)) return;
        if (!graphic.Mesh().Indices().empty()) AddMesh(graphic, DrawnMesh::MaskStep::None);
        AddInsets(graphic);
    }

    // How far beyond a list's edge things are added, too: so they are ready when they are scrolled into view. They cost
    // next to nothing but in perspective, where they would be drawn.
    static Vec2 NextScreenOf(const Canvas& canvas) {
        // The margin is one root canvas on every side: at 1920 by 1080, a list's clip from 0 to
        // 1920 lets through what lies between -1920 and 3840.
        if (canvas.EventCamera() && !canvas.EventCamera()->orthographic) return {};
        const Rect screen = canvas.RootCanvas().rectTransform().GetRect();
        return {screen.width, screen.height};
    }

    bool IsOpen(const ShapeMask& mask) const {
        return std::ranges::any_of(m_masks, [&](const Graphic* open) { return open->OwnMask() == &mask; });
    }

    // Finds the nearest mask around the graphic that is really open, then ends everything inside
    // it. With A and B open and a graphic that only A surrounds, B ends and A stays; with none
    // around, both end.
    void EndMasksBefore(const Graphic& graphic) {
        const ShapeMask* around = graphic.MaskAround();
        // A mask whose own graphic is switched off cuts nothing; those around it still do.
        while (around && !IsOpen(*around)) {
            const Graphic* const shape = around->GetComponent<Graphic>();
            around = shape ? shape->MaskAround() : nullptr;
        }
        while (!m_masks.empty() && m_masks.back()->OwnMask() != around) EndMask();
    }

    void EndMask() {
        const Graphic& mask = *m_masks.back();
        // Popped first, so that End gets the same depth as its Begin.
        m_masks.pop_back();
        AddMesh(mask, DrawnMesh::MaskStep::End);
    }

    // The reference points into the growing list: it holds only until the next mesh is added.
    DrawnMesh& AddMesh(const Graphic& graphic, DrawnMesh::MaskStep step) {
        DrawnMesh& mesh = m_meshes.emplace_back();
        mesh.graphic = &graphic.Mesh();
        mesh.owner = graphic.InstanceId();
        mesh.version = graphic.MeshVersion();
        mesh.material = graphic.RenderedMaterial();
        mesh.texture = graphic.MainTexture();
        mesh.alphaTexture = graphic.AlphaTexture();
        mesh.alpha = graphic.GroupAlpha();
        mesh.placements.push_back(PlacementOf(graphic));
        if (const Rect* const clip = graphic.ClipRect()) {
            mesh.clip = *clip;
            mesh.clipPlacement = m_rootToWorld;
        }
        mesh.maskDepth = graphic.IsMaskable() ? static_cast<int>(m_masks.size()) : 0;
        mesh.maskStep = step;
        return mesh;
    }

    void AddInsets(const Graphic& graphic) {
        int part = 0;
        for (const Graphic::Inset& inset : graphic.Insets()) {
            // Counted before the skip, so that an inset keeps its number whether or not those
            // before it have a texture.
            ++part;
            if (!inset.texture) continue;
            DrawnMesh& mesh = AddMesh(graphic, DrawnMesh::MaskStep::None);
            mesh.graphic = &inset.mesh;
            mesh.part = part;
            mesh.texture = inset.texture.Get();
            mesh.alphaTexture = nullptr;
            if (!inset.material) continue;
            // A picture within a grey text is grey, too.
            if (mesh.material->Has("_Saturation")) mesh.values = mesh.material;
            // Replaced last: the check above needs the graphic's own material.
            mesh.material = inset.material.Get();
        }
    }

    // On a canvas that snaps, the pivot lies on a whole pixel: see Graphic::DrawnRect.
    Matrix4 PlacementOf(const Graphic& graphic) const {
        Matrix4 placement = graphic.transform().LocalToWorld();
        if (!m_pixelPerfect) return placement;
        const Rect canvas = m_root.rectTransform().GetRect();
        const float pixels = m_root.ScaleFactor();
        const Vec3 pivot = m_worldToRoot.Point(placement.Point({}));
        // Rounds the distance from the canvas edge in pixels. With the edge at -400, 2 pixels to a
        // unit and a pivot at 10.3: 410.3 units are 820.6 pixels, rounded 821, which gives 10.5.
        const auto snap = [&](float at, float edge) { return std::round((at - edge) * pixels) / pixels + edge; };
        const Vec3 snapped = m_rootToWorld.Point({snap(pivot.x, canvas.x), snap(pivot.y, canvas.y), pivot.z});
        placement.m[0][3] = snapped.x;
        placement.m[1][3] = snapped.y;
        placement.m[2][3] = snapped.z;
        return placement;
    }

    const Canvas& m_canvas;
    const Canvas& m_root;
    Matrix4 m_rootToWorld, m_worldToRoot;
    bool m_pixelPerfect;
    Vec2 m_comingNext;
    std::vector<DrawnMesh>& m_meshes;
    std::vector<const Graphic*> m_masks;  // those that are open, the outermost first
};

}  // namespace

FrameRenderer& FrameRenderer::Current() {
    // Also fills the slot again after SetCurrent was given null.
    if (!TheRenderer()) TheRenderer() = std::make_unique<DrawsNothing>();
    return *TheRenderer();
}

// The renderer before it is destroyed here, so a reference from Current must not be kept across
// this call.
void FrameRenderer::SetCurrent(std::unique_ptr<FrameRenderer> renderer) {
    TheRenderer() = std::move(renderer);
}

void AddCanvases(const Camera* camera, std::vector<DrawnMesh>& meshes) {
    for (const Ref<Canvas>& canvas : Canvas::InDrawingOrder()) {
        // Null matches the canvases that have no event camera.
        if (canvas->EventCamera() == camera) CanvasDrawing(*canvas, meshes).AddAll();
    }
}

}  // namespace engine
