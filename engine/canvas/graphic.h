#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/vertex_stream.h"
#include "engine/shown/materials/material.h"

namespace engine {

class ShapeMask;

// Something drawn on the canvas. What changed since it was last built is marked, so that only that is built again, once
// a frame. Writes that change nothing mark nothing.
class Graphic : public CanvasComponent {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    Color GetColor() const { return m_color; }
    void SetColor(Color color);
    bool IsRaycastTarget() const { return m_raycastTarget; }
    void SetRaycastTarget(bool target) { m_raycastTarget = target; }
    bool IsMaskable() const { return m_maskable; }
    void SetMaskable(bool maskable);

    Canvas* GetCanvas() const;  // the nearest above, or none
    Rect DrawnRect() const;     // its rectangle, snapped to whole pixels where the canvas asks for that
    Rect ScreenRect() const;    // what it covers of the screen, in pixels from the bottom left

    virtual Material* GetMaterial() const;  // the one that was set, or the standard one
    virtual void SetMaterial(Ref<Material> material);
    Material& OwnMaterial();  // a copy of it that ends with the graphic, or when another one is set
    Material* RenderedMaterial() const { return GetMaterial(); }  // masks leave it as it is
    virtual Texture* MainTexture() const;                         // plain white here
    static Material& DefaultMaterial();
    static Texture& WhiteTexture();

    void MarkLayout();
    virtual void MarkVertices();
    virtual void MarkMaterial();
    void MarkAll();
    bool IsLayoutMarked() const { return m_layoutMarked; }
    bool AreVerticesMarked() const { return m_verticesMarked; }
    bool IsMaterialMarked() const { return m_materialMarked; }
    void ClearMarks() { m_layoutMarked = m_verticesMarked = m_materialMarked = false; }

    void Rebuild();  // builds what is marked; CanvasUpdate calls it
    // As built last, after the mesh modifiers. The version changes with it.
    const VertexStream& Mesh() const { return m_mesh; }
    // What it shows from other textures, over the mesh: pictures within a text.
    struct Inset {
        Ref<Texture> texture;
        Ref<Material> material;  // none: the graphic's
        VertexStream mesh;
    };
    const std::vector<Inset>& Insets() const { return m_insets; }
    std::uint64_t MeshVersion() const { return m_meshVersion; }

    // The clip call: the mask above changed, in units of the root canvas. Not valid: nothing clips it.
    virtual void SetClipRect(const Rect& rect, bool valid);
    const Rect* ClipRect() const { return m_clipped ? &m_clipRect : nullptr; }
    bool IsCulled() const;  // wholly outside its masks, so not drawn
    // The same for who asks many of one root canvas, and has the way from the world into it. What lies within `around`
    // of its masks counts as inside.
    bool IsCulled(const Matrix4& worldToCanvas, Vec2 around = {}) const;
    ShapeMask* MaskAround() const { return m_shapeMask.Get(); }  // the nearest that cuts it, or none
    ShapeMask* OwnMask() const { return m_ownMask.Get(); }       // that it is the shape of, or none
    void MarkMasks();                                            // others are around it now
    float GroupAlpha() const;                                    // of the canvas groups above
    Texture* AlphaTexture() const { return m_alphaTexture.Get(); }
    void SetAlphaTexture(Ref<Texture> texture) { m_alphaTexture = texture; }

    virtual void SetNativeSize() {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;
    void OnRectSizeChanged() override;
    void OnCanvasChanged() override;
    void OnCanvasGroupsChanged() override;

protected:
    virtual void BuildMesh(VertexStream& stream);                           // here: the rectangle in the colour
    VertexStream& InsetFor(Texture& texture, Ref<Material> material = {});  // for BuildMesh
    void BeginInsetLayer() { m_firstOpenInset = m_insets.size(); }  // what is added now lies over the insets so far
    virtual void UpdateMaterial();                                  // hands the material to the renderer
    virtual Material& StandardMaterial() const { return DefaultMaterial(); }

private:
    void Mark(bool& mark);
    void UpdateMasks();
    void UpdateMesh();

    Color m_color;
    Ref<Material> m_material;
    std::unique_ptr<Material> m_ownMaterial;
    bool m_raycastTarget = true;
    bool m_maskable = true;

    VertexStream m_mesh;
    std::vector<Inset> m_insets;
    std::size_t m_firstOpenInset = 0;
    Rect m_meshBounds;
    std::uint64_t m_meshVersion = 0;
    Ref<Texture> m_alphaTexture;
    Ref<ShapeMask> m_shapeMask;
    Ref<ShapeMask> m_ownMask;
    Rect m_clipRect;
    bool m_clipped = false;
    mutable std::optional<float> m_groupAlpha;
    bool m_masksMarked = false;
    bool m_layoutMarked = false;
    bool m_verticesMarked = false;
    bool m_materialMarked = false;
};

// Changes the mesh of the graphic on the same object after it was built and before it is drawn, in component order.
class MeshModifier : public CanvasComponent {
public:
    static void Describe(TypeBuilder<MeshModifier>& type);
    virtual void ModifyMesh(VertexStream& stream) = 0;

    void OnEnabled() override;  // both mark the graphic's vertices
    void OnDisabled() override;

protected:
    Graphic* GetGraphic() const;
};

}  // namespace engine
