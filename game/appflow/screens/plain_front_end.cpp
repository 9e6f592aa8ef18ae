/*
 * Runs the front end from its start to the match: it registers for messages, takes the loading
 * screen away, starts the music when the audio is ready and refreshes matchmaking in each update.
 * A prepared game or a reload ends it by destroying its scene object.
 */
#include "game/appflow/screens/plain_front_end.h"

#include "game/appflow/screens/loading_screen.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/application_messages.h"
#include "game/match/flow/match_messages.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/social/presence/presence.h"

void PlainFrontEnd::Describe(engine::TypeBuilder<PlainFrontEnd>& type) {
    type.Class<engine::Component>("PlainFrontEnd");
}

void PlainFrontEnd::OnStarted() {
    // Without the application's state machine nothing below happens: no listeners, no music, and
    // the loading screen is not dismissed here.
    if (!CorvaneFSM::IsInstanceValid()) return;
    CorvaneFSM& application = *CorvaneFSM::Instance();
    application.ReloadHandler().SetReloadType(ReloadRequired::ReloadType::FadingOut);
    QM::Messaging::AddListener(Messages::OnStartMatchmaking, this, &PlainFrontEnd::OnStartMatchmaking);
    QM::Messaging::AddListener(Messages::OnPrepareGameComplete, this, &PlainFrontEnd::OnPrepareGameComplete);
    QM::Messaging::AddListener(Messages::OnReloadGame, this, &PlainFrontEnd::Finish);
    SocialPlayerProvider::SetCurrentPresenceString("FE");
    // The message carries true only when the front end was reached from boot.
    QM::Messaging::Dispatch(Messages::OnFEStart, application.FEFlowState() == CorvaneFSM::FrontendFlowState::FromBoot);
    LoadingScreen::DismissAndFadeOutLoadingScreen();
    StartRoutine(PlayMusic());
}

engine::Routine PlainFrontEnd::PlayMusic() {
    co_await engine::Until([] { return AudioDirector::Instance()->IsFrontendAudioReady(); });
    AudioDirector::Instance()->StageFrontendMusicSequence();
}

void PlainFrontEnd::OnUpdate() {
    if (MatchmakingManager::IsInstanceValid()) MatchmakingManager::Instance()->Refresh();
}

void PlainFrontEnd::OnStartMatchmaking(const std::string& /*endPoint*/) {
    CorvaneFSM::Instance()->UpdateState(GameStates::None);
}

void PlainFrontEnd::OnPrepareGameComplete() {
    // Black before the object goes: the arena loader's FadeInFromBlack does nothing unless the
    // screen is fully faded out.
    ScreenFade::Instance()->FadeOutImmediate();
    Finish();
}
