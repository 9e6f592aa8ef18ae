/*
 * Answers whether a page of the main menu is locked, from a settings asset that lists pages by
 * name. Each question goes through EntryOf, which falls back to an open entry, so callers need no
 * check for an unlisted page.
 */
#include "game/widgets/navigation/locked_carousel_screens.h"

#include <algorithm>

#include "game/core/services/tutorial_progress.h"
#include "game/player/model/player_manager.h"

void LockedCarouselScreens::LockedCarouselScreenEntry::Describe(engine::TypeBuilder<LockedCarouselScreenEntry>& type) {
    type.Record("LockedCarouselScreens.LockedCarouselScreenEntry");
    ENGINE_FIELDS(ScreenName, VersionLock, UnlockedLevel, FTUELock, LastLockedFTUESet);
}

void LockedCarouselScreens::Describe(engine::TypeBuilder<LockedCarouselScreens>& type) {
    type.Class<SingletonSettingsAsset>("LockedCarouselScreens");
    ENGINE_FIELDS(m_entries);
}

const LockedCarouselScreens::LockedCarouselScreenEntry& LockedCarouselScreens::EntryOf(std::string_view screenName) {
    // Its defaults mean no locks and level 0. It is static because the function returns a
    // reference to it, also when the settings have no instance.
    static const LockedCarouselScreenEntry c_open;
    if (!Instance()) return c_open;
    const auto found = std::ranges::find(Instance()->m_entries, screenName, &LockedCarouselScreenEntry::ScreenName);
    return found != Instance()->m_entries.end() ? *found : c_open;
}

bool LockedCarouselScreens::ShouldUnlockFromFTUEProgression(std::string_view screenName) {
    // An entry without a set gives false: no tutorial progress opens that page.
    const std::string& set = EntryOf(screenName).LastLockedFTUESet;
    return !set.empty() && TutorialProgress::Get().IsSetComplete(set);
}

bool LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel(std::string_view screenName) {
    // The unlock level itself is enough: with 5, a player at level 5 passes and one at 4 doesn't.
    return PlayerManager::Player().Level() >= GetUnlockLevel(screenName);
}
