/*
 * Runs the display of a match, from loading its layout to returning its pooled texts. Init
 * publishes the instance, creates the presenter through which the match and the simulation reach
 * it, and loads a second scene with the battle or replay section. Decks and the latest phase that
 * arrive before that section are stored, and AttachGameModeHUD hands them over. From then on Show
 * switches the panels for each phase and passes it to the section, while OnUpdate drives section,
 * bars and connection-dependent parts until CleanUp disables the component.
 */
#include "game/battleview/hud/hud.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/text_label.h"
#include "engine/device/device.h"
#include "engine/objects/layers.h"
#include "engine/objects/scene.h"
#include "game/ar/session/ar_view.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/playback/ui_audio_type.h"
#include "game/battleview/hud/presenter.h"
#include "game/battleview/hud_parts.h"
#include "game/core/pools/pool_manager.h"
#include "game/core/settings/debug_values.h"
#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_phases.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/skin/root.h"
#include "game/widgets/parts.h"

namespace {

struct RunningHUD {
    engine::Ref<HUD> hud;
};

// Flips each transform left to right and swaps the alignment of its label. It is its own inverse:
// a second call restores the first layout, so callers must keep track of whether the transforms
// are mirrored.
void Mirror(const std::vector<engine::Ref<engine::Transform>>& transforms) {
    for (const engine::Ref<engine::Transform>& transform : transforms) {
        if (!transform) continue;
        transform->SetLocalScale(Scale(transform->LocalScale(), engine::Vec3{-1, 1, 1}));
        auto* const label = transform->GetComponent<engine::TextLabel>();
        if (!label) continue;
        // The remainder by 3 is the column, so left and right change places within their row and
        // centre stays. For example 3 becomes 3 + 2 - 0 = 5, 5 becomes 5 + 2 - 4 = 3, and 4 stays
        // 4 + 2 - 2 = 4.
        const int alignment = static_cast<int>(label->TextAlignment());  // rows of left, centre, right
        label->SetTextAlignment(static_cast<engine::Alignment>(alignment + 2 - 2 * (alignment % 3)));
    }
}

}  // namespace

void HUD::Describe(engine::TypeBuilder<HUD>& type) {
    type.Class<QM::CachedComponent>("HUD");
    type.UpdatePriority(c_updatePriority);
    type.Operation("OnQuitGameButton", &HUD::OnQuitGameButton);
    ENGINE_FIELDS(m_hudRoot, m_emotesRoot, m_InSceneHUD, m_commonHUDOverlayRoot, m_canvasScaler, m_HUDCanvasRect,
                  m_CombatTextParent, m_healthBarManager, m_abilityWarnings, m_CombatTextTemplate, m_networkErrorPanel,
                  m_messages, m_introHUD, m_arModeFadeToBlack, m_emotesPickerPanel, m_emotesActivePanel, m_emotesCanvas,
                  m_toolbar, m_flippableTransforms);
}

// Constructor and destructor are defined here because the header only declares HUDPresenter, and
// the unique_ptr to it needs the complete type.
HUD::HUD() = default;
HUD::~HUD() = default;

HUD* HUD::Instance() {
    return engine::ProcessState<RunningHUD>().hud.Get();
}

// The roots stay off until a phase is shown, so nothing appears in the frames before that.
void HUD::OnCreated() {
    UIRoot::MakeIfMissing();
    m_hudRoot->SetActive(false);
    m_emotesRoot->SetActive(false);
    m_abilityWarnings->Init();
}

void HUD::OnStarted() {
    Init();
    Hide();
}

void HUD::Init() {
    // The instance is set before the presenter exists and the layout scene is loaded, so that
    // whatever they bring up can already find this HUD.
    engine::ProcessState<RunningHUD>().hud = this;
    m_presenter = std::make_unique<HUDPresenter>(*this);
    m_commonHUDOverlayRoot->SetActive(true);
    m_healthBarManager->Reset();
    m_networkErrorPanel->Init();
    m_messages->Init();
    m_hudRoot->SetActive(true);
    m_introHUD->ClearInfoPanels();
    if (m_toolbar) m_toolbar->Init();
    engine::Scenes::Load(
        GameManager::Instance()->IsReplayMode() ? HUDScenes::c_replayLayout : HUDScenes::c_battleLayout,
        engine::LoadSceneMode::Additive);
}

void HUD::OnUpdate() {
    if (m_gameModeSpecificHUD) m_gameModeSpecificHUD->StateUpdate();
    m_healthBarManager->ParentUpdate();
    // The list is filled once, on attaching. Parts destroyed since then test false and are
    // skipped.
    for (const auto& part : m_hiddenIfDisconnected) {
        if (part) part->Refresh();
    }
}

