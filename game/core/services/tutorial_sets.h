#pragma once

// The sets of lessons that others ask TutorialProgress about.
namespace TutorialSets {
inline constexpr const char* c_firstBattle = "battle_FTUE_0";
inline constexpr const char* c_secondBattle = "battle_FTUE_1";
inline constexpr const char* c_lastBattle = "battle_last";
inline constexpr const char* c_ladder = "frontend_3-1_tiers";  // out of the training ground, into the first realm

// Whether the learner goes straight into battle. Each after the first is due once home has led up to it.
bool IsBattleDue();
}  // namespace TutorialSets
