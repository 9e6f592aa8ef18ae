#pragma once

#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"

// Moves, turns and scales what stands in the room, by one finger or two. What it controls decides how.
class ARTouchControls : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARTouchControls>& type);

    virtual void DragMove(engine::Vec2 /*screenTouchPosition*/) {}
    virtual void SetRotation(float /*turnAmount*/) {}  // degrees
    virtual void SetScale(float /*pinchAmount*/) {}    // added to the normalised scale
    virtual void SetPosition(engine::Vec3 /*position*/) {}
    virtual bool ShouldBlockInput() const { return false; }  // no gesture may begin now

    float m_normalisedScale = 0.5f;  // 0 to 1

protected:
    engine::Ref<engine::SceneObject> m_controlledObject;
    engine::Ref<engine::Collider> m_objectCollider;
    engine::Vec2 m_objectTouchOffset;  // from the finger to the object, since the drag began; zero before it
    engine::Vec2 m_lastDragScreenPosition;
    engine::Vec3 m_lastHit;  // on a surface
    float m_maximumDragDistance = 150;
    float m_minimumColliderRadius = 1;
};
