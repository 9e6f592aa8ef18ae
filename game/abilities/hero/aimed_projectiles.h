#pragma once

#include <string>
#include <vector>

#include "game/units/attacks/hero_ability_component_base.h"

// Turns to the target and fires a fan of shots, each in its own direction and at its own time.
class HeroAbilityCompAimedProjectiles : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompAimedProjectiles>& type);

    struct ShotDef {
        static void Describe(engine::TypeBuilder<ShotDef>& type);

        int m_angleInDegrees = 0;  // from the direction of the target
        Fixed m_fireTime;          // seconds after the start
        bool m_hasShot = false;
    };

    void Init(HeroUnit& hero) override;
    bool LockstepSimulate(Fixed timeStep) override;

private:
    void Fire(const ShotDef& shot);

    Fixed m_attackAnimLength;
    std::vector<ShotDef> m_shots;
    FixedVec3 m_shootPos;  // from the hero; x and z are scaled by where it faces
    std::string m_projectileUnitID;
    Fixed m_turnToFaceRate;  // share of the remaining turn made in a second

    FixedVec3 m_targetDir;
    Fixed m_animTimer;
};
