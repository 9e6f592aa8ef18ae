#pragma once

#include <vector>

#include "engine/shown/models/renderer.h"
#include "game/units/attacks/hero_ability_component_base.h"

// A general's ability. One use lasts as long as its animation. While the local player could use it, the ground around
// their general shows where it would act.
class GeneralAbilityComp_Base : public HeroAbilityComponentBase {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityComp_Base>& type);

    void PreInit(GeneralUnit& general) override;
    void Init(HeroUnit& general) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnTriggerEvent(std::string_view id) override;
    void OnUpdate() override;  // the preview

    Fixed AbilityTotalTime() const { return m_abilityTotalTime; }  // seconds
    Fixed AbilityProgressTimer() const { return m_progressTimer; }
    float PrevisVisibility() const { return m_previsVisibilityMultiplier; }  // 0 to 1

protected:
    virtual void UpdateAbilityReadyPrevis();  // each rendered frame while the ability is ready

    GeneralUnit* m_general = nullptr;
    bool m_isTriggeredByAnimEvent = false;  // for kinds that can wait for the event "Ability"
    bool m_eventHasBeenTriggered = false;   // it has come in this use
    float m_buttonPulsePrevizAlphaMultiplier = 1;

private:
    bool ShowsPrevis() const;
    bool IsReadyToBeShown() const;
    void FadePrevis(float visibility);
    void ResetVisibilityPrevisAbility();
    void ApplyPrevisVisibility();

    std::vector<engine::Ref<engine::MeshRenderer>> m_abilityPreVisRenderer;
    float m_abilityPreVisFadeSpeed = 1.25f;  // each second

    Fixed m_abilityTotalTime;  // seconds
    Fixed m_progressTimer;
    float m_previsVisibilityMultiplier = 0;
};
