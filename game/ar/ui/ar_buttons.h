#pragma once

#include "engine/objects/scene_object.h"

// Leads from the home screen to what augmented reality offers there. Hidden until somebody knows that there is any.
class ARModeFrontEndButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeFrontEndButton>& type);

    void OnArFrontEndOptionsClicked();
    void OnDialogClosed();
    void OnCreated() override { sceneObject().SetActive(false); }
};

// In the details, beside their hook: lets the unit copy people, where the device follows them.
class ARModeUnitDetailsARToggleButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeUnitDetailsARToggleButton>& type);

    void UpdateMocapAvailability();
    void OnFollowClicked();  // help comes first; once it is read, the unit follows

private:
    engine::Ref<engine::SceneObject> m_assetToShowWhenMocapAvailable;
};

// In an arena: whether its whole scenery may be seen around a replay on the table.
class ARModeFullEnvironmentToggle : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeFullEnvironmentToggle>& type);

    void OnStarted() override;

private:
    bool m_enableFullEnvironment = false;
};
