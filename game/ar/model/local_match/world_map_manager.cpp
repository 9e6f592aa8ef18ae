/*
 * Carries the chosen place between ARLocalMultiplayerManager and the device's stored settings.
 * Save writes the manager's pivot, scale and rotation under three fixed names, and
 * ActivateSavedWorldMap puts the stored ones back into the manager. The class holds no copy of its
 * own, and without a manager the methods that need one do nothing.
 */
#include "game/ar/model/local_match/world_map_manager.h"

#include <cmath>

#include "engine/device/data_folder.h"
#include "engine/device/stored_settings.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "services/ar_kit.h"
#include "services/crypto.h"

using engine::StoredSettings;
using engine::Vec3;

void WorldMapManager::Describe(engine::TypeBuilder<WorldMapManager>& type) {
    type.Class<engine::Component>("WorldMapManager");
}

namespace {

// Values already on a device are found by these names, so a changed name loses them. The two
// vectors take three settings each, such as ARWorldPivot_X.
const std::string c_pivot = "ARWorldPivot", c_rotation = "ARWorldRotation", c_scale = "ARCameraScale";

}  // namespace

// --- As stored

void WorldMapManager::SaveVector3IntoStoredSettingValues(const std::string& name, Vec3 value) {
    StoredSettings::SetFloat(name + "_X", value.x);
    StoredSettings::SetFloat(name + "_Y", value.y);
    StoredSettings::SetFloat(name + "_Z", value.z);
    StoredSettings::Save();
}

Vec3 WorldMapManager::LoadVector3FromStoredSettingValues(const std::string& name) {
    // X stands for all three, as they are saved together. Without it the result is the zero
    // vector.
    if (!StoredSettings::Has(name + "_X")) return {};
    return {LoadFloatFromStoredSettingValues(name + "_X"), LoadFloatFromStoredSettingValues(name + "_Y"),
            LoadFloatFromStoredSettingValues(name + "_Z")};
}

void WorldMapManager::SaveFloatIntoStoredSettingValues(const std::string& name, float value) {
    StoredSettings::SetFloat(name, value);
    StoredSettings::Save();
}

// What was stored may be any number.
float WorldMapManager::LoadFloatFromStoredSettingValues(const std::string& name) {
    const float value = StoredSettings::GetFloat(name);
    // NaN and infinity become 0 one by one, so a stored (NaN, 1, 2) loads as (0, 1, 2) and the
    // rest of the vector is kept.
    return std::isfinite(value) ? value : 0;
}

Vec3 WorldMapManager::GetSavedPivot() const {
    return LoadVector3FromStoredSettingValues(c_pivot);
}

Vec3 WorldMapManager::GetSavedMapRotation() const {
    return LoadVector3FromStoredSettingValues(c_rotation);
}

float WorldMapManager::GetSavedScale() const {
    return LoadFloatFromStoredSettingValues(c_scale);
}

// --- The chosen place

void WorldMapManager::Save() {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    SaveVector3IntoStoredSettingValues(c_pivot, local->SelectedWorldPivot());
    SaveFloatIntoStoredSettingValues(c_scale, local->SelectedCameraScale());
    SaveVector3IntoStoredSettingValues(c_rotation, local->SelectedWorldRotation());
}

// The map's bytes aren't used. The place goes into the manager first, because Save takes its
// values from there and would otherwise store the previous place.
void WorldMapManager::LoadFromByteArrayAndSave(const std::string& /*mapBytes*/, Vec3 worldPoint, Vec3 worldRotation,
                                               float worldScale) {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    local->SetSelectedWorldPivot(worldPoint);
    local->SetSelectedWorldRotation(worldRotation);
    local->SetSelectedCameraScale(worldScale);
    Save();
}

// Overwrites what the manager holds even if nothing was stored; pivot and rotation are then zero.
void WorldMapManager::ActivateSavedWorldMap() {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    local->SetSelectedWorldPivot(GetSavedPivot());
    local->SetSelectedCameraScale(GetSavedScale());
    local->SetSelectedWorldRotation(GetSavedMapRotation());
}

void WorldMapManager::ClearLoadedWorldMap() {
    // The session and the pivot are reset, while the manager's rotation and scale stay as they
    // are.
    services::ARKit::Get().ResetSession();
    ClearCurrentLoadedPivot();
}

// Clears the manager's value only. The stored pivot remains, and ActivateSavedWorldMap brings it
// back.
void WorldMapManager::ClearCurrentLoadedPivot() {
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->SetSelectedWorldPivot({});
}

void WorldMapManager::ClearCurrentLoadedRotation() {
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->SetSelectedWorldRotation({});
}

// --- What a device knows of a room

std::filesystem::path WorldMapManager::path() {
    return engine::DataFolder::Path() / "corvane.worldmap";
}

std::string WorldMapManager::CalculateMd5Hash(const std::string& bytes) {
    return services::Md5(bytes);
}

std::string WorldMapManager::GetByteArrayAsString(const std::string& bytes) {
    std::string text = "new byte[] { ";
    // Through unsigned char, so that the byte FF prints as 255 where char is signed. Each number
    // brings its own comma, the last one too: 1 and 255 give "new byte[] { 1, 255, }".
    for (const char byte : bytes) text += std::to_string(static_cast<unsigned char>(byte)) + ", ";
    return text + "}";
}
