#pragma once

#include <string>

#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/ui/dialogs/dialog.h"

struct MatchmakingPrivateUnrankedMatch;
class UIButton_Base_New;

// What both players see while a private match is arranged. For the one who invites, it sends the invitation.
class UIDialog_PrivateMatchmaker : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PrivateMatchmaker>& type);
    enum class UIState { Pending, Accepted, Refused, TimedOut, Failed };

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnButtonPress(const std::string& buttonID) override;
    void OnDismiss() override;
    void OnUpdate() override;

private:
    void SetUIState(UIState state);
    void OnInvitationAnswered(const services::BackendAnswer& answer);
    void OnServerMessage(const services::ScriptMessage& message);
    void OnRefused(const MatchmakingPrivateUnrankedMatch& refusal);
    void OnSocialPlayerUpdate(const std::string& playerId);
    void OnMatchmakingStateUpdate(MatchmakingState state);

    engine::Ref<UIText> m_messageText;
    engine::Ref<engine::SceneObject> m_spinnerObject;
    engine::Ref<UIButton_Base_New> m_dismissButton;

    std::string m_targetPlayerId;
    float m_timeoutCounter = -1;  // seconds; below 0 it doesn't run
    UIState m_uiState = UIState::Pending;
    std::string m_remoteEventId;  // of the invitation; empty while it isn't known
    int m_invitation = 0;         // tells an answer that is awaited from that to a cancelled one
};
