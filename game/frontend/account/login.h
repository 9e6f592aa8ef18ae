#pragma once

#include "game/frontend/player/info_view.h"
#include "game/online/screens/base_login_screen.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/standard_dialogs/auth_conflict.h"

// A platform's account has led to a player: is it the right one? Without a yes nobody stays signed in.
class ConfirmLoginDetailsScreen : public BaseLoginScreen {
public:
    static void Describe(engine::TypeBuilder<ConfirmLoginDetailsScreen>& type);

    void OnYesClicked();
    void OnNoClicked();
    void GoBack() override { OnNoClicked(); }  // or the login screen would be back without its buttons

    void OnEnabled() override { m_isAnswered = false; }
    void OnApplicationPaused(bool paused) override;
    void OnApplicationQuit() override;

private:
    bool m_isAnswered = false;  // it is still shown while it fades
};

// Its start button works once there are units to play with.
class UIPanel_SinglePlayer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPanel_SinglePlayer>& type);

    void SetActive(bool active) { m_buttonsActive = active; }

    void OnUpdate() override;

private:
    engine::Ref<StyledButton> m_startButton;
    bool m_buttonsActive = true;
};

// In the dialog about two accounts: shows the other one.
class UIConflictedPlayerData : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIConflictedPlayerData>& type);

    void OnEnabled() override { ShowPlayer(); }
    void OnStarted() override { ShowPlayer(); }  // a dialog is enabled before it is told what to show

private:
    void ShowPlayer();

    engine::Ref<UIDialog_AuthConflict> m_dialog;
    engine::Ref<PlayerInfoView> m_playerInfoView;
};
