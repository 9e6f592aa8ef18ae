#pragma once

#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/abilities/effects/multi_blast.h"
#include "game/audio/playback/audio_id.h"
#include "game/battleview/views/spells/view.h"

// A blade for each blast of the spell: it hangs in the air, strikes in time, and dissolves in the spell's last second.
class MercuryBlades_View : public EntityView {
public:
    static void Describe(engine::TypeBuilder<MercuryBlades_View>& type);

private:
    void Rewind() override;
    void Begin() override;
    void Show() override;

    engine::Ref<engine::Animator> m_mercuryBladeAnimator_Template;
    std::string m_impactEffectID;
    AudioID m_startSFXID;
    AudioID m_launchSFXID;

    engine::Ref<SpellEffect_MultiBlast> m_spell;
    std::vector<engine::Ref<engine::Animator>> m_mercuryBladeInstancesAnimators;  // kept from cast to cast
    float m_currentSpellTimer = 0;
};
