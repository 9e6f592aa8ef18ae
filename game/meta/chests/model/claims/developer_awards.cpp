#include "game/meta/chests/model/claims/developer_awards.h"

#include "engine/base/process_state.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/for_asker.h"

namespace {

struct DevRequestRefreshGacha {
    bool isRaised = false;
};

void Award(const Dev_AwardToInventoryRequest::Amounts& amounts) {
    const auto onAnswer = [](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        const auto awarded = ScriptDataOf<DevAwardedInventory>(answer);
        if (!asker || !awarded) return;
        Messaging::Dispatch(Messages::OnBackEndAccountDetailsUpdated, awarded->playerData);
        asker->UpdateEntireInventory(awarded->playerInventory);
    };
    GSRequestTracker::Send(Dev_AwardToInventoryRequest(amounts), ForAsker(onAnswer));
}

}  // namespace

Dev_AwardToInventoryRequest::Dev_AwardToInventoryRequest(const Amounts& amounts) : BaseRequest("DEV_AwardToInventory") {
    SetEventAttribute("softCurrency", amounts.softCurrency);
    SetEventAttribute("hardCurrency", amounts.hardCurrency);
    SetEventAttribute("runes", amounts.runes);
    SetEventAttribute("shopShard1", amounts.shopShard1);
    SetEventAttribute("shopShard2", amounts.shopShard2);
    SetEventAttribute("shopShard3", amounts.shopShard3);
    SetEventAttribute("shopShard4", amounts.shopShard4);
    SetEventAttribute("shopShard5", amounts.shopShard5);
    SetEventAttribute("eventShardFrost", amounts.eventShardFrost);
    SetEventAttribute("eventShardCNY", amounts.eventShardCNY);
    SetEventAttribute("awardMatchWinBox", amounts.awardMatchWinBox);
    SetEventAttribute("awardEveryUnit", amounts.awardEveryUnit);
    SetEventAttribute("questPoints", amounts.questPoints);
    SetEventAttribute("unitFilter", amounts.unitFilter);
}

void GachaManager::Dev_AwardCurrency(CurrencyType currencyType, int amount) {
    using Amounts = Dev_AwardToInventoryRequest::Amounts;
    static constexpr std::pair<CurrencyType, int Amounts::*> c_amounts[] = {
        {CurrencyType::softCurrency, &Amounts::softCurrency},
        {CurrencyType::hardCurrency, &Amounts::hardCurrency},
        {CurrencyType::shopShard1, &Amounts::shopShard1},
        {CurrencyType::shopShard2, &Amounts::shopShard2},
        {CurrencyType::shopShard3, &Amounts::shopShard3},
        {CurrencyType::shopShard4, &Amounts::shopShard4},
        {CurrencyType::shopShard5, &Amounts::shopShard5},
        {CurrencyType::questPoints, &Amounts::questPoints},
        {CurrencyType::eventShardFrost, &Amounts::eventShardFrost},
        {CurrencyType::eventShardCNY, &Amounts::eventShardCNY}};
    const auto* const found =
        std::ranges::find(c_amounts, currencyType, &std::pair<CurrencyType, int Amounts::*>::first);
    if (found == std::end(c_amounts)) return;
    Amounts amounts;
    amounts.*found->second = amount;
    Award(amounts);
}

void GachaManager::Dev_AwardNextMatchWinBox() {
    engine::ProcessState<DevRequestRefreshGacha>().isRaised = true;
    Award({.awardMatchWinBox = true});
}

void GachaManager::Dev_AwardUnits(const QM::DataMap& unitFilter, int unitCount) {
    Award({.awardEveryUnit = unitCount, .unitFilter = unitFilter});
}

bool GachaManager::Dev_CheckForDevRequestRefreshGacha() {
    return std::exchange(engine::ProcessState<DevRequestRefreshGacha>().isRaised, false);
}

void GachaManager::Dev_SpeedUpComets() {
    const auto onAnswer = [](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        const auto spedUp = ScriptDataOf<SpedUpComets>(answer);
        if (!asker || !spedUp) return;
        asker->UpdateInventoryWithMatchWinBoxes(spedUp->matchWinGachaBoxList);
        if (spedUp->victoryRewardsProgress) asker->UpdateVictoryRewardsSlots(*spedUp->victoryRewardsProgress);
        if (answer.ScriptData().Has("TournamentResponse")) Messaging::Dispatch(Messages::OnTournamentSpedUp);
    };
    GSRequestTracker::Send(Dev_SpeedUpCometsRequest(), ForAsker(onAnswer));
}
