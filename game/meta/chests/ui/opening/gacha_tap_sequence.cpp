#include "game/meta/chests/ui/opening/gacha_tap_sequence.h"

#include <algorithm>
#include <utility>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/tutorial_progress.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/platform/memory_monitor.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

using AssetBundles::AssetBundleManager;

namespace {

constexpr float c_secondsUntilLoaded = 2;
constexpr float c_fadeOutSeconds = 0.5f;

const BundleContents::BundledUnit* FrontEndBundleOf(const std::string& unitId) {
    return BundleContents::Instance()->FindBundleForUnitFrontEnd(unitId);
}

}  // namespace

void GachaTapSequence::Describe(engine::TypeBuilder<GachaTapSequence>& type) {
    type.Class<engine::Component>("GachaTapSequence");
    ENGINE_FIELDS(m_beginGroup, m_softCurrencyGroup, m_hardCurrencyGroup, m_shopShardOneGroup, m_shopShardTwoGroup,
                  m_shopShardThreeGroup, m_shopShardFourGroup, m_shopShardFiveGroup, m_unitGroup, m_newUnitGroup,
                  m_characterStage, m_unitTweener, m_newUnitTweener, m_tapToContinueTweener,
                  m_timeToWaitForTapAnimation, m_timeToWaitToRevealReward, m_timeToWaitBeforeHidingReward,
                  m_timeToWaitBeforeResetting, m_delayToShowTapToContinue, m_definitionView);
    type.Member("RemainingRewards", &GachaTapSequence::m_remainingRewards);
    type.Member("HasRemainingRewards",
                [](const GachaTapSequence& sequence) { return sequence.m_remainingRewards > 0; });
    type.Member("RewardQuantity", &GachaTapSequence::m_rewardQuantity);
    type.Operation("HandleTap", &GachaTapSequence::HandleTap);
    type.Operation("SkipTapSequence", &GachaTapSequence::SkipTapSequence);
    type.Operation("TriggerNextStep", &GachaTapSequence::TriggerNextStep);
}

void GachaTapSequence::OnCreated() {
    m_listening.To(Messages::OnCometAnimationFinished, this, &GachaTapSequence::OnCometAnimationFinished);
}

void GachaTapSequence::OnDisabled() {
    for (const engine::Ref<GachaTapSequenceStage>& stage : Stages()) ShowPart(stage, false);
}

// --- The steps

void GachaTapSequence::StartSequence(const Comet3DSceneController::GachaOpeningInstance& gachaOpeningInstance) {
    const AwardableGachaBox& chest = gachaOpeningInstance.GachaDetails;
    m_currentStepIndex = m_lastAwardedStepIndex = -1;
    m_openingWait = gachaOpeningInstance.OpeningSetup.OpeningWait;
    Messaging::Dispatch(Messages::OnGachaSequenceStarted, &gachaOpeningInstance.OpeningSetup);
    BuildSteps(chest.GachaAwarded);
    OweContents(gachaOpeningInstance);

    if (m_definitionView) m_definitionView->SetBoxType(std::string(engine::EnumName(chest.GachaVisualBoxType)));
    m_remainingRewards = static_cast<int>(m_steps.size());
    sceneObject().SetActive(true);
    SetGroupsVisibility(RewardType::Intro);
    SetRevealAnimationState(RevealAnimationState::Idle);
    DataBinding::MarkChanged(*this);

    if (m_tapToContinueTweener) {
        m_tapToContinueTweener->Reset();
        m_tapToContinueTweener->SetDelay(TutorialProgress::Get().IsLastSetComplete() ? m_delayToShowTapToContinue : 0);
    }
    m_allowTap = true;
    m_hasJustTapped = false;
    TriggerNextStep();
    MemoryMonitor::MarkAfter(c_secondsUntilLoaded);
}

void GachaTapSequence::BuildSteps(const GachaAwarded& awarded) {
    m_steps.clear();
    m_steps.reserve(c_maxExpectedRewardsPerComet);
    for (const auto& [currency, amount] : awarded.currencies)
        AddStep({.RewardType = RewardType::Currency, .CurrencyType = currency, .Quantity = amount});
    AddUnitSteps(awarded.units, true);
    AddUnitSteps(awarded.units, false);
}

