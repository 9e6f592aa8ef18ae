#include "game/meta/quests/ui/progress/goal_bar.h"

#include "game/core/text/text_format.h"
#include "game/widgets/parts.h"

void ShowGoalProgress(const Quest& goal, const engine::Ref<UIText>& text, const engine::Ref<TweenRectAnchors>& bar) {
    WriteLabel(text, QM::Format("{0} / {1}", ShownScore(goal.currentScore, goal.targetScore), goal.targetScore));
    bar->EndTopRight = {GoalFraction(goal.currentScore, goal.targetScore), 1};
    bar->Skip(ITweenable::Direction::Forward);
}
