/*
 * Decides from the completed lesson sets whether a tutorial battle comes next.
 */
#include "game/core/services/tutorial_sets.h"

#include <algorithm>

#include "game/core/services/tutorial_progress.h"

namespace TutorialSets {

namespace {

// The battle is due once the lesson is complete and the battle isn't.
struct BattleAfterLesson {
    const char* lesson;
    const char* battle;
};
constexpr BattleAfterLesson c_laterBattles[] = {
    {"frontend_1-6_enterbattle", c_secondBattle},
    {"frontend_2-7_enterbattle", c_lastBattle},
};

}  // namespace

bool IsBattleDue() {
    const TutorialProgress& progress = TutorialProgress::Get();
    // With no tutorial installed, each set counts as complete, so no battle is due.
    return !progress.IsSetComplete(c_firstBattle) ||
           std::ranges::any_of(c_laterBattles, [&](const BattleAfterLesson& due) {
               return progress.IsSetComplete(due.lesson) && !progress.IsSetComplete(due.battle);
           });
}

}  // namespace TutorialSets
