#include "game/ar/model/local_match/world_map_manager.h"

#include <cmath>

#include "engine/device/stored_settings.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "services/ar_kit.h"

using engine::StoredSettings;
using engine::Vec3;

void WorldMapManager::Describe(engine::TypeBuilder<WorldMapManager>& type) {
    type.Class<engine::Component>("WorldMapManager");
}

namespace {

const std::string c_pivot = "ARWorldPivot", c_rotation = "ARWorldRotation", c_scale = "ARCameraScale";

void Store(const std::string& name, Vec3 value) {
    StoredSettings::SetFloat(name + "_X", value.x);
    StoredSettings::SetFloat(name + "_Y", value.y);
    StoredSettings::SetFloat(name + "_Z", value.z);
}

// What was stored may be any number.
float Stored(const std::string& name) {
    const float value = StoredSettings::GetFloat(name);
    return std::isfinite(value) ? value : 0;
}

Vec3 StoredVector(const std::string& name) {
    if (!StoredSettings::Has(name + "_X")) return {};
    return {Stored(name + "_X"), Stored(name + "_Y"), Stored(name + "_Z")};
}

}  // namespace

Vec3 WorldMapManager::GetSavedPivot() const {
    return StoredVector(c_pivot);
}

Vec3 WorldMapManager::GetSavedMapRotation() const {
    return StoredVector(c_rotation);
}

float WorldMapManager::GetSavedScale() const {
    return Stored(c_scale);
}

void WorldMapManager::Save() {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    Store(c_pivot, local->SelectedWorldPivot());
    Store(c_rotation, local->SelectedWorldRotation());
    StoredSettings::SetFloat(c_scale, local->SelectedCameraScale());
    StoredSettings::Save();
}

void WorldMapManager::LoadFromByteArrayAndSave(const std::string& /*mapBytes*/, Vec3 worldPoint, Vec3 worldRotation,
                                               float worldScale) {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    local->SetSelectedWorldPivot(worldPoint);
    local->SetSelectedWorldRotation(worldRotation);
    local->SetSelectedCameraScale(worldScale);
    Save();
}

void WorldMapManager::ActivateSavedWorldMap() {
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    local->SetSelectedWorldPivot(GetSavedPivot());
    local->SetSelectedCameraScale(GetSavedScale());
    local->SetSelectedWorldRotation(GetSavedMapRotation());
}

void WorldMapManager::ClearLoadedWorldMap() {
    services::ARKit::Get().ResetSession();
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->SetSelectedWorldPivot({});
}
