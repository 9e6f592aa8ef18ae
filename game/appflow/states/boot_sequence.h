#pragma once

#include <memory>

#include "engine/time/async_operation.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"

// The states with which the application starts, and starts again after a reload.
namespace BootSequence {

class State_Boot : public QM::SimpleStateClass<CorvaneFSM> {
public:
    void Execute() override;
};

// In the place of Boot, after a reload.
class State_CleanUp : public QM::SimpleStateClass<CorvaneFSM> {
public:
    void Enter() override;
    void Execute() override;
};

// Waits for the manifest and the phase "init"; after a reload they are there.
class State_BundlePreload : public QM::SimpleStateClass<CorvaneFSM> {
public:
    void Enter() override;
    void Execute() override;

private:
    void RequestInitPhase();

    std::shared_ptr<engine::AsyncOperation> m_manifestOperation;
    bool m_requestedInitBundle = false;
    bool m_assetBundlesComplete = false;
};

// Waits for consent, for the server, and for a sign-in with what the device has saved. With nothing saved it leads to
// the login screen.
class State_WaitForAuth : public QM::SimpleStateClass<CorvaneFSM>, public QM::MessageTarget {
public:
    enum class CredentialLoginState { None, Waiting, Received };

    void Enter() override;
    void Execute() override;
    void Exit() override;

private:
    bool TriesToSignIn();
    void CheckFirstLaunchAndContinue();
    void OnBackEndAuthenticated(bool /*success*/) { m_credentialLoginState = CredentialLoginState::Received; }

    bool m_initializedGameServer = false;
    bool m_checkingStarted = false;
    CredentialLoginState m_credentialLoginState = CredentialLoginState::None;
    QM::Listening m_listening;
};

}  // namespace BootSequence
