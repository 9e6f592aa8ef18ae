/*
 * Moves a camera over the ground according to where the hero stands in the arena. Each step first
 * rates how wide the screen is, blends the two setups by that into one lens and one range of
 * movement, then follows the hero and last hands over to the base class. The answer is false
 * whether it moved or not.
 */
#include "game/camera/battle/hero_tracking_camera.h"

#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"
#include "game/sim/entities/entity.h"

void HeroTrackingCamera::HeroTrackingCameraData::Describe(engine::TypeBuilder<HeroTrackingCameraData>& type) {
    type.Record("HeroTrackingCameraData");
    ENGINE_FIELDS(m_fov, m_extentsMin, m_extentsMax);
}

void HeroTrackingCamera::Describe(engine::TypeBuilder<HeroTrackingCamera>& type) {
    type.Class<CameraBase>("HeroTrackingCamera");
    ENGINE_FIELDS(m_setup4_3, m_setup16_9, m_minArenaExtents, m_maxArenaExtents, m_scrollCurve);
}

bool HeroTrackingCamera::ProcessCameraMovement(float dT, bool canProcessInput) {
    using namespace CameraMath;
    const float wideness = InverseLerp(c_fourByThree, c_sixteenByNine, ScreenAspect());
    if (CameraComponent()) CameraComponent()->fieldOfView = Mix(m_setup4_3.m_fov, m_setup16_9.m_fov, wideness);
    if (m_hero) Follow(m_hero->transform().Position(), wideness);
    CameraBase::ProcessCameraMovement(dT, canProcessInput);
    return false;
}

void HeroTrackingCamera::Follow(engine::Vec3 hero, float wideness) {
    using namespace CameraMath;
    constexpr float c_followSpeed = 4;
    const engine::Vec2 min = Mix(m_setup4_3.m_extentsMin, m_setup16_9.m_extentsMin, wideness);
    const engine::Vec2 max = Mix(m_setup4_3.m_extentsMax, m_setup16_9.m_extentsMax, wideness);
    // The hero's place becomes a share of the arena: between ends at -10 and 10, x = 5 gives 0.75,
    // which a straight curve turns into x = 2 on a range from -4 to 4. The y of the extents stands
    // for z.
    const float across = m_scrollCurve.Evaluate(InverseLerp(m_minArenaExtents.x, m_maxArenaExtents.x, hero.x));
    const float along = m_scrollCurve.Evaluate(InverseLerp(m_minArenaExtents.y, m_maxArenaExtents.y, hero.z));
    const engine::Vec3 target{Mix(min.x, max.x, across), 0, Mix(min.y, max.y, along)};
    // While WasActive is false the camera jumps to its target, so the view doesn't sweep in from
    // an old place. Later, at 60 frames a second, it covers 4/60 of the gap a frame, in unscaled
    // time so that a slowed clock doesn't slow it.
    const float share = WasActive() ? c_followSpeed * engine::Clock::UnscaledDeltaTime() : 1;
    transform().SetPosition(Mix(transform().Position(), target, share));
}
