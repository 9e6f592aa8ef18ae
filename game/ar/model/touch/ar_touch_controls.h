#pragma once

#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"
#include "engine/shown/views/camera.h"
#include "game/ar/model/touch/two_finger_gesture.h"

// Moves, turns and scales what stands in the room, by one finger or two. What it controls decides how.
class ARTouchControls : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARTouchControls>& type);

    virtual void DragMove(engine::Vec2 screenTouchPosition);
    virtual void SetRotation(float turnAmount);  // degrees
    virtual void SetScale(float pinchAmount);    // added to the normalised scale
    virtual void SetPosition(engine::Vec3 position);
    virtual bool ShouldBlockInput() const;  // no gesture may begin now

    void OnEnabled() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

    float m_normalisedScale = 0.5f;  // 0 to 1

protected:
    // Where a drag to that point of the screen meets a surface of the room.
    std::optional<engine::RayHit> SurfaceUnder(engine::Vec2 screenTouchPosition);
    // Where it meets a level plane of that height, unless that is too far away.
    std::optional<engine::Vec3> PointAtHeight(engine::Vec2 screenTouchPosition, float height) const;
    static void TurnContent(float degrees);  // all that stands in the room

    engine::Ref<engine::SceneObject> m_controlledObject;
    engine::Ref<engine::Collider> m_objectCollider;
    engine::Vec2 m_objectTouchOffset;  // from the finger to the object, since the drag began; zero before it
    engine::Vec2 m_lastDragScreenPosition;
    engine::Vec3 m_lastHit;  // on a surface
    float m_maximumDragDistance = 150;
    float m_minimumColliderRadius = 1;
    float m_defaultColliderRadius = 2.5f, m_defaultColliderYOffset = 2;

private:
    void FollowTouches(const std::vector<engine::Touch>& touches);
    void BeginGesture();
    void EndGesture();
    void Move(const std::vector<engine::Touch>& touches);
    bool IsTouchNearObject(engine::Vec2 screenPoint) const;

    float m_xViewpointTouchLimit = 0.1f, m_yViewpointTouchLimit = 0.1f;  // from the edges of the view
    bool m_enableRotation = true, m_enableScaling = true, m_enableMoving = true;
    float m_scalingDeadzone = 50;  // pixels
    float m_distanceColliderMultiplier = 0.1f;
    float m_boxColliderHeight = 30;

    TwoFingerGesture m_gesture;
    bool m_touchActive = false;
    bool m_touchBeginSuccess = false;  // on the object
    float m_firstTouchScaleDelta = 0;  // between the fingers as they began; 0: there was one alone
    bool m_pinchUnlocked = false;
};

// The battle on the table: it gives way to a card that is being played.
class ARLocalGameplayControls : public ARTouchControls {
public:
    static void Describe(engine::TypeBuilder<ARLocalGameplayControls>& type);

    void SetRotation(float turnAmount) override { TurnContent(turnAmount); }
    bool ShouldBlockInput() const override;
    void OnEnabled() override;
};