void HUD::CleanUp() {
    // Cleared only if it still points here, so that a late clean-up does not remove a HUD that has
    // taken over meanwhile.
    if (Instance() == this) engine::ProcessState<RunningHUD>().hud = nullptr;
    // SpawnCombatText places pooled texts below this parent. They go back to the pool here, or
    // they would be destroyed along with the HUD.
    for (const engine::Ref<engine::SceneObject>& text : m_CombatTextParent->sceneObject().Children())
        QM::PoolManager::ReturnToPool(text.Get());
    m_healthBarManager->Reset();
    if (m_gameModeSpecificHUD) m_gameModeSpecificHUD->CleanUp();
    SetEnabled(false);
}

void HUD::OnDestroyed() {
    // The presenter's destructor withdraws it from the views it serves, so no call reaches a
    // destroyed HUD through it.
    m_presenter.reset();
}

// --- The game mode's part

void HUD::AttachGameModeHUD(HUDGameMode& modeRootObject) {
    // Set first, because SetFlipped and InitDeck further down look at this member to reach the new
    // section.
    m_gameModeSpecificHUD = modeRootObject;
    modeRootObject.sceneObject().SetParent(m_hudRoot.Get(), engine::Keep::LocalValues);
    modeRootObject.Init();
    modeRootObject.RequestState(HUDState::Hidden, true);
    // SetFlipped returns early when the value is unchanged, so a section that joins an already
    // mirrored HUD has to catch up here. With the flag at true, a following SetFlipped(false) then
    // turns both sets back together.
    if (m_currentFlipState) Mirror(modeRootObject.FlippableTransforms());
    SetFlipped(IsMirroredDevice() && ARView::IsOn());
    InitEmotes();
    // The overlay becomes the last child of its parent. This comes after the parenting, so a
    // section that shares the parent cannot end up behind it in the order.
    m_commonHUDOverlayRoot->SetSiblingIndex(m_commonHUDOverlayRoot->Parent()->ChildCount() - 1);
    for (auto* const part : sceneObject().GetComponentsBelow<HUDHideIfDisconnected>(engine::Inactive::Include))
        m_hiddenIfDisconnected.push_back(part);

    // The list is emptied before the loop and each handle is tested, since a deck may have gone
    // while the scene was loading. Decks come before the stored phase, so the section has them
    // when the phase is requested.
    for (const EntityHandle& deck : std::exchange(m_earlyDecks, {})) {
        if (deck) InitDeck(*EntityAs<PlayerDeck>(deck));
    }
    if (const auto state = std::exchange(m_earlyState, std::nullopt)) modeRootObject.RequestState(*state, false);
}

void HUD::InitEmotes() {
    m_emotesCanvas->SetWorldCamera(UICamera::GetMainUICamera());
    QM::ExtensionMethods::SetLayerRecursively(&m_emotesCanvas->sceneObject(), engine::LayerByName("UI"));
    if (m_emotesPickerPanel) {
        // An unranked match without a second player counts as practice. An unranked match with one
        // still offers emotes.
        const bool practice = MatchConfig().m_type == MatchConfiguration::MatchType::Unranked &&
                              !LockstepManager::Instance()->IsMultiplayer();
        const bool offered = !MatchConfig().m_isFtueMatch && !GameManager::Instance()->IsReplayMode() && !practice;
        ShowPart(m_emotesPickerPanel, offered);
        if (offered) m_emotesPickerPanel->Init(SidePlayer(true)->Emotes());
    }
    if (m_emotesActivePanel) m_emotesActivePanel->Init();
}

void HUD::InitDeck(PlayerDeck& deck) {
    // Without a section the deck is kept as a handle and initialised in AttachGameModeHUD.
    m_gameModeSpecificHUD ? m_gameModeSpecificHUD->InitDeck(deck) : m_earlyDecks.push_back(deck);
}

HUDActionButton* HUD::GetButtonForUnit(const std::string& unitId) const {
    const auto* const standard = dynamic_cast<HUDGameModeStandard*>(GameModeHUD());
    return standard ? standard->GetButtonForUnit(unitId) : nullptr;
}

void HUD::OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) {
    if (m_gameModeSpecificHUD) m_gameModeSpecificHUD->OnGeneralFrozenStateChange(isFrozen, localGeneral);
}

// --- Phases

