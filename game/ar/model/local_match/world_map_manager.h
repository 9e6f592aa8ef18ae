#pragma once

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
    void ClearLoadedWorldMap();  // and the session forgets the room

    // --- As stored
    engine::Vec3 GetSavedPivot() const;
    engine::Vec3 GetSavedMapRotation() const;  // Euler angles
    float GetSavedScale() const;               // 0: none was saved
};
