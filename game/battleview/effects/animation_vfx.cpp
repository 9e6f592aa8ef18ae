/*
 * Plays a show clip and, if there is one, a hide clip on a clip player, whose object can be
 * switched on just for that time. Internal_Play and Internal_Hide choose the clip and start it;
 * OnLateUpdate watches for the end of its first pass and switches the object off.
 */
#include "game/battleview/effects/animation_vfx.h"

#include <algorithm>

#include "engine/objects/scene_object.h"

// A normalized time of 1 is the end of the first pass, so a looping clip counts as over after one
// round.
bool IsInFirstPass(engine::ClipPlayer& player) {
    return std::ranges::any_of(player.States(),
                               [](const auto& state) { return state.enabled && state.normalizedTime < 1; });
}

void AnimationVFX::Describe(engine::TypeBuilder<AnimationVFX>& type) {
    type.Class<UnitAttachedVFX>("AnimationVFX");
    ENGINE_FIELDS(m_anim, m_showAnim, m_hideAnim, m_enableAndDisableSceneObject, m_speed);
}

void AnimationVFX::OnEnabled() {
    // An effect that is already playing keeps its object on.
    if (m_anim && m_enableAndDisableSceneObject && m_state == State::Inactive) m_anim->sceneObject().SetActive(false);
}

void AnimationVFX::OnDisabled() {
    UnitAttachedVFX::OnDisabled();
    m_state = State::Inactive;  // a pooled owner's next life doesn't begin in the middle of it
}

void AnimationVFX::Internal_Play() {
    m_state = State::Playing;
    UnitAttachedVFX::Internal_Play();
    if (!m_anim) return;
    if (m_enableAndDisableSceneObject) m_anim->sceneObject().SetActive(true);
    if (m_showAnim) {
        m_anim->SetCurrentClip(m_showAnim);
        for (engine::ClipPlayer::ClipState& state : m_anim->States()) state.speed = m_speed;
    } else if (!m_anim->States().empty()) {
        m_anim->SetCurrentClip(m_anim->States().front().clip);
    }
    m_anim->Play();
}

void AnimationVFX::Internal_Hide() {
    UnitAttachedVFX::Internal_Hide();
    // Without a hide clip the show clip runs on to its end.
    if (!m_anim || !m_hideAnim) return;
    m_state = State::Hiding;
    m_anim->SetCurrentClip(m_hideAnim);
    m_anim->Stop();
    m_anim->Play();
}

void AnimationVFX::OnLateUpdate() {
    // When the object isn't switched, the state stays as it is until the next start, hide or
    // disabling.
    if (!m_anim || !m_enableAndDisableSceneObject || !m_anim->sceneObject().IsActive()) return;
    if (IsInFirstPass(*m_anim)) return;
    m_state = State::Inactive;
    m_anim->sceneObject().SetActive(false);
}

// Poses the object at the start of the show clip without playing it: the state is enabled with
// full weight for one sample, then disabled again.
void AnimationVFX::Sample() {
    if (!m_anim || !m_showAnim) return;
    m_anim->AddClip(m_showAnim);
    engine::ClipPlayer::ClipState& state = *m_anim->FindState(m_showAnim->Name());
    state.normalizedTime = 0;
    state.weight = 1;
    state.enabled = true;
    m_anim->Sample();
    state.enabled = false;
}
