#pragma once

#include "engine/shown/motion/clip_player.h"
#include "game/audio/playback/audio_id.h"
#include "game/battleview/views/spells/view.h"

// An axe that swings along with the strip of a travelling rectangle.
class StarhollowPendulum_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<StarhollowPendulum_View>& type);

    void OnCreated() override { Rewind(); }

private:
    void Rewind() override;
    void OnPhase(Phase phase) override;
    void ShowSpell() override;

    float m_movementDistance = 1;
    engine::Vec3 m_offset;  // from the spell to the end of its way that has the lower z
    engine::Ref<engine::Transform> m_axeRootTransform;
    engine::Ref<engine::ClipPlayer> m_swingAnimation;
};

// A head that flies in and bursts: as the spell has opened or, for one that strikes at once, as it begins to.
class BlazingSkull_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<BlazingSkull_View>& type);

private:
    void Rewind() override;
    void Begin() override { PlaceHead(0); }
    void OnPhase(Phase phase) override;
    void ShowSpell() override;
    void PlaceHead(float progress) const;
    Phase FlightPhase() const { return m_fliesDuringIntro ? Phase::Intro : Phase::TransitionIn; }

    std::string m_impactVFX;
    AudioID m_impactSFX;
    engine::Ref<engine::Transform> m_headTransform;
    engine::Ref<engine::Renderer> m_blazingSkullRenderer;
    engine::Vec2 m_startingOffset;  // behind the target, and above it
    bool m_fliesDuringIntro = false;
};

// One clip for all of a spell's stomps, as large as its circle.
class FootOfThudd_View : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<FootOfThudd_View>& type);

    void OnAllocFromPool() override;
    void OnUpdate() override;

private:
    engine::Ref<engine::Transform> m_scaleTransform;
    float m_unscaledRadius = 10;
    engine::Ref<engine::Transform> m_vfxRoot;
    engine::Ref<engine::ClipPlayer> m_vfxAnimator;
};

// A sound as the spell opens, and an impact once it is open.
class GruddsMightyMushroom_View : public SpellPhaseView {
public:
    static void Describe(engine::TypeBuilder<GruddsMightyMushroom_View>& type);

private:
    void Begin() override;
    void OnPhase(Phase phase) override;

    std::string m_impactVFX;
    AudioID m_audioID;
    engine::Ref<engine::Transform> m_mirrorTransform;  // shows the viewer the same side, whoever casts it
};
