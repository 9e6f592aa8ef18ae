/*
 * Covers its area with one colour and leaves gaps where the given places can be seen. LeaveOpen
 * sets the places, and OnLateUpdate works out their openings each frame and asks for a new mesh
 * when they differ from those last drawn. BuildMesh records what it draws in m_drawn, which that
 * comparison depends on.
 */
#include "game/tutorial/ui/looks/dimmed_page.h"

#include <algorithm>

#include "engine/canvas/scroll_view.h"
#include "engine/objects/scene_object.h"

void DimmedPage::Describe(engine::TypeBuilder<DimmedPage>& type) {
    type.Class<engine::Graphic>("DimmedPage");
}

void DimmedPage::LeaveOpen(std::vector<engine::Ref<engine::RectTransform>> places) {
    m_places = std::move(places);
    MarkVertices();
}
void DimmedPage::OnLateUpdate() {
    if (Openings() != m_drawn) MarkVertices();
}

engine::Rect DimmedPage::InOwnSpace(const engine::RectTransform& place) const {
    // Two opposite corners are enough as long as the place isn't rotated against the page.
    const auto corners = place.WorldCorners();
    const engine::Vec3 lower = transform().InverseTransformPoint(corners[0]);
    const engine::Vec3 upper = transform().InverseTransformPoint(corners[2]);
    return {lower.x, lower.y, upper.x - lower.x, upper.y - lower.y};
}
std::vector<engine::Rect> DimmedPage::Openings() const {
    std::vector<engine::Rect> openings;
    for (const engine::Ref<engine::RectTransform>& place : m_places) {
        if (!place || !place->sceneObject().IsActiveInHierarchy()) continue;
        engine::Rect opening = InOwnSpace(*place);
        // What is scrolled out of its list is not seen.
        if (const auto* const list = place->sceneObject().GetComponentAbove<engine::ScrollView>()) {
            const engine::Rect seen = InOwnSpace(*engine::RectTransform::Of(list->sceneObject()));
            // Cuts the opening to the list's height. One from 50 to 150 in a list from 100 to 400
            // keeps 100 to 150; one from 0 to 80 ends up with a height of -20 and is dropped
            // below.
            const float top = std::min(opening.YMax(), seen.YMax());
            opening.y = std::max(opening.y, seen.y);
            opening.height = top - opening.y;
        }
        if (opening.height > 0) openings.push_back(opening);
    }
    return openings;
}

// In bands from one edge of an opening to the next: in each, the openings are gaps.
void DimmedPage::BuildMesh(engine::VertexStream& stream) {
    const engine::Rect page = rectTransform().GetRect();
    m_drawn = Openings();
    std::vector<engine::Rect> openings = m_drawn;
    // The sweep through each band goes from left to right and needs the openings in that order.
    std::ranges::sort(openings, {}, &engine::Rect::x);

    std::vector<float> edges{page.y, page.YMax()};
    for (const engine::Rect& opening : openings) {
        // Clamped, so an opening that sticks out above or below adds no band outside the page.
        edges.push_back(std::clamp(opening.y, page.y, page.YMax()));
        edges.push_back(std::clamp(opening.YMax(), page.y, page.YMax()));
    }
    std::ranges::sort(edges);
    for (std::size_t band = 1; band < edges.size(); ++band) {
        const float bottom = edges[band - 1], top = edges[band];
        if (bottom == top) continue;
        const auto dim = [&](float left, float right) {
            if (left < right) stream.AddQuad({left, bottom}, {right, top}, ToColor32(GetColor()), {}, {});
        };
        float left = page.x;
        for (const engine::Rect& opening : openings) {
            // Every opening's edges are band edges, so within the page it spans a band fully or
            // not at all.
            if (opening.y > bottom || opening.YMax() < top) continue;
            dim(left, opening.x);
            // The maximum keeps overlapping openings right: after one from 10 to 50, one from 20
            // to 30 draws nothing and left stays at 50.
            left = std::max(left, opening.XMax());
        }
        dim(left, page.XMax());
    }
}
