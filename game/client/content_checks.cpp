/*
 * Runs the checks of the engine's content and of the game's folders one after another and gathers
 * what they report in one list. A check takes nothing and returns its faults as lines, so an empty
 * result means that it found none. None of them stops the others: a fault in the first still lets
 * the last one run.
 */
#include "game/client/content_checks.h"

#include "engine/content/content.h"
#include "game/appflow/appflow_checks.h"
#include "game/appflow/bundles/rules/bundle_checks.h"
#include "game/appflow/units/bundles_check.h"
#include "game/audio/audio_checks.h"
#include "game/camera/camera_checks.h"
#include "game/camera/looks/looks_check.h"
#include "game/meta/chests/ui/home/chest_looks_check.h"
#include "game/meta/events/ui/list/events_check.h"
#include "game/meta/progression/model/seasons/arenas_check.h"
#include "game/meta/quests/model/quests_check.h"
#include "game/meta/quests/ui/quest_looks_check.h"
#include "game/meta/store/ui/page/store_check.h"
#include "game/platform/ui/platform_check.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/ui/stats/stats_check.h"
#include "game/tutorial/ui/engine/lessons_check.h"
#include "game/ui/screens/screen_checks.h"
#include "game/ui/skin/text_check.h"
#include "game/units/health/status_effects_check.h"
#include "game/widgets/button_check.h"
#include "game/widgets/widget_checks.h"

std::vector<std::string> CheckGameContent() {
    using Check = std::vector<std::string> (*)();
    // The order here is the order of the lines in the result, with the engine's own faults first.
    // A lambda without captures converts to a plain function pointer, which lets it stand among
    // the functions.
    constexpr Check c_checks[] = {
        [] { return engine::Content::Check(); },
        CheckApplicationScenes,
        CheckBundles,
        CheckRequiredBundles,
        CheckCameraContent,
        CheckArenas,
        CheckChestLooks,
        CheckStoreContent,
        CheckEventLooks,
        CheckQuestContent,
        CheckQuestLooks,
        CheckLessons,
        CheckLinksAndReminders,
        CheckCards,
        CheckCardDisplays,
        CheckScreensAndDialogs,
        CheckTexts,
        CheckWidgetContent,
        CheckButtons,
        CheckUnitLooks,
        CheckStatusEffects,
        CheckAudioContent,
    };
    std::vector<std::string> faults;
    for (const Check check : c_checks) {
        // The returned vector lives until the inner loop ends and nobody else holds it, so its
        // strings can be moved out instead of copied.
        for (std::string& fault : check()) faults.push_back(std::move(fault));
    }
    return faults;
}
