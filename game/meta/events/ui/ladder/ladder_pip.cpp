/*
 * Shows one rewarding rung: its reward, the bar that leads up to it and whether it is claimed.
 * SetupForDisplay clears what an earlier use left, Init then fills in the static look, and the
 * animations start from there. A bar that moves visibly blocks input until it arrives; a claim
 * plays the reward's timelines while OnUpdate counts down to the claimed look. A press on the
 * reward tries its tooltip first and otherwise goes straight to the toast.
 */
#include "game/meta/events/ui/ladder/ladder_pip.h"

#include <algorithm>
#include <limits>
#include <tuple>
#include <utility>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout_element.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/player/model/currencies.h"
#include "game/widgets/parts.h"

namespace {

// Equal means the same items in the same order, compared only by currency, unit, chest and amount.
bool AreAlike(const std::vector<RewardItem>& one, const std::vector<RewardItem>& other) {
    const auto look = [](const RewardItem& item) {
        return std::tuple(item.CurrencyType(), item.UnitId(), item.InstantGachaBoxId(), item.AmountToGive());
    };
    return std::ranges::equal(one, other, {}, look, look);
}

}  // namespace

void BattleLadderPip::Describe(engine::TypeBuilder<BattleLadderPip>& type) {
    type.Class<engine::Component>("BattleLadderPip");
    ENGINE_FIELDS(m_claimedState, m_ladderRewardState, m_futureRewardStaticBackground, m_nextRewardStaticBackground,
                  m_enableWhenNext, m_progressBar, m_atRiskTweens, m_rewardsList, m_uiTag, m_currencyAnimationSource,
                  m_rewardPipToast, m_minorPipParent, m_minorPipTemplate, m_audioOnReached);
    type.Operation("OnRewardDisplayButtonClicked", &BattleLadderPip::OnRewardDisplayButtonClicked);
}

void BattleLadderPip::SetupForDisplay(int index) {
    m_pipIndex = index;
    // A countdown left from the pip's former rung would otherwise make the new one look claimed.
    m_playableRemainingTime = 0;
    m_inputBlock.reset();
    sceneObject().SetName("Ladder_pip_" + std::to_string(index));
    if (m_uiTag) m_uiTag->SetTagName("EventLadderPip_" + std::to_string(index));
    sceneObject().SetActive(true);
}

void BattleLadderPip::Init(float normalisedProgress, bool claimed, bool justReached, bool isNext,
                           const std::vector<RewardItem>& rewards) {
    // Compared before m_rewards is overwritten; afterwards they would match every time.
    const bool showsThemAlready = AreAlike(rewards, m_rewards);
    m_rewards = rewards;
    if (rewards.size() != 1) return sceneObject().SetActive(false);
    m_gotInstantGacha = rewards.front().GetRewardType() == RewardItem::RewardType::GachaImmediate;
    // The same rewards aren't handed to the list again, only their claim timelines are reset;
    // others are shown anew.
    showsThemAlready ? ShowAsBeforeTheClaim() : m_rewardsList->ShowGenericRewards(rewards);
    const std::string paid = justReached ? rewards.front().CurrencyType() : "";
    if (m_currencyAnimationSource) {
        if (!paid.empty()) m_currencyAnimationSource->SetCurrencyType(CurrencyHelper::GetCurrencyTypeFromString(paid));
        m_currencyAnimationSource->SetEnabled(!paid.empty());
    }
    SetIsNext(isNext);
    m_progressBar->FillToTargetValue(normalisedProgress, true);
    ShowRewardsClaimed(claimed, false);
    if (m_rewardPipToast) m_rewardPipToast->SetOwningLadderPip(*this);
}

void BattleLadderPip::SetIsNext(bool isNext) {
    for (const auto& part : m_enableWhenNext) ShowPart(part, isNext);
    // A chest gets neither background, so m_gotInstantGacha has to be set before this is called.
    ShowPart(m_nextRewardStaticBackground, isNext && !m_gotInstantGacha);
    ShowPart(m_futureRewardStaticBackground, !isNext && !m_gotInstantGacha);
}

