/*
 * Shows the login screen alone and, on the first login message, fades out and then starts the
 * check of PlayerProgressHandler. A reload cancels the fade and, through the flag shared by both
 * handlers, keeps later login messages from starting another.
 */
#include "game/appflow/screens/login_panel.h"

#include "game/appflow/states/corvane_fsm.h"
#include "game/core/messages/application_messages.h"
#include "game/online/screens/login_screen.h"
#include "game/tutorial/boot/player_progress_handler.h"
#include "game/ui/screens/screen_manager.h"

void UIPanel_Login::Describe(engine::TypeBuilder<UIPanel_Login>& type) {
    type.Class<engine::Component>("UIPanel_Login");
}

void UIPanel_Login::OnStarted() {
    if (CorvaneFSM::IsInstanceValid()) {
        CorvaneFSM::Instance()->ReloadHandler().SetReloadType(ReloadRequired::ReloadType::FadingOut);
    }
    m_listening.To(Messages::OnPlayerLoggedIn, this, &UIPanel_Login::OnPlayerLoggedIn);
    m_listening.To(Messages::OnReloadGame, this, &UIPanel_Login::OnReloadGame);
    ScreenManager::Instance()->HideAll();
    ScreenManager::Instance()->Show<LoginScreen>();
}

void UIPanel_Login::OnDestroyed() {
    m_listening.Stop();
}

void UIPanel_Login::OnPlayerLoggedIn() {
    // The exchange returns the old value, so a repeated message finds true and does nothing.
    if (!std::exchange(m_isOver, true)) m_fade.FadeOutThen(&PlayerProgressHandler::StartCheck);
}

void UIPanel_Login::OnReloadGame() {
    m_isOver = true;
    m_fade.Cancel();
}
