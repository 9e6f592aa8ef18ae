/*
 * Keeps the marks and switches of scene objects as they should be, and draws and turns an axis to
 * try out aiming. The components work independently of each other. The two that correct an object
 * compare before they write, so an object already in order is left untouched.
 */
#include "game/devtools/scenery/editor_marks.h"

#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "game/core/utilities/math.h"
#include "game/devtools/scenery/gizmos.h"

namespace {

void DrawLine(engine::Vec3 from, engine::Vec3 to, engine::Color color) {
    Gizmos::Color() = color;
    Gizmos::DrawLine(from, to);
}

}  // namespace

void QM::EditorOnly::OnEditorUpdate() {
    // The check keeps the prefix from piling up over repeated updates: "Lamp" becomes
    // "[EDITORONLY] Lamp" and stays so.
    if (!sceneObject().Name().starts_with(c_prefix)) sceneObject().SetName(c_prefix + sceneObject().Name());
    if (sceneObject().Tag() != "EditorOnly") sceneObject().SetTag("EditorOnly");
}

void SceneObjectActiveValidator::Describe(engine::TypeBuilder<SceneObjectActiveValidator>& type) {
    type.Class<Component>("SceneObjectActiveValidator");
    ENGINE_FIELDS(m_expectedActiveState);
}

void SceneObjectActiveValidator::OnValidate() {
    if (sceneObject().IsActive() != m_expectedActiveState) sceneObject().SetActive(m_expectedActiveState);
}

void TestOrientationScript::Describe(engine::TypeBuilder<TestOrientationScript>& type) {
    type.Class<Component>("TestOrientationScript");
    ENGINE_FIELDS(m_targetEnemy, m_localEntityTransform, m_verticalAxisTransform);
}

void TestOrientationScript::OnUpdate() {
    constexpr float c_far = 50;
    constexpr engine::Vec3 c_up{0, 1, 0};
    engine::Transform& axis = *m_verticalAxisTransform;
    const engine::Transform& entity = *m_localEntityTransform;
    const engine::Vec3 place = axis.Position(), target = m_targetEnemy->Position();
    const engine::Vec3 ahead = place + entity.Forward() * c_far;
    const engine::Vec3 targetAtHeight{target.x, place.y, target.z};
    Gizmos::Drawn().clear();  // those of the frame before
    DrawLine(place, ahead, {1, 0, 0, 1});
    // Starts from the entity's own direction, so that yaw and pitch are added to a neutral
    // rotation and not to the aim of the frame before.
    axis.LookAt(ahead);
    const engine::Quat straight = axis.LocalRotation();

    // With the axis at {0, 1, 0} and the target at {3, 5, 4}, toTarget is {3, 4, 4} and level is
    // {3, 0, 4}; the angle between them is the pitch.
    const engine::Vec3 toTarget = target - place, level = targetAtHeight - place;
    // Lies level and at right angles to the aim, {-4, 0, 3} in that example. It shrinks to zero
    // when the target is straight above or below.
    const engine::Vec3 side = engine::Cross(toTarget, c_up);
    DrawLine(place, targetAtHeight, {0, 0, 1, 1});
    DrawLine(place, target, {0, 1, 0, 1});
    DrawLine(place, place + side * c_far, {0, 1, 1, 1});
    const float yaw = QM::Math::SignedAngle(entity.Forward(), level, entity.Up());
    const float pitch = QM::Math::SignedAngle(toTarget, level, side);
    axis.SetLocalRotation(straight * engine::Quat::Euler({pitch, yaw, 0}));
}

void CustomBuildEvents::Describe(engine::TypeBuilder<CustomBuildEvents>& type) {
    type.Class<engine::Asset>("CustomBuildEvents");
    ENGINE_FIELDS(m_bundleContents);
}