void BattleLadderPip::SetPrecedingMinors(int count, bool minorsAffectPreferredWidth, bool hideFirstMinor) {
    constexpr float c_widthOfRung = 1000;  // the row shrinks them all alike
    if (!m_minorPipParent || !m_minorPipTemplate) return;
    m_minorPipTemplate->SetActive(false);
    m_minorPipParent->SetActive(true);
    for (const auto& mark : std::exchange(m_minorPips, {})) {
        mark->SetActive(false);
        engine::Destroy(mark.Get());
    }
    // One mark more than there are minors, as the last stretch leads to the pip itself. With count
    // 2 there are three marks, and the preferred width is 3000 or, without the flag, 1000.
    for (int i = 0; i <= count; ++i) {
        engine::SceneObject& mark =
            *m_minorPips.emplace_back(engine::Instantiate(*m_minorPipTemplate, m_minorPipParent.Get()));
        mark.SetActive(true);
        // Only the picture is switched off; the object stays active among the marks.
        if (auto* const picture = mark.GetComponent<engine::Graphic>()) picture->SetEnabled(i > 0 || !hideFirstMinor);
    }
    FindOrAddComponent<engine::LayoutElement>(sceneObject())
        .SetPreferredWidth(c_widthOfRung * static_cast<float>(minorsAffectPreferredWidth ? count + 1 : 1));
}

void BattleLadderPip::SetToastFlipped(bool flipped) {
    if (m_rewardPipToast) m_rewardPipToast->SetFlipped(flipped);
}

// --- Animations

void BattleLadderPip::RevealProgress(float normalisedProgress, bool showBarFill, std::function<void()> onFinished) {
    if (showBarFill) AudioController::Play(m_audioOnReached);
    MoveBar(normalisedProgress, showBarFill, std::move(onFinished));
}

void BattleLadderPip::RegressProgress(bool showBarFill, std::function<void()> onFinished) {
    ShowRewardsClaimed(false, false);
    MoveBar(0, showBarFill, std::move(onFinished));
}

void BattleLadderPip::MoveBar(float target, bool showBarFill, std::function<void()> onFinished) {
    m_inputBlock.reset();
    const bool isSeen = showBarFill && sceneObject().IsActiveInHierarchy();  // the bar of a hidden one never moves
    if (isSeen) m_inputBlock.emplace("a rung of the ladder");
    m_progressBar->FillToTargetValue(target, !isSeen, [pip = engine::Ref(this), onFinished = std::move(onFinished)] {
        if (!pip) return;
        // Released before onFinished runs, since that may start this bar again with a block of its
        // own.
        pip->m_inputBlock.reset();
        if (onFinished) onFinished();
    });
}

void BattleLadderPip::ShowRewardsClaimed(bool claimed, bool allowAnimation) {
    const auto& timelines = m_rewardsList->AvailablePlayableDirectors();
    // Without timelines to play, the claimed look is set at once.
    if (!claimed || !allowAnimation || timelines.empty()) {
        m_playableRemainingTime = 0;
        ShowPart(m_claimedState, claimed);
        ShowPart(m_ladderRewardState, !claimed);
        return;
    }
    // The smallest positive value keeps the countdown alive even if the timelines are all null or
    // last 0 seconds, so the next update still settles the look. Otherwise the longest counts: 0.5
    // and 1.2 seconds give 1.2.
    m_playableRemainingTime = std::numeric_limits<double>::min();
    for (const auto& timeline : timelines) {
        if (!timeline) continue;
        timeline->Play();
        m_playableRemainingTime = std::max(m_playableRemainingTime, timeline->Duration());
    }
}

void BattleLadderPip::ShowAsBeforeTheClaim() const {
    for (const auto& timeline : m_rewardsList->AvailablePlayableDirectors()) {
        if (!timeline) continue;
        timeline->Stop();
        timeline->Evaluate();
    }
}

void BattleLadderPip::OnUpdate() {
    if (m_playableRemainingTime <= 0) return;
    // Unscaled time, so a slowed or halted game clock doesn't hold the claim up.
    m_playableRemainingTime -= engine::Clock::UnscaledDeltaTime();
    // Animation is not allowed here, or the timelines would start over.
    if (m_playableRemainingTime <= 0) ShowRewardsClaimed(true, false);
}

void BattleLadderPip::PlayAtRiskTweeners(bool atRisk) {
    atRisk ? m_atRiskTweens.Play(ITweenable::Direction::Forward) : m_atRiskTweens.SkipReverse();
}

// --- Its button

void BattleLadderPip::OnRewardDisplayButtonClicked() {
    auto* const tooltip = m_rewardsList->GetComponent<UIRewardsTooltipDisplayer>();
    const auto onDismissed = [pip = engine::Ref(this)] {
        if (pip) pip->TriggerRemainingWinsToast();
    };
    if (!tooltip || !tooltip->TryDisplayFirstAvailableRewardTooltip(onDismissed)) TriggerRemainingWinsToast();
}

void BattleLadderPip::TriggerRemainingWinsToast() {
    if (m_rewardPipToast) m_rewardPipToast->OnClick();
}
