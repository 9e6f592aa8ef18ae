/*
 * Declares the results screen as a set of routines and plain steps, with MatchSettlement supplying
 * what the server decided. The routines can wait across frames; the void steps finish within their
 * call. The victory points and the currency reward are components that animate themselves in their
 * own updates, so they are started from outside and then run alone. The settlement is held by
 * shared_ptr because its Run takes one and its claim answers keep only weak references.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/timeline.h"
#include "engine/time/routine.h"
#include "game/audio/playback/audio_id.h"
#include "game/battleview/results/rewards.h"
#include "game/battleview/results/settlement.h"
#include "game/battleview/results/victory_point_animator.h"
#include "game/camera/post/post_fx_profile.h"
#include "game/core/messages/listening.h"
#include "game/match/flow/quit_type.h"
#include "game/match/flow/results_panel.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/panels/panel.h"
#include "game/ui/text/string_id.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/ui/tweens/kinds/text.h"
#include "game/widgets/controls/button_handler_state.h"

// The results over the arena: the points fly in, the winner is named, rank points count, rewards appear. A tap skips
// all that is only shown.
class GameResultsUIPanel : public ButtonHandlerState, public ResultsPanel {
public:
    static void Describe(engine::TypeBuilder<GameResultsUIPanel>& type);

    void StartGameResultsState(QuitType result) override;
    // MatchSettlement offers no call that cuts its waits short, so a skip can shorten the show but
    // not the server's answer.
    void OnSkipClicked();

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;
    void Finish() override;

private:
    using Points = std::vector<engine::Ref<GameResultsVictoryPointAnimator>>;

    bool OnButtonClicked(const std::string& buttonID, ButtonHandler* button) override;
    void OnFTUEBattlePointsChanged(int change);
    // Const covers only the panel's own fields. An engine::Ref held by a const object still gives
    // access to a changeable target.
    void ExchangeColors() const;
    void HideAll();
    void HideWinnersAndRewards();
    void ShowNames();
    void LeaveGameResults();

    // --- The sequence, in its order
    engine::Routine Animate();
    void TakePointsFromHUD();
    // BeginMovement returns at once and the flight goes on in each point's own OnUpdate. IsMoving
    // turns false once the point has landed, and SkipConclude lands it within the call.
    engine::Routine FlyPoints();
    void RevealWinner();
    engine::Routine CountRankPoints();
    engine::Routine AwaitTutorialChest();
    // What there is to reveal is final only once the settlement's state has left Waiting. After
    // ClaimFailed a currency reward may still be present, because the claim for the won reward
    // comes second.
    engine::Routine RevealRewards();
    engine::Routine MakeRoomForChest();
    // Slots count from zero: MatchSettlement accepts an awarded slot of 0 and passes over negative
    // ones.
    void ShowChest(int slotIndex);
    engine::Routine Wait(float seconds);

    // Returned by value, so a caller can walk the list without touching the two member lists,
    // while the refs still lead to the same animators.
    Points ActivePoints() const;
    // The settlement's result is empty when none came within its timeout, so a change of points
    // can't be taken for granted.
    int RankPointsChange() const;
    bool DisplaysRankPoints() const;
    void ShowRankPoints(bool counts);
    void CountTo(int change);
    void SetFillerWidth(float width);

    // Seconds.
    float m_mainDirectorLength = 2;
    float m_delayBeforeVictoryPointDisplay = 2;
    float m_delayBetweenVictoryPointsAnimatingIn = 0.3f;
    // BeginMovement counts its duration after the start delay: with 4 seconds here, a point held
    // back by 0.6 seconds lands about 4.6 seconds after the call.
    float m_victoryPointAnimateInDuration = 4;
    float m_delayAfterVictoryPointsAimatedIn = 0.9f;
    float m_delayBeforeBattlePoints = 2;
    float m_delayBetweenBattlePointsAndRewardPanelReveal = 0.5f;
    float m_delayBeforeRewardsReveal = 2;
    float m_delayBeforeFillerBetweenRewards = 1;
    float m_delayForFillerBetweenRewards = 0.6f;
    float m_delayBetweenGachaAndContinueButton = 1;

    engine::Ref<UIPanel> m_topLevelPanel;
    engine::Ref<engine::SceneObject> m_playerNamePanel;
    engine::Ref<engine::SceneObject> m_vignettePanel;
    engine::Ref<engine::SceneObject> m_vitoryPointsPanel;
    engine::Ref<engine::SceneObject> m_battlePointsPanel;
    engine::Ref<engine::SceneObject> m_rewardsPanel;
    engine::Ref<engine::SceneObject> m_localWinnerPanel;
    engine::Ref<engine::SceneObject> m_remoteWinnerPanel;
    engine::Ref<engine::SceneObject> m_battlePointsDemotionPanel;
    engine::Ref<engine::SceneObject> m_battlePointsDemotedRankBg;
    engine::Ref<engine::SceneObject> m_rewardTitleLabel;
    engine::Ref<engine::SceneObject> m_rewardParentCurrency;
    engine::Ref<engine::SceneObject> m_rewardParentGacha;
    engine::Ref<engine::SceneObject> m_rewardParentSlotsFull;
    engine::Ref<engine::SceneObject> m_rewardFadedBg;
    engine::Ref<engine::SceneObject> m_recordingControlsRoot;
    engine::Ref<engine::SceneObject> m_audioListenerParent;
    engine::Ref<TweenAlpha> m_fadeOutTweener;
    engine::Ref<engine::TextLabel> m_localPlayerName;
    engine::Ref<engine::TextLabel> m_localPlayerGuildName;
    engine::Ref<engine::TextLabel> m_remotePlayerName;
    engine::Ref<engine::TextLabel> m_remotePlayerGuildName;
    engine::Ref<engine::TextLabel> m_battlePointsLabel;
    engine::Ref<engine::TextLabel> m_battlePointsDemotionLabel;
    Points m_localVictoryPoints;
    Points m_remoteVictoryPoints;
    engine::Ref<engine::Animator> m_localVictoryPointsAnimator;
    engine::Ref<engine::Animator> m_remoteVictoryPointsAnimator;
    engine::Ref<UIStringID> m_localWinnerLabel;
    engine::Ref<UIStringID> m_remoteWinnerLabel;
    engine::Ref<TweenNumberValue> m_battlePointsNumber;
    engine::Ref<engine::Sprite> m_battlePointsIcon;
    engine::Ref<engine::HorizontalLayoutGroup> m_rewardHorizontalLayout;
    // Both of its show calls activate its object and neither hides it, so hiding is left to its
    // owner.
    engine::Ref<GameResultsCurrencyReward> m_currencyRewardPanel;
    // Its Show treats a null box as the order to hide, so one call serves both cases.
    engine::Ref<GameResultsGachaReward> m_gachaRewardContainer;
    engine::Ref<engine::LayoutElement> m_rewardFiller;
    engine::Ref<UIButton_Cor> m_continueButton;
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<engine::TimelinePlayer> m_mainDirector;
    engine::Ref<engine::TimelinePlayer> m_continueDirector;
    engine::Ref<PostFXProfile> m_postProcessingProfile;
    // Runs from 0 to 1 on both axes. The animator reads such a curve at elapsed time over duration
    // and takes the value as the share of the way covered. A curve that ended short of 1 would
    // make the point jump at the end, since landing places it at exactly 1.
    engine::Curve m_victoryPointsAppearSpeed = engine::Curve::EaseInOut(0, 0, 1, 1);
    engine::Color m_battlePointsWinColour;
    engine::Color m_battlePointsLoseColour;
    AudioID m_winAudioID;
    AudioID m_loseAudioID;
    AudioID m_drawAudioID;

    // Reads Won from construction on, so the value alone doesn't tell that a match has ended.
    QuitType m_matchResultType = QuitType::Won;
    // MatchSettlement::Run keeps its own shared_ptr while it runs, so dropping this one doesn't
    // destroy the settlement in the middle of a claim.
    std::shared_ptr<MatchSettlement> m_settlement;  // from the start until the results are left
    bool m_hasTutorialChest = false;                // in the first slot
    int m_ftueRankPointsEarned = 0;
    bool m_skipActive = false;
    engine::Ref<engine::Animator> m_winnerPanelAnimator;
    QM::Listening m_listening;
};
