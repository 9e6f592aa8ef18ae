/*
 * Plays the results sequence after a match, then hands over the rewards and moves the application
 * on. StartGameResultsState resets the panels and starts two routines side by side:
 * MatchSettlement::Run, and Animate, which polls the shared m_settlement until it is Settled and
 * then shows points, winner, rank points and rewards in that order. OnSkipClicked sets
 * m_skipActive, which cuts the waits short, and puts running parts into their end state.
 * LeaveGameResults must hand the settlement over before Finish drops it.
 */
#include "game/battleview/results/panel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/rect_transform.h"
#include "engine/time/clock.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/core/messages/application_messages.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/recording/screen_recording.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/model/player_data.h"
#include "game/player/model/player_messages.h"
#include "game/ui/skin/root.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/standard_dialogs/guidance.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

bool IsRanked() {
    return MatchConfig().m_type == MatchConfiguration::MatchType::Ranked;
}

// The provider may be missing or have no current season entry; both count as no leagues, which
// selects the other set of texts.
bool IsInLeagues() {
    return SeasonsProvider::HasInstance() && SeasonsProvider::Instance()->CurrentSeasonEntry();
}

const char* DemotionTitle() {
    return IsInLeagues() ? "STR_RESULTS_SCREEN_DEMOTED_LEAGUES" : "STR_RESULTS_SCREEN_DEMOTED";
}

// Only a gain needs a written sign, as a negative number brings its own: 30 becomes "+30", -12
// stays "-12" and zero is plain "0".
const char* RankPointsFormat(int change) {
    return change > 0 ? "+{0:N0}" : "{0:N0}";
}

// Callers must expect null and then leave out their sound step.
AudioDirector* ResultsAudio() {
    return AudioDirector_QM::IsInstanceValid() ? AudioDirector::Instance() : nullptr;
}

// Without a guild the label reads STR_NO_GUILD, except in a lesson, where it is hidden instead.
void ShowGuild(const engine::Ref<engine::TextLabel>& label, const std::string& guildName) {
    ShowPart(label, !guildName.empty() || !MatchSettlement::IsOfLesson());
    SetPlainText(*label, guildName.empty() ? QM::Text::Get("STR_NO_GUILD") : guildName);
}

void AskToReboot() {
    DialogDefinition_General(false, "STR_DIALOG_DISCONNECT_UNKNOWN_REASON_TITLE", "",
                             "STR_DIALOG_DISCONNECT_UNKNOWN_REASON_BODY", "STR_ACCEPT", "", false)
        .EnqueueNow([](const DialogChoice& choice) {
            // A dialog that closes without a choice, or with an empty one, requests no reload.
            if (choice && !choice->empty())
                Messaging::Dispatch(Messages::OnRequestReloadGame, "server_requested_reboot");
        });
}

}  // namespace

void GameResultsUIPanel::Describe(engine::TypeBuilder<GameResultsUIPanel>& type) {
    type.Class<ButtonHandlerState>("GameResultsUIPanel");
    // Skip is registered as an operation of its own, while the other buttons arrive by id in
    // OnButtonClicked.
    type.Operation("OnSkipClicked", &GameResultsUIPanel::OnSkipClicked);
    ENGINE_FIELDS(
        m_mainDirectorLength, m_delayBeforeVictoryPointDisplay, m_delayBetweenVictoryPointsAnimatingIn,
        m_victoryPointAnimateInDuration, m_delayAfterVictoryPointsAimatedIn, m_delayBeforeBattlePoints,
        m_delayBetweenBattlePointsAndRewardPanelReveal, m_delayBeforeRewardsReveal, m_delayBeforeFillerBetweenRewards,
        m_delayForFillerBetweenRewards, m_delayBetweenGachaAndContinueButton, m_topLevelPanel, m_playerNamePanel,
        m_vignettePanel, m_vitoryPointsPanel, m_battlePointsPanel, m_rewardsPanel, m_localWinnerPanel,
        m_remoteWinnerPanel, m_battlePointsDemotionPanel, m_battlePointsDemotedRankBg, m_rewardTitleLabel,
        m_rewardParentCurrency, m_rewardParentGacha, m_rewardParentSlotsFull, m_rewardFadedBg, m_recordingControlsRoot,
        m_audioListenerParent, m_fadeOutTweener, m_localPlayerName, m_localPlayerGuildName, m_remotePlayerName,
        m_remotePlayerGuildName, m_battlePointsLabel, m_battlePointsDemotionLabel, m_localVictoryPoints,
        m_remoteVictoryPoints, m_localVictoryPointsAnimator, m_remoteVictoryPointsAnimator, m_localWinnerLabel,
        m_remoteWinnerLabel, m_battlePointsNumber, m_battlePointsIcon, m_rewardHorizontalLayout, m_currencyRewardPanel,
        m_gachaRewardContainer, m_rewardFiller, m_continueButton, m_canvas, m_mainDirector, m_continueDirector,
        m_postProcessingProfile, m_victoryPointsAppearSpeed, m_battlePointsWinColour, m_battlePointsLoseColour,
        m_winAudioID, m_loseAudioID, m_drawAudioID);
}

