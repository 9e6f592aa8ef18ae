#pragma once

#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/meta/progression/ui/ladder/tier_pips.h"

// The piece of the ladder's bar between two pips, with the flag that shows where the player stands.
class TierProgressBarSegment : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierProgressBarSegment>& type);

    engine::RectTransform& Root() const { return *m_rootRectTransform; }
    void SetProgress(float progress);  // 0 to 1; too little to be seen is not shown
    void EnableBattlePointsGroup(int battlePoints, engine::SceneObject& front);  // what lies over all of the row
    void Remove();                                                               // with the flag, which has left it

private:
    engine::Ref<engine::RectTransform> m_progressFillRect, m_battlePointsGroup, m_rootRectTransform;
    engine::Ref<UIText> m_battlePointsLabel;
};

// Joins the pips below it by one bar, which is full up to the player's rank points.
class TierRewardsProgressBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierRewardsProgressBar>& type);

    void CreateBarSegments();
    const std::vector<engine::Ref<TierProgressBarSegment>>& Segments() const { return m_progressBarSegments; }

private:
    struct Fill {
        float amount = 0;
        bool holdsPlayer = false;  // the player's points lie between its two pips
    };
    static Fill FillBetween(const TierPip& from, const TierPip& to, bool isLast);
    TierProgressBarSegment& AddSegment(TierPip& from, const TierPip& to);
    static void Highlight(const std::vector<TierPip*>& pips, std::size_t endPip, TierRewardPip* ofTutorial);

    engine::Ref<TierProgressBarSegment> m_progressBarSegmentTemplate;
    float m_segmentOverlapExtension = 80;

    std::vector<engine::Ref<TierProgressBarSegment>> m_progressBarSegments;
};
