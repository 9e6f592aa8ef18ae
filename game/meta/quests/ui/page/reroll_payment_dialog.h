#pragma once

#include <functional>
#include <utility>

#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/tweens/kinds/placement.h"

using DialogInstance_DailyQuestRerollPayment =
    DialogInstance<class UIDialog_DailyQuestRerollPayment, class DialogDefinition_DailyQuestRerollPayment>;

// Asks how another quest is to be paid for: with gems, or by watching an advert.
class DialogDefinition_DailyQuestRerollPayment : public DialogDefinition_Base<DialogInstance_DailyQuestRerollPayment> {
public:
    DialogDefinition_DailyQuestRerollPayment(::Quest quest, std::function<void()> rerollSucceededCallback)
        : Quest(std::move(quest)), RerollSucceededCallback(std::move(rerollSucceededCallback)) {}

    ::Quest Quest;  // that is to go
    std::function<void()> RerollSucceededCallback;
};

class UIDialog_DailyQuestRerollPayment : public UIDialogOf<DialogDefinition_DailyQuestRerollPayment> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_DailyQuestRerollPayment>& type);

    static constexpr const char* c_advertRerollsCount = "STR_QUESTS_REROLL_COUNT";
    static constexpr const char* c_corvaneiteCost = "STR_QUESTS_CORVANEITE_COST";
    static constexpr const char* c_advertPlacementID = "dailyquestreroll";

    void OnWatchAdvertClicked();
    void OnSpendCorvaneiteClicked();

private:
    void Fill(const DialogDefinition_DailyQuestRerollPayment& definition) override;
    void ShowQuest(const Quest& quest);
    void BlockFurtherChoices();
    void OnAdvertFinished(AdvertisingProvider::ShowResult result);
    engine::Routine RerollOnceOnline();
    void SendReroll(Quests_RerollRequest::RerollRequestType payment);

    engine::Ref<UIText> m_hardCurrencyCostLabel, m_rerollsLabel, m_questName, m_questDescription;
    engine::Ref<UIRewardsList> m_rewardsList;
    engine::Ref<UIText> m_progressText;
    engine::Ref<TweenRectAnchors> m_progressBarTweener;
    engine::Ref<engine::SceneObject> m_difficultyHard, m_difficultyNotHard;
    engine::Ref<UIButton_Cor> m_watchAdvertButton, m_hardCurrencyButton;
    engine::Ref<engine::SceneObject> m_clickthroughBlocker;

    std::optional<DialogDefinition_DailyQuestRerollPayment> m_dialogDefinition;
    int m_hardCurrencyCost = 0;
};
