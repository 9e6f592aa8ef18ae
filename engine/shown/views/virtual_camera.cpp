/*
 * Turns the clips of a shot track into the pose and lens of a real camera. ShotTrack::Play weighs
 * the virtual cameras at the present time and hands them to its brain, which keeps them until its
 * late update. There each one works out its shot for the camera's aspect, and the brain blends
 * these and writes the result to its transform and camera.
 */
#include "engine/shown/views/virtual_camera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/objects/scene_object.h"
#include "engine/shown/views/camera.h"

namespace engine {

namespace {

constexpr float c_degreesInARadian = 180 / std::numbers::pi_v<float>;

// The rotation without roll under which the direction `world` is seen as the direction `seen`.
Quat LevelRotationThatShows(Vec3 world, Vec3 seen) {
    // Pitch alone must bring `seen` to the height of `world`, and it can't raise it beyond
    // `reach`, hence the clamp. Yaw then turns what is left. For `seen` straight ahead and `world`
    // 30 degrees up, rise is 30, so pitch is -30 and yaw 0.
    const float reach = std::hypot(seen.y, seen.z);
    const float rise = std::asin(std::clamp(world.y / reach, -1.0f, 1.0f));
    const float pitch = std::atan2(seen.y, seen.z) - rise;
    const float yaw = std::atan2(world.x, world.z) - std::atan2(seen.x, reach * std::cos(rise));
    return Quat::Euler({pitch * c_degreesInARadian, yaw * c_degreesInARadian, 0});
}

// Eases in and out: a share of 0.25 becomes 0.0625 * 2.5, about 0.16, while 0, 0.5 and 1 stay as
// they are.
Shot BlendedShot(const Shot& from, const Shot& to, float share) {
    const float t = share * share * (3 - 2 * share);
    return {Lerp(from.position, to.position, t), Slerp(from.rotation, to.rotation, t),
            Lerp(from.fieldOfView, to.fieldOfView, t), Lerp(from.nearPlane, to.nearPlane, t),
            Lerp(from.farPlane, to.farPlane, t)};
}

}  // namespace

void VirtualCamera::Describe(TypeBuilder<VirtualCamera>& type) {
    type.Class<Component>("VirtualCamera");
    ENGINE_FIELDS(fieldOfView, nearPlane, farPlane, roll, target, composer);
}

Shot VirtualCamera::ShotFor(float aspect, bool mirrored) const {
    // By the matrix: below a mirroring parent the transform's rotation may point the other way.
    const Matrix4 place = transform().LocalToWorld();
    Quat rotation = Quat::LookRotation(place.Direction({0, 0, 1}), place.Direction({0, 1, 0}));
    if (target) rotation = Composed(rotation, aspect, mirrored);
    // Multiplied from the right, so that it turns about the view's own forward axis, after any
    // composing.
    rotation = rotation * Quat::AngleAxis(mirrored ? -roll : roll, {0, 0, 1});
    return {transform().Position(), rotation, fieldOfView, nearPlane, farPlane};
}

Quat VirtualCamera::Composed(Quat own, float aspect, bool mirrored) const {
    const Vec3 toTarget = Normalized(target->Position() - transform().Position());
    const float halfHeight = std::tan(fieldOfView / 2 / c_degreesInARadian), halfWidth = halfHeight * aspect;
    // Without a direction to the target, or with a view of no width, there is nothing to compose.
    if (toTarget == Vec3{} || halfWidth <= 0) return own;

    Rect area = composer;
    // An area from 0.2 to 0.5 becomes one from 0.5 to 0.8.
    if (mirrored) area.x = 1 - area.XMax();
    Vec2 onScreen = area.Center();
    // Moves the target's place on the screen to the nearest one inside the area: 0.7 becomes 0.6
    // if that ends at 0.6. A target behind has no usable place, so it goes to the area's center.
    if (const Vec3 seen = own.Inverse() * toTarget; seen.z > 0) {
        onScreen = {std::min(std::max((seen.x / seen.z / halfWidth + 1) / 2, area.x), area.XMax()),
                    std::min(std::max((seen.y / seen.z / halfHeight + 1) / 2, area.y), area.YMax())};
    }
    const Vec3 wanted{(onScreen.x * 2 - 1) * halfWidth, (onScreen.y * 2 - 1) * halfHeight, 1};
    return LevelRotationThatShows(toTarget, Normalized(wanted));
}

void CameraBrain::Describe(TypeBuilder<CameraBrain>& type) {
    type.Class<Component>("CameraBrain");
    type.UpdatePriority(c_updatePriority);
}

void CameraBrain::Show(std::vector<WeightedShot> shots, std::uint64_t run) {
    // An equal run passes, so a timeline can replace its own shots.
    if (run < m_latestRun) return;
    m_latestRun = run;
    m_shots = std::move(shots);
}

void CameraBrain::OnLateUpdate() {
    // Taken out before any return, so that shots never last into a later frame.
    const std::vector<WeightedShot> shots = std::exchange(m_shots, {});
    Camera* const camera = GetComponent<Camera>();
    if (!camera) return;

    Shot blend;
    float total = 0;
    for (const auto& [shown, weight] : shots) {
        if (!shown || weight <= 0) continue;
        total += weight;
        // The first shot has share 1 and replaces the default one entirely. Each later one is
        // blended over the result so far: weights 0.75 and 0.25 give the second a share of 0.25
        // before easing.
        blend = BlendedShot(blend, shown->ShotFor(camera->Aspect(), mirrorWorld), weight / total);
    }
    if (total <= 0) return;
    transform().SetPosition(blend.position);
    transform().SetRotation(blend.rotation);
    camera->fieldOfView = blend.fieldOfView;
    camera->nearPlane = blend.nearPlane;
    camera->farPlane = blend.farPlane;
}

void ShotClip::Describe(TypeBuilder<ShotClip>& type) {
    type.Record<TimelineClip>("ShotClip");
    ENGINE_FIELDS(camera);
}

void ShotTrack::Describe(TypeBuilder<ShotTrack>& type) {
    type.Class<TimelineTrack>("ShotTrack");
    type.Field("clips", &ShotTrack::m_clips);
}

void ShotTrack::Play(const TimelineStep& step) const {
    CameraBrain* const brain = step.Bound<CameraBrain>();
    if (!brain) return;
    std::vector<WeightedShot> shots;
    const ShotClip* begunLast = nullptr;
    // Stops at the first clip yet to start, so the clips must be sorted by start.
    for (std::size_t i = 0; i < m_clips.size() && m_clips[i].start <= step.to; ++i) {
        begunLast = &m_clips[i];
        const float weight = step.Weight(m_clips, i);
        if (weight > 0) shots.push_back({step.player.Reference<VirtualCamera>(m_clips[i].camera), weight});
    }
    // In a gap or after the end, the clip begun last holds with full weight. Before the first clip
    // the list stays empty and the camera keeps its pose.
    if (shots.empty() && begunLast) shots.push_back({step.player.Reference<VirtualCamera>(begunLast->camera)});
    brain->Show(std::move(shots), step.player.Run());
}

}  // namespace engine
