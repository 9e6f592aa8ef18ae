#include "game/online/screens/screen_types.h"

#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/online/matchmaking/matchmaking_types.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/screens/login_screen.h"
#include "game/online/screens/login_widgets.h"
#include "game/online/screens/matchmaking_panel.h"
#include "game/online/screens/private_matchmaker_dialog.h"
#include "game/online/screens/recovery_dialog.h"
#include "game/player/model/rewards/reward_item.h"

namespace {

class ReadableRewards : public RecoveredRewards {
    std::shared_ptr<RewardItem> ReadReward(const services::Json& reward) const override {
        return ReadRecord<std::shared_ptr<RewardItem>>(reward);
    }
    void OpenChest(const ClaimedGacha& alreadyInInventory) override {
        CometScreenPayload::ShowWithScreenManager(CometScreenPayload(alreadyInInventory, true));
    }
};

}  // namespace

void InstallRecoveredRewards() {
    static ReadableRewards rewards;
    RecoveredRewards::Set(&rewards);
}

void RegisterOnlineScreenTypes() {
    using engine::TypeRegistry;
    RegisterMatchmakingTypes();
    TypeRegistry::Add<BaseLoginScreen>();
    TypeRegistry::Add<LoginScreen>();
    TypeRegistry::Add<LoginScreen_DevMenu>();
    TypeRegistry::Add<LoginStateInfo>();
    TypeRegistry::Add<SocialLoginButton>();
    TypeRegistry::Add<UIDialog_PrivateMatchmaker>();
    TypeRegistry::Add<UIDialog_TrackedResponseRecovery>();
    TypeRegistry::Add<UIPanel_Matchmaking>();
}
