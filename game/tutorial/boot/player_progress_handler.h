#pragma once

#include <cstdint>
#include <optional>

#include "game/core/services/singleton.h"

// Decides where the player goes after signing in and after a match. With nothing to teach, that is the front end.
class PlayerProgressHandler : public QM::Singleton<PlayerProgressHandler> {
public:
    static void Describe(engine::TypeBuilder<PlayerProgressHandler>& type);

    static void StartCheck();  // answered in a later frame, once however often it was asked; a reload calls it off

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void OnReloadGame() { m_askedInFrame.reset(); }

    std::optional<std::int64_t> m_askedInFrame;
};
