/*
 * Draws a window around a target and masks what lies around it, up to its own rectangle or the
 * screen. The target is a rectangle on a canvas without a camera, or a transform seen through a
 * world camera; the setters store it and Init settles the mode. OnLateUpdate compares the target
 * with m_tracked and marks the vertices when something changed. BuildMesh then places the window
 * in local space and adds the sprite's frame and up to four masks.
 */
#include "game/tutorial/ui/looks/spotlighter.h"

#include <algorithm>

#include "engine/device/device.h"
#include "game/ui/tweens/tweener.h"

namespace {

bool AreAlike(engine::Vec3 a, engine::Vec3 b) {
    const engine::Vec3 difference = a - b;
    // Compares the squared length, which saves a root: 1e-10 stands for a distance of 0.00001.
    return Dot(difference, difference) < 1e-10f;
}
engine::Vec2 Flat(engine::Vec3 point) {
    return {point.x, point.y};
}

}  // namespace

const engine::EnumTable& EnumTableOf(UISpotlighter::BoundsType) {
    static constexpr engine::EnumMember members[] = {{"Rect", 0}, {"Canvas", 1}};
    static constexpr engine::EnumTable table{"UISpotlighter.BoundsType", members};
    return table;
}

void UISpotlighter::Describe(engine::TypeBuilder<UISpotlighter>& type) {
    type.Class<engine::Graphic>("UISpotlighter");
    ENGINE_FIELDS(m_targetRect, m_targetTransform, m_worldCamera, m_worldTrackingOffset, m_sprite, m_padding, m_extent);
}

// --- Its target

void UISpotlighter::SetTargetRect(engine::Ref<engine::RectTransform> target) {
    m_targetRect = target;
    m_mode = TargetMode::Overlay;
    m_targetTransform = nullptr;
    m_worldTrackingOffset = {};
    Init();
    MarkVertices();
}
void UISpotlighter::SetTargetWorld(engine::Ref<engine::Transform> target, engine::Ref<engine::Camera> worldCamera,
                                   engine::Vec3 worldTrackingOffset) {
    m_mode = TargetMode::World;
    m_targetRect = nullptr;
    m_targetTransform = target;
    m_worldCamera = worldCamera;
    m_worldTrackingOffset = worldTrackingOffset;
    Init();
    MarkVertices();
}
void UISpotlighter::SetTweenDelay(float delay) {
    // The delay belongs to a Tweener on the same object; without one the call does nothing.
    if (Tweener* const fade = GetComponent<Tweener>()) fade->SetDelay(delay);
}

void UISpotlighter::Init() {
    const bool hasWorldTarget = m_targetTransform && m_worldCamera;
    // Goes on only with exactly one kind of target. With both or neither, the mode stays as it
    // was.
    if (static_cast<bool>(m_targetRect) == hasWorldTarget) return;
    m_mode = m_targetRect ? TargetMode::Overlay : TargetMode::World;
    if (m_targetRect) {
        const engine::Canvas* const canvas = engine::Canvas::Above(m_targetRect->sceneObject());
        // A rectangle under a canvas with a camera is followed as a world target. SetTargetWorld
        // clears m_targetRect and calls Init again, which then finds no rectangle and does not
        // come back here.
        if (engine::Camera* const camera = canvas ? canvas->WorldCamera() : nullptr)
            return SetTargetWorld(m_targetRect.Get(), camera, {});
    }
    // Asks for one rebuild at the next late update, even if nothing has moved by then.
    if (GetCanvas() && !GetCanvas()->WorldCamera()) m_forceUpdatePos = true;
}

bool UISpotlighter::HasTarget() const {
    return m_mode == TargetMode::Overlay ? static_cast<bool>(m_targetRect) : m_targetTransform && m_worldCamera;
}
// Needs HasTarget to be true, as the target is used without a test. In overlay mode the scale
// field holds the size of the rectangle, so resizing counts as a move. The own scale is included
// because the window is kept in local space.
UISpotlighter::Tracked UISpotlighter::Track() const {
    const engine::Vec3 ownScale = transform().LossyScale();
    if (m_mode == TargetMode::Overlay) {
        const engine::Vec2 size = m_targetRect->SizeDelta();
        return {m_targetRect->Position(), {size.x, size.y, 0}, ownScale};
    }
    return {m_targetTransform->Position(), m_targetTransform->LossyScale(), ownScale, m_worldCamera->fieldOfView};
}
void UISpotlighter::OnLateUpdate() {
    if (!HasTarget()) return;
    const Tracked now = Track();
    const bool hasMoved = !AreAlike(now.position, m_tracked.position) || !AreAlike(now.scale, m_tracked.scale) ||
                          !AreAlike(now.ownScale, m_tracked.ownScale) || now.fieldOfView != m_tracked.fieldOfView;
    m_tracked = now;
    // The exchange stands first so that it always runs: a forced update is used up even when the
    // target has moved as well.
    if (std::exchange(m_forceUpdatePos, false) || hasMoved) MarkVertices();
}

// --- Its mesh

