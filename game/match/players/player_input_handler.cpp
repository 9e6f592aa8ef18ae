#include "game/match/players/player_input_handler.h"

#include "engine/canvas/event_system.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/raycaster.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"
#include "engine/shown/views/camera.h"
#include "engine/time/clock.h"
#include "game/core/components/input_qm.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/hud.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/spawning/arena_object_selector.h"

using engine::Input;
using engine::Vec2;
using engine::Vec3;

namespace {

Vec2 PointerPosition() {
    const Vec3 position = QM::Input_QM::PrimaryTouchPosition();
    return {position.x, position.y};
}

Vec2 ScreenSize() {
    const engine::Device& device = engine::Device::Current();
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

void HidePlacementIndicator(PlacementResult result) {
    if (const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance()) hud->HidePlacementIndicator(result);
}

// Also in a frame that nobody looked at here.
bool IsLetGo() {
    return QM::Input_QM::IsPrimaryTouchReleased() || !Input::PointerHeld();
}

}  // namespace

void PlayerInputHandler::Describe(engine::TypeBuilder<PlayerInputHandler>& type) {
    type.Class<engine::Component>("PlayerInputHandler");
    ENGINE_FIELDS(m_cursorRaisePercent, m_cursorRaiseAmountAsScreenPercent);
}

const engine::EnumTable& EnumTableOf(PlayerInputHandler::State) {
    static constexpr engine::EnumMember members[] = {
        {"Idle", 0},    {"Clicking", 1},          {"Dragging", 2},
        {"Zooming", 3}, {"PreGeneralAbility", 4}, {"GeneralAbilityCinematic", 5}};
    static constexpr engine::EnumTable table{"PlayerInputHandler.State", members};
    return table;
}

void PlayerInputHandler::Init(Player& localPlayer) {
    m_state = State::Idle;
    m_localPlayer = localPlayer;
    m_realTimeSinceInit = 0;
    m_replayZooming = false;
    sceneObject().SetActive(true);
}

void PlayerInputHandler::Shutdown() {
    HidePlacementIndicator(PlacementResult::Cancelled);  // the cards go with the match
    m_localPlayer = nullptr;
    sceneObject().SetActive(false);
}

PlayerDeck* PlayerInputHandler::Deck() const {
    return m_localPlayer ? m_localPlayer->Deck() : nullptr;
}

PlayerDeck::CardSlot* PlayerInputHandler::SelectedCard() const {
    PlayerDeck* deck = Deck();
    return deck ? deck->GetSelectedCard() : nullptr;
}

// --- Each frame

void PlayerInputHandler::OnUpdate() {
    m_realTimeSinceInit += engine::Clock::UnscaledDeltaTime();
    if (GameManager::Instance()->IsReplayMode()) return HandleReplay();
    HandleInput();
    AimCameras();
    PlacementView::Get().ShowPlacementUnitInfo(SelectedCard());
}

void PlayerInputHandler::HandleReplay() {
    if (BattleCameras::Get().IsCinematicCameraActive()) return;
    m_cancelAnyInput = GameManager::Instance()->IsPlayerInteractionBlocked();
    if (!Input::PointerHeld() || m_cancelAnyInput) {
        BattleCameras::Get().SetZoomedCamera(false, {});
        m_replayZooming = false;
    } else if (m_replayZooming || !RaycastPointerAgainstHUD().m_hitToolBar) {
        HandleInput_Zooming();
        m_replayZooming = true;
    }
}

void PlayerInputHandler::HandleInput() {
    PlayerDeck* deck = Deck();
    if (!deck) return;
    m_shouldMinimizeActionBar = false;
    m_cancelAnyInput = GameManager::Instance()->IsPlayerInteractionBlocked();
    BattleCameras::Get().SetZoomParams(false, false, 0);
    if (m_cancelAnyInput) deck->DeselectAll();

    switch (m_state) {
        case State::Idle:
            HandleInput_Idle();
            break;
        case State::Dragging:
            HandleInput_Dragging();
            break;
        case State::Zooming:
            HandleInput_Zooming();
            break;
        case State::GeneralAbilityCinematic:
            HandleInput_GeneralAbilityCinematic();
            break;
        case State::Clicking:
        case State::PreGeneralAbility:
            break;
    }

    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    if (!hud) return;
    if (const PlayerDeck::CardSlot* card = SelectedCard()) {
        hud->ShowAreaConstraintIndicator(*card);
    } else {
        hud->HideAreaConstraintIndicator();
    }
}

void PlayerInputHandler::AimCameras() {
    BattleCameras& cameras = BattleCameras::Get();
    if (cameras.IsCinematicCameraActive() || m_state == State::Zooming) return;
    if (const PlayerDeck::CardSlot* card = SelectedCard()) {
        HeroUnit* hero = GameManager::Instance()->HasMatchEnded() ? nullptr : card->Hero();
        const ActionTargeting& targeting = card->CurrentAction()->Targeting();
        const bool hasRadius = hero && targeting.m_targetArea != LockstepActionArea::NearFriendlyUnit;
        cameras.InitHeroTrackingCamera(hero, hasRadius ? targeting.m_targetAreaRadius.FloatValue() : 0);
    } else if (!cameras.IsAbilityCameraActive()) {
        cameras.InitHeroTrackingCamera(nullptr, 0);
        cameras.LeavePlacementCamera();
    }
}

// --- Presses

void PlayerInputHandler::HandleInput_Idle() {
    if (m_cancelAnyInput) return;
    const bool isTapTaken = Input::PointerPressed() && !SelectedCard() && SelectArenaObject();
    if (Input::PointerPressed() && !isTapTaken) return Press();
    // Ends a press that selected a card without dragging it.
    if (Input::PointerReleased() && SelectedCard()) HandleInput_Dragging();
}

void PlayerInputHandler::Press() {
    const PointerRaycastHit hit = RaycastPointerAgainstHUD();
    if (hit.m_hitButton) return PressCard(hit);
    if (SelectedCard()) return BeginDragging();
    const BattleCameras& cameras = BattleCameras::Get();
    if (cameras.HasIntroCameraFinished() && !hit.m_hitCanvasRaycastTarget && !cameras.IsArActive()) {
        m_state = State::Zooming;
    }
}

void PlayerInputHandler::PressCard(const PointerRaycastHit& hit) {
    PlayerDeck::CardSlot& card = hit.m_hitButton->GetCardSlot();
    if (card.ActionPending()) return;
    m_wasCardAlreadySelected = card.IsSelected();
    Deck()->DeselectAll();
    hit.m_hitButton->SelectCard();
    m_pickUpArea = hit.m_buttonArea;
    m_hasDraggedCardFromHUD = false;
    const PlayerDeck::CardSlot* selected = SelectedCard();
    if (selected && selected->InteractionType() != LockstepActionInteractionType::Click) BeginDragging();
}

void PlayerInputHandler::BeginDragging() {
    m_dragStartTime = m_realTimeSinceInit;
    m_state = State::Dragging;
}

// What is let go over another window is never heard of here, so the card goes back to the hand.
void PlayerInputHandler::CancelPress(bool isAway) {
    if (!isAway || !Input::PointerHeld() || !SelectedCard()) return;
    Deck()->DeselectAll();
    HidePlacementIndicator(PlacementResult::Cancelled);
    if (m_state == State::Dragging) m_state = State::Idle;
}

// --- A card on its way to the arena

void PlayerInputHandler::HandleInput_Dragging() {
    if (m_cancelAnyInput) Deck()->DeselectAll();
    PlayerDeck::CardSlot* card = SelectedCard();
    if (!card) {
        HidePlacementIndicator(PlacementResult::Cancelled);
        m_state = State::Idle;
        return;
    }
    m_shouldMinimizeActionBar = m_hasDraggedCardFromHUD;
    const bool isOverDeckPanel = RaycastPointerAgainstHUD().m_hitDeckPanel || m_pickUpArea.Contains(PointerPosition());
    MoveIndicator(*card, isOverDeckPanel);
    if (IsLetGo()) return ReleaseCard(*card, isOverDeckPanel);

    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    if (!isOverDeckPanel && hud && hud->IsCurrentPositionValid()) m_hasDraggedCardFromHUD = true;
    if (m_realTimeSinceInit - m_dragStartTime <= k_dragZoomDelay) return;
    const bool staysInTerritory = card->SpawnAction()->Targeting().m_targetArea == LockstepActionArea::Territory;
    BattleCameras::Get().SetZoomParams(m_hasDraggedCardFromHUD, staysInTerritory, CursorRaise());
}

// Above the horizon the indicator stays where it is.
void PlayerInputHandler::MoveIndicator(PlayerDeck::CardSlot& card, bool isOverDeckPanel) {
    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    const Vec2 raised = PointerPosition() + Vec2{0, ScreenSize().y * CursorRaise()};
    const std::optional<Vec3> ground = RaycastGroundPosition(raised);
    if (!hud || !ground) return;
    if (isOverDeckPanel) {
        hud->HidePlacementIndicator(PlacementResult::Cancelled);
    } else {
        hud->ShowPlacementIndicator(card, *ground);
    }
}

void PlayerInputHandler::ReleaseCard(PlayerDeck::CardSlot& card, bool isOverDeckPanel) {
    m_state = State::Idle;
    if (isOverDeckPanel) {
        // The first tap on a card selects it, the next one or a drag out and back lets it go.
        if (m_hasDraggedCardFromHUD || m_wasCardAlreadySelected) Deck()->DeselectAll();
        return HidePlacementIndicator(PlacementResult::Cancelled);
    }
    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    const bool isPlayed = hud && hud->IsCurrentPositionValid() &&
                          Deck()->RequestPlayCard(card, FixedVec3::CreateFromFloat(hud->GetConstrainedTargetPos()));
    HidePlacementIndicator(isPlayed ? PlacementResult::Success : PlacementResult::Failed);
    Deck()->DeselectAll();
}

// --- A closer look

void PlayerInputHandler::HandleInput_Zooming() {
    if (m_cancelAnyInput) {
        m_state = State::Idle;
        return;
    }
    if (IsLetGo()) {
        m_state = State::Idle;
        BattleCameras::Get().SetZoomedCamera(false, {});
        return;
    }
    m_shouldMinimizeActionBar = true;
    const Vec2 pointer = PointerPosition();
    const Vec2 screen = ScreenSize();
    BattleCameras::Get().SetZoomedCamera(true, {pointer.x / screen.x, pointer.y / screen.y, 0});
}

void PlayerInputHandler::CyclePlayerCamera() {
    BattleCameras::Get().CycleGameplayCameras();
}

// --- The general's ability

void PlayerInputHandler::OnTriggerGeneralAbilitySequence() {
    m_state = State::PreGeneralAbility;
    if (PlayerDeck* deck = Deck()) deck->DeselectAll();
    PlacementView::Get().ShowPlacementUnitInfo(nullptr);
    HidePlacementIndicator(PlacementResult::Cancelled);
    MatchView::Get().Show(HUDState::GeneralAbilityCinematic);
    GeneralUnit* general = m_localPlayer ? m_localPlayer->GetGeneralUnit() : nullptr;
    if (general) Present([&](BattlePresentation& view) { view.WarnOfGeneralAbility(*general); });
}

void PlayerInputHandler::OnBeginGeneralAbilitySequence() {
    constexpr float c_delay = 1;  // seconds
    const GeneralUnit* general = m_localPlayer ? m_localPlayer->GetGeneralUnit() : nullptr;
    if (!general || !general->ShouldShowGeneralAbilityRigSequence()) return;
    m_generalAbilityCameraDelayTimer = c_delay;
    m_state = State::GeneralAbilityCinematic;
}

void PlayerInputHandler::HandleInput_GeneralAbilityCinematic() {
    m_cancelAnyInput = true;
    BattleCameras& cameras = BattleCameras::Get();
    if (m_generalAbilityCameraDelayTimer > 0) {
        m_generalAbilityCameraDelayTimer -= engine::Clock::UnscaledDeltaTime();
        if (m_generalAbilityCameraDelayTimer > 0) return;
        if (GeneralUnit* general = m_localPlayer->GetGeneralUnit()) cameras.PlayGeneralAbility(*general);
    }
    if (cameras.IsCinematicCameraActive()) return;
    MatchView::Get().Show(HUDState::InGame);
    m_state = State::Idle;
}

void PlayerInputHandler::OnEndGeneralAbilitySequence() {
    const bool picksEmote = PlacementView::Get().CurrentState() == HUDState::EmotePick;
    if (!picksEmote && !GameManager::Instance()->IsInGameFinishedState()) MatchView::Get().Show(HUDState::InGame);
}

// --- What lies under the pointer

std::optional<Vec3> PlayerInputHandler::RaycastGroundPosition(Vec2 screenPoint) {
    const engine::Camera* camera = BattleCameras::Get().GetMainCamera();
    if (!camera) return std::nullopt;
    const engine::Ray ray = camera->ScreenRay(screenPoint);
    const float distance = ray.direction.y == 0 ? -1 : -ray.origin.y / ray.direction.y;
    if (distance <= 0) return std::nullopt;
    const Vec3 ground = GameManager::Instance()->WorldSpaceToGameplaySpace(ray.At(distance));
    return Vec3{ground.x, 0, ground.z};
}

bool PlayerInputHandler::SelectArenaObject() {
    const engine::Camera* camera = BattleCameras::Get().GetMainCamera();
    const std::optional<engine::RayHit> hit =
        camera ? engine::FirstHit(camera->ScreenRay(PointerPosition())) : std::nullopt;
    ArenaObjectSelector* selector = hit ? hit->collider->GetComponent<ArenaObjectSelector>() : nullptr;
    return selector && selector->OnSelected();
}

PlayerInputHandler::PointerRaycastHit PlayerInputHandler::RaycastPointerAgainstHUD() {
    PointerRaycastHit hit;
    if (!engine::EventSystem::Current()) return hit;
    const HUDState state = PlacementView::Get().CurrentState();
    for (const engine::RaycastHit& result : engine::RaycastAll(PointerPosition())) {
        hit.m_hitCanvasRaycastTarget = true;
        if (CardButton* button = result.object->GetComponentAbove<CardButton>(engine::Inactive::Include)) {
            if (state != HUDState::InGame) continue;
            hit.m_hitDeckPanel = true;
            hit.m_hitButton = button;
            hit.m_buttonArea = result.object->GetComponent<engine::Graphic>()->ScreenRect();
            break;
        }
        const std::string& tag = result.object->Tag();
        if (state == HUDState::InGame) {
            hit.m_hitDeckPanel |= tag == "DeckPanel";
            hit.m_hitToolBar |= tag == "HUDToolBar";
        } else if (state == HUDState::EmotePick) {
            hit.m_hitDeckPanel |= tag == "EmotePicker";
        }
    }
    return hit;
}