void GachaTapSequence::AddUnitSteps(const std::vector<UnitAward>& units, bool owned) {
    for (const UnitAward& cards : units) {
        if (PlayerManager::Player().IsUnitOwned(cards.unitId) != owned) continue;
        if (!GameConfigurationProvider::GetUnitDefinition(cards.unitId)) continue;
        AddStep({.RewardType = owned ? RewardType::Unit : RewardType::NewUnit,
                 .Quantity = cards.count,
                 .UnitId = cards.unitId});
        if (!owned) PreloadUnit(cards.unitId);
    }
}

void GachaTapSequence::AddStep(RewardStep step) {
    if (step.Quantity <= 0) return;
    step.TimeToWaitInStep = m_steps.empty() ? m_openingWait : m_timeToWaitForTapAnimation;
    m_steps.push_back(std::move(step));
}

void GachaTapSequence::PreloadUnit(const std::string& unitId) {
    const BundleContents::BundledUnit* const bundle = FrontEndBundleOf(unitId);
    if (!bundle || !AssetBundleManager::IsBundleDownloaded(bundle->m_bundleName)) return;
    if (auto reference = FrontEndUnitLoader::Instance()->Request(unitId))
        m_assetReferences.push_back(std::move(reference));
}

// --- The balances

void GachaTapSequence::OweContents(const Comet3DSceneController::GachaOpeningInstance& gachaOpeningInstance) const {
    using enum PlayerData::CurrencyUpdateMode;
    PlayerData& player = PlayerManager::Player();
    for (const RewardStep& step : m_steps) {
        if (step.RewardType == RewardType::Currency) {
            std::int64_t owed = step.Quantity;
            if (gachaOpeningInstance.BalancesHoldIt) {  // or did, until it was spent
                owed = std::clamp<std::int64_t>(player.GetApparentCurrencyCount(*step.CurrencyType), 0, owed);
                player.ApplyCurrencyDelta(*step.CurrencyType, -owed, Immediate);
            }
            player.ApplyCurrencyDelta(*step.CurrencyType, owed, Deferred);
        } else if (!gachaOpeningInstance.InventoryHoldsIt) {
            RewardHelper::AwardUnit(step.UnitId, step.Quantity);
        }
    }
}

void GachaTapSequence::Credit(int stepIndex) {
    m_lastAwardedStepIndex = stepIndex;
    const RewardStep& step = m_steps[static_cast<std::size_t>(stepIndex)];
    if (step.RewardType != RewardType::Currency) return;
    // Nothing is owed any more once the server has told the balances anew: they hold the whole chest.
    PlayerData& player = PlayerManager::Player();
    const std::int64_t owed =
        player.GetCurrencyCount(*step.CurrencyType) - player.GetApparentCurrencyCount(*step.CurrencyType);
    player.ConsumePendingCurrency(*step.CurrencyType, std::clamp<std::int64_t>(owed, 0, step.Quantity));
}

// --- One step after the other

void GachaTapSequence::TriggerNextStep() {
    if (m_currentStage) m_currentStage->SetStageActive(false, 0);
    if (++m_currentStepIndex >= static_cast<int>(m_steps.size())) return End();
    if (m_currentStepIndex == 0) Messaging::Dispatch(Messages::OnCometUnlockSucceeded);
    const bool isLast = m_currentStepIndex + 1 == static_cast<int>(m_steps.size());
    Messaging::Dispatch(isLast ? Messages::OnGachaSequenceCometExplode : Messages::OnGachaSequenceTapComet);
    StopRoutine(m_handleRevealAnimationRoutine);
    SetRevealAnimationState(RevealAnimationState::Idle);
    m_handleRevealAnimationRoutine = StartRoutine(HandleRevealAnimation());
}

void GachaTapSequence::End() {
    m_revealAnimationState = RevealAnimationState::Idle;
    m_allowTap = false;
    SetGroupsVisibility(RewardType::None);
    m_assetReferences.clear();
    Messaging::Dispatch(Messages::OnGachaSequenceEnded);
}

