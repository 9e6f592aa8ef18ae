/*
 * Passes the messages of the opening sequence on to the animator of a comet's model, and turns a
 * second component, the extractor, smoothly towards a target or back to where it began. For
 * Comet3D each message sets a trigger or a flag, and the animator decides what follows. The
 * extractor turns only while it is called, one step each time.
 */
#include "game/meta/chests/ui/opening/stage/comet_3d.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

void Comet3D::Describe(engine::TypeBuilder<Comet3D>& type) {
    type.Class<engine::Component>("Comet3D");
    ENGINE_FIELDS(m_animator);
}

// Not as it starts: the first reward is announced before its first frame.
void Comet3D::OnCreated() {
    // A listening of its own, so that the first skip can end it while the other messages are still
    // heard.
    m_listeningForSkip.To(Messages::OnGachaSequenceIntroSkipped, this, &Comet3D::OnGachaSequenceIntroSkipped);
    m_listening.To(Messages::OnGachaSequenceTapComet, this, &Comet3D::OnGachaSequenceTapComet);
    m_listening.To(Messages::OnGachaSequenceCometExplode, this, &Comet3D::OnGachaSequenceCometExplode);
    m_listening.To(Messages::OnGachaSequenceStep, this, &Comet3D::OnGachaSequenceStep);
}

void Comet3D::OnGachaSequenceIntroSkipped() {
    m_listeningForSkip.Stop();
    if (m_animator) {
        m_animator->ResetTrigger("Tap");  // of the fall: its gift is out already
        m_animator->SetTrigger("Skip");
    }
    m_introSkipped = true;
}

void Comet3D::OnGachaSequenceTapComet() {
    if (m_animator) m_animator->SetTrigger("Tap");
}

void Comet3D::OnGachaSequenceCometExplode() {
    if (m_animator) m_animator->SetTrigger("Explode");
}

void Comet3D::OnGachaSequenceStep(GachaRewardStepType rewardType, std::optional<CurrencyType> /*currencyType*/) {
    // A flag, not a trigger: it holds until a step of the kind None clears it.
    if (m_animator) m_animator->SetBool("Aside", rewardType != GachaRewardStepType::None);
}

void CometExtractor::Describe(engine::TypeBuilder<CometExtractor>& type) {
    type.Class<engine::Component>("CometExtractor");
    ENGINE_FIELDS(m_lerpToTargetSpeed, m_lerpToStartingSpeed);
    type.Operation("ReturnToStartRotation", &CometExtractor::ReturnToStartRotation);
}

void CometExtractor::OnStarted() {
    m_startingRotation = transform().Rotation();
}

void CometExtractor::LookAt(engine::Transform* target) {
    if (!target) return;
    TurnTowards(engine::Quat::LookRotation(target->Position() - transform().Position(), {0, 1, 0}),
                m_lerpToTargetSpeed);
}

void CometExtractor::ReturnToStartRotation() {
    TurnTowards(m_startingRotation, m_lerpToStartingSpeed);
}

void CometExtractor::TurnTowards(engine::Quat rotation, float speed) {
    // At a speed of 3.5, a frame of 0.02 seconds covers 0.07 of the turn that is left, so it slows
    // as it nears. A frame of 0.5 seconds would give 1.75; the clamp makes that 1, which lands on
    // the target and not beyond it.
    const float share = std::clamp(engine::Clock::DeltaTime() * speed, 0.0f, 1.0f);
    transform().SetRotation(engine::Slerp(transform().Rotation(), rotation, share));
}
