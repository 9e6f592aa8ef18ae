/*
 * These components put a general on the battle HUD: a button for the ability, the look of that
 * button, and a row of wounds. The button is bound to a player by Init, keeps its phase in a few
 * flags and holds a reference to the material controller, which has one tween list for entering
 * and another for leaving a phase. The wound display is bound to a player in the same way but
 * shares no state with the button.
 */
#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/motion/animator.h"
#include "game/audio/playback/audio_reference.h"
#include "game/battleview/hud_parts.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/tweens/tweener_group.h"

// Forward declarations are enough, because both types are used here through references, pointers
// and Ref.
class GeneralUnit;
class Player;

// The look of one general's button: two fills for its shader, and tweens for each phase.
class GeneralAbilityButtonMaterialController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityButtonMaterialController>& type);

    // Entering passes true, and leaving plays a different list with false and the instant flag, so
    // the old look drops at once while the new one eases in.
    void OnStartCooldown() { PlayAll(m_startCooldownTweeners, true); }
    void OnStartResourceChargeUp() { PlayAll(m_startResourceChargeTweeners, true); }
    void OnStartReady() { PlayAll(m_startReadyTweeners, true); }
    void OnLeaveCooldown() { PlayAll(m_stopCooldownTweeners, false, true); }
    void OnLeaveResourceChargeUp() { PlayAll(m_stopResourceChargeTweeners, false, true); }
    void OnLeaveReady() { PlayAll(m_stopReadyTweeners, false, true); }

    void OnUpdate() override;

    // Public, so code outside this class can write them directly; both hold 0.5 until that
    // happens.
    float CooldownReveal = 0.5f;
    float ResourceReveal = 0.5f;

private:
    engine::Ref<engine::Image> m_img;
    std::vector<engine::Ref<Tweener>> m_startCooldownTweeners;
    std::vector<engine::Ref<Tweener>> m_startResourceChargeTweeners;
    std::vector<engine::Ref<Tweener>> m_startReadyTweeners;
    std::vector<engine::Ref<Tweener>> m_stopCooldownTweeners;
    std::vector<engine::Ref<Tweener>> m_stopResourceChargeTweeners;
    std::vector<engine::Ref<Tweener>> m_stopReadyTweeners;
};

// Shows how a general's ability charges, waits for its cost and is ready. A tap asks for it.
class HUDGeneralAbilityButton : public engine::Component, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<HUDGeneralAbilityButton>& type);

    // The values index m_generalAbilityButtonTemplates: Argentor is 0 and Vesperine is 3, so a
    // change of order here needs the same change there. Unknown is -1 and must be ruled out before
    // indexing.
    enum class GeneralNames { Unknown = -1, Argentor, Brugnarr, DuskAugur, Vesperine };

    // The game modes call this from their StateUpdate once a match controller exists, so m_player
    // is still unset before then.
    void Init(Player& player);
    // The freeze comes from outside: the game modes forward it for the general of the matching
    // side.
    void SetButtonFrozenState(bool frozen);
    void AttemptTriggerGeneralAbility();
    // Answers from the stored flag, so it is as fresh as the last change of the look and does not
    // check the cost again.
    bool IsReady() const { return m_useButtonTriggered; }
    GeneralAbilityButtonMaterialController* GetButtonMaterialController() const {
        return m_buttonMaterialController.Get();
    }
    AudioReference* GetAudioReference() override { return &m_audioReference; }

    void OnUpdate() override;
    void OnDisabled() override { StopAudioOnDisable(); }

private:
    // This gives a pointer while the helpers below take a reference, so null has to be ruled out
    // before they are called.
    GeneralUnit* General() const;
    bool CanPay() const;
    void MakeLook(const GeneralUnit& general);
    void SetCountdownReady(bool ready);
    void SetAbilityActive(bool active);
    void FollowUse(const GeneralUnit& general);
    void UpdateReady(const GeneralUnit& general);
    void ShowFills(const GeneralUnit& general);

    std::vector<engine::Ref<engine::SceneObject>> m_generalAbilityButtonTemplates;  // by GeneralNames
    std::vector<engine::Ref<Tweener>> m_readyButtonTweens;
    std::vector<engine::Ref<Tweener>> m_resourcesReadyTweens;  // not while the general is frozen
    std::vector<engine::Ref<Tweener>> m_abilityActiveTweens;
    std::vector<engine::Ref<Tweener>> m_abilityTriggeredTweens;
    float m_abilityAudioFadeOutLength = 1;

    AudioReference m_audioReference;
    engine::Ref<engine::Animator> m_buttonStateAnimator;
    engine::Ref<GeneralAbilityButtonMaterialController> m_buttonMaterialController;
    engine::Ref<Player> m_player;
    bool m_countdownReady = false;
    bool m_isFrozen = false;
    bool m_useButtonTriggered = false;  // the ready look is on
    bool m_abilityActive = false;
};

// How many wounds a general can still take.
class HUDGeneralWounds : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDGeneralWounds>& type);

    void Init(Player& player);
    // Wounds count from 1 but the vectors below from 0, so the number is not an index as it
    // stands.
    void TriggerWoundAnim(int woundIdx);  // from 1
    void SetHealth(float healthPercent);

private:
    void RefreshText();

    std::vector<engine::Ref<TweenerGroup>> m_tweener;
    std::vector<engine::Ref<engine::Image>> m_woundsFill;
    bool m_woundsBlocks_RightToLeft = false;
    engine::Ref<TweenerGroup> m_woundCounterGraphicsTweeners;
    engine::Ref<engine::TextLabel> m_woundCounterText;
    engine::Ref<engine::ParticleSystem> m_woundTriggerParticles;

    engine::Ref<Player> m_player;
};
