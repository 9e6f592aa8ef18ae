#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/ui/dialogs/dialog_instance.h"

// The middle page, in front of the general's stage: where a battle begins, and where the game is left.
class HomeScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<HomeScreen>& type);

    // It is the current screen, and nothing goes on there: no change of screens, no dialog, and so no claim either.
    static bool IsAtRest();

    void OnMatchmakingClicked();
    void CancelMatchmakingSearch();
    void OnDevMenuClicked() { m_screenManager->Show("DevMenuScreen"); }
    void HandleNotificationPromptResponse(const std::string& buttonID);
    void OnShowGachaPanel();
    void OnHideGachaPanel();

    void Process(float timeStep) override;
    void GoBack() override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    static constexpr const char* c_ftueCompleteAchievementID = "rookie";
    static constexpr const char* c_negativeButtonID = "button0";
    static constexpr const char* c_positiveButtonID = "button1";

    void Listen();

    static bool MayInterruptPlayer();
    void OfferUpdateOrAskForRating() const;
    void TakeGiftOfTheDay();
    bool PlayDailyRewardAnimation();  // false: there is nothing to wait for
    bool IsBusyWithRewards() const;
    bool IsStarterPackDue() const;

    void LieBelow(BaseScreen* shown);
    void OnFTUECompleted(const std::string& /*text*/) { m_ftueCompletedThisSession = true; }
    void OnQuestAnimStarted() { m_questAnimating = true; }
    void OnQuestAnimStopped() { m_questAnimating = false; }

    engine::Ref<engine::SceneObject> m_gachaBoxesPanel;
    engine::Ref<engine::SceneObject> m_dailyLoginRewardsObject;

    bool m_isArriving = false;  // what a show may ask the player is still to be asked
    bool m_wasLeft = false;     // since the start or the battle
    bool m_questAnimating = false;
    bool m_ftueCompletedThisSession = false;
    bool m_storeInterstitialBlocked = false;
    QM::Listening m_listening;
};
