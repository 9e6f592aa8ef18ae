#pragma once

#include <optional>

#include "engine/objects/component.h"
#include "game/match/placement/view.h"
#include "game/match/players/player_deck.h"

class Player;

// Turns the local player's touches into cards played, taps on the arena and a closer look at it. Works once a rendered
// frame; the match hears of it only by commands. In a replay it does nothing but zoom.
class PlayerInputHandler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerInputHandler>& type);

    enum class State {
        Idle,
        Clicking,  // reserved
        Dragging,
        Zooming,
        PreGeneralAbility,
        GeneralAbilityCinematic,
    };
    static constexpr float k_dragZoomDelay = 0.2f;  // seconds

    void Init(Player& localPlayer);  // from here on it works, until Shutdown
    void Shutdown();
    void OnUpdate() override;
    void OnApplicationPaused(bool paused) override { CancelPress(paused); }
    void OnApplicationFocused(bool focused) override { CancelPress(!focused); }

    State GetState() const { return m_state; }
    bool IsIdle() const { return m_state == State::Idle; }
    bool ShouldMinimizeActionBar() const { return m_shouldMinimizeActionBar; }

    // --- The cinematic of the local general's ability, during which no touch counts
    void OnTriggerGeneralAbilitySequence();  // it is about to begin
    void OnBeginGeneralAbilitySequence();
    void OnEndGeneralAbilitySequence();

    void CyclePlayerCamera();  // for the developer console

    // Where a ray through the point of the screen meets the arena's ground, in gameplay space.
    static std::optional<engine::Vec3> RaycastGroundPosition(engine::Vec2 screenPoint);

private:
    // What of the HUD lies under the pointer.
    struct PointerRaycastHit {
        bool m_hitCanvasRaycastTarget = false;  // anything at all
        bool m_hitDeckPanel = false;
        bool m_hitToolBar = false;
        CardButton* m_hitButton = nullptr;
        engine::Rect m_buttonArea;  // in pixels
    };

    void HandleReplay();
    void HandleInput();
    void HandleInput_Idle();
    void HandleInput_Dragging();
    void HandleInput_Zooming();
    void HandleInput_GeneralAbilityCinematic();

    void Press();
    void PressCard(const PointerRaycastHit& hit);
    void BeginDragging();
    void CancelPress(bool isAway);
    void MoveIndicator(PlayerDeck::CardSlot& card, bool isOverDeckPanel);
    void ReleaseCard(PlayerDeck::CardSlot& card, bool isOverDeckPanel);
    void AimCameras();
    float CursorRaise() const { return m_cursorRaisePercent * m_cursorRaiseAmountAsScreenPercent; }

    static PointerRaycastHit RaycastPointerAgainstHUD();
    static bool SelectArenaObject();  // whether one took the tap
    PlayerDeck* Deck() const;
    PlayerDeck::CardSlot* SelectedCard() const;

    float m_cursorRaisePercent = 1;
    float m_cursorRaiseAmountAsScreenPercent = 0.06f;  // how far above the finger a card is placed

    State m_state = State::Idle;
    engine::Ref<Player> m_localPlayer;
    engine::Rect m_pickUpArea;             // where the card lay in the hand, which shrinks during a drag
    bool m_hasDraggedCardFromHUD = false;  // during this drag it was over a place where it may be played
    bool m_wasCardAlreadySelected = false;
    bool m_shouldMinimizeActionBar = false;
    bool m_cancelAnyInput = false;
    bool m_replayZooming = false;
    float m_realTimeSinceInit = 0;
    float m_dragStartTime = 0;
    float m_generalAbilityCameraDelayTimer = 0;
};
const engine::EnumTable& EnumTableOf(PlayerInputHandler::State);
