#pragma once

#include "engine/shown/motion/curve.h"
#include "game/camera/battle/camera_base.h"
#include "game/sim/entities/entity_handle.h"

// Glides over the ground so that a hero stays in view while the player aims its ability.
class HeroTrackingCamera : public CameraBase {
public:
    static void Describe(engine::TypeBuilder<HeroTrackingCamera>& type);

    // The lens on one shape of screen, and between which x and z the camera moves there.
    struct HeroTrackingCameraData {
        static void Describe(engine::TypeBuilder<HeroTrackingCameraData>& type);
        float m_fov = 60;
        engine::Vec2 m_extentsMin, m_extentsMax;
    };

    void SetHero(EntityHandle hero) { m_hero = hero; }  // once it is gone, the camera stays where it is
    bool ProcessCameraMovement(float dT, bool canProcessInput) override;

private:
    void Follow(engine::Vec3 hero, float wideness);

    HeroTrackingCameraData m_setup4_3, m_setup16_9;
    engine::Vec2 m_minArenaExtents, m_maxArenaExtents;  // where the hero is when the camera reaches its ends
    engine::Curve m_scrollCurve;                        // from the hero's place to the camera's, both 0 to 1
    EntityHandle m_hero;
};
