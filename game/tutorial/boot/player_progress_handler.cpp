#include "game/tutorial/boot/player_progress_handler.h"

#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/tutorials_manager.h"

namespace {

// Each battle after the first is due once home has led up to it.
struct BattleAfterLesson {
    const char* lesson;
    const char* battle;
};
constexpr BattleAfterLesson c_laterBattles[] = {
    {"frontend_1-6_enterbattle", TutorialData::c_ftueBattle2SetName},
    {"frontend_2-7_enterbattle", TutorialData::c_ftueBattle3SetName},
};

bool IsComplete(const char* set) {
    return TutorialProgress::Get().IsSetComplete(set);
}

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
    if (!asked) asked = engine::Clock::FrameCount();
}

bool PlayerProgressHandler::ShouldBootIntoGame() {
    return !IsComplete(TutorialData::c_ftueBattle1SetName) ||
           std::ranges::any_of(c_laterBattles, [](const BattleAfterLesson& due) {
               return IsComplete(due.lesson) && !IsComplete(due.battle);
           });
}

bool PlayerProgressHandler::BeginTutorialBattle() {
    const engine::Ref<TutorialsManager_QM> lessons = TutorialsManager_QM::Instance();
    if (!lessons || !lessons->Data()) return false;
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
    if (isBattleDue && !HasWhatABattleNeeds()) return;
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