void GameResultsUIPanel::OnCreated() {
    UIRoot::MakeIfMissing();
}

void GameResultsUIPanel::OnStarted() {
    ButtonHandlerState::OnStarted();
    m_topLevelPanel->HideAndReset(false);
    if (IsMirroredDevice()) ExchangeColors();
    GameManager::Instance()->SetResultsPanel(this);
    m_listening.To(Messages::OnFTUEBattlePointsChanged, this, &GameResultsUIPanel::OnFTUEBattlePointsChanged);
    m_listening.To(Messages::OnReloadGame, this, &GameResultsUIPanel::Finish);  // the match goes at once
}

void GameResultsUIPanel::ExchangeColors() const {
    ExchangeSideColors(*m_localPlayerName->sceneObject().Parent(), *m_remotePlayerName->sceneObject().Parent());
    // Colours are exchanged in pairs, so points beyond the shorter list keep theirs.
    for (std::size_t point = 0; point < std::min(m_localVictoryPoints.size(), m_remoteVictoryPoints.size()); ++point)
        ExchangeSideColors(m_localVictoryPoints[point]->sceneObject(), m_remoteVictoryPoints[point]->sceneObject());
    // The opponent wins in their colour; the crown keeps its own.
    const engine::Color theirs = SidePlayer(false)->GetTeamColors()->m_textColor;
    // The panel may be inactive at this time, so inactive parts have to be included.
    for (auto* const part : m_remoteWinnerPanel->GetComponentsBelow<engine::Graphic>(engine::Inactive::Include)) {
        const engine::Color before = part->GetColor();
        // A graphic that has the default colour is left alone. The others take the opponent's red,
        // green and blue but keep their alpha.
        if (before != engine::Color()) part->SetColor({theirs.r, theirs.g, theirs.b, before.a});
    }
}

void GameResultsUIPanel::OnDestroyed() {
    Finish();
    m_listening.Stop();
    // The manager may already be gone, or may hold another panel by now, which must stay
    // registered.
    if (GameManager::IsInstanceValid() && GameManager::Instance()->GetResultsPanel() == this)
        GameManager::Instance()->SetResultsPanel(nullptr);
}

void GameResultsUIPanel::StartGameResultsState(QuitType result) {
    constexpr float c_blurBlend = 0.5f;
    m_matchResultType = result;
    // Both the camera and its PostFXManager are optional; without them the results appear with no
    // change of profile.
    if (auto* const effects = BattleCamera() ? BattleCamera()->GetComponent<PostFXManager>() : nullptr)
        effects->SwitchProfile(m_postProcessingProfile.Get(), c_blurBlend);
    // Everything is hidden before the top panel comes in, since Animate switches the parts on one
    // by one.
    HideAll();
    m_topLevelPanel->TweenPanelIn();
    ShowPart(m_vignettePanel, true);
    ShowNames();
    ShowPart(m_recordingControlsRoot, ScreenRecording::IsRecordingAvailable());
    if (ResultsAudio()) ResultsAudio()->TransitionToResultsSnapshot();

    // Shared between this panel and the Run routine: Run works on it while Animate, OnUpdate and
    // the click handlers read its state. It must exist before Animate starts, which dereferences
    // it at once.
    m_settlement = std::make_shared<MatchSettlement>();
    StartRoutine(MatchSettlement::Run(m_settlement, result == QuitType::Won));
    StartRoutine(Animate());
}

