/*
 * Declares the single HUD of a running match, which other code reaches through Instance or through
 * the presenter it owns. It keeps two views of the phase: the one last passed to Show, and the one
 * its game mode section reports. Since that section arrives after the first frame, decks and a
 * phase can be stored until AttachGameModeHUD takes them. Most members are references wired up in
 * the scene, and the short methods here forward to them.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/bodies/collider.h"
#include "game/ar/model/looks/ar_mode_fade_to_black.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/bars/combat_text.h"
#include "game/battleview/emotes/panels.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/notices/banners.h"
#include "game/battleview/notices/connection.h"
#include "game/battleview/notices/intro.h"
#include "game/battleview/notices/messages.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/core/components/cached_component.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/players/team_colors.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/entity_handle.h"

class HUDPresenter;

// The root of what lies over a battle. It leads the display through the phases of the match, takes in the part for a
// battle or a replay, which comes a little later with a scene of its own, and is the way to all its panels.
class HUD : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<HUD>& type);

    using HUDState = ::HUDState;
    static constexpr int c_updatePriority = 50;  // after the simulated frames

    HUD();
    ~HUD() override;
    static HUD* Instance();  // none before its first frame and after the match
    // Compares with the phase last passed to Show and is false without a HUD. Hide does not change
    // that phase, so this can still be true while everything is switched off.
    static bool IsIn(HUDState state) { return Instance() && Instance()->State() == state; }

    void Show(HUDState state);
    void Hide();
    void CleanUp();
    HUDState State() const { return m_state; }
    HUDState PreviousState() const { return m_previousState; }
    // What the section itself reports, in contrast to State(). Before the section is attached it
    // is Hidden, even if Show has already recorded a phase.
    HUDState CurrentState() const {
        return m_gameModeSpecificHUD ? m_gameModeSpecificHUD->CurrentState() : HUDState::Hidden;
    }

    // Expected once per match: it also collects the connection-dependent parts, and a second call
    // would add them to the list again.
    void AttachGameModeHUD(HUDGameMode& modeRootObject);
    void InitDeck(PlayerDeck& deck);
    // Null until the section is attached, so callers have to test it.
    HUDGameMode* GameModeHUD() const { return m_gameModeSpecificHUD.Get(); }
    HUDBarManager& HealthBarManager() const { return *m_healthBarManager; }
    HUDMessages& Announcements() const { return *m_messages; }
    engine::CanvasScaler& GetCanvasScaler() const { return *m_canvasScaler; }
    HUDActionButton* GetButtonForUnit(const std::string& unitId) const;

    void ShowMessage(const std::string& msgID);
    // Show also switches this overlay in most phases, so a value set from outside lasts until the
    // next such phase.
    void ShowIntroOverlay(bool show) { m_introHUD->sceneObject().SetActive(show); }
    void TriggerIntroPhase(HUDIntro::Phase introPhase);
    void TriggerGeneralAbilityWarning(Player& plr) { m_abilityWarnings->Trigger(plr); }
    void OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral);
    void HideEmotesPicker();
    void ShowEmote(const EmoteData& emote, Player& player);
    // The colours may be null, as for an entity without an owner. Nothing is spawned while damage
    // numbers are turned off or the parent of the texts is inactive.
    void SpawnCombatText(engine::Vec3 worldPos, std::string strMsg, HUDCombatText::Style eStyle, const TeamColors* cols,
                         bool bCrit);
    void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& cols, float maxFade);
    void OnQuitGameButton();

    void SetFlipped(bool flipped);  // for the second of two devices around one table
    void ToggleFlipped() { SetFlipped(!m_currentFlipState); }
    engine::Vec3 ScreenPosToHUDWorldPos(engine::Vec3 screenPos) const;

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void Init();
    void InitEmotes();

    engine::Ref<engine::SceneObject> m_hudRoot;
    engine::Ref<engine::SceneObject> m_emotesRoot;
    engine::Ref<engine::SceneObject> m_InSceneHUD;
    engine::Ref<engine::SceneObject> m_commonHUDOverlayRoot;
    engine::Ref<engine::CanvasScaler> m_canvasScaler;
    engine::Ref<engine::RectTransform> m_HUDCanvasRect;
    // Parent of all living combat texts. CleanUp returns each of its children to the pool, so
    // nothing that isn't pooled belongs below it.
    engine::Ref<engine::RectTransform> m_CombatTextParent;
    engine::Ref<HUDBarManager> m_healthBarManager;
    engine::Ref<HUDAbilityWarnings> m_abilityWarnings;
    engine::Ref<HUDCombatText> m_CombatTextTemplate;
    engine::Ref<HUDNetworkError> m_networkErrorPanel;
    engine::Ref<HUDMessages> m_messages;
    engine::Ref<HUDIntro> m_introHUD;
    // This one, both emote panels and the toolbar may be unset, and the code tests them before
    // calling their methods. The emotes canvas is used without a test.
    engine::Ref<ARModeFadeToBlack> m_arModeFadeToBlack;
    engine::Ref<HUDEmotesPickerPanel> m_emotesPickerPanel;
    engine::Ref<HUDEmotesActivePanel> m_emotesActivePanel;
    engine::Ref<engine::Canvas> m_emotesCanvas;
    engine::Ref<HUDToolbar> m_toolbar;
    std::vector<engine::Ref<engine::Transform>> m_flippableTransforms;

    // Created in Init and released in OnDestroyed. It holds a reference back to this HUD and so
    // must not outlive it.
    std::unique_ptr<HUDPresenter> m_presenter;
    HUDState m_state = HUDState::IntroCamera;
    HUDState m_previousState = HUDState::IntroCamera;
    engine::Ref<HUDGameMode> m_gameModeSpecificHUD;
    std::optional<HUDState> m_earlyState;  // what came before the game mode's part was there
    // Decks that came before the section, as handles, because they may vanish before it arrives.
    std::vector<EntityHandle> m_earlyDecks;
    std::vector<engine::Ref<HUDHideIfDisconnected>> m_hiddenIfDisconnected;
    // Whether the flippable transforms are mirrored now. Mirroring only toggles, so this flag is
    // the sole record of which way they face.
    bool m_currentFlipState = false;
};
