#pragma once

#include <algorithm>
#include <string>

#include "engine/canvas/rect_transform.h"
#include "game/meta/quests/model/quests/quest.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/kinds/placement.h"

// How far a goal is: a bar and "3 / 5". Nothing shows more than the goal, or less than nothing, and a goal without a
// target is reached.

inline int ShownScore(int score, int target) {
    return std::clamp(score, 0, std::max(target, 0));
}

inline float GoalFraction(int score, int target) {
    return target < 1 ? 1 : static_cast<float>(ShownScore(score, target)) / static_cast<float>(target);
}

// The bar reaches to the end of its anchors.
inline void FillGoalBar(const engine::Ref<engine::RectTransform>& bar, float fraction) {
    if (bar) bar->SetAnchorMax({fraction, 1});
}

// "3 / 5", and the bar at its end at once.
void ShowGoalProgress(const Quest& goal, const engine::Ref<UIText>& text, const engine::Ref<TweenRectAnchors>& bar);