void GameResultsUIPanel::HideAll() {
    HideWinnersAndRewards();
    for (const engine::Ref<engine::SceneObject>& part :
         {m_playerNamePanel, m_vitoryPointsPanel, m_battlePointsPanel, m_rewardsPanel, m_audioListenerParent,
          m_battlePointsDemotionPanel})
        ShowPart(part, false);
    for (const auto& point : ActivePoints()) ShowPart(point, false);
    ShowPart(m_continueButton, false);
}

void GameResultsUIPanel::HideWinnersAndRewards() {
    for (const engine::Ref<engine::SceneObject>& part :
         {m_localWinnerPanel, m_remoteWinnerPanel, m_rewardParentCurrency, m_rewardParentGacha,
          m_rewardParentSlotsFull})
        ShowPart(part, false);
}

void GameResultsUIPanel::ShowNames() {
    // The signed-in player's own data comes first. Without a signed-in player, the local side's
    // player from the match supplies name and guild.
    const PlayerData* const player = MatchSettlement::SignedInPlayer();
    SetPlainText(*m_localPlayerName, player ? player->DisplayName() : SidePlayer(true)->DisplayName());
    ShowGuild(m_localPlayerGuildName, player ? player->GuildName() : SidePlayer(true)->GuildName());
    SetPlainText(*m_remotePlayerName, SidePlayer(false)->DisplayName());
    ShowGuild(m_remotePlayerGuildName, SidePlayer(false)->GuildName());
}

// --- The sequence

engine::Routine GameResultsUIPanel::Animate() {
    while (m_settlement->state != MatchSettlement::State::Settled) co_await engine::NextFrame{};
    TakePointsFromHUD();
    // A change of zero also takes the colour for losing.
    m_battlePointsLabel->SetColor(RankPointsChange() > 0 ? m_battlePointsWinColour : m_battlePointsLoseColour);
    m_playerNamePanel->SetActive(true);
    PlayFromStart(*m_mainDirector);
    m_mainDirector->Evaluate();
    // Three things end this wait: a skip, a timeline that has stopped, or one that has passed
    // m_mainDirectorLength, even if it would go on playing.
    while (!m_skipActive && m_mainDirector->IsPlaying() && m_mainDirector->Time() <= m_mainDirectorLength)
        co_await engine::NextFrame{};
    ShowPart(m_audioListenerParent, true);
    if (ResultsAudio()) ResultsAudio()->DestroyVictoryCheerObject();

    co_await Wait(m_delayBeforeVictoryPointDisplay);
    // After a skip the points have already been concluded by OnSkipClicked, so no new flight may
    // begin.
    if (!m_skipActive) co_await FlyPoints();
    co_await Wait(m_delayAfterVictoryPointsAimatedIn);
    RevealWinner();
    co_await CountRankPoints();
    if (!PerformanceManager::AllowPostFXBlur(true)) ShowPart(m_rewardFadedBg, true);
    // Has to finish before RevealRewards, which reads m_hasTutorialChest to decide what to show. A
    // skip does not shorten this wait.
    if (MatchSettlement::IsOfLesson() && m_matchResultType == QuitType::Won) co_await AwaitTutorialChest();
    co_await Wait(m_delayBetweenBattlePointsAndRewardPanelReveal);
    co_await RevealRewards();

    co_await Wait(m_delayBetweenGachaAndContinueButton);
    ShowPart(m_continueButton, true);
    // A draw counts as not won here. The button offers a retry only if the battle is also still
    // due in the tutorial.
    const bool isRepeated = MatchConfig().m_isFtueMatch && m_matchResultType != QuitType::Won;
    m_continueButton->SetStringID(isRepeated && TutorialSets::IsBattleDue() ? "STR_RETRY" : "STR_CONTINUE");
    PlayFromStart(*m_continueDirector);
}

