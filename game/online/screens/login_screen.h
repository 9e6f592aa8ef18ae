#pragma once

#include "game/online/screens/base_login_screen.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/dialogs/dialog_instance.h"

class UIButton_Cor;

// Where somebody without an account becomes a player: a new one, or the one of their games service. It ends with
// "OnPlayerLoggedIn"; every failure gives the buttons back.
class LoginScreen : public BaseLoginScreen {
public:
    static void Describe(engine::TypeBuilder<LoginScreen>& type);

    void OnNewUserClicked();
    void OnLoginWithSocialAccountClicked();  // before the button's own call, which starts the sign-in
    void OnIOSNotificationPermissionClicked() { Continue(); }
    void GoBack() override;

    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    enum class Choice { None, NewPlayer, SocialAccount };

    bool MayStartSignIn() const;
    void AdjustOptions();
    void ShowButtons(bool shown);
    void BecomeNewPlayer();
    void TryAutoLogin();
    void OnAutoLoginEnded(bool success);
    void OnBackEndAuthenticated(bool success);
    void OnVersionChecked();
    void OnAuthEnded(AuthEndResult result);
    void OnAccountSwapped();
    void ListenForEnd();
    void StopListeningForEnd();
    void OnPermissionAnswered(bool accepted);
    void Continue();
    void OnDecksReceived();
    void OnConfirmLoginCancel() { ShowButtons(true); }

    engine::Ref<engine::SceneObject> m_loadingPlatformGroup;  // while the games service signs in by itself
    engine::Ref<engine::SceneObject> m_iosPlatformIcon, m_googlePlatformIcon;
    engine::Ref<engine::SceneObject> m_continueGameButton;  // when it has
    engine::Ref<engine::SceneObject> m_platformButton;      // when it hasn't
    engine::Ref<UIButton_Cor> m_createNewAccountButton;
    engine::Ref<engine::SceneObject> m_loginButtonGroup;
    std::string m_audioOnNewUserClicked = "UI_Proceed";
    std::string m_audioOnSocialPlatformClicked = "UI_Proceed";

    Choice m_choice = Choice::None;  // the last one; it holds also when its answer comes after the time-out
    bool m_attemptToAutoLogin = true;
    bool m_waitingForGSAvailability = false;
    bool m_waitingForClientCompatibilityProvider = false;
    bool m_waitingForEnd = false;  // of an attempt with the games service
};
