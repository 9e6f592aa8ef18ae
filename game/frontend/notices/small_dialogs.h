#pragma once

#include <vector>

#include "game/ui/dialogs/dialog.h"

// Tells of a promotion or a demotion. Its template binds the two tiers.
class UIDialog_ChangeTier : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ChangeTier>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void Close() { OnCloseClicked(CloseType::CloseNow); }

private:
    std::vector<engine::Ref<engine::SceneObject>> m_movingUpContent, m_movingDownContent;
    int m_previousTier = 0;
    int m_currentTier = 0;
};

// Asks whether the game may tell of chests that are ready.
class UIDialog_CometNotifications : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CometNotifications>& type);

    void Answer(bool accepted);
};

// Sends the player to the device's settings for that.
class UIDialog_CometNotifications_SettingsOS : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CometNotifications_SettingsOS>& type);

    void Answer(bool opensSettings);
};