// Checks the skip flag every frame, so a skip ends a wait that is already running, and a later
// call returns at once. With 0.25 seconds and frames of 0.1 the rest goes 0.25, 0.15, 0.05 and
// then below zero, so it waits three frames. Zero or less does not wait at all.
engine::Routine GameResultsUIPanel::Wait(float seconds) {
    for (; seconds > 0 && !m_skipActive; seconds -= engine::Clock::DeltaTime()) co_await engine::NextFrame{};
}

// Each side's points begin where the HUD has shown them.
void GameResultsUIPanel::TakePointsFromHUD() {
    Messaging::Dispatch(Messages::OnStartDisplayingVictoryPoints, false);
    m_vitoryPointsPanel->SetActive(true);
    // Null without a HUD or with another kind of game mode. The icons then still appear, but stay
    // where the layout has them.
    const auto* const hud =
        HUD::Instance() ? dynamic_cast<HUDGameModeStandard*>(HUD::Instance()->GameModeHUD()) : nullptr;
    for (const bool local : {true, false}) {
        const Points& icons = local ? m_localVictoryPoints : m_remoteVictoryPoints;
        const std::vector<engine::RectTransform*> slots =
            hud ? hud->GetVictoryPointTransforms(local) : std::vector<engine::RectTransform*>();
        // Shows as many icons as the side has points, at most as many as there are icons: three
        // icons and two points give two.
        for (int i = 0;
             i < std::ssize(icons) && i < GameManager::Instance()->GetVictoryPointsForPlayer(*SidePlayer(local)); ++i) {
            ShowPart(icons[i], true);
            // Comes after the icon is shown, so a missing slot or camera costs only the starting
            // position.
            if (i >= std::ssize(slots) || !hud->GetHudCamera() || !m_canvas->WorldCamera()) continue;
            // The HUD and this canvas have their own cameras, so the position goes through screen
            // space, the one they share.
            icons[i]->transform().SetPosition(
                m_canvas->WorldCamera()->ScreenToWorld(hud->GetHudCamera()->WorldToScreen(slots[i]->Position())));
        }
    }
}

// Local points come first, then remote ones. As inactive ones are left out, the result depends on
// TakePointsFromHUD having run; before that it may be empty.
GameResultsUIPanel::Points GameResultsUIPanel::ActivePoints() const {
    Points points = m_localVictoryPoints;
    points.insert(points.end(), m_remoteVictoryPoints.begin(), m_remoteVictoryPoints.end());
    std::erase_if(points, [](const auto& point) { return !point->sceneObject().IsActive(); });
    return points;
}

engine::Routine GameResultsUIPanel::FlyPoints() {
    const Points points = ActivePoints();
    float delay = 0;
    // The delay runs on across both sides: with 0.2 between them, three points start at 0, 0.2 and
    // 0.4, and the remote side follows the local one.
    for (const auto& point : points) {
        point->BeginMovement(delay, m_victoryPointsAppearSpeed, m_victoryPointAnimateInDuration);
        delay += m_delayBetweenVictoryPointsAnimatingIn;
    }
    // Waiting for each in turn lasts as long as the slowest point. The skip flag is not read here,
    // so a skip relies on SkipConclude to end the movement.
    for (const auto& point : points) {
        while (point->IsMoving()) co_await engine::NextFrame{};
    }
}

// A tie reveals both panels with the draw text. Otherwise only the winner's side appears, so after
// a loss it is the remote panel that says win.
void GameResultsUIPanel::RevealWinner() {
    const bool tied = m_matchResultType == QuitType::Tied;
    const bool won = m_matchResultType == QuitType::Won;
    const auto reveal = [&](engine::SceneObject& panel, UIStringID& label, engine::Animator& points) {
        panel.SetActive(true);
        label.SetStringID(tied ? "STR_RESULTS_DRAW" : "STR_RESULTS_WIN");
        points.SetTrigger("Expand");
        // Stays unset on a tie, so LeaveGameResults has no panel to turn off then. The component
        // may also be missing, hence the checks wherever it is used.
        if (!tied) m_winnerPanelAnimator = panel.GetComponent<engine::Animator>();
    };
    if (won || tied) reveal(*m_localWinnerPanel, *m_localWinnerLabel, *m_localVictoryPointsAnimator);
    if (!won) reveal(*m_remoteWinnerPanel, *m_remoteWinnerLabel, *m_remoteVictoryPointsAnimator);
    if (m_winnerPanelAnimator) m_winnerPanelAnimator->SetEnabled(true);
    AudioController::Play(tied ? m_drawAudioID : won ? m_winAudioID : m_loseAudioID);
}

