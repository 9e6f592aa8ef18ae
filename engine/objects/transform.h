#pragma once

#include "engine/base/math.h"
#include "engine/objects/component.h"

namespace engine {

// Where a scene object is. Every object has exactly one, its first component (a RectTransform on the canvas).
class Transform : public Component {
public:
    static void Describe(TypeBuilder<Transform>& type);

    virtual Vec3 LocalPosition() const { return m_position; }
    Quat LocalRotation() const { return m_rotation; }
    Vec3 LocalScale() const { return m_scale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalScale(Vec3 scale);

    Vec3 Position() const;
    Quat Rotation() const;
    Vec3 LossyScale() const;  // in the world, as far as a scale can say it
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);

    Vec3 Forward() const { return Rotation() * Vec3{0, 0, 1}; }
    Vec3 Right() const { return Rotation() * Vec3{1, 0, 0}; }
    Vec3 Up() const { return Rotation() * Vec3{0, 1, 0}; }
    void PlaceLike(const Transform& other);  // in the world, scale included
    void LookAt(Vec3 worldPoint, Vec3 up = {0, 1, 0});

    Matrix4 LocalToWorld() const;
    Vec3 TransformPoint(Vec3 local) const { return LocalToWorld().Point(local); }
    Vec3 InverseTransformPoint(Vec3 world) const;
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }

    Transform* Parent() const;  // none for a root

    // Whether it, or one above it, was moved, turned or scaled since the last ClearChanged.
    bool HasChanged() const { return m_changed; }
    void ClearChanged();

protected:
    virtual void PutAt(Vec3 localPosition) { m_position = localPosition; }
    virtual void OnMoved() {}  // one of the local values changed
    void ForgetWorld();        // this one's and that of everything below

private:
    friend class ObjectLife;
    friend class SceneObject;

    struct World {
        Matrix4 matrix;
        Quat rotation;
        Vec3 scale{1, 1, 1};
    };
    const World& InWorld() const;
    void SetWorld(const World& world);
    void TakeLocalValues(const Transform& other);
    void Moved();

    Vec3 m_position;
    Quat m_rotation;
    Vec3 m_scale{1, 1, 1};
    mutable World m_world;
    mutable bool m_worldKnown = false;  // then those above know theirs, too
    bool m_changed = true;              // always while the world isn't known
};

}  // namespace engine
