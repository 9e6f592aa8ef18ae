#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/objects/component.h"

// Keeps the place that was chosen for local matches, in the device's stored settings: where in the room, how turned and
// how large. What it loads and saves are the values of ARLocalMultiplayerManager.
class WorldMapManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<WorldMapManager>& type);

    void Save();
    void Load() {}  // no device hands out what it knows of a room, so there is none to load
    static bool IsSavedMapAvailable() { return false; }
    void LoadFromByteArrayAndSave(const std::string& mapBytes, engine::Vec3 worldPoint, engine::Vec3 worldRotation,
                                  float worldScale);
    void ActivateSavedWorldMap();
    void ActivateLoadedWorldMap() { ActivateSavedWorldMap(); }  // nothing else was loaded
    void ClearLoadedWorldMap();                                 // and the session forgets the room
    void ClearCurrentLoadedPivot();
    void ClearCurrentLoadedRotation();

    // --- As stored
    engine::Vec3 GetSavedPivot() const;
    engine::Vec3 GetSavedMapRotation() const;  // Euler angles
    float GetSavedScale() const;               // 0: none was saved
    static void SaveVector3IntoStoredSettingValues(const std::string& name, engine::Vec3 value);
    static engine::Vec3 LoadVector3FromStoredSettingValues(const std::string& name);
    static void SaveFloatIntoStoredSettingValues(const std::string& name, float value);
    static float LoadFloatFromStoredSettingValues(const std::string& name);

    // --- For a device that hands out what it knows of a room: where that would lie, and how to compare and print it
    static std::filesystem::path path();
    static std::optional<std::string> CalculateMd5Hash() { return std::nullopt; }  // of that file; there is none
    static std::string CalculateMd5Hash(const std::string& bytes);                 // 16 bytes
    static std::string GetByteArrayAsString(const std::string& bytes);
};
