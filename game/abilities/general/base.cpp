/*
 * Times a general's ability and fades its preview on the ground. The simulation drives the first
 * part: Init resets the timer, and each step adds to it until the duration is reached. Rendered
 * frames drive the second: OnUpdate moves one visibility value towards 1 or 0 and writes it to the
 * preview's materials. PreInit has to come first, since it sets the general that both the preview
 * and the derived abilities work with.
 */
#include "game/abilities/general/base.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/host/match_host.h"
#include "game/sim/host/match_player.h"
#include "game/units/kinds/general_unit.h"

void GeneralAbilityComp_Base::Describe(engine::TypeBuilder<GeneralAbilityComp_Base>& type) {
    type.Class<HeroAbilityComponentBase>("GeneralAbilityComp_Base");
    ENGINE_FIELDS(m_isTriggeredByAnimEvent, m_abilityPreVisRenderer, m_abilityPreVisFadeSpeed);
}

void GeneralAbilityComp_Base::PreInit(GeneralUnit& general) {
    m_general = &general;
    ResetVisibilityPrevisAbility();
    for (const engine::Ref<engine::MeshRenderer>& mesh : m_abilityPreVisRenderer) {
        if (mesh) mesh->sceneObject().SetActive(general.Player()->IsLocalPlayer());
    }
}

void GeneralAbilityComp_Base::Init(HeroUnit& general) {
    HeroAbilityComponentBase::Init(general);
    m_progressTimer = Fixed::Zero;
    m_abilityTotalTime = general.GetAbilityDuration();
    m_eventHasBeenTriggered = false;
    FlagAbilityEffectStarted();
    ResetVisibilityPrevisAbility();
}

bool GeneralAbilityComp_Base::LockstepSimulate(Fixed timeStep) {
    m_progressTimer += timeStep;
    // Reaching the duration exactly is enough: with 1 second and steps of 0.25, the fourth step
    // returns true.
    return m_progressTimer >= m_abilityTotalTime;
}

void GeneralAbilityComp_Base::OnTriggerEvent(std::string_view id) {
    HeroAbilityComponentBase::OnTriggerEvent(id);
    if (id == "Ability") m_eventHasBeenTriggered = true;
}

// --- The preview

void GeneralAbilityComp_Base::OnUpdate() {
    if (!ShowsPrevis()) return;
    if (IsReadyToBeShown()) {
        UpdateAbilityReadyPrevis();
    } else {
        FadePrevis(0);
    }
    ApplyPrevisVisibility();
}

bool GeneralAbilityComp_Base::ShowsPrevis() const {
    return m_general && m_general->Player() && m_general->Player()->IsLocalPlayer() &&
           !m_abilityPreVisRenderer.empty() && !LockstepManager::Instance()->IsReplay() &&
           MatchHost::Get().GeneralAbilityEnabled();
}

// At exactly the cost the ability can be used, and the preview stays hidden.
bool GeneralAbilityComp_Base::IsReadyToBeShown() const {
    const LockstepEntity* deck = m_general->Player()->DeckEntity();
    // Without a deck or a resource bar the ability counts as not ready, and the preview fades out.
    const LockstepResourceBar* resources = deck ? deck->ResourceBar() : nullptr;
    return m_general->AbilityTimer() == 0 && m_general->AbilityChargeTimeRemaining() <= 0 && resources &&
           resources->Available() > m_general->AbilityCost();
}

void GeneralAbilityComp_Base::UpdateAbilityReadyPrevis() {
    FadePrevis(1);
}

void GeneralAbilityComp_Base::FadePrevis(float visibility) {
    // Each frame closes a part of the remaining gap, so the fade slows down as it nears its goal.
    // At a speed of 1.25 and a frame of 0.02 seconds the part is 0.025. The clamp keeps a long
    // frame from overshooting, and unscaled time keeps the fade independent of the game's speed.
    const float part = std::clamp(m_abilityPreVisFadeSpeed * engine::Clock::UnscaledDeltaTime(), 0.0f, 1.0f);
    m_previsVisibilityMultiplier = engine::Lerp(m_previsVisibilityMultiplier, visibility, part);
}

void GeneralAbilityComp_Base::ResetVisibilityPrevisAbility() {
    // This hides the preview at once, without a fade, also when a use begins.
    m_previsVisibilityMultiplier = 0;
    ApplyPrevisVisibility();
}

void GeneralAbilityComp_Base::ApplyPrevisVisibility() {
    for (const engine::Ref<engine::MeshRenderer>& mesh : m_abilityPreVisRenderer) {
        engine::Material* material = mesh ? mesh->OwnMaterial() : nullptr;
        if (!material) continue;
        material->SetFloat("_AlphaMultiplier", m_previsVisibilityMultiplier * m_buttonPulsePrevizAlphaMultiplier);
    }
}