void GachaTapSequence::Abandon() {
    StopAllRoutines();
    End();
}

engine::Routine GachaTapSequence::HandleRevealAnimation() {
    using enum RevealAnimationState;
    if (m_revealAnimationState == Idle) {
        SetRevealAnimationState(BreakOpen);
        co_await engine::RealSeconds{m_steps[static_cast<std::size_t>(m_currentStepIndex)].TimeToWaitInStep};
        SetRevealAnimationState(RevealingReward);
    }
    co_await engine::RealSeconds{m_timeToWaitToRevealReward};
    if (m_tapToContinueTweener && !m_hasJustTapped) m_tapToContinueTweener->Play(Tweener::Direction::Forward);
    m_allowTap = true;
    while (!m_hasJustTapped) co_await engine::NextFrame{};
    m_allowTap = m_hasJustTapped = false;

    SetRevealAnimationState(HidingReward);
    co_await engine::RealSeconds{m_timeToWaitBeforeHidingReward};
    SetGroupsVisibility(RewardType::None);
    Messaging::Dispatch(Messages::OnGachaSequenceStep, RewardType::None, std::nullopt);
    co_await engine::RealSeconds{m_timeToWaitBeforeResetting};
    SetRevealAnimationState(Resetting);  // which starts the next step in its place
}

void GachaTapSequence::SetRevealAnimationState(RevealAnimationState state) {
    const RevealAnimationState left = std::exchange(m_revealAnimationState, state);
    if (left == state) return;
    if (left == RevealAnimationState::BreakOpen) HandleGachaRevealStep();
    if (state == RevealAnimationState::Resetting) TriggerNextStep();
}

void GachaTapSequence::HandleGachaRevealStep() {
    if (m_currentStepIndex < 0 || m_currentStepIndex >= static_cast<int>(m_steps.size())) return;
    Credit(m_currentStepIndex);
    RewardStep& step = m_steps[static_cast<std::size_t>(m_currentStepIndex)];
    if (step.RewardType == RewardType::Currency) {
        SetGroupsVisibility(step.RewardType, step.CurrencyType);
    } else {
        ShowUnit(step);
    }
    m_rewardQuantity = "x" + std::to_string(step.Quantity);
    m_remainingRewards = static_cast<int>(m_steps.size()) - m_currentStepIndex - 1;
    DataBinding::MarkChanged(*this);
    Messaging::Dispatch(Messages::OnGachaSequenceStep, step.RewardType, step.CurrencyType);
    AudioDirector::Instance()->PlayGachaSequenceStepAudio(step.RewardType, step.UnitId, step.CurrencyType);
}

void GachaTapSequence::ShowUnit(RewardStep& step) {
    const BundleContents::BundledUnit* const bundle = FrontEndBundleOf(step.UnitId);
    const bool showsModel =
        step.RewardType == RewardType::NewUnit && bundle && AssetBundleManager::IsBundleCached(bundle->m_bundleName);
    SetGroupsVisibility(showsModel ? RewardType::NewUnit : RewardType::Unit);
    const engine::Ref<GachaSequenceUnitView>& view = showsModel ? m_newUnitGroup : m_unitGroup;
    const engine::Ref<Tweener>& tweener = showsModel ? m_newUnitTweener : m_unitTweener;
    if (view) view->UpdateBindings(step.UnitId, showsModel ? 0 : step.Quantity);
    if (tweener) tweener->Play(Tweener::Direction::Forward);
    if (showsModel && m_characterStage) m_characterStage->DisplayCharacter(step.UnitId, true);
}

// --- The stages

std::array<engine::Ref<GachaTapSequenceStage>, 9> GachaTapSequence::Stages() const {
    return {m_softCurrencyGroup,  m_hardCurrencyGroup,  m_shopShardOneGroup, m_shopShardTwoGroup, m_shopShardThreeGroup,
            m_shopShardFourGroup, m_shopShardFiveGroup, m_unitGroup.Get(),   m_newUnitGroup.Get()};
}

