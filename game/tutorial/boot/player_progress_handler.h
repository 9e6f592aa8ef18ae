#pragma once

#include <cstdint>
#include <optional>

#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"

// Decides where the player goes after signing in and after a match: into the next battle of the training, if one is
// due, or else to the front end.
class PlayerProgressHandler : public QM::Singleton<PlayerProgressHandler> {
public:
    static void Describe(engine::TypeBuilder<PlayerProgressHandler>& type);

    static void StartCheck();  // answered in a later frame, once however often it was asked; a reload calls it off
    static bool ShouldBootIntoGame();
    // Has the lessons set up their next battle, and begins it. False when none of them wants to.
    static bool BeginTutorialBattle();

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void OnReloadGame() { m_askedInFrame.reset(); }

    std::optional<std::int64_t> m_askedInFrame;
    QM::Listening m_listening;
};