void UISpotlighter::SetSprite(engine::Ref<engine::Sprite> sprite) {
    m_sprite = sprite;
    MarkAll();
}
bool UISpotlighter::HasBorder() const {
    return m_sprite && m_sprite->Border() != engine::Edges{};
}
// Says how dense the sprite is against the canvas, with 100 for whichever is missing. A sprite of
// 200 on a canvas of 100 gives 2, and a border of 10 is then drawn 5 wide.
float UISpotlighter::PixelsPerUnit() const {
    return (m_sprite ? m_sprite->PixelsPerUnit() : 100) / (GetCanvas() ? GetCanvas()->ReferencePixelsPerUnit() : 100);
}
engine::Texture* UISpotlighter::MainTexture() const {
    return m_sprite ? m_sprite->GetTexture() : Graphic::MainTexture();
}

void UISpotlighter::PlaceWindow() {
    // Stored here too, so that the next late update compares with what the mesh was built from.
    m_tracked = Track();
    engine::Vec2 lower, upper;
    if (m_mode == TargetMode::Overlay) {
        const auto corners = m_targetRect->WorldCorners();
        lower = Flat(transform().InverseTransformPoint(corners[0]));
        upper = Flat(transform().InverseTransformPoint(corners[2]));
    } else {
        const engine::Vec3 seen = m_worldCamera->WorldToViewport(m_targetTransform->Position() + m_worldTrackingOffset);
        const engine::Rect canvas = engine::RectTransform::Of(GetCanvas()->sceneObject())->GetRect();
        // A world target is a point without size: at 0.5 of a canvas 800 wide it lies at 400, and
        // only the margin below opens the window.
        lower = upper = {seen.x * canvas.width, seen.y * canvas.height};
    }
    const engine::Edges border = m_sprite->Border();
    // Negative padding can use up the border but not turn the margin round: a border of 10 with
    // padding 5 gives 15, with padding -15 it gives 0.
    const engine::Vec2 margin{std::max(0.f, border.left + m_padding), std::max(0.f, border.bottom + m_padding)};
    m_windowBLInLocal = lower - margin;
    m_windowTRInLocal = upper + margin;
}

void UISpotlighter::BuildMesh(engine::VertexStream& stream) {
    // PlaceWindow uses the sprite, the target and the canvas untested, so without one of them the
    // plain graphic is drawn instead.
    if (!m_sprite || !HasTarget() || !GetCanvas()) return Graphic::BuildMesh(stream);
    PlaceWindow();
    HasBorder() ? AddSlicedFrame(stream) : AddSimpleFrame(stream);
    AddMasks(stream);
}

void UISpotlighter::AddSimpleFrame(engine::VertexStream& stream) const {
    const engine::Edges uv = m_sprite->OuterUv();
    stream.AddQuad(m_windowBLInLocal, m_windowTRInLocal, ToColor32(GetColor()), {uv.left, uv.bottom},
                   {uv.right, uv.top});
}

// The eight cells around the window, which stays open.
void UISpotlighter::AddSlicedFrame(engine::VertexStream& stream) const {
    const engine::Edges border = m_sprite->Border(), outer = m_sprite->OuterUv(), inner = m_sprite->InnerUv();
    const float scale = 1 / PixelsPerUnit();
    // Four points from the lower left to the upper right: the outer edge of the frame, its inner
    // edge, and the same two on the far side. Cell x, y reaches from points[x].x, points[y].y to
    // the next of each, and uvs goes in step with it.
    const engine::Vec2 points[] = {
        m_windowBLInLocal, m_windowBLInLocal + engine::Vec2{border.left, border.bottom} * scale,
        m_windowTRInLocal - engine::Vec2{border.right, border.top} * scale, m_windowTRInLocal};
    const engine::Vec2 uvs[] = {
        {outer.left, outer.bottom}, {inner.left, inner.bottom}, {inner.right, inner.top}, {outer.right, outer.top}};
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y) {
            if (x == 1 && y == 1) continue;
            stream.AddQuad({points[x].x, points[y].y}, {points[x + 1].x, points[y + 1].y}, ToColor32(GetColor()),
                           {uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y});
        }
    }
}

void UISpotlighter::AddMasks(engine::VertexStream& stream) const {
    const engine::Rect rect = rectTransform().GetRect();
    engine::Vec2 min{rect.x, rect.y}, max{rect.XMax(), rect.YMax()};
    if (m_extent == BoundsType::Canvas) {
        const engine::Device& screen = engine::Device::Current();
        const engine::Vec2 corner{static_cast<float>(screen.screenWidth), static_cast<float>(screen.screenHeight)};
        // Where the screen corner cannot be converted, the corner of its own rectangle stays.
        min = rectTransform().ScreenToLocal({}, nullptr).value_or(min);
        max = rectTransform().ScreenToLocal(corner, nullptr).value_or(max);
    }
    const auto [left, bottom] = m_windowBLInLocal;
    const auto [right, top] = m_windowTRInLocal;
    const auto mask = [&](bool isNeeded, engine::Vec2 from, engine::Vec2 to) {
        if (isNeeded) stream.AddQuad(from, to, ToColor32(GetColor()), {}, {});
    };
    // The side masks take the full height, the lower and upper ones only the width of the window,
    // so they meet without overlapping and a translucent colour is not laid on twice. For an area
    // from 0 to 100 and a window from 30 to 60 across and 40 to 70 up, the left one is 30 by 100,
    // the lower 30 by 40, the upper 30 by 30 and the right 40 by 100. A side that the window
    // reaches or passes gets none.
    mask(min.x < left, min, {left, max.y});
    mask(min.y < bottom, {left, min.y}, {right, bottom});
    mask(max.y > top, {left, top}, {right, max.y});
    mask(max.x > right, {right, min.y}, max);
}
