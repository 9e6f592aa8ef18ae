/*
 * Holds a place relative to the parent and works out the place in the world only when asked.
 * InWorld builds and remembers the world values, asking the parents first; a change of local
 * values goes through Moved, which forgets them here and below. Setters for world values translate
 * into the parent's space and then store local values.
 */
#include "engine/objects/transform.h"

#include "engine/objects/scene_object.h"

namespace engine {
namespace {

// What a rotation becomes when it is looked at in the mirrors that negative scales are.
Quat Mirrored(Quat rotation, Vec3 scale) {
    const auto sign = [](float value) { return value < 0 ? -1.0f : 1.0f; };
    const float x = sign(scale.x), y = sign(scale.y), z = sign(scale.z);
    // A mirror turns round the rotation about the other two axes. With scale (-1, 1, 1), x stays
    // and y and z change sign; with all three negative, nothing changes. Doing it twice gives the
    // first rotation back, so it serves both ways between local and world.
    return {rotation.x * y * z, rotation.y * x * z, rotation.z * x * y, rotation.w};
}

Vec3 Column(const Matrix4& matrix, int column) {
    return {matrix.m[0][column], matrix.m[1][column], matrix.m[2][column]};
}

// What is left of the matrix along the axes of the rotation.
Vec3 ScaleAlong(Quat rotation, const Matrix4& matrix) {
    // Dot products rather than lengths, to keep the sign of a mirrored axis: without rotation, a
    // first column of (-2, 0, 0) gives -2. Skew is lost.
    return {Dot(rotation * Vec3{1, 0, 0}, Column(matrix, 0)), Dot(rotation * Vec3{0, 1, 0}, Column(matrix, 1)),
            Dot(rotation * Vec3{0, 0, 1}, Column(matrix, 2))};
}

}  // namespace

void Transform::Describe(TypeBuilder<Transform>& type) {
    type.Class<Component>("Transform");
    type.Field("position", &Transform::m_position);
    type.Field("rotation", &Transform::m_rotation);
    type.Field("scale", &Transform::m_scale);
    // Loading fills the fields without the setters, so a world remembered earlier would be out of
    // date.
    type.AfterLoad(&Transform::ForgetWorld);
    type.Member("position", &Transform::LocalPosition, &Transform::SetLocalPosition);
    type.Member("rotation", &Transform::LocalRotation, &Transform::SetLocalRotation);
    type.Member("scale", &Transform::LocalScale, &Transform::SetLocalScale);
}

Transform* Transform::Parent() const {
    const SceneObject* const parent = sceneObject().Parent();
    return parent ? &parent->transform() : nullptr;
}

void Transform::SetLocalPosition(Vec3 position) {
    // Read and written through virtual functions, as a derived class may keep its position in
    // another form.
    if (position == LocalPosition()) return;
    PutAt(position);
    Moved();
}

void Transform::SetLocalRotation(Quat rotation) {
    if (rotation == m_rotation) return;
    m_rotation = rotation;
    Moved();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (scale == m_scale) return;
    m_scale = scale;
    Moved();
}

Vec3 Transform::Position() const {
    return Column(InWorld().matrix, 3);
}

Quat Transform::Rotation() const {
    return InWorld().rotation;
}

Vec3 Transform::LossyScale() const {
    return InWorld().scale;
}

Matrix4 Transform::LocalToWorld() const {
    return InWorld().matrix;
}

void Transform::SetPosition(Vec3 position) {
    const Transform* const parent = Parent();
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quat rotation) {
    const Transform* const parent = Parent();
    // Undoes, in reverse order, what InWorld does with the parent's rotation and mirrors.
    if (parent) rotation = Mirrored(parent->Rotation().Inverse() * rotation, parent->LossyScale());
    SetLocalRotation(rotation);
}

void Transform::LookAt(Vec3 worldPoint, Vec3 up) {
    SetRotation(Quat::LookRotation(worldPoint - Position(), up));
}

Vec3 Transform::InverseTransformPoint(Vec3 world) const {
    return LocalToWorld().Inverse().Point(world);
}

const Transform::World& Transform::InWorld() const {
    if (m_worldKnown) return m_world;
    m_world.matrix = Matrix4::TRS(LocalPosition(), m_rotation, m_scale);
    m_world.rotation = m_rotation;
    m_world.scale = m_scale;
    if (const Transform* const parent = Parent()) {
        const World& above = parent->InWorld();
        m_world.matrix = above.matrix * m_world.matrix;
        m_world.rotation = above.rotation * Mirrored(m_rotation, above.scale);
        // Needs the rotation from the line above, as the scale is measured along its axes.
        m_world.scale = ScaleAlong(m_world.rotation, m_world.matrix);
    }
    m_worldKnown = true;
    return m_world;
}

void Transform::SetWorld(const World& world) {
    Matrix4 local = world.matrix;
    m_rotation = world.rotation;
    if (const Transform* const parent = Parent()) {
        local = parent->LocalToWorld().Inverse() * local;
        m_rotation = Mirrored(parent->Rotation().Inverse() * m_rotation, parent->LossyScale());
    }
    // PutAt and plain assignments instead of the setters, so that all three values are in place
    // before the one call of Moved. The rotation must be final before the scale is measured along
    // it.
    PutAt(Column(local, 3));
    m_scale = ScaleAlong(m_rotation, local);
    Moved();
}

void Transform::PlaceLike(const Transform& other) {
    SetWorld(other.InWorld());
}

void Transform::TakeLocalValues(const Transform& other) {
    if (other.LocalPosition() != Vec3{}) PutAt(other.LocalPosition());  // else where its own kind begins
    // Doesn't call Moved: a world that is already known stays as it was until something forgets
    // it.
    m_rotation = other.m_rotation;
    m_scale = other.m_scale;
}

void Transform::ClearChanged() {
    // The world must be known from here on, because ForgetWorld returns early when it isn't, and
    // the next move would not set the flag.
    InWorld();
    m_changed = false;
}

void Transform::Moved() {
    // Forgotten first, so that OnMoved reads the new place. Objects below are forgotten too, but
    // get no OnMoved from here.
    ForgetWorld();
    OnMoved();
}

void Transform::ForgetWorld() {
    if (!m_worldKnown) return;  // then nothing below knows its own either
    m_worldKnown = false;
    m_changed = true;
    for (int i = 0; i < sceneObject().ChildCount(); ++i) sceneObject().Child(i).transform().ForgetWorld();
}

}  // namespace engine
