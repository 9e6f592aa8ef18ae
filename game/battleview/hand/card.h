#pragma once

#include <optional>
#include <string>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/timeline.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/sim/commands/action.h"

// The picture of a card: art, frame, cost, and how it looks while it is drawn, chosen, played or too dear. It holds no
// state of the game: whoever owns it says what to show.
class HUDCard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDCard>& type);

    enum class State { Hidden, SpawnNewCard, Unselected, Selected, AbilityTransition, Played, HeroDied, Invalid };

    // The cost is the action's; without one, the definition's. Without a definition the card is hidden.
    void RefreshContents(const UnitDefinition* ud, const LockstepAction* spawnAction = nullptr);
    void ShowUnit(const std::string& unitId);  // of the match, at rest
    void SetState(State state);
    State CardState() const { return m_state; }
    bool IsInTransition() const { return m_cardAnimTimer > 0; }
    bool IsActive() const { return sceneObject().IsActive(); }

    void SetCost(int cost);  // told in ability mode, it is the ability's, and stays in sight
    void SetResourcePercent(float percent) { m_cooldownPercent = percent; }  // how much of the cost is there
    void SetCardLocked(bool locked);
    void SetAbilityMode(bool enable, bool instant);
    bool IsInAbilityMode() const { return m_abilityMode; }
    void SetFrozen(bool frozen) { m_frozen.on = frozen && !m_confused.on; }
    void SetConfused(bool confused) { m_confused.on = confused && !m_frozen.on; }
    void TriggerActivePulse() { m_activePulseTimer = 1; }

    void OnCreated() override { SetUp(); }
    void OnEnabled() override { TellAnimator(); }  // it forgets while it is inactive
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisabled() override { transform().SetLocalPosition({}); }

private:
    struct Condition {
        bool on = false;
        float alpha = 0;
        void Show(const engine::Ref<engine::Image>& overlay, float seconds);
    };

    void SetUp();
    void TellAnimator();
    void RefreshFrame();
    void RefreshArt();
    void ResetConditions();
    void ApplyShade();
    void ApplyPulse();
    void ApplyAbilityTransition(bool force);
    engine::Sprite* AbilitySprite() const;

    engine::Ref<engine::SceneObject> m_cardRoot;
    engine::Ref<engine::SceneObject> m_cardLockedOverlay;
    engine::Ref<engine::SceneObject> m_heroIcon;
    engine::Ref<engine::SceneObject> m_cardExtrasGeneral;
    engine::Ref<engine::SceneObject> m_cardExtrasLegendary;
    engine::Ref<engine::SceneObject> m_cardExtrasEpic;
    engine::Ref<engine::SceneObject> m_resourceCostGroup;
    engine::Ref<engine::Image> m_cardFrameImage;
    engine::Ref<engine::Image> m_cardArt;
    engine::Ref<engine::Image> m_frozenOverlay;
    engine::Ref<engine::Image> m_confusedOverlay;
    engine::Ref<engine::Image> m_activationGlowAbove;
    engine::Ref<engine::Image> m_activationGlowBelow;
    engine::Ref<engine::Sprite> m_overrideCardArtSprite;
    engine::Ref<engine::Sprite> m_overrideAbilitySprite;
    engine::Ref<engine::Sprite> m_cardFrameSpriteLegendary;
    engine::Ref<engine::Sprite> m_cardFrameSpriteEpic;
    engine::Ref<engine::Sprite> m_cardFrameSpriteRare;
    engine::Ref<engine::Sprite> m_cardFrameSpriteCommon;
    engine::Ref<engine::Material> m_cardFrameGeneral;
    engine::Ref<engine::Material> m_cardFrameLegendary;
    engine::Ref<engine::Material> m_cardFrameEpic;
    engine::Ref<engine::Material> m_cardFrameRare;
    engine::Ref<engine::Material> m_cardFrameCommon;
    engine::Curve m_activationGlowAlpha;
    engine::Ref<engine::TextLabel> m_resourceCostText;
    engine::Ref<engine::TimelinePlayer> m_heroAbilityTransition;
    engine::Color m_cardArtTint;
    float m_cardArtSaturationInAbilityState = 1;
    float m_abilityTransitionRate = 1;
    float m_abilityBounceRate = 1;
    engine::Curve m_abilityActiveBounce = engine::Curve::Constant(1);
    engine::Ref<engine::Transform> m_nextCardTransform;  // from where a drawn card flies
    float m_nextCardPosLerp = 1;                         // driven by the clip

    static constexpr float c_maxCooldownValue = 2;  // no shade at all

    State m_state = State::Invalid;
    std::optional<UnitDefinition> m_unitDef;
    UnitMetaDataIndex::UnitMetaData* m_unitMetaData = nullptr;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Material> m_frameMaterial;
    bool m_initialised = false;
    bool m_cardLocked = false;
    bool m_abilityMode = false;
    bool m_showsAbilityCost = false;
    float m_cardAnimTimer = 0;
    engine::Vec3 m_initialPos;
    engine::Vec3 m_costGroupInitialScale{1, 1, 1};
    float m_abilityPercent = 0;
    float m_abilityPercentPrev = 0;
    Condition m_frozen;
    Condition m_confused;
    float m_cooldownPercent = -1;
    float m_prevCooldownPercent = -1;
    float m_activePulseTimer = 0;
    engine::Vec4 m_abilityTexOfsScale;
};
