#include "game/meta/quests/ui/progress/goal_panel_base.h"

const engine::EnumTable& EnumTableOf(GoalPanelBase::ProgressState) {
    static constexpr engine::EnumMember members[] = {
        {"Locked", 0}, {"InProgress", 1}, {"Claimable", 2}, {"Claimed", 3}};
    static constexpr engine::EnumTable table{"GoalPanelBase.ProgressState", members};
    return table;
}