void HUD::Show(HUDState state) {
    using enum ::HUDState;
    // Showing the same phase twice makes previous and current equal. After InGame and then
    // EmotePick, the previous phase is InGame.
    m_previousState = std::exchange(m_state, state);
    // Hidden is only recorded here. Switching the roots off is the work of Hide, which in turn
    // leaves the recorded state alone.
    if (state == Hidden) return;
    m_hudRoot->SetActive(true);
    m_emotesRoot->SetActive(state != IntroCamera && state != GeneralAbilityCinematic);
    if (m_gameModeSpecificHUD) {
        m_gameModeSpecificHUD->RequestState(state, false);
    } else {
        // Only the latest phase is kept: if IntroCamera and then InGame arrive early, the section
        // is asked for InGame alone.
        m_earlyState = state;
    }
    // The cinematic and the emote picker interrupt another phase, so they leave the intro overlay
    // as it was.
    if (state != GeneralAbilityCinematic && state != EmotePick) ShowIntroOverlay(state == IntroCamera);
    m_InSceneHUD->SetActive(state == InGame || state == EmotePick);
    ShowPart(m_toolbar, state != Results);
    // The end needs the room. Whoever wants to say "good game" opens it again.
    if (state == OutroCamera) HideEmotesPicker();
}

void HUD::Hide() {
    m_hudRoot->SetActive(false);
    m_emotesRoot->SetActive(false);
    // A phase still waiting for the section is dropped, or the section would show it on arrival
    // although the HUD has been hidden.
    m_earlyState.reset();
    if (m_gameModeSpecificHUD) m_gameModeSpecificHUD->RequestState(HUDState::Hidden, true);
}

// --- Panels

void HUD::ShowMessage(const std::string& msgID) {
    m_messages->QueueMessage(QM::Text::Get(msgID), HUDMessages::c_usualDuration, 0, HUDInfoMessageStyle::None, "",
                             false);
}

void HUD::TriggerIntroPhase(HUDIntro::Phase introPhase) {
    m_introHUD->ClearInfoPanels();
    m_introHUD->ShowInfoPanel(introPhase);
}

void HUD::HideEmotesPicker() {
    // Closing leads back into the game: one that isn't open must not end a cinematic.
    if (m_emotesPickerPanel && m_emotesPickerPanel->IsOpen()) m_emotesPickerPanel->SetPickerMenuVisibility(false);
}

void HUD::ShowEmote(const EmoteData& emote, Player& player) {
    if (m_emotesActivePanel) m_emotesActivePanel->ShowEmote(emote, player);
}

void HUD::SpawnCombatText(engine::Vec3 worldPos, std::string strMsg, HUDCombatText::Style eStyle,
                          const TeamColors* cols, bool bCrit) {
    // Numbers that nobody sees would not age, and all come at once after a cinematic.
    if (!DebugValues::Get().EnableDamageNumbers || !m_CombatTextParent->sceneObject().IsActiveInHierarchy()) return;
    TakeFromPool(*m_CombatTextTemplate, m_CombatTextParent->sceneObject())
        .Init(*m_CombatTextParent, worldPos, std::move(strMsg), eStyle, cols, bCrit);
}

void HUD::SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& cols, float maxFade) {
    if (m_arModeFadeToBlack) m_arModeFadeToBlack->SetFreeCameraFadeSettings(cols, maxFade);
}

void HUD::OnQuitGameButton() {
    const bool allowed = GameManager::Instance()->EarlyExitAllowed();
    AudioDirector_QM::PlayUIAudio(allowed ? UIAudioType::UI_Proceed : UIAudioType::UI_Dud);
    if (allowed) GameManager::Instance()->QuitGame();
}

void HUD::SetFlipped(bool flipped) {
    // Mirroring is a toggle, so repeating the same value must do nothing.
    if (std::exchange(m_currentFlipState, flipped) == flipped) return;
    Mirror(m_flippableTransforms);
    if (m_gameModeSpecificHUD) Mirror(m_gameModeSpecificHUD->FlippableTransforms());
}

// Maps a pixel to the canvas by its share of the screen. With a width of 1920 and corners at x -8
// and 8, pixel 960 lands at 0. Each axis is interpolated between two opposite corners, which
// presumes a canvas parallel to the world's x and y axes. The incoming z is ignored in favour of
// the canvas depth.
engine::Vec3 HUD::ScreenPosToHUDWorldPos(engine::Vec3 screenPos) const {
    const auto corners = m_HUDCanvasRect->WorldCorners();
    const engine::Device& device = engine::Device::Current();
    return {engine::Lerp(corners[0].x, corners[2].x, Fraction(screenPos.x, static_cast<float>(device.screenWidth))),
            engine::Lerp(corners[0].y, corners[2].y, Fraction(screenPos.y, static_cast<float>(device.screenHeight))),
            corners[0].z};
}
