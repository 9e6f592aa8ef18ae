/*
 * Switches the battle HUD between its states by playing tween lists, and passes match events on to
 * the parts on screen. HUDGameMode holds the state, the tween lists and the announcements; the
 * standard mode adds one action bar for the local player, and the replay mode adds a bar, a button
 * and a card sequence for both sides. Init comes first, because it gathers the tweens that
 * StateUpdate later watches. RequestState then changes the look, and StateUpdate finishes a
 * delayed hide and binds the ability buttons once the match controller exists. The reparenter
 * hands a mode's root to the HUD and removes itself.
 */
#include "game/battleview/hud/game_mode.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/canvas/canvas.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/notices/messages.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/player_input_handler.h"
#include "game/widgets/parts.h"

namespace {

// Up to and including this value the countdown is the fast one.
constexpr int c_longestCountdown = 10;  // seconds

bool IsLocalDeck(const PlayerDeck& deck) {
    return deck.Player() && deck.Player()->IsLocalPlayer();
}

// The card flies when the counter has shown that it is full.
void AwaitCounter(const engine::Ref<HUDCaptureCounter>& counter, const engine::Ref<HUDBonusCardSequence>& sequence,
                  PlayerDeck& deck, const std::string& unitId) {
    // The sequence starts from the counter's callback alone, so without a counter no card flies.
    if (!counter) return;
    // The callback runs later, when the deck may be gone. It therefore holds a handle, checked
    // before use, and its own copies of the sequence reference and the unit's id.
    counter->SetOnPlaySequence([sequence, handle = EntityHandle(deck), unitId] {
        if (sequence && handle) sequence->Play(*EntityAs<PlayerDeck>(handle), unitId);
    });
}

}  // namespace

void HUDGameMode::Describe(engine::TypeBuilder<HUDGameMode>& type) {
    type.Class<engine::Component>("HUDGameMode");
    type.Operation("OnCycleReplaySpeeds", &HUDGameMode::OnCycleReplaySpeeds);
    ENGINE_FIELDS(m_localPlayerVictoryPoints, m_remotePlayerVictoryPoints, m_introTweeners,
                  m_generalAbilityCinematicTweeners, m_emoteTweeners, m_inGameTweeners, m_outroTweeners,
                  m_resultsTweeners, m_flippableTransforms);
}

void HUDGameMode::Init() {
    using enum HUDState;
    m_allTweenables.clear();
    // Each state listed here needs its own case in TweensOf. One that fell to the default would
    // return m_allTweenables itself, and the loop would then add to the list it is walking.
    for (const HUDState state : {IntroCamera, GeneralAbilityCinematic, EmotePick, InGame, OutroCamera, Results}) {
        for (const auto& tween : TweensOf(state)) {
            // Null entries are dropped here, which lets StateUpdate call each tween without a
            // check. A tween shared by several states is kept once.
            if (tween && std::ranges::count(m_allTweenables, tween) == 0) m_allTweenables.push_back(tween);
        }
    }
    m_state = Hidden;
    if (IsMirroredDevice()) m_localPlayerVictoryPoints->ExchangeColors(*m_remotePlayerVictoryPoints);
    // Both side players are dereferenced, so the match must have them before Init is called.
    m_localPlayerVictoryPoints->Init(*SidePlayer(true));
    m_remotePlayerVictoryPoints->Init(*SidePlayer(false));
}

void HUDGameMode::InitDeck(PlayerDeck& deck) {
    // Other decks are ignored, so m_deck stays the local player's, also in a replay where both
    // decks pass through here.
    if (IsLocalDeck(deck)) m_deck = deck;
}

const HUDGameMode::Tweens& HUDGameMode::TweensOf(HUDState state) const {
    switch (state) {
        case HUDState::IntroCamera:
            return m_introTweeners;
        case HUDState::GeneralAbilityCinematic:
            return m_generalAbilityCinematicTweeners;
        case HUDState::EmotePick:
            return m_emoteTweeners;
        case HUDState::InGame:
            return m_inGameTweeners;
        case HUDState::OutroCamera:
            return m_outroTweeners;
        case HUDState::Results:
            return m_resultsTweeners;
        default:
            return m_allTweenables;
    }
}

// The old state's tweens are played before the new state's, so a tween listed in both ends up in
// the direction of the new one. A repeated request for InGame plays its tweens again, while any
// other repeated state plays nothing.
void HUDGameMode::RequestState(HUDState state, bool instant) {
    const bool hides = state == HUDState::Hidden;
    // The object is switched on before its tweens are started, since an earlier hide may have left
    // it off.
    if (!hides) sceneObject().SetActive(true);
    if (state != m_state) PlayAll(TweensOf(m_state), false, instant);
    if (state != m_state || state == HUDState::InGame) PlayAll(TweensOf(state), true, instant);
    m_state = state;
    // An animated hide leaves the object on until StateUpdate finds no tween running. The flag is
    // written on each request, so asking for another state in the meantime cancels the switch-off.
    m_disableWhenTweenersFinished = hides && !instant;
    if (hides && instant) sceneObject().SetActive(false);
}