// --- Rank points

int GameResultsUIPanel::RankPointsChange() const {
    return m_settlement->result ? m_settlement->result->RankPointsChange() : 0;
}

bool GameResultsUIPanel::DisplaysRankPoints() const {
    return IsRanked() || MatchConfig().m_isFtueMatch;
}

engine::Routine GameResultsUIPanel::CountRankPoints() {
    // Written before the first wait, so the value is in place however early the panel is left.
    m_settlement->rewards.RankPointsEarned = RankPointsChange();
    const bool changed = DisplaysRankPoints() && RankPointsChange() != 0;
    if (changed) co_await Wait(m_delayBeforeBattlePoints);
    // The skip may have come during the wait above. In that case, or without a change, the final
    // number is set at once instead of being counted up.
    ShowRankPoints(changed && !m_skipActive);
    if (changed) co_await Wait(m_battlePointsNumber->m_duration);
}

// May run twice in one sequence, from CountRankPoints and from OnSkipClicked, so it sets every
// part to shown or hidden instead of assuming a state.
void GameResultsUIPanel::ShowRankPoints(bool counts) {
    const bool demoted = m_settlement->result && m_settlement->result->TierChange() < 0;
    ShowPart(m_battlePointsDemotionPanel, demoted);
    ShowPart(m_battlePointsDemotedRankBg, demoted);
    if (demoted) m_battlePointsDemotionLabel->SetText(QM::Text::Get(DemotionTitle()));
    m_battlePointsPanel->SetActive(m_settlement->result && DisplaysRankPoints());
    // The panel has been hidden above for such matches, so its number needs no update.
    if (!DisplaysRankPoints()) return;

    const PlayerData* const player = MatchSettlement::SignedInPlayer();
    // In a lesson the settlement may report no change, and the player's pending change is shown
    // instead: a result of 0 and a pending 30 display "+30".
    const int change = RankPointsChange() == 0 && MatchSettlement::IsOfLesson() && player
                           ? player->PendingVisibleRankPointChange()
                           : RankPointsChange();
    m_battlePointsNumber->ChangeFormatText(RankPointsFormat(change));
    counts ? CountTo(change) : m_battlePointsNumber->SkipToValue(change);
}

void GameResultsUIPanel::CountTo(int change) {
    m_battlePointsNumber->StartValue = 0;
    m_battlePointsNumber->EndValue = change;
    // The new bounds are set before the reset and the play, so the count runs from 0 to this
    // change and not on from an earlier one.
    m_battlePointsNumber->Reset();
    m_battlePointsNumber->Play(Tweener::Direction::Forward);
}

void GameResultsUIPanel::OnFTUEBattlePointsChanged(int change) {
    // Only the first gain counts: once the counter has a positive end value, later messages are
    // ignored, so a number on display is not counted again. The small threshold stands in for a
    // comparison with zero.
    if (change <= 0 || m_battlePointsNumber->EndValue >= 0.001) return;
    // Kept for LeaveGameResults, which puts it into the rewards of a lesson.
    m_ftueRankPointsEarned = change;
    m_battlePointsLabel->SetColor(m_battlePointsWinColour);
    m_battlePointsNumber->ChangeFormatText(RankPointsFormat(change));
    CountTo(change);
}

// --- Rewards

