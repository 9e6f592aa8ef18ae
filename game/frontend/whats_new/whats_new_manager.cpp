/*
 * Keeps two independent facts: a version text in the stored settings, and a flag, false at first,
 * that says whether new features are due for display. Neither changes the other, so callers have
 * to update both themselves.
 */
#include "game/frontend/whats_new/whats_new_manager.h"

#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"
#include "game/core/settings/settings.h"

namespace {

constexpr const char* c_featuresVersionKey = "FeaturesVersion";

struct NewFeatures {
    bool areDue = false;
};

}  // namespace

std::string WhatsNewManager::TryGetSavedVersionNumber() {
    return engine::StoredSettings::GetText(c_featuresVersionKey);
}

void WhatsNewManager::SaveShownVersionNumber() {
    // The version comes from the settings and not from the caller, so it is the one configured at
    // the time of the call.
    engine::StoredSettings::SetText(c_featuresVersionKey, QM::Settings::Instance().WhatsNewVersion);
}

bool WhatsNewManager::GetDisplayNewFeatures() {
    return engine::ProcessState<NewFeatures>().areDue;
}

void WhatsNewManager::EnableDisplayNewFeatures() {
    engine::ProcessState<NewFeatures>().areDue = true;
}

void WhatsNewManager::ClearDisplayNewFeatures() {
    engine::ProcessState<NewFeatures>().areDue = false;
}
