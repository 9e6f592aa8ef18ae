#pragma once

#include "engine/shown/motion/clip_player.h"
#include "game/battleview/effects/unit_attached_vfx.h"

// An effect that is a clip, and maybe another one with which it leaves.
class AnimationVFX : public UnitAttachedVFX {
public:
    static void Describe(engine::TypeBuilder<AnimationVFX>& type);
    enum class State { Inactive, Playing, Hiding };

    void SetSpeed(float speed) { m_speed = speed; }  // of the next start
    float GetIntroAnimDuration() const { return m_showAnim ? m_showAnim->Length() : 0; }
    State CurrentState() const { return m_state; }
    void Sample() override;

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

protected:
    void Internal_Play() override;
    void Internal_Hide() override;

private:
    engine::Ref<engine::ClipPlayer> m_anim;
    engine::Ref<engine::AnimationClip> m_showAnim;  // none: the player's first
    engine::Ref<engine::AnimationClip> m_hideAnim;
    bool m_enableAndDisableSceneObject = true;  // the player's object is seen only during a clip's first pass
    float m_speed = 1;

    State m_state = State::Inactive;
};

bool IsInFirstPass(engine::ClipPlayer& player);  // of any clip that plays
