#include "game/frontend/home/home_screen.h"

#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/loop.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/settings/settings.h"
#include "game/frontend/home/home_popup.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/session/login/login_provider.h"
#include "game/platform/deep_links.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/rating.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/boot/player_progress_handler.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/parts.h"
#include "services/address_opener.h"

namespace {

struct UpdateOffer {
    bool wasSeen = false;
};

constexpr int c_winsBeforeRating = 3;

}  // namespace

void HomeScreen::Describe(engine::TypeBuilder<HomeScreen>& type) {
    type.Class<CorvaneCarouselScreen>("HomeScreen");
    ENGINE_FIELDS(m_gachaBoxesPanel, m_dailyLoginRewardsObject);
    type.Operation("OnMatchmakingClicked", &HomeScreen::OnMatchmakingClicked);
    type.Operation("CancelMatchmakingSearch", &HomeScreen::CancelMatchmakingSearch);
    type.Operation("OnDevMenuClicked", &HomeScreen::OnDevMenuClicked);
    type.Operation("HandleNotificationPromptResponse", &HomeScreen::HandleNotificationPromptResponse);
    type.Operation("OnShowGachaPanel", &HomeScreen::OnShowGachaPanel);
    type.Operation("OnHideGachaPanel", &HomeScreen::OnHideGachaPanel);
}

void HomeScreen::Listen() {
    m_listening.To(Messages::OnFTUE_HideHomeScreenGachaPanel, this, &HomeScreen::OnHideGachaPanel);
    m_listening.To(Messages::OnFTUE_ShowHomeScreenGachaPanel, this, &HomeScreen::OnShowGachaPanel);
    m_listening.To(Messages::OnFTUE_Completed, this, &HomeScreen::OnFTUECompleted);
    m_listening.To(Messages::OnQuestAnimStarted, this, &HomeScreen::OnQuestAnimStarted);
    m_listening.To(Messages::OnQuestAnimStopped, this, &HomeScreen::OnQuestAnimStopped);
    m_listening.To(Messages::OnScrnShowStart, this, &HomeScreen::LieBelow);
}

void HomeScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    Listen();
    ShowPart(m_dailyLoginRewardsObject, false);
}

void HomeScreen::OnDestroyed() {
    m_listening.Stop();
    CorvaneCarouselScreen::OnDestroyed();
}

// --- Coming and going

void HomeScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    ShowPart(m_dailyLoginRewardsObject, false);
    m_isArriving = !MayInterruptPlayer();
    if (!m_isArriving) OfferUpdateOrAskForRating();
    m_storeInterstitialBlocked = DeepLinks::Get().IsBusy();
    Messaging::Dispatch(Messages::OnShowHomeScreen);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "EnterHomeScreen");
}

bool HomeScreen::MayInterruptPlayer() {
    return !UIDialogManager::Instance()->IsDialogActive() && TutorialProgress::Get().IsLastSetComplete() &&
           !PointerInputModule_QM::IsInputRestricted();
}

void HomeScreen::OfferUpdateOrAskForRating() const {
    if (ClientCompatibilityProvider::Instance()->UpdateAvailable() &&
        !std::exchange(engine::ProcessState<UpdateOffer>().wasSeen, true)) {
        const auto onAnswer = [](const DialogChoice& choice) {
            if (choice == "button0") services::AddressOpener::Open(QM::Settings::Instance().StoreURL());
        };
        UIDialogManager::Instance()->EnqueueGeneralDialog(
            false, "STR_DIALOG_UPDATE_AVAILABLE_TITLE", "", "STR_DIALOG_UPDATE_AVAILABLE_BODY",
            "STR_DIALOG_UPDATE_REQUIRED_BUTTON", "STR_DIALOG_UPDATE_AVAILABLE_LATER", onAnswer, false);
        return;
    }
    if (m_wasLeft) return;  // after a promotion there was enough to close already
    const std::optional<MatchResult>& lastMatch = GameManager::Instance()->MatchResults();
    if (lastMatch && lastMatch->MatchOutcome() == MatchResult::Outcome::Win &&
        PlayerManager::Player().Won() >= c_winsBeforeRating)
        Rating::RequestUserRating();
}

void HomeScreen::OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowCompleted(payload, stackInteraction);
    TakeGiftOfTheDay();
}

void HomeScreen::TakeGiftOfTheDay() {
    if (PlayerManager::Player().CachedDailyLoginRewards_ActiveReward) {
        FrontEndUIScene::ShowDailyLoginRewards();
        if (PlayDailyRewardAnimation()) return;
    }
    FrontEndRewardFSM::Instance()->DailyLoginRewardsComplete();
}

bool HomeScreen::PlayDailyRewardAnimation() {
    ShowPart(m_dailyLoginRewardsObject, true);
    Tweener* const tween = m_dailyLoginRewardsObject ? m_dailyLoginRewardsObject->GetComponent<Tweener>() : nullptr;
    if (!tween) return false;
    tween->OnTweenFinish = [tween] {
        tween->sceneObject().SetActive(false);
        FrontEndRewardFSM::Instance()->DailyLoginRewardsComplete();
        tween->OnTweenFinish = nullptr;
    };
    return true;
}

void HomeScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    m_wasLeft = true;
    Messaging::Dispatch(Messages::OnLeaveHomeScreen);
    CorvaneCarouselScreen::OnHideStarted(payload, stackInteraction);
    MatchmakingManager::Instance()->CancelFindMatch();
}

// Any other screen that comes alone, as a link's does, has a way back by this. A page has its own.
void HomeScreen::LieBelow(BaseScreen* shown) {
    if (dynamic_cast<const CorvaneCarouselScreen*>(shown) || !m_screenManager->Stack().empty()) return;
    m_screenManager->InsertIntoStackBeforeCurrent(*this);
}

void HomeScreen::GoBack() {
    if (UIDialogManager::Instance()->IsDialogActive()) return;
    for (HomePopup* const popup : sceneObject().GetComponentsBelow<HomePopup>()) {
        if (popup->CloseIfOpen()) return;
    }
    const auto onAnswer = [](const DialogChoice& choice) {
        if (choice == c_positiveButtonID) engine::Loop::Quit();
    };
    UIDialogManager::Instance()->EnqueueGeneralDialog(
        false, "STR_DIALOG_QUIT_GAME_TITLE", "", "STR_DIALOG_QUIT_GAME_BODY", "STR_NO", "STR_YES", onAnswer, false);
}

// --- While it is the current screen

void HomeScreen::Process(float timeStep) {
    CorvaneCarouselScreen::Process(timeStep);
    // On a slow line somebody may be back before the gift's answer.
    if (PlayerManager::Player().CachedDailyLoginRewards_ActiveReward && !m_screenManager->IsActiveTransition())
        TakeGiftOfTheDay();
    // After a start or a match, the very change of screens that shows home blocks input.
    if (m_isArriving && !m_screenManager->IsActiveTransition() && UILoadingScreens::Get().AreFinished()) {
        m_isArriving = false;
        if (MayInterruptPlayer()) OfferUpdateOrAskForRating();
    }
    if (!MayInterruptPlayer()) return;
    if (LoginProvider::Instance()->CanAutoLogin()) LoginProvider::Instance()->TryToAutoLoginToNativeSocialPlatform({});
    if (!IsBusyWithRewards() && IsStarterPackDue())
        StorePackInterstitialManager::Instance()->AttemptShowInterstital_StarterPacks();
}

bool HomeScreen::IsBusyWithRewards() const {
    const MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find();
    return (DailyLoginRewardsProvider::Instance()->IsRewardAvailable() && !m_ftueCompletedThisSession) ||
           PlayerManager::Player().CachedDailyLoginRewards_ActiveReward ||
           (m_dailyLoginRewardsObject && m_dailyLoginRewardsObject->IsActive()) ||
           (timelines && timelines->IsActiveTimeline());
}

bool HomeScreen::IsStarterPackDue() const {
    const PlayerAchievementData* const achievements = AchievementsProvider::Instance()->PlayerAchievementData();
    if (!achievements) return false;
    const auto rookie = achievements->achievementProgress.find(c_ftueCompleteAchievementID);
    return rookie != achievements->achievementProgress.end() && rookie->second.currentScore == 1 && !m_questAnimating &&
           PlayerManager::Player().PendingTierChange() == 0 && !m_storeInterstitialBlocked &&
           StorePackInterstitialManager::Instance()->ShouldShowInterstitial();
}

bool HomeScreen::IsAtRest() {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    return screens && screens->IsScreenActive<HomeScreen>() && !screens->IsActiveTransition() &&
           !UIDialogManager::Instance()->IsDialogActiveOrQueued() && UILoadingScreens::Get().AreFinished() &&
           GameManager::Instance()->IsInIdleState() &&
           MatchmakingManager::Instance()->State() == MatchmakingState::Idle;
}

// --- Its controls

void HomeScreen::OnMatchmakingClicked() {
    using Entry = MatchmakingManager::MatchEntryPoint;
    if (!GameManager::Instance()->IsInIdleState()) return;  // a second tap would begin the lesson's battle anew
    if (!TutorialProgress::Get().IsSetComplete(TutorialSets::c_lastBattle) &&
        PlayerProgressHandler::BeginTutorialBattle())
        return AudioDirector::Instance()->PlayMatchmakingResultAudio(true);
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer, Entry::RemotePvp);
    AudioDirector::Instance()->PlayMatchmakingSearchAudio();
}

void HomeScreen::CancelMatchmakingSearch() {
    MatchmakingManager::Instance()->CancelFindMatch();
    AudioDirector::Instance()->PlayMatchmakingCancelAudio();
}

void HomeScreen::HandleNotificationPromptResponse(const std::string& buttonID) {
    if (buttonID == c_negativeButtonID) return QM::Notification::Instance()->DisableLocalNotifications();
    if (buttonID != c_positiveButtonID) return;
    QM::Notification::Instance()->EnableLocalNotifications();
    QM::Notification::Instance()->EnableRemoteNotifications();
}

void HomeScreen::OnShowGachaPanel() {
    ShowPart(m_gachaBoxesPanel, true);
}

void HomeScreen::OnHideGachaPanel() {
    ShowPart(m_gachaBoxesPanel, false);
}
