/*
 * Lays a bar between neighbouring pips and marks where the player's rank points fall on it.
 * CreateBarSegments drops the old segments, collects the pips below it and, pair by pair, lets
 * FillBetween tell how full the stretch is and AddSegment lay it. The fills show which segment the
 * player stands in; that segment may get the flag with the points, and Highlight then picks the
 * pip to aim at. Lengths come from the pips' positions, so the pips must stand in place before the
 * call.
 */
#include "game/meta/progression/ui/ladder/tier_rewards_progress_bar.h"

#include "engine/objects/scene_object.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/player/model/player_manager.h"

// --- One segment

void TierProgressBarSegment::Describe(engine::TypeBuilder<TierProgressBarSegment>& type) {
    type.Class<engine::Component>("TierProgressBarSegment");
    ENGINE_FIELDS(m_progressFillRect, m_battlePointsGroup, m_battlePointsLabel, m_rootRectTransform);
}

// The fill is a share of the root's width, so AddSegment has to size the root first. In a root 400
// wide, 0.5 gives a fill of 200, while 0.05 is sized to 20 but hidden, being under 0.1.
void TierProgressBarSegment::SetProgress(float progress) {
    constexpr float c_leastVisible = 0.1f;
    m_progressFillRect->SetSize(engine::Axis::Horizontal, progress * m_rootRectTransform->GetRect().width);
    m_progressFillRect->sceneObject().SetActive(progress >= c_leastVisible);
}

// It leaves the segment, or the pips and the next entry would hide it.
void TierProgressBarSegment::EnableBattlePointsGroup(int battlePoints, engine::SceneObject& front) {
    m_battlePointsLabel->SetText(std::to_string(battlePoints));
    m_battlePointsGroup->sceneObject().SetActive(true);
    m_battlePointsGroup->sceneObject().SetParent(&front);
}

// A flag that was moved to the row would outlive its segment, so it is destroyed by itself first.
void TierProgressBarSegment::Remove() {
    if (m_battlePointsGroup) engine::Destroy(&m_battlePointsGroup->sceneObject());
    engine::Destroy(&sceneObject());
}

// --- The bar

void TierRewardsProgressBar::Describe(engine::TypeBuilder<TierRewardsProgressBar>& type) {
    type.Class<engine::Component>("TierRewardsProgressBar");
    ENGINE_FIELDS(m_progressBarSegmentTemplate, m_segmentOverlapExtension);
}

void TierRewardsProgressBar::CreateBarSegments() {
    for (const engine::Ref<TierProgressBarSegment>& segment : m_progressBarSegments) {
        if (segment) segment->Remove();
    }
    m_progressBarSegments.clear();
    const std::vector<TierPip*> pips = sceneObject().GetComponentsBelow<TierPip>();
    // One pip has nothing to be joined to; the list of segments then stays empty.
    if (pips.size() < 2) return;

    const std::size_t last = pips.size() - 2;
    std::size_t playersSegment = 0;
    float previousFill = 0;
    TierRewardPip* ofTutorial = nullptr;
    for (std::size_t place = 0; place <= last; ++place) {
        const Fill fill = FillBetween(*pips[place], *pips[place + 1], place == last);
        AddSegment(*pips[place], *pips[place + 1]).SetProgress(fill.amount);
        // The player stands in the last segment before the fill drops to nothing. With pips at 0,
        // 100, 200 and 300 and 150 points the fills are 1, 0.5 and 0, so the drop at place 2 gives
        // segment 1. previousFill starts at 0, so place 0 never gets here and place - 1 can't wrap
        // round.
        if (previousFill > 0 && fill.amount == 0) playersSegment = place - 1;
        if (fill.holdsPlayer && place == last) playersSegment = last;
        if (fill.holdsPlayer && !ofTutorial) {
            auto* const next = dynamic_cast<TierRewardPip*>(pips[place + 1]);
            if (next && next->IsOfUnit()) ofTutorial = next;
        }
        previousFill = fill.amount;
    }
    // As each of the others lies over the segment that leads to it.
    engine::SceneObject& end = pips.back()->sceneObject();
    end.SetSiblingIndex(end.Parent()->ChildCount() - 1);
    const bool isBeyondAll = pips.back()->RankPointsRequired() < PlayerManager::Player().RankPoints();
    // Past the last pip the fills show no drop, which would leave the flag at segment 0.
    if (isBeyondAll) playersSegment = last;
    if (playersSegment != last || isBeyondAll) {
        m_progressBarSegments[playersSegment]->EnableBattlePointsGroup(PlayerManager::Player().RankPoints(),
                                                                       *pips.back()->sceneObject().Parent());
    }
    Highlight(pips, playersSegment + 1, ofTutorial);
}

TierRewardsProgressBar::Fill TierRewardsProgressBar::FillBetween(const TierPip& from, const TierPip& to, bool isLast) {
    const auto* const reward = dynamic_cast<const TierRewardPip*>(&from);
    // The stretch after such a pip follows its lock and not the points, and never counts as
    // holding the player.
    if (reward && reward->UnlockType() == TierRewardPip::PipUnlockType::TutorialSetComplete) {
        return {reward->Locked() ? 0.0f : 1.0f};
    }
    const int points = PlayerManager::Player().RankPoints();
    const int start = from.RankPointsRequired(), end = to.RankPointsRequired();
    if (end < points) return {1};
    if (start >= points) return {0};
    if (isLast) return {1, true};
    // Here start < points <= end, so the divisor is above zero. Standing exactly on a pip fills
    // the segment that ends there and leaves the next one empty.
    return {static_cast<float>(points - start) / static_cast<float>(end - start), true};
}

TierProgressBarSegment& TierRewardsProgressBar::AddSegment(TierPip& from, const TierPip& to) {
    engine::SceneObject& pip = from.sceneObject();
    engine::SceneObject* const parent = pip.Parent();
    TierProgressBarSegment& segment = engine::Instantiate(*m_progressBarSegmentTemplate, &pip);
    segment.sceneObject().SetActive(true);
    // Both positions are taken into the segment's own space, so the length is in the units its
    // size is set in, whatever the scale of the canvas.
    const float length = segment.transform().InverseTransformPoint(to.transform().Position()).x -
                         segment.transform().InverseTransformPoint(pip.transform().Position()).x;
    segment.Root().SetSize(engine::Axis::Horizontal, length + m_segmentOverlapExtension);
    const engine::Vec2 position = segment.Root().AnchoredPosition();
    segment.Root().SetAnchoredPosition({position.x + m_segmentOverlapExtension, position.y});
    segment.sceneObject().SetParent(parent);
    // The pip goes behind its new segment in the child order, and so is drawn over it.
    pip.SetSiblingIndex(parent->ChildCount() - 1);
    m_progressBarSegments.emplace_back(&segment);
    return segment;
}

// What the player should aim at next.
void TierRewardsProgressBar::Highlight(const std::vector<TierPip*>& pips, std::size_t endPip,
                                       TierRewardPip* ofTutorial) {
    if (!TutorialProgress::Get().IsSetComplete(TutorialSets::c_ladder)) {
        if (!ofTutorial) return;
        ofTutorial->EnableBattlePointsIcon();
        return ofTutorial->ForceEnableAnimatedCardFrame();
    }
    // The last pip is left out, so nothing is highlighted once the player is in the last segment.
    for (std::size_t place = endPip; place + 1 < pips.size(); ++place) {
        auto* const reward = dynamic_cast<TierRewardPip*>(pips[place]);
        if (reward && reward->HasLabel()) return reward->EnableBattlePointsIcon();
    }
}
