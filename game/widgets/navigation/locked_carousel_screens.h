#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/types/type_info.h"
#include "game/core/settings/settings_asset.h"

// "Data/LockedCarouselScreens": which pages of the main menu are locked, and until when. A page is named by its class;
// one that isn't listed is open.
class LockedCarouselScreens : public QM::SingletonSettingsAsset<LockedCarouselScreens> {
public:
    static void Describe(engine::TypeBuilder<LockedCarouselScreens>& type);

    struct LockedCarouselScreenEntry {
        static void Describe(engine::TypeBuilder<LockedCarouselScreenEntry>& type);

        std::string ScreenName;
        bool VersionLock = false;
        int UnlockedLevel = 0;
        bool FTUELock = false;
        std::string LastLockedFTUESet;  // whose completion opens it
    };

    static int GetUnlockLevel(std::string_view screenName) { return EntryOf(screenName).UnlockedLevel; }
    static bool IsScreenVersionLocked(std::string_view screenName) { return EntryOf(screenName).VersionLock; }
    static bool IsLockedDuringFTUE(std::string_view screenName) { return EntryOf(screenName).FTUELock; }
    static bool ShouldUnlockFromFTUEProgression(std::string_view screenName);
    static bool IsPlayerAtOrAboveUnlockLevel(std::string_view screenName);

    std::vector<LockedCarouselScreenEntry> m_entries;

private:
    static const LockedCarouselScreenEntry& EntryOf(std::string_view screenName);
};