engine::Routine GameResultsUIPanel::AwaitTutorialChest() {
    while (TutorialProgress::Get().IsSavePending()) co_await engine::RealSeconds{0.1f};
    // Looks for the chest in slot 0 every frame until the limit is reached. Unscaled time keeps
    // the limit the same whatever the game's time scale is.
    for (float waited = 0; waited < MatchSettlement::c_serverRequestTimeout;
         waited += engine::Clock::UnscaledDeltaTime()) {
        const PlayerData* const player = MatchSettlement::SignedInPlayer();
        m_hasTutorialChest = player && player->Inventory() && player->Inventory()->GetCometForMatchWinSlot(0);
        if (m_hasTutorialChest) co_return;
        co_await engine::NextFrame{};
    }
    // Reached only when the time has run out, as a chest that was found leaves the routine above.
    // The sequence goes on behind the dialog, without the chest.
    AskToReboot();
}

engine::Routine GameResultsUIPanel::RevealRewards() {
    const MatchSettlement& settled = *m_settlement;
    // Title and panel appear only when there is something to give, and only then is the extra
    // delay spent.
    if (m_hasTutorialChest || (settled.result && settled.result->HasAnyRewards())) {
        m_rewardsPanel->SetActive(true);
        ShowPart(m_rewardTitleLabel, true);
        co_await Wait(m_delayBeforeRewardsReveal);
    }
    if (m_hasTutorialChest) ShowChest(0);

    // Ranked and event matches show the currency part even without a reward, and then it says that
    // the cap is reached.
    const bool pays =
        settled.currencyReward || IsRanked() || MatchConfig().m_type == MatchConfiguration::MatchType::Event;
    if (pays) {
        m_rewardParentCurrency->SetActive(true);
        settled.currencyReward ? m_currencyRewardPanel->Show(*settled.currencyReward)
                               : m_currencyRewardPanel->ShowAsCapReached(CurrencyType::softCurrency);
    }
    if (settled.gachaBoxSlot) {
        // With currency on display the chest needs space beside it; alone it can appear at once.
        if (pays) co_await MakeRoomForChest();
        // Reached without a chest slot in the settlement. A ranked match that gained points then
        // shows the notice about full slots instead.
        ShowChest(*settled.gachaBoxSlot);
    } else if (IsRanked() && !MatchConfig().m_isFtueMatch && RankPointsChange() > 0) {
        ShowPart(m_rewardParentSlotsFull, true);
    }
}

// Widens a filler up to the width of the chest, so the currency slides aside before the chest
// appears.
engine::Routine GameResultsUIPanel::MakeRoomForChest() {
    co_await Wait(m_delayBeforeFillerBetweenRewards);
    // Starts at minus the layout's spacing, to offset the gap that a further element brings with
    // it.
    const float none = -m_rewardHorizontalLayout->Spacing();
    const float room = engine::RectTransform::Of(m_gachaRewardContainer->sceneObject())->GetRect().width;
    for (float time = 0; time < m_delayForFillerBetweenRewards && !m_skipActive; time += engine::Clock::DeltaTime()) {
        // Fast at first, then slowing. Halfway the factor is 1 + (-0.5)^5 = 0.96875, so with a
        // spacing of 20 and a chest 220 wide the filler is already at 212.5. A duration of zero
        // skips the loop, so there is no division by zero.
        SetFillerWidth(engine::Lerp(none, room, 1 + std::pow(time / m_delayForFillerBetweenRewards - 1, 5.0f)));
        co_await engine::NextFrame{};
    }
    // Takes the filler away again, because the caller shows the chest itself in that place next.
    SetFillerWidth(0);
}

void GameResultsUIPanel::SetFillerWidth(float width) {
    // A width of zero or less switches the filler off, which includes the negative start of
    // MakeRoomForChest.
    ShowPart(m_rewardFiller, width > 0);
    m_rewardFiller->SetPreferredWidth(width);
}

void GameResultsUIPanel::ShowChest(int slotIndex) {
    PlayerData* const player = MatchSettlement::SignedInPlayer();
    MatchWinGachaBox* const chest =
        player && player->Inventory() ? player->Inventory()->GetCometForMatchWinSlot(slotIndex) : nullptr;
    // Without a player, an inventory or a chest in the slot, nothing is shown and nothing is added
    // to the rewards.
    if (!chest) return;
    chest->isFromMatchRewards = true;  // at home it comes flying from the battle button
    m_rewardParentGacha->SetActive(true);
    m_gachaRewardContainer->Show(chest);
    // Added after the flag is set, so the entry in the rewards is made from a chest that already
    // carries it.
    m_settlement->rewards.GachaBoxesEarned.push_back(*chest);
}

