#pragma once

#include <memory>

#include "engine/canvas/canvas.h"
#include "engine/canvas/vertex_stream.h"
#include "engine/shown/material.h"

namespace engine {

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

    virtual Material* GetMaterial() const;  // the one that was set, or the default
    virtual void SetMaterial(Ref<Material> material);
    Material* RenderedMaterial() const;    // what it is drawn with, once the masks above had their say
    virtual Texture* MainTexture() const;  // plain white here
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
    std::uint64_t MeshVersion() const { return m_meshVersion; }

    // The clip call: the mask above changed, in units of the root canvas. Not valid: nothing clips it.
    virtual void SetClipRect(const Rect& rect, bool valid);
    const Rect* ClipRect() const { return m_clipped ? &m_clipRect : nullptr; }
    bool IsCulled() const { return m_culled; }  // wholly outside its masks, so not drawn
    void SetCulled(bool culled) { m_culled = culled; }
    Texture* AlphaTexture() const { return m_alphaTexture.Get(); }
    void SetAlphaTexture(Ref<Texture> texture) { m_alphaTexture = texture; }

    virtual void SetNativeSize() {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;
    void OnRectSizeChanged() override;
    void OnCanvasChanged() override;

protected:
    virtual void BuildMesh(VertexStream& stream);  // here: the rectangle in the colour
    virtual void UpdateMaterial();                 // hands the material to the renderer

private:
    Color m_color;
    Ref<Material> m_material;
    bool m_raycastTarget = true;
    bool m_maskable = true;

    VertexStream m_mesh;
    std::uint64_t m_meshVersion = 0;
    Ref<Material> m_renderedMaterial;
    Ref<Texture> m_alphaTexture;
    Rect m_clipRect;
    bool m_clipped = false;
    bool m_culled = false;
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
