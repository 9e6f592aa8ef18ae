#pragma once

#include <functional>

#include "game/battleview/effects/unit_attached_vfx.h"

struct VFXTimelineTransition {
    static void Describe(engine::TypeBuilder<VFXTimelineTransition>& type);

    bool StopVFX = false;  // the earlier stage's effect is hidden as the next stage begins
};

// The effects of the three stages; each may be missing.
struct VFXTimeline {
    static void Describe(engine::TypeBuilder<VFXTimeline>& type);
    enum class VFXEnabledState { None = 0, Intro = 1, Center = 2, Outro = 4 };

    bool IsStateEnabled(VFXEnabledState state) const {
        return (static_cast<int>(EnabledStates) & static_cast<int>(state)) == static_cast<int>(state);
    }

    VFXEnabledState EnabledStates = VFXEnabledState::None;
    engine::Ref<UnitAttachedVFX> VFXIntro;
    engine::Ref<UnitAttachedVFX> VFXCenter;
    engine::Ref<UnitAttachedVFX> VFXOutro;
    VFXTimelineTransition VFXIntroCenterTransition;
    VFXTimelineTransition VFXCenterOutroTransition;
};
const engine::EnumTable& EnumTableOf(VFXTimeline::VFXEnabledState);

// One run through intro, centre, outro and cooldown. The lengths may change on the way.
class MultiPartVFXData {
public:
    static void Describe(engine::TypeBuilder<MultiPartVFXData>& type);
    using Stage = VFXTimeline::VFXEnabledState;

    void Init(float intro, float center, float outro, float cooldown);
    void RefreshNormalizedTimes();
    void ResetProgress();
    void Play(std::function<void()> onFinished = {});
    void Update(float seconds);
    void SkipToOutro() { m_timelineProgress = m_normalizedOutroStartTime; }
    void Stop();
    void Sample() const;
    void SetAutoRandomSeed(bool automatic) const;

    bool IsPlaying() const { return m_isPlaying; }
    bool IsStateEnabled(Stage state) const { return m_effectsTimeline.IsStateEnabled(state); }
    void ToggleActiveStates(Stage state, bool add);

    // Seconds.
    float IntroDuration = 0.25f;
    float CenterDuration = 2.5f;
    float OutroDuration = 0.25f;
    float CooldownDuration = 4;

private:
    template <class Do>
    void ForEachEffect(const Do& act) const;
    bool HasBegun(Stage stage) const { return m_currentState & static_cast<int>(stage); }
    bool IsDue(Stage stage, float from, float to) const;
    void Begin(Stage stage, UnitAttachedVFX* effect, float seconds);

    VFXTimeline m_effectsTimeline;

    // As parts of the whole run.
    float m_normalizedIntroStartTime = 0;
    float m_normalizedCenterStartTime = 0;
    float m_normalizedOutroStartTime = 0;
    float m_normalizedCooldownStartTime = 0;
    float m_normalizedFraction = 0;  // a second; 0 for a run without length
    float m_timelineProgress = 0;
    int m_currentState = 0;  // the stages that have begun
    bool m_isPlaying = false;
    std::function<void()> m_onFinished;
};

// An effect in stages, such as that of a spell which opens, acts and closes.
class MultiPartVFX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MultiPartVFX>& type);
    static constexpr float c_ownDuration = -1;

    void Init(float introDuration, float centerDuration, float outroDuration, float cooldownDuration);
    void Play(float duration);  // of the centre
    void Stop() { m_multiPartVFXData.Stop(); }
    void SkipToOutro() { m_multiPartVFXData.SkipToOutro(); }
    void Sample() const { m_multiPartVFXData.Sample(); }  // the intro's first pose
    void RefreshNormalizedTimes() { m_multiPartVFXData.RefreshNormalizedTimes(); }
    bool IsPlaying() const { return m_multiPartVFXData.IsPlaying(); }

    void OnUpdate() override;
    void OnDisabled() override { m_multiPartVFXData.ResetProgress(); }  // a pooled owner's next life begins without it

private:
    void OnFinished();

    bool m_returnToPoolOnFinish = false;  // through the SpawnedPoolableVFX beside it
    MultiPartVFXData m_multiPartVFXData;
};
