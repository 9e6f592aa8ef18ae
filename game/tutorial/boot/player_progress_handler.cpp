/*
 * Holds a request to decide where the player goes and answers it from OnUpdate. StartCheck notes
 * the frame; OnUpdate then waits for the data of the lessons and, if a battle is due, for unit
 * definitions and decks too, before it either has BeginTutorialBattle start one or goes on to the
 * front end. m_askedInFrame carries the request between them: empty means that nothing is asked.
 */
#include "game/tutorial/boot/player_progress_handler.h"

#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/tutorial_sets.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/tutorials_manager.h"

namespace {

// A step that something else has begun, or that was cut off, doesn't hear the request.
void BeginBattlesAnew(TutorialData_QM& lessons) {
    for (TutorialSet* const set : lessons.TutorialSets()) {
        if (!set->IsComplete() && set->IsBattle()) set->SetInternalIsComplete(false);
    }
}

bool HasWhatABattleNeeds() {
    return UnitDefinitionsProvider::Instance()->HasGotUnitDefinitions() && PlayerManager::Player().HasReceivedDecks();
}

}  // namespace

void PlayerProgressHandler::Describe(engine::TypeBuilder<PlayerProgressHandler>& type) {
    type.Class<Singleton>("PlayerProgressHandler");
}

void PlayerProgressHandler::StartCheck() {
    std::optional<std::int64_t>& asked = Instance()->m_askedInFrame;
    // The first request keeps its frame: asked in 100 and again in 101 before an answer, it still
    // says 100, so asking over and over can't put the answer off.
    if (!asked) asked = engine::Clock::FrameCount();
}

bool PlayerProgressHandler::ShouldBootIntoGame() {
    return TutorialSets::IsBattleDue();
}

bool PlayerProgressHandler::BeginTutorialBattle() {
    const engine::Ref<TutorialsManager_QM> lessons = TutorialsManager_QM::Instance();
    if (!lessons || !lessons->Data()) return false;
    // An older config would pass for an answer to the message below, since the checks only ask
    // whether there is one.
    lessons->ForgetFTUEMatchConfig();
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "SetupMatch");
    if (!lessons->FTUEMatchConfig()) {
        BeginBattlesAnew(*lessons->Data());
        Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "SetupMatch");
    }
    if (!lessons->FTUEMatchConfig()) return false;
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Singleplayer,
                                               MatchmakingManager::MatchEntryPoint::Ftue);
    return true;
}

void PlayerProgressHandler::OnCreated() {
    OnAwake(this);
    m_listening.To(Messages::OnReloadGame, this, &PlayerProgressHandler::OnReloadGame);
}

void PlayerProgressHandler::OnUpdate() {
    if (!m_askedInFrame || m_askedInFrame == engine::Clock::FrameCount() || !TutorialsManager_QM::HasValidData())
        return;
    const bool isBattleDue = ShouldBootIntoGame();
    // The request stays noted, so the next update looks again.
    if (isBattleDue && !HasWhatABattleNeeds()) return;
    // Cleared before the state changes, so that a new request made during the change isn't wiped
    // out.
    m_askedInFrame.reset();
    ApplicationFlow& application = ApplicationFlow::Get();
    if (!isBattleDue || !BeginTutorialBattle()) return application.UpdateState(GameStates::BundlesCheckProgressFE);
    application.DismissLoadingScreen(true);
    application.UpdateState(GameStates::BundlesCheckProgress);
}

void PlayerProgressHandler::OnDestroyed() {
    m_listening.Stop();
    Singleton::OnDestroyed();
}