void HUDGameMode::StateUpdate() {
    if (m_disableWhenTweenersFinished &&
        std::ranges::none_of(m_allTweenables, [](const auto& tween) { return tween->IsTweening(); })) {
        m_disableWhenTweenersFinished = false;
        sceneObject().SetActive(false);
    }
    // The order of the two tests matters: the exchange runs only when the controller exists. The
    // other way round, the flag would be used up too early and the buttons would stay unbound.
    if (GameManager::Instance()->GetMatchController() && !std::exchange(m_hasAbilityButtons, true))
        InitGeneralAbilityButtons();
}

void HUDGameMode::OnTimeRemainingThresholdReached(int timeRemaining) {
    // A value of 10 gives the fast countdown with Countdown_10, and 30 gives the slow one with
    // Announcer_Remaining_30.
    const bool counts = timeRemaining <= c_longestCountdown;
    HUD::Instance()->Announcements().QueueMessage(
        timeRemaining, counts ? HUDMessageAnimation::FastCountdown : HUDMessageAnimation::SlowCountdown, 0,
        (counts ? "Countdown_" : "Announcer_Remaining_") + std::to_string(timeRemaining), false);
}

void HUDGameMode::OnExtraTimeReached() {
    HUD::Instance()->Announcements().QueueMessage(QM::Text::Get("STR_SUDDEN_DEATH"), HUDInfoMessageStyle::Negative,
                                                  HUDMessageAnimation::SuddenDeath, 0, "Announcer_ExtraTime", false);
}

void HUDGameMode::OnGameFinished() {
    HUD::Instance()->Announcements().QueueMessage(QM::Text::Get("STR_MATCH_OVER_HUD"), HUDInfoMessageStyle::Positive,
                                                  HUDMessageAnimation::MatchOver, 0, "Announcer_MatchOver", true);
}

void HUDGameMode::OnCycleReplaySpeeds() {
    GameManager::Instance()->CycleReplaySpeeds();
}

void HUDGameModeStandard::Describe(engine::TypeBuilder<HUDGameModeStandard>& type) {
    type.Class<HUDGameMode>("HUDGameModeStandard");
    ENGINE_FIELDS(m_actionBar, m_actionBarScaleTweener, m_localPlayerGeneralAbilityButton, m_bonusCardSequence,
                  m_placementUnitInfo, m_captureCounter);
}

void HUDGameModeStandard::Init() {
    HUDGameMode::Init();
    ShowPart(m_actionBar, true);
    m_actionBar->ResetBar();
    m_actionBarScaleTweener->Reset();
    // Forward is the full size of the bar, as StateUpdate uses it. Skipping there lets a new match
    // begin without the bar growing.
    m_actionBarScaleTweener->Skip(Tweener::Direction::Forward);
}

void HUDGameModeStandard::InitDeck(PlayerDeck& deck) {
    HUDGameMode::InitDeck(deck);
    // The remote deck gets no bar in this mode; the replay mode has one for it.
    if (IsLocalDeck(deck)) m_actionBar->InitForDeck(deck);
}

void HUDGameModeStandard::InitGeneralAbilityButtons() {
    if (m_localPlayerGeneralAbilityButton) m_localPlayerGeneralAbilityButton->Init(*SidePlayer(true));
}

void HUDGameModeStandard::StateUpdate() {
    HUDGameMode::StateUpdate();
    const PlayerInputHandler* const input = GameManager::Instance()->GetPlayerInputHandler();
    // The wanted direction is passed in each update, so the bar follows the input handler without
    // a stored flag. With no handler the bar keeps its full size.
    PlayAll(std::array{m_actionBarScaleTweener}, !(input && input->ShouldMinimizeActionBar()));
}

void HUDGameModeStandard::RequestState(HUDState state, bool instant) {
    HUDGameMode::RequestState(state, instant);
    m_actionBar->SetHUDState(state);
    // A sequence still on screen is taken away when the match ends; no later state shows it again
    // here.
    if (state == HUDState::OutroCamera || state == HUDState::Results) ShowPart(m_bonusCardSequence, false);
}

void HUDGameModeStandard::OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) {
    if (localGeneral && m_localPlayerGeneralAbilityButton)
        m_localPlayerGeneralAbilityButton->SetButtonFrozenState(isFrozen);
}

void HUDGameModeStandard::PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) {
    // A remote player's bonus card is dropped without a sign in this mode.
    if (IsLocalDeck(deck)) AwaitCounter(m_captureCounter, m_bonusCardSequence, deck, unitId);
}