void GachaTapSequence::SetGroupsVisibility(GachaRewardStepType kind, std::optional<CurrencyType> currency) {
    constexpr std::size_t c_unit = 7, c_newUnit = 8;
    std::optional<std::size_t> wanted;
    if (kind == RewardType::Currency) wanted = GachaTapSequenceStage::IndexOf(currency);
    if (kind == RewardType::Unit) wanted = c_unit;
    if (kind == RewardType::NewUnit) wanted = c_newUnit;

    m_currentStage = nullptr;
    ShowPart(m_beginGroup, kind == RewardType::Intro);
    const auto stages = Stages();
    for (std::size_t i = 0; i < stages.size(); ++i) {
        if (stages[i] && stages[i]->SetStageActive(wanted == i, m_timeToWaitBeforeResetting))
            m_currentStage = stages[i];
    }
    if (!m_characterStage) return;
    const bool showsModel = kind == RewardType::NewUnit;
    if (!showsModel && m_characterStage->sceneObject().IsActive()) m_characterStage->UnloadCharacters();
    m_characterStage->sceneObject().SetActive(showsModel);
}

// --- What the player does

void GachaTapSequence::HandleTap() {
    if (!m_allowTap) return;
    if (m_currentStepIndex == 0 && m_revealAnimationState != RevealAnimationState::RevealingReward) {
        RevealAtOnce();
    } else if (m_revealAnimationState == RevealAnimationState::RevealingReward) {
        if (m_tapToContinueTweener) m_tapToContinueTweener->Reset();
        m_hasJustTapped = true;
    }
}

void GachaTapSequence::RevealAtOnce() {
    if (m_currentStepIndex == 0) Messaging::Dispatch(Messages::OnGachaSequenceIntroSkipped);
    StopRoutine(m_handleRevealAnimationRoutine);
    SetRevealAnimationState(RevealAnimationState::RevealingReward);
    m_allowTap = false;  // until the prompt shows
    m_handleRevealAnimationRoutine = StartRoutine(HandleRevealAnimation());
}

void GachaTapSequence::SkipTapSequence() {
    if (m_currentStepIndex >= static_cast<int>(m_steps.size())) return;
    const bool breaksOpen = m_revealAnimationState == RevealAnimationState::BreakOpen;
    if (breaksOpen && m_steps[static_cast<std::size_t>(m_currentStepIndex)].RewardType == RewardType::NewUnit)
        return RevealAtOnce();  // no new card passes unseen
    StopAllRoutines();
    if (breaksOpen && m_currentStepIndex == 0) Messaging::Dispatch(Messages::OnGachaSequenceIntroSkipped);
    if (m_tapToContinueTweener) m_tapToContinueTweener->Reset();
    m_hasJustTapped = false;
    SetRevealAnimationState(RevealAnimationState::Idle);
    if (m_currentStage) {
        m_currentStage->ForceComplete(false);
        Messaging::Dispatch(Messages::OnGachaSequenceHideSkipped);
    }
    SetGroupsVisibility(RewardType::None);

    const int count = static_cast<int>(m_steps.size());
    int next = m_currentStepIndex + 1;
    while (next < count && m_steps[static_cast<std::size_t>(next)].RewardType != RewardType::NewUnit) ++next;
    for (int i = m_lastAwardedStepIndex + 1; i < next; ++i) Credit(i);
    m_currentStepIndex = next - 1;
    TriggerNextStep();
}

// --- An opening whose animation ends the whole

void GachaTapSequence::OnCometAnimationFinished() {
    StartRoutine(LeaveBehindFade());
}

engine::Routine GachaTapSequence::LeaveBehindFade() {
    const engine::Ref<ScreenFade> fade = ScreenFade::Instance();
    fade->StartScreenFadeWithDuration(ScreenFade::Direction::Out, ScreenFade::Style::FadeToBlack, c_fadeOutSeconds);
    while (fade && fade->IsFadeActive()) co_await engine::NextFrame{};
    sceneObject().SetActive(false);
    ScreenManager::Instance()->Show("CometScreen", {}, StackInteraction::Replace);
}
