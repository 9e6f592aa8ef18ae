#pragma once

#include <vector>

#include "engine/canvas/graphic.h"

// Makes the model beside it follow the rectangle masks and the canvas groups above. Draws nothing itself.
class UIRenderer : public engine::Graphic {
public:
    static void Describe(engine::TypeBuilder<UIRenderer>& type);

    std::vector<engine::Ref<engine::Material>> Materials() const;  // the renderer's own copies

    void MarkVertices() override {}
    void MarkMaterial() override {}
    void SetClipRect(const engine::Rect& clipRect, bool validRect) override;
    void OnEnabled() override;
    void OnCanvasGroupsChanged() override;

protected:
    void BuildMesh(engine::VertexStream& stream) override { stream.Clear(); }

private:
    void FollowGroups();
};
