#pragma once

#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/audio/playback/audio_id.h"

// A step at a foot whenever the animator's parameter "footstep0", "footstep1" ... crosses zero: upwards for the even
// feet, downwards for the odd ones.
class FootstepAudio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FootstepAudio>& type);

    void OnCreated() override;
    void OnUpdate() override;

protected:
    AudioID m_footstepAudio;
    std::string m_activeAudioId;

private:
    struct Foot {
        engine::NameHash parameter;
        float lastValue = 0;
    };

    std::vector<engine::Ref<engine::Transform>> m_feet{2};

    engine::Ref<engine::Animator> m_animator;
    std::vector<Foot> m_footsteps;
};

// Steps that sound otherwise during a charge.
class ChargeFootstepAudio : public FootstepAudio {
public:
    static void Describe(engine::TypeBuilder<ChargeFootstepAudio>& type);
    void SetCharge(bool active) { m_activeAudioId = active ? m_chargeFootstepAudio : m_footstepAudio; }

private:
    AudioID m_chargeFootstepAudio;
};
