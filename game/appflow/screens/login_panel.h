#pragma once

#include "engine/objects/component.h"
#include "game/core/messages/listening.h"
#include "game/ui/overlays/fade_wait.h"

// Opens the login screen of its scene, and hands over to the application once the player is logged in.
class UIPanel_Login : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPanel_Login>& type);

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void OnPlayerLoggedIn();
    void OnReloadGame();

    bool m_isOver = false;
    FadeWait m_fade;
    QM::Listening m_listening;
};
