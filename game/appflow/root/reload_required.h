#pragma once

#include <string>

#include "engine/objects/component.h"
#include "game/core/messages/listening.h"
#include "game/ui/overlays/fade_wait.h"

// Carries out "OnRequestReloadGame" in the way that suits what the player is doing.
class ReloadRequired : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ReloadRequired>& type);

    enum class ReloadType { Direct, FadingOut, ExitingGame, TestFinished };

    void SetReloadType(ReloadType type) { m_reloadType = type; }  // holds until the next
    void Reload();                                                // a match is left first, whatever the type
    void DEV_RequestReloadAfterTestFinished(const std::string& reason);

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnRequestReloadGame(const std::string& /*reason*/) { Reload(); }
    void ReloadNow();

    ReloadType m_reloadType = ReloadType::Direct;
    FadeWait m_fade;
    QM::Listening m_listening;
};
