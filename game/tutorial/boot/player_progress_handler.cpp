#include "game/tutorial/boot/player_progress_handler.h"

#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/tutorial/model/tutorials_manager.h"

void PlayerProgressHandler::Describe(engine::TypeBuilder<PlayerProgressHandler>& type) {
    type.Class<Singleton>("PlayerProgressHandler");
}

void PlayerProgressHandler::StartCheck() {
    std::optional<std::int64_t>& asked = Instance()->m_askedInFrame;
    if (!asked) asked = engine::Clock::FrameCount();
}

void PlayerProgressHandler::OnCreated() {
    OnAwake(this);
    QM::Messaging::AddListener(Messages::OnReloadGame, this, &PlayerProgressHandler::OnReloadGame);
}

void PlayerProgressHandler::OnUpdate() {
    if (!m_askedInFrame || m_askedInFrame == engine::Clock::FrameCount() || !TutorialsManager_QM::HasValidData())
        return;
    m_askedInFrame.reset();
    ApplicationFlow::Get().UpdateState(GameStates::BundlesCheckProgressFE);
}

void PlayerProgressHandler::OnDestroyed() {
    QM::Messaging::RemoveListener(Messages::OnReloadGame, this, &PlayerProgressHandler::OnReloadGame);
    Singleton::OnDestroyed();
}
