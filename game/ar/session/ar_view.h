#pragma once

#include "engine/base/process_state.h"
#include "engine/shown/views/camera.h"
#include "engine/types/event.h"

// Whether one looks at the game in augmented reality, and through which camera. The managers write it, anybody reads.
struct ARView {
    static ARView& Instance() { return engine::ProcessState<ARView>(); }
    static bool IsOn() { return Instance().isOn; }
    static bool IsHost() { return Instance().isHost; }
    // The AR camera while it is on, else the scene's ordinary one. There may be none.
    static engine::Camera* CurrentCamera() { return (IsOn() ? Instance().arCamera : Instance().normalCamera).Get(); }

    bool isOn = false;
    bool showsUnit = false;              // of the details; else a battle
    bool isHost = false;                 // of two devices around one table
    bool showsNormalEnvironment = true;  // the battle stands on a slab; else, its whole scenery is there
    engine::Ref<engine::Camera> arCamera, normalCamera;
    engine::Event<bool> OnARModeChanged;   // after each switch, with the value that was asked for
    engine::Event<> OnEnvironmentChanged;  // between slab and scenery
};
