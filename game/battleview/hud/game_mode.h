/*
 * Declares the exchangeable section of the battle display: a shared base, one class for a live
 * battle and one for a replay. The HUD receives the section in AttachGameModeHUD, runs Init,
 * requests the Hidden state at once, and only then passes on decks and phases. After that the HUD
 * and its presenter talk to the base, except when looking up a unit's button, so calls that a mode
 * has no use for fall back on empty or null defaults. The base holds the tween lists and the deck
 * handle for both modes.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/objects/component.h"
#include "engine/objects/transform.h"
#include "engine/shown/views/camera.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hand/placement_unit_info.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/score/capture_counter.h"
#include "game/battleview/score/victory_points.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/entity_handle.h"
#include "game/ui/tweens/tweenable.h"
#include "game/ui/tweens/tweener.h"

namespace Messages {
inline constexpr QM::Message<bool> OnStartDisplayingVictoryPoints{"OnStartDisplayingVictoryPoints"};  // on the HUD?
}

// The part of the HUD that differs between a battle and a replay. Each state has tweens that bring its elements in.
class HUDGameMode : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDGameMode>& type);

    virtual void Init();
    virtual void InitDeck(PlayerDeck& deck);
    // HUD::CleanUp calls this before it disables itself, so it is the mode's last chance to give
    // back what its hands still hold.
    virtual void CleanUp() = 0;
    virtual void StateUpdate();
    // The HUD passes instant as true when it hides the section, on attaching and at the end, and
    // false for an ordinary change of phase.
    virtual void RequestState(HUDState state, bool instant);

    virtual void OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) = 0;
    // Empty by default so that the presenter can forward the call without asking which mode is
    // attached. The same holds for the next two, where a null button means that the mode has none
    // to offer.
    virtual void PlayBonusCardSequence(PlayerDeck& /*deck*/, const std::string& /*unitId*/) {}
    virtual void ShowPlacementUnitInfo(const PlayerDeck::CardSlot* /*card*/) {}
    virtual HUDGeneralAbilityButton* GetGeneralAbilityButton(bool /*localPlayer*/) const { return nullptr; }

    void OnTimeRemainingThresholdReached(int timeRemaining);
    void OnExtraTimeReached();
    void OnGameFinished();
    void OnCycleReplaySpeeds();

    PlayerDeck* Deck() const { return EntityAs<PlayerDeck>(m_deck); }  // the local player's
    HUDState CurrentState() const { return m_state; }
    // The HUD mirrors these by negating their x scale, which a second pass undoes. A transform
    // must therefore be listed once only, and not in the HUD's own list as well, or it ends up
    // unmirrored.
    const std::vector<engine::Ref<engine::Transform>>& FlippableTransforms() const { return m_flippableTransforms; }

protected:
    virtual void InitGeneralAbilityButtons() = 0;

    engine::Ref<HUDVictoryPoints> m_localPlayerVictoryPoints;
    engine::Ref<HUDVictoryPoints> m_remotePlayerVictoryPoints;

private:
    using Tweens = std::vector<engine::Ref<Tweenable_Base>>;
    const Tweens& TweensOf(HUDState state) const;

    // One list for each phase in which something is shown. Hidden has no list of its own.
    Tweens m_introTweeners;
    Tweens m_generalAbilityCinematicTweeners;
    Tweens m_emoteTweeners;
    Tweens m_inGameTweeners;
    Tweens m_outroTweeners;
    Tweens m_resultsTweeners;
    std::vector<engine::Ref<engine::Transform>> m_flippableTransforms;

    Tweens m_allTweenables;
    // Starts as Hidden, whereas the HUD's own state starts as IntroCamera. The two can differ
    // until the HUD has passed a phase on.
    HUDState m_state = HUDState::Hidden;
    // A handle, not a pointer, because the deck is an entity of the simulation with a lifetime of
    // its own. Deck() resolves it again on each call.
    EntityHandle m_deck;
    bool m_hasAbilityButtons = false;
    bool m_disableWhenTweenersFinished = false;
};

// A battle: the local player's hand and button.
class HUDGameModeStandard : public HUDGameMode {
public:
    static void Describe(engine::TypeBuilder<HUDGameModeStandard>& type);

    void Init() override;
    void InitDeck(PlayerDeck& deck) override;
    void CleanUp() override { m_actionBar->ResetBar(); }
    void StateUpdate() override;
    void RequestState(HUDState state, bool instant) override;
    void OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) override;
    void PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) override;
    // The card is passed on unchanged, null included, so the panel has to cope with both.
    void ShowPlacementUnitInfo(const PlayerDeck::CardSlot* card) override { m_placementUnitInfo->Show(card); }
    // The side is ignored because a battle has a single button. A question about the opponent's
    // general is answered with the local player's button too.
    HUDGeneralAbilityButton* GetGeneralAbilityButton(bool /*localPlayer*/) const override {
        return m_localPlayerGeneralAbilityButton.Get();
    }

    // Not part of the base: HUD::GetButtonForUnit casts to this class first and returns null for a
    // replay.
    HUDActionButton* GetButtonForUnit(const std::string& unitId) const { return m_actionBar->GetButtonForUnit(unitId); }
    std::vector<engine::RectTransform*> GetVictoryPointTransforms(bool localPlayer) const;
    engine::Camera* GetHudCamera() const;
    void ToggleVictoryPointsVisisble(bool visible);
    void ToggleNamesVisible(bool visible);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void InitGeneralAbilityButtons() override;

    engine::Ref<HUDActionBar> m_actionBar;
    engine::Ref<Tweener> m_actionBarScaleTweener;
    engine::Ref<HUDGeneralAbilityButton> m_localPlayerGeneralAbilityButton;
    engine::Ref<HUDBonusCardSequence> m_bonusCardSequence;
    engine::Ref<HUDPlacementUnitInfo> m_placementUnitInfo;
    engine::Ref<HUDCaptureCounter> m_captureCounter;
    QM::Listening m_listening;
};

// A replay: both sides' hands and buttons.
class HUDGameModeReplay : public HUDGameMode {
public:
    static void Describe(engine::TypeBuilder<HUDGameModeReplay>& type);

    void Init() override;
    void InitDeck(PlayerDeck& deck) override;
    void CleanUp() override;
    void RequestState(HUDState state, bool instant) override;
    void OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) override;
    void PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) override;
    // Here the side matters, since each player has a button. ShowPlacementUnitInfo is not
    // overridden, so that request does nothing in a replay.
    HUDGeneralAbilityButton* GetGeneralAbilityButton(bool localPlayer) const override;

private:
    void InitGeneralAbilityButtons() override;

    engine::Ref<HUDActionBar> m_actionBarLocal;
    engine::Ref<HUDActionBar> m_actionBarRemote;
    engine::Ref<HUDGeneralAbilityButton> m_localPlayerGeneralAbilityButton;
    engine::Ref<HUDGeneralAbilityButton> m_remotePlayerGeneralAbilityButton;
    engine::Ref<HUDBonusCardSequence> m_localBonusCardSequence;
    engine::Ref<HUDBonusCardSequence> m_remoteBonusCardSequence;
    engine::Ref<HUDCaptureCounter> m_localCaptureCounter;
    engine::Ref<HUDCaptureCounter> m_remoteCaptureCounter;
};

// Hands its scene's part to the HUD, and goes.
class HUDGameModeReparenter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDGameModeReparenter>& type);

    void OnCreated() override;

private:
    // The root that goes to HUD::AttachGameModeHUD, which moves it below the HUD's root and
    // initialises it there.
    engine::Ref<HUDGameMode> m_gameModeRoot;
};
