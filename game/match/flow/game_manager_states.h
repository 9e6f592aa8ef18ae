#pragma once

#include "game/core/messages/listening.h"
#include "game/core/messages/simple_fsm.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_surroundings.h"

// The states that GameManager lends to the application's state machine, from the preparation of a match to its exit.
// Each is made once and entered for every match.

class GameManager::State_PrepareGame : public QM::SimpleStateClass<ApplicationFlow> {
public:
    static constexpr float k_prepareGameTimeout = 10;  // seconds
    void Enter() override { m_prepareGameTimer = 0; }
    void Execute() override;

private:
    void WaitForServer(GameManager& match);

    float m_prepareGameTimer = 0;
};

class GameManager::State_WaitForPlayers : public QM::SimpleStateClass<ApplicationFlow> {
public:
    void Enter() override;
    void Execute() override;

private:
    void LeaveIfOpponentIsGone(const GameManager& match);

    bool m_playerDisconnected = false;
};

class GameManager::State_InGame : public QM::SimpleStateClass<ApplicationFlow>, public QM::MessageTarget {
public:
    enum class SubState { IntroCamera, ActiveGameplay };
    void Enter() override;
    void Execute() override;
    void Exit() override;

private:
    void OnQuitGame(QuitType quitType);

    SubState m_subState = SubState::IntroCamera;
    QM::Listening m_listening;
};

class GameManager::State_DisconnectedMessage : public QM::SimpleStateClass<ApplicationFlow> {
public:
    static constexpr const char* c_disconnectedDialog = "SimpleDialog_Disconnected";
    static constexpr const char* c_desyncedDialog = "SimpleDialog_Desynced";
    void Enter() override;
    void Execute() override;
    void Exit() override { m_dialog.reset(); }

private:
    std::shared_ptr<int> m_dialog;  // the one awaited; an answer that comes after it is gone changes nothing
};

class GameManager::State_ExitingGame : public QM::SimpleStateClass<ApplicationFlow> {
public:
    void Enter() override;
    void Execute() override;
    void Exit() override;

private:
    bool m_triggeredUnloadGame = false;
};
