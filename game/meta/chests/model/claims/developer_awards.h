#pragma once

#include <optional>
#include <vector>

#include "game/core/messages/messaging.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/online/requests/base_request.h"
#include "game/player/model/cards/inventory.h"
#include "game/player/model/rewards/victory_rewards_slot.h"

namespace Messages {
inline constexpr QM::Message<> OnTournamentSpedUp{"OnTournamentSpedUp"};  // what is known of it is old
}  // namespace Messages

// What a developer can be given. Only a development server answers these requests.
struct Dev_AwardToInventoryRequest : BaseRequest {
    struct Amounts {
        int softCurrency = 0, hardCurrency = 0, runes = 0;
        int shopShard1 = 0, shopShard2 = 0, shopShard3 = 0, shopShard4 = 0, shopShard5 = 0;
        int eventShardFrost = 0, eventShardCNY = 0;
        bool awardMatchWinBox = false;
        int awardEveryUnit = 0;  // copies of each card that passes the filter
        int questPoints = 0;
        QM::DataMap unitFilter = {};  // empty: every card
    };
    explicit Dev_AwardToInventoryRequest(const Amounts& amounts);
};
struct DevAwardedInventory {
    void Fields(RecordFields& field) {
        field("playerInventory", playerInventory)("playerData", playerData)("gachaBoxIndex", gachaBoxIndex);
    }

    std::optional<PlayerInventory> playerInventory;
    QM::QMDataObjectPtr playerData;
    std::optional<GachaBoxIndex> gachaBoxIndex;
};
using Dev_AwardToInventoryResponse = ResponseOf<DevAwardedInventory>;

struct Dev_SpeedUpCometsRequest : BaseRequest {
    Dev_SpeedUpCometsRequest() : BaseRequest("DEV_SpeedUpComets") {}
};
struct SpedUpComets {
    void Fields(RecordFields& field) {
        field("matchWinGachaBoxList", matchWinGachaBoxList)("victoryRewardsProgress", victoryRewardsProgress);
    }

    std::optional<MatchWinGachaSlots> matchWinGachaBoxList;
    std::optional<std::vector<VictoryRewardsSlot>> victoryRewardsProgress;
};
using Dev_SpeedUpCometsResponse = ResponseOf<SpedUpComets>;
