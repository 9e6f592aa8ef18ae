#include "engine/canvas/graphic.h"

#include "engine/canvas/canvas_update.h"
#include "engine/shown/new_asset.h"

namespace engine {

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Class<CanvasComponent>("Graphic");
    type.Field("color", &Graphic::m_color);
    type.Field("material", &Graphic::m_material);
    type.Field("raycastTarget", &Graphic::m_raycastTarget);
    type.Field("maskable", &Graphic::m_maskable);
}

void Graphic::SetColor(Color color) {
    if (color == m_color) return;
    m_color = color;
    MarkVertices();
}

void Graphic::SetMaskable(bool maskable) {
    m_maskable = maskable;
}

Canvas* Graphic::GetCanvas() const {
    return Canvas::Above(sceneObject());
}

Rect Graphic::DrawnRect() const {
    return rectTransform().GetRect();
}

Material* Graphic::GetMaterial() const {
    return m_material.Get();
}

void Graphic::SetMaterial(Ref<Material> material) {
    if (material == m_material) return;
    m_material = material;
    MarkMaterial();
}

Material* Graphic::RenderedMaterial() const {
    return m_renderedMaterial.Get();
}

Texture* Graphic::MainTexture() const {
    return nullptr;
}

void Graphic::MarkLayout() {
    m_layoutMarked = true;
    CanvasUpdate::MarkLayout(sceneObject());
}

void Graphic::MarkVertices() {
    m_verticesMarked = true;
}

void Graphic::MarkMaterial() {
    m_materialMarked = true;
}

void Graphic::MarkAll() {
    MarkLayout();
    MarkVertices();
    MarkMaterial();
}

void Graphic::Rebuild() {}

void Graphic::SetClipRect(const Rect& rect, bool valid) {
    m_clipRect = rect;
    m_clipped = valid;
}

void Graphic::OnEnabled() {
    if (Canvas* const canvas = GetCanvas()) canvas->MarkOrder();
}

void Graphic::OnDisabled() {
    if (Canvas* const canvas = GetCanvas()) canvas->MarkOrder();
}

void Graphic::OnParentChanged() {}
void Graphic::OnRectSizeChanged() {}
void Graphic::OnCanvasChanged() {}

void Graphic::BuildMesh(VertexStream& /*stream*/) {}
void Graphic::UpdateMaterial() {}

void MeshModifier::Describe(TypeBuilder<MeshModifier>& type) {
    type.Class<CanvasComponent>("MeshModifier");
}

void MeshModifier::OnEnabled() {}
void MeshModifier::OnDisabled() {}

Graphic* MeshModifier::GetGraphic() const {
    return GetComponent<Graphic>();
}

}  // namespace engine