std::vector<engine::RectTransform*> HUDGameModeStandard::GetVictoryPointTransforms(bool localPlayer) const {
    return (localPlayer ? m_localPlayerVictoryPoints : m_remotePlayerVictoryPoints)->GetVictoryPointTransforms();
}

engine::Camera* HUDGameModeStandard::GetHudCamera() const {
    // Inactive parents are searched too, so the camera is found while the HUD is switched off.
    // Without a canvas the result is null.
    const engine::Canvas* const canvas = sceneObject().GetComponentAbove<engine::Canvas>(engine::Inactive::Include);
    return canvas ? canvas->WorldCamera() : nullptr;
}

void HUDGameModeStandard::ToggleVictoryPointsVisisble(bool visible) {
    m_localPlayerVictoryPoints->ToggleVictoryPointSlots(visible);
    m_remotePlayerVictoryPoints->ToggleVictoryPointSlots(visible);
}

void HUDGameModeStandard::ToggleNamesVisible(bool visible) {
    m_localPlayerVictoryPoints->ToggleNamesVisisble(visible);
    m_remotePlayerVictoryPoints->ToggleNamesVisisble(visible);
}

void HUDGameModeStandard::OnEnabled() {
    // One message drives both the slots and the names, with the same flag. Subscribing here and
    // stopping in OnDisabled keeps a hidden mode from reacting, and keeps the handlers from adding
    // up when it is shown again.
    m_listening.To(Messages::OnStartDisplayingVictoryPoints, this, &HUDGameModeStandard::ToggleVictoryPointsVisisble);
    m_listening.To(Messages::OnStartDisplayingVictoryPoints, this, &HUDGameModeStandard::ToggleNamesVisible);
}

void HUDGameModeStandard::OnDisabled() {
    m_listening.Stop();
}

void HUDGameModeReplay::Describe(engine::TypeBuilder<HUDGameModeReplay>& type) {
    type.Class<HUDGameMode>("HUDGameModeReplay");
    ENGINE_FIELDS(m_actionBarLocal, m_actionBarRemote, m_localPlayerGeneralAbilityButton,
                  m_remotePlayerGeneralAbilityButton, m_localBonusCardSequence, m_remoteBonusCardSequence,
                  m_localCaptureCounter, m_remoteCaptureCounter);
}

void HUDGameModeReplay::Init() {
    HUDGameMode::Init();
    // The bars are emptied before InitDeck fills them, so this must not be called after the decks
    // are set.
    CleanUp();
}

// Any deck that is not the local player's goes to the remote bar, including one that has no
// player.
void HUDGameModeReplay::InitDeck(PlayerDeck& deck) {
    HUDGameMode::InitDeck(deck);
    (IsLocalDeck(deck) ? m_actionBarLocal : m_actionBarRemote)->InitForDeck(deck);
}

void HUDGameModeReplay::CleanUp() {
    m_actionBarLocal->ResetBar();
    m_actionBarRemote->ResetBar();
}

void HUDGameModeReplay::InitGeneralAbilityButtons() {
    for (const bool local : {true, false}) {
        // A layout may leave out either button; a missing one is skipped.
        if (auto* const button = GetGeneralAbilityButton(local)) button->Init(*SidePlayer(local));
    }
}

void HUDGameModeReplay::RequestState(HUDState state, bool instant) {
    HUDGameMode::RequestState(state, instant);
    // Both bars are shown for whichever state is asked for, and unlike the standard mode they are
    // not told the state.
    ShowPart(m_actionBarLocal, true);
    ShowPart(m_actionBarRemote, true);
}

void HUDGameModeReplay::OnGeneralFrozenStateChange(bool isFrozen, bool localGeneral) {
    if (auto* const button = GetGeneralAbilityButton(localGeneral)) button->SetButtonFrozenState(isFrozen);
}

void HUDGameModeReplay::PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) {
    if (IsLocalDeck(deck)) return AwaitCounter(m_localCaptureCounter, m_localBonusCardSequence, deck, unitId);
    AwaitCounter(m_remoteCaptureCounter, m_remoteBonusCardSequence, deck, unitId);
}

// The result may be null, and the callers here test it before use.
HUDGeneralAbilityButton* HUDGameModeReplay::GetGeneralAbilityButton(bool localPlayer) const {
    return (localPlayer ? m_localPlayerGeneralAbilityButton : m_remotePlayerGeneralAbilityButton).Get();
}

void HUDGameModeReparenter::Describe(engine::TypeBuilder<HUDGameModeReparenter>& type) {
    type.Class<engine::Component>("HUDGameModeReparenter");
    ENGINE_FIELDS(m_gameModeRoot);
}

void HUDGameModeReparenter::OnCreated() {
    // The root is handed over before the destruction below, which takes an object's children with
    // it. Without a HUD there is no handover, but this object is destroyed all the same.
    if (HUD* const hud = HUD::Instance()) hud->AttachGameModeHUD(*m_gameModeRoot);
    engine::Destroy(&sceneObject());
}
