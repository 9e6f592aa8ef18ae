#pragma once

#include "game/core/messages/messaging.h"

namespace Messages {
inline constexpr QM::Message<> OnUnlockedFeaturesChanged{"OnUnlockedFeaturesChanged"};
}  // namespace Messages

// What lessons have unlocked as the player went on. The device remembers it.
class UnlockableFeatures {
public:
    // Lessons name them by these numbers, and so does the device.
    enum class Features {
        None = 0,
        PlayerLogin = 1,
        Legacy_2 = 2,
        FTUE_Legacy_3 = 3,
        FTUE_Legacy_4 = 4,
        FTUE_Legacy_5 = 5,
        FTUE_Legacy_8 = 8
    };

    static bool IsFeatureUnlocked(Features feature);
    static void UnlockFeature(int featureIDToUnlock);  // 0 is none; one without a name lasts for this run
    static void LoadUnlockedFeaturesFromPrefs();       // adds to those that are unlocked already
    static void SaveUnlockedFeaturesToPrefs();
    static void ClearSaveGame();
};
