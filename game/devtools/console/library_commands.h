#pragma once

#include "game/core/messages/listening.h"
#include "game/devtools/console/debug_console.h"

namespace QM {

// While the console is open the game's time stands still, and a battle against the computer with it; one between people
// goes on. Also has some commands of its own, for as long as it exists.
class DebugConsoleCommands_QM : public engine::Component, public DebugConsole::Watcher {
public:
    static void Describe(engine::TypeBuilder<DebugConsoleCommands_QM>& type);

    bool OnAboutToOpen() override;
    bool OnAboutToClose() override;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnReloadGame() { DebugConsole::SetVisible(false); }

    Listening m_listening;
    bool m_hasPaused = false;
    bool m_hasFrozen = false;
};

}  // namespace QM
