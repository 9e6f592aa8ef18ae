/*
 * Declares the resource display and the messages around it. The bar keeps a reference to the
 * simulation's LockstepResourceBar and derives its percentage from that, so the HUD holds no
 * amount of its own. It pushes a fill into its segments, which remember just their last fill and
 * their pulse. HUDResource is independent of both: it gets its path from Init and moves by itself.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/core/pools/pool.h"
#include "game/sim/entities/resource_bar.h"
#include "game/widgets/parts.h"

namespace Messages {
inline constexpr QM::Message<int> OnResourceGained{"OnResourceGained"};  // the new count, also when it fell
// True plays the animation and false stops it; either one hides the tutorial outlines of the
// segments.
inline constexpr QM::Message<bool> OnRequestEnergyBarFTUEAnimation{"OnRequestEnergyBarFTUEAnimation"};
}  // namespace Messages

// One point of the resource: it fills, and pops when it is full.
class HUDResourceBarSegment : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDResourceBarSegment>& type);

    // The fill runs from 0 to 1, not to 100. The index counts from 0, and segment 0 keeps its
    // outline even when empty.
    void UpdateSegment(int segmentIdx, float deltaTime, float fillPercent);
    void HideTutorialOutline() { ShowPart(m_outlineFTUE, false); }

    void OnCreated() override { HideTutorialOutline(); }

private:
    void ApplyPulse();

    engine::Ref<engine::Image> m_bgImg;
    engine::Ref<engine::Image> m_segmentImgFull;
    engine::Ref<engine::Image> m_segmentImgMasked;
    engine::Ref<engine::Image> m_glowImg;
    engine::Ref<engine::Image> m_outlineImg;
    engine::Ref<engine::SceneObject> m_outlineFTUE;
    // The mask offset moves from the first value to the second as the segment fills: with these
    // defaults a fill of 0.25 gives 0.75.
    float m_maskUOfsEmpty = 1;
    float m_maskUOfsFull = 0;

    float m_prevFillPercent = 0;
    // Runs from 1 down to 0, where 0 means that no pulse is playing.
    float m_pulseTimer = 0;
};

// Shows what a player can spend, as segments and as their number.
class HUDResourceBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDResourceBar>& type);

    void SetResourceBar(LockstepResourceBar* bar);  // none: it rests
    float CurrentBarPercentage() const;
    void SetShowBoostedOverlay(bool show);
    void PlayEnergyBarFTUEAnimation(bool shouldPlay);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void OnExtraPowerGranted();
    void ShowCount(int count);
    void SizeOverlay();

    std::vector<engine::Ref<HUDResourceBarSegment>> m_segments;
    engine::Ref<engine::TextLabel> m_resourceCount;
    engine::Ref<engine::RectTransform> m_boostedOverlay;
    // Constant at 1, so without a curve of its own the number keeps its size during a bounce.
    engine::Curve m_counterBounce = engine::Curve::Constant(1);
    engine::Ref<engine::Animator> m_ftueEnergyBarAnimation;

    engine::Ref<LockstepResourceBar> m_resourceBar;
    // No real count is -1, so the first update shows its number and sends the messages even when
    // it is 0.
    int m_prevResourceCount = -1;
    std::optional<float> m_boostedOverlayFullWidth;
    float m_countBounceTimer = 0;
    QM::Listening m_listening;
};

// A marker that flies from the arena to a point of its parent, and goes back to its pool.
class HUDResource : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HUDResource>& type);

    // The origin is in world space, but the target is in the local coordinates of the parent's
    // rectangle.
    void Init(engine::Vec3 originWorldPos, engine::Vec2 targetPos, engine::RectTransform& parentRectT);

    void OnUpdate() override;

private:
    float timeToMoveResourceBar = 1;

    float timeSpentMovingToResourceBar = 0;
    engine::Vec2 m_viewportOriginPos;
    engine::Vec2 m_viewportTargetPos;
    engine::Ref<engine::RectTransform> m_parentRectT;
};
