#pragma once

#include "engine/objects/component.h"

namespace engine {
class RectTransform;
class Renderer;
class RigidBody;
}  // namespace engine

namespace QM {

// Base of most components: remembers the parts of its own object that are asked for again and again. A part that was
// destroyed, or is not there, is looked for again at the next question.
class CachedComponent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CachedComponent>& type);

    // The engine keeps these two at hand itself.
    engine::Transform& cachedTransform() const { return transform(); }
    engine::SceneObject& cachedSceneObject() const { return sceneObject(); }

    // None when the object has no such part.
    engine::RectTransform* cachedRectTrans() const;
    engine::RigidBody* cachedRigidbody() const;
    engine::Renderer* cachedRenderer() const;

protected:
    void PreCache();

private:
    mutable engine::Ref<engine::RectTransform> m_cachedRectTrans;
    mutable engine::Ref<engine::RigidBody> m_cachedRigidbody;
    mutable engine::Ref<engine::Renderer> m_cachedRenderer;
};

}  // namespace QM