// --- The player

void GameResultsUIPanel::OnSkipClicked() {
    // A settled state alone is not enough: Animate may not have resumed yet, and its points would
    // not be in place. The name panel, hidden at the start, shows that it has.
    if (!m_settlement || m_settlement->state != MatchSettlement::State::Settled || !m_playerNamePanel->IsActive())
        return;
    // Set before the parts are concluded, so that the loops and waits in Animate give way when
    // they next run.
    m_skipActive = true;
    Scrub(*m_mainDirector, 1);
    for (const auto& point : ActivePoints()) point->SkipConclude();
    // Shows the final number at once, even if the sequence has not come to the rank points yet.
    ShowRankPoints(false);
}

bool GameResultsUIPanel::OnButtonClicked(const std::string& buttonID, ButtonHandler* button) {
    if (buttonID == "Results_Continue") {
        LeaveGameResults();
        return true;
    }
    if (buttonID == "Recording_Discard" || buttonID == "Recording_Preview") {
        buttonID == "Recording_Discard" ? ScreenRecording::DiscardRecording() : ScreenRecording::PreviewRecording();
        // Either choice uses up the controls, so they go away after a preview as well as after a
        // discard.
        ShowPart(m_recordingControlsRoot, false);
        return true;
    }
    // Unlike the cases above, these two only open an explanation and then still pass the click on
    // to the base class.
    if (buttonID == "demotion_info") {
        DialogDefinition_Guidance(false, DemotionTitle(),
                                  IsInLeagues() ? "STR_LEAGUE_DEMOTION_INFO_BODY" : "STR_REALM_DEMOTION_INFO_BODY")
            .EnqueueNow([](const DialogChoice&) {});
    } else if (buttonID == "battle_points" && CorvaneTooltip::IsInstanceCreated()) {
        CorvaneTooltip::Instance()->ShowStandardMode("STR_RANK_POINTS", "STR_TOOLTIP_BATTLE_POINTS", m_battlePointsIcon,
                                                     engine::RectTransform::Of(*m_battlePointsPanel));
    }
    return ButtonHandlerState::OnButtonClicked(buttonID, button);
}

void GameResultsUIPanel::OnUpdate() {
    // A failed claim leaves by the same path as the continue button. That path clears
    // m_settlement, so the next update does not leave again.
    if (m_settlement && m_settlement->state == MatchSettlement::State::ClaimFailed) LeaveGameResults();
}

void GameResultsUIPanel::LeaveGameResults() {
    // Finish clears m_settlement, so a second click during the fade ends here.
    if (!m_settlement) return;  // only once
    if (MatchSettlement::IsOfLesson() && m_ftueRankPointsEarned > 0)
        m_settlement->rewards.RankPointsEarned = m_ftueRankPointsEarned;
    // Must come after the lesson's points are filled in and before Finish, which lets go of the
    // settlement.
    m_settlement->HandOver();
    if (m_winnerPanelAnimator) m_winnerPanelAnimator->SetTrigger("TurnOff");
    Finish();
    HideWinnersAndRewards();
    ShowPart(m_fadeOutTweener, true);
    // Set before the tween plays, so its end cannot be missed. The callback captures nothing and
    // so does not depend on this panel still existing.
    m_fadeOutTweener->OnTweenFinish = [] { ApplicationFlow::Get().UpdateState(GameStates::None); };
    m_fadeOutTweener->Play(Tweener::Direction::Forward);
}

// Runs on leaving, on a reload and on destruction, so it has to bear being called more than once.
void GameResultsUIPanel::Finish() {
    // The routines stop before the settlement is released, since Animate reads m_settlement
    // without checking it.
    StopAllRoutines();
    m_settlement.reset();
    ButtonHandlerState::Finish();
    // The pending change is cleared once the results are over. In a lesson it is kept, as
    // ShowRankPoints may display it there.
    if (PlayerData* const player = MatchSettlement::SignedInPlayer(); player && !MatchSettlement::IsOfLesson())
        player->SetPendingVisibleRankPointChange(0);
}
