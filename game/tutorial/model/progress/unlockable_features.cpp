/*
 * Holds the unlocked features in a list that lasts for the run and copies them to the device's
 * settings. Unlocking adds to the list, saves it and then sends a message. Questions are answered
 * from the list alone, so earlier unlocks count only once they have been loaded.
 */
#include "game/tutorial/model/progress/unlockable_features.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"

namespace {

using Features = UnlockableFeatures::Features;

// Loading and clearing go through these, so a new feature must be added here too, or it is
// forgotten after the run.
constexpr Features c_named[] = {Features::None,          Features::PlayerLogin,   Features::Legacy_2,
                                Features::FTUE_Legacy_3, Features::FTUE_Legacy_4, Features::FTUE_Legacy_5,
                                Features::FTUE_Legacy_8};

struct Unlocked {
    // Answers false for a duplicate, so that callers don't announce it twice.
    bool Add(int feature) {
        if (std::ranges::count(features, feature)) return false;
        features.push_back(feature);
        return true;
    }
    std::vector<int> features;
};
Unlocked& OfThisRun() {
    return engine::ProcessState<Unlocked>();
}

std::string KeyOf(int feature) {
    return "tut.u_f" + std::to_string(feature);
}

}  // namespace

bool UnlockableFeatures::IsFeatureUnlocked(Features feature) {
    return std::ranges::count(OfThisRun().features, static_cast<int>(feature));
}

void UnlockableFeatures::UnlockFeature(int featureIDToUnlock) {
    if (featureIDToUnlock == static_cast<int>(Features::None) || !OfThisRun().Add(featureIDToUnlock)) return;
    SaveUnlockedFeaturesToPrefs();
    QM::Messaging::Dispatch(Messages::OnUnlockedFeaturesChanged);
}

void UnlockableFeatures::LoadUnlockedFeaturesFromPrefs() {
    bool hasNew = false;
    for (const Features feature : c_named) {
        const auto id = static_cast<int>(feature);
        // A missing key reads as -1 and doesn't count, nor does any other value but 1.
        if (engine::StoredSettings::GetInt(KeyOf(id), -1) == 1 && OfThisRun().Add(id)) hasNew = true;
    }
    if (hasNew) QM::Messaging::Dispatch(Messages::OnUnlockedFeaturesChanged);
}
void UnlockableFeatures::SaveUnlockedFeaturesToPrefs() {
    for (const int feature : OfThisRun().features) engine::StoredSettings::SetInt(KeyOf(feature), 1);
}
void UnlockableFeatures::ClearSaveGame() {
    for (const Features feature : c_named) engine::StoredSettings::Delete(KeyOf(static_cast<int>(feature)));
    OfThisRun().features.clear();
    QM::Messaging::Dispatch(Messages::OnUnlockedFeaturesChanged);
}
