#pragma once

#include "engine/canvas/scroll_view.h"
#include "game/core/messages/listening.h"
#include "game/meta/progression/ui/victory/victory_counter.h"
#include "game/meta/progression/ui/victory/victory_lanes.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/screens/base_screen.h"

struct Season;

struct VictoryRewardProgressionScreenPayload {
    bool immediateClaim = false;  // of what is ready
};

// The season's row of victory rewards: a lane for each slot, with a free reward and one of the pass, which it sells.
class VictoryRewardProgressionScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<VictoryRewardProgressionScreen>& type);

    void DisplayHelpTooltip();
    void OnBuyVipPassClicked();

    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

private:
    void RefreshEntireScreen();
    void ShowPass();
    engine::Routine ScrollToFirstClaimable();
    void OnClaimButtonClicked(int slotIndex, bool vip);
    bool Claim(int slotIndex, bool vip);
    bool ClaimEarliestAvailableReward();
    void OnClaimAttachedRewardRequestComplete(bool success, bool opensChest);
    void OnBuyVipPassComplete(bool success);
    void OnGotNewActiveSeason(const Season* season);

    engine::Ref<UIText> m_seasonNameText;
    engine::Ref<FrontEndTimer> m_seasonTimer;
    engine::Ref<VictoryRewardsProgressCounter> m_progressCounter;
    engine::Ref<engine::SceneObject> m_vipLabel, m_nonVipLabel, m_vipLock;
    engine::Ref<StyledButton> m_purchaseButton;
    engine::Ref<VictoryRewardLanes> m_swimLanes;
    engine::Ref<engine::ScrollView> m_scrollRect;
    std::string m_audioOnVIPComplete, m_audioOnClaimReward;

    StoreItemPtr m_seasonPassItem;
    QM::Listening m_listening;
};
