#pragma once

#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/abilities/effects/pitlaunchers.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"
#include "game/battleview/views/spells/view.h"
#include "game/core/utilities/ranges.h"

// A copy of one model for each diver of the spell: it flies in from behind the caster, crashes and dissolves.
class Pitlaunchers_View : public EntityView {
public:
    static void Describe(engine::TypeBuilder<Pitlaunchers_View>& type);

private:
    using State = SpellEffect_Pitlaunchers::State;
    struct Diver {
        engine::Ref<engine::Animator> animator;
        engine::Vec3 start;
        engine::Vec3 end;
        engine::Vec3 position;
        engine::Quat rotation;
        State state = State::Idle;
        AudioReference flight;
    };

    void Rewind() override;
    void Begin() override;
    void Show() override;
    void OnStateChanged(Diver& diver) const;
    void Launch(Diver& diver) const;
    void Fly(Diver& diver, float progress, float crashFraction) const;

    std::vector<engine::Ref<engine::Animator>> m_pitlaunchersAnimator;  // content gives the first
    int m_amountOfFlyVariants = 1;
    std::string m_impactEffectID;
    float m_entranceRotationDifference = 0;  // degrees between the ways of two neighbours
    engine::Curve m_moveProgressCurve;       // the height over the whole way, before the crash begins and after
    engine::Curve m_crashProgressCurve;
    engine::Curve m_faceAlongCurveAmountCurve;
    QM::MinMaxRange m_dissolveTimeRange;
    AudioID m_deathSFXID;
    AudioID m_flyinSFXID;
    AudioID m_flySFXID;
    AudioID m_flyVOSFXID;
    float m_flySFXDelay = 1;  // seconds
    float m_flySFXFadeOut = 0.2f;

    engine::Ref<SpellEffect_Pitlaunchers> m_spell;
    std::vector<Diver> m_divers;
};
