#include "game/frontend/account/login.h"

#include <utility>

#include "game/online/providers/game_configuration_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/screens/screen_manager.h"

void ConfirmLoginDetailsScreen::Describe(engine::TypeBuilder<ConfirmLoginDetailsScreen>& type) {
    type.Class<BaseLoginScreen>("ConfirmLoginDetailsScreen");
    type.Operation("OnYesClicked", &ConfirmLoginDetailsScreen::OnYesClicked);
    type.Operation("OnNoClicked", &ConfirmLoginDetailsScreen::OnNoClicked);
}

void ConfirmLoginDetailsScreen::OnYesClicked() {
    if (!std::exchange(m_isAnswered, true)) Messaging::Dispatch(Messages::OnPlayerLoggedIn);
}

void ConfirmLoginDetailsScreen::OnNoClicked() {
    if (std::exchange(m_isAnswered, true)) return;
    Messaging::Dispatch(Messages::OnConfirmLoginCancel);
    GameServerBackend::Instance()->LogOut();
    // Not GoBack, which is dropped while this screen is still coming in: a pause may come at any moment.
    m_screenManager->Show(ScreenType{}, {}, StackInteraction::PopOff);
}

void ConfirmLoginDetailsScreen::OnApplicationPaused(bool paused) {
    if (paused && sceneObject().IsActiveInHierarchy()) OnNoClicked();
}

void ConfirmLoginDetailsScreen::OnApplicationQuit() {
    if (sceneObject().IsActiveInHierarchy() && !m_isAnswered) GameServerBackend::Instance()->LogOut();
}

void UIPanel_SinglePlayer::Describe(engine::TypeBuilder<UIPanel_SinglePlayer>& type) {
    type.Class<engine::Component>("UIPanel_SinglePlayer");
    ENGINE_FIELDS(m_startButton, m_buttonsActive);
    type.Operation("SetActive", &UIPanel_SinglePlayer::SetActive);
}

void UIPanel_SinglePlayer::OnUpdate() {
    const bool canStart = m_buttonsActive && GameConfigurationProvider::GetNumUnitDefinitions() > 0;
    if (m_startButton->Interactable() != canStart) m_startButton->SetInteractable(canStart);
}

void UIConflictedPlayerData::Describe(engine::TypeBuilder<UIConflictedPlayerData>& type) {
    type.Class<engine::Component>("UIConflictedPlayerData");
    ENGINE_FIELDS(m_dialog, m_playerInfoView);
}

void UIConflictedPlayerData::ShowPlayer() {
    m_playerInfoView->SetPlayer(m_dialog->ConflictingPlayerData());
    DataBinding::MarkChanged(*m_playerInfoView);
}
