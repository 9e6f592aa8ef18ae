#pragma once

#include <vector>

#include "engine/canvas/graphic.h"

// Dims its rectangle but for what a lesson speaks of, and follows that.
class DimmedPage : public engine::Graphic {
public:
    static void Describe(engine::TypeBuilder<DimmedPage>& type);

    void LeaveOpen(std::vector<engine::Ref<engine::RectTransform>> places);

    void OnLateUpdate() override;

protected:
    void BuildMesh(engine::VertexStream& stream) override;

private:
    std::vector<engine::Rect> Openings() const;
    engine::Rect InOwnSpace(const engine::RectTransform& place) const;

    std::vector<engine::Ref<engine::RectTransform>> m_places;
    std::vector<engine::Rect> m_drawn;
};
