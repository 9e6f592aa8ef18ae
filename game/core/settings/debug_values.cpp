/*
 * Holds the developer's debug switches, loaded once per process at the first request. In a
 * development build the values come in three layers: the defaults of the class, then the asset,
 * then the stored file, each overriding the one before. Set changes a value in memory and writes
 * the whole set back to the file. All of this walks one table of fields.
 */
#include "game/core/settings/debug_values.h"

#include <memory>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "game/core/settings/settings.h"
#include "services/json.h"

namespace {

// A new value needs a row here, or it is neither described, loaded nor stored. Renaming a row
// loses what files hold under the old name.
constexpr struct {
    const char* name;  // in the asset and in the file
    bool DebugValues::*value;
} c_fields[] = {
    {"m_PerformanceManagerShowStats", &DebugValues::PerformanceManagerShowStats},
    {"m_RTLMAutoBakeAllowed", &DebugValues::RTLMAutoBakeAllowed},
    {"m_RTLMClearToPink", &DebugValues::RTLMClearToPink},
    {"m_enableDamageNumbers", &DebugValues::EnableDamageNumbers},
    {"m_enableAbilityCameras", &DebugValues::EnableAbilityCameras},
    {"m_forceShortExpiryTimersOnStoreItems", &DebugValues::ForceShortExpiryTimersOnStoreItems},
    {"m_showAllTierPacksInStore", &DebugValues::ShowAllTierPacksInStore},
    {"m_showExpiredItemsInStore", &DebugValues::ShowExpiredItemsInStore},
    {"m_showForeignItemsInStore", &DebugValues::ShowForeignItemsInStore},
    {"m_showPurchasedItemsInStore", &DebugValues::ShowPurchasedItemsInStore},
    {"m_showEverythingInStore", &DebugValues::ShowEverythingInStore},
    {"m_ignoreEventsKillSwitches", &DebugValues::IgnoreEventsKillSwitches},
    {"m_blockHomeScreenPostBattleRewardReveal", &DebugValues::BlockHomeScreenPostBattleRewardReveal},
};

struct Values {
    std::unique_ptr<DebugValues> loaded;
};

// A damaged file counts as none.
void ReadStored(DebugValues& values) {
    const services::Json stored =
        services::Json::Parse(engine::ReadFile(DebugValues::FilePath()).value_or("")).value_or(services::Json());
    // The present value is the fallback, so a field the file lacks keeps what the asset or the
    // default gave it.
    for (const auto& [name, value] : c_fields) values.*value = stored.Get(name).AsBool(values.*value);
}

DebugValues& Current() {
    std::unique_ptr<DebugValues>& values = engine::ProcessState<Values>().loaded;
    if (values) return *values;
    values = std::make_unique<DebugValues>();
    // Other builds stop at the defaults: neither the asset nor the file is read.
    if (!engine::Device::Current().developmentBuild) return *values;
    const auto* const asset = engine::Resources::Load<DebugValues>("Data/DebugValues");
    for (const auto& field : c_fields) {
        // Copied field by field, so that Set later changes this copy and not the loaded asset.
        if (asset) (*values).*field.value = asset->*field.value;
    }
    // Last, so a stored choice wins: true in the asset and false in the file gives false.
    ReadStored(*values);
    return *values;
}

}  // namespace

void QM::DebugValues_QM::Describe(engine::TypeBuilder<DebugValues_QM>& type) {
    type.Class<engine::Asset>("QM.DebugValues_QM");
}

void DebugValues::Describe(engine::TypeBuilder<DebugValues>& type) {
    type.Class<DebugValues_QM>("DebugValues");
    for (const auto& [name, value] : c_fields) type.Field(name, value);
}

const DebugValues& DebugValues::Get() {
    return Current();
}

void DebugValues::Set(bool DebugValues::*changed, bool on) {
    DebugValues& values = Current();
    // Changed before the write, so the new value holds for this run even if the file can't be
    // written.
    values.*changed = on;
    services::Json stored = services::Json::Object();
    // Writes each field and not just the changed one, which also fixes the asset's present values
    // in the file.
    for (const auto& [name, value] : c_fields) stored[name] = values.*value;
    engine::Guarded(nullptr, "keeping the debug values", [&] { engine::WriteFileSafely(FilePath(), stored.ToText()); });
}

std::filesystem::path DebugValues::FilePath() {
    // The version is part of the name, so a build with another version doesn't pick up these
    // values.
    return engine::DataFolder::Path() / ("debug_values_" + QM::Settings::Instance().BundleVersion + ".json");
}
