#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/appflow/units/front_end_unit_loader.h"
#include "game/core/messages/listening.h"
#include "game/frontend/stage/character_stage.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/opening/gacha_sequence_unit_view.h"
#include "game/meta/chests/ui/opening/stage/comet_3d_scene_controller.h"
#include "game/meta/chests/ui/previews/comet_definition_view.h"
#include "game/ui/tweens/tweener_group.h"

// Reveals what a chest gave, one reward a tap, and lets the balances follow: each currency is owed until it is seen.
// Cards that the player didn't own come last.
class GachaTapSequence : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaTapSequence>& type);

    using RewardType = GachaRewardStepType;
    enum class RevealAnimationState { Idle, BreakOpen, RevealingReward, HidingReward, Resetting };

    struct RewardStep {
        GachaRewardStepType RewardType = GachaRewardStepType::None;
        std::optional<::CurrencyType> CurrencyType = std::nullopt;
        int Quantity = 0;  // of the currency, or cards
        std::string UnitId = {};
        float TimeToWaitInStep = 0;  // seconds in which the chest breaks open
    };

    void StartSequence(const Comet3DSceneController::GachaOpeningInstance& gachaOpeningInstance);
    void HandleTap();        // on with the next reward, or at once to the first
    void SkipTapSequence();  // to the next new card, else to the end
    void TriggerNextStep();
    void Abandon();  // the player leaves before the end: nothing more is revealed

    const std::vector<RewardStep>& Steps() const { return m_steps; }
    int CurrentStepIndex() const { return m_currentStepIndex; }  // -1 before the first
    RevealAnimationState State() const { return m_revealAnimationState; }

    void OnCreated() override;
    void OnDisabled() override;

private:
    static constexpr int c_maxExpectedRewardsPerComet = 6;

    void BuildSteps(const GachaAwarded& awarded);
    void AddUnitSteps(const std::vector<UnitAward>& units, bool owned);
    void AddStep(RewardStep step);
    void PreloadUnit(const std::string& unitId);
    void OweContents(const Comet3DSceneController::GachaOpeningInstance& gachaOpeningInstance) const;
    void Credit(int stepIndex);

    engine::Routine HandleRevealAnimation();
    void SetRevealAnimationState(RevealAnimationState state);
    void HandleGachaRevealStep();
    void RevealAtOnce();
    void ShowUnit(RewardStep& step);
    void SetGroupsVisibility(GachaRewardStepType kind, std::optional<CurrencyType> currency = std::nullopt);
    std::array<engine::Ref<GachaTapSequenceStage>, 9> Stages() const;
    void End();

    void OnCometAnimationFinished();
    engine::Routine LeaveBehindFade();

    engine::Ref<engine::SceneObject> m_beginGroup;
    engine::Ref<GachaTapSequenceStage> m_softCurrencyGroup, m_hardCurrencyGroup, m_shopShardOneGroup,
        m_shopShardTwoGroup, m_shopShardThreeGroup, m_shopShardFourGroup, m_shopShardFiveGroup;
    engine::Ref<GachaSequenceUnitView> m_unitGroup, m_newUnitGroup;
    engine::Ref<CharacterStage> m_characterStage;
    engine::Ref<Tweener> m_unitTweener, m_newUnitTweener;
    engine::Ref<TweenerGroup> m_tapToContinueTweener;
    float m_timeToWaitForTapAnimation = 0;
    float m_timeToWaitToRevealReward = 0.5f;
    float m_timeToWaitBeforeHidingReward = 0.2f;
    float m_timeToWaitBeforeResetting = 0.1f;
    float m_delayToShowTapToContinue = 3;  // after the tutorial
    engine::Ref<CometDefinitionView> m_definitionView;

    int m_remainingRewards = 0;
    std::string m_rewardQuantity;

    float m_openingWait = 0;
    std::vector<RewardStep> m_steps;
    int m_currentStepIndex = -1;
    int m_lastAwardedStepIndex = -1;
    engine::Ref<GachaTapSequenceStage> m_currentStage;
    std::vector<std::unique_ptr<FrontEndUnitLoader::FrontEndUnitAssetReference>> m_assetReferences;
    bool m_allowTap = false;
    bool m_hasJustTapped = false;
    RevealAnimationState m_revealAnimationState = RevealAnimationState::Idle;
    engine::RoutineHandle m_handleRevealAnimationRoutine;
    QM::Listening m_listening;
};
