/*
 * Looks up parts of the component's own object and keeps references to them. The three accessors
 * share Find, which searches only while the reference is empty.
 */
#include "game/core/components/cached_component.h"

#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/rigid_body.h"
#include "engine/shown/models/renderer.h"

namespace QM {

namespace {

// Writes through a reference to a mutable member, so the const accessors can fill it. For an
// absent part each call searches again and returns null.
template <class Part>
Part* Find(const CachedComponent& component, engine::Ref<Part>& cached) {
    if (!cached) cached = component.GetComponent<Part>();
    return cached.Get();
}

}  // namespace

void CachedComponent::Describe(engine::TypeBuilder<CachedComponent>& type) {
    type.Class<engine::Component>("QM.CachedComponent");
}

engine::RectTransform* CachedComponent::cachedRectTrans() const {
    return Find(*this, m_cachedRectTrans);
}

engine::RigidBody* CachedComponent::cachedRigidbody() const {
    return Find(*this, m_cachedRigidbody);
}

engine::Renderer* CachedComponent::cachedRenderer() const {
    return Find(*this, m_cachedRenderer);
}

// Searches for all three at once, replacing even references that are still good.
void CachedComponent::PreCache() {
    m_cachedRectTrans = GetComponent<engine::RectTransform>();
    m_cachedRigidbody = GetComponent<engine::RigidBody>();
    m_cachedRenderer = GetComponent<engine::Renderer>();
}

}  // namespace QM
