// What the developers' menu changes of the account.

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/base/letter_case.h"
#include "game/devtools/bots/ftue_skip_listener.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/devtools/requests/account_requests.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/for_asker.h"
#include "game/ui/text/data_binding.h"

namespace {

// Each pair is a currency and the amount one press awards. AddCurrencyButtons makes a button from
// each pair and AwardCurrency looks the amount up here again, so label and award agree:
// softCurrency is labelled +2000 and awards 2000. A new pair brings its own button.
constexpr std::pair<CurrencyType, int> c_currencyAwardValues[] = {
    {CurrencyType::softCurrency, 2000}, {CurrencyType::hardCurrency, 1000}, {CurrencyType::shopShard1, 250},
    {CurrencyType::shopShard2, 500},    {CurrencyType::shopShard3, 1500},   {CurrencyType::shopShard4, 2000},
    {CurrencyType::shopShard5, 1000},   {CurrencyType::questPoints, 100}};
// Chosen by m_customAmountToAwardIndex. The amounts rise, so a step up in the index is a step up
// in the award.
constexpr std::array c_amountsToAward = {1, 10, 100};
// Bounds both the level increase and the level to set up.
constexpr int c_highestLevel = 13;

bool IsSameName(std::string_view left, std::string_view right) {
    return engine::CompareIgnoringCase(left, right) == 0;
}

}  // namespace

// --- Currencies, experience, rank

void DevMenuScreen::AddCurrencyButtons() {
    for (const auto& [currency, amount] : c_currencyAwardValues) {
        const std::string name(engine::EnumName(currency));
        engine::SceneObject& object = engine::Instantiate(*m_genericButtonTemplate, &*m_currencyButtonParent);
        object.SetName(name + "Button");
        auto& button = *object.GetComponent<UIButton_Cor>();
        // The label is put together here and is not a text key, so the button is switched to
        // manual text.
        button.SetTextMode(TextMode::Manual);
        button.SetManualText(name + " +" + std::to_string(amount));
        // The name is captured by copy because the string ends with this turn of the loop, while
        // the press comes later. The button also holds this, so it must not be pressed after the
        // screen is gone.
        button.AddClickedListener([this, name] { AwardCurrency(name); });
    }
}

// Looks the name up without regard to case, so "hardcurrency" finds hardCurrency and awards 1000.
// A name that is not in the table awards nothing.
void DevMenuScreen::AwardCurrency(const std::string& name) {
    const auto* const found = std::ranges::find_if(
        c_currencyAwardValues, [&](const auto& award) { return IsSameName(engine::EnumName(award.first), name); });
    if (found != std::end(c_currencyAwardValues)) GachaManager::Dev_AwardCurrency(found->first, found->second);
}

void DevMenuScreen::AwardXP(int xp) {
    PlayerManager::Instance()->DEV_AwardXP(xp);
}

void DevMenuScreen::AwardRankPoints(int rankPoints) {
    PlayerManager::Instance()->DEV_AwardRankPoints(rankPoints);
}

void DevMenuScreen::AwardRankPointsAlmostToNextTier() {
    constexpr int c_short = 5;
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    const PlayerData& player = PlayerManager::Player();
    // If the next tier begins at 400 and the player has 350, the award is 400 - 350 - 5 = 45,
    // which leads to 395. A player already closer than that gets a negative number: with 397
    // points it is -2.
    if (ladder)
        AwardRankPoints(ladder->GetMinRankPointsForTier(player.ActualTier() + 1) - player.RankPoints() - c_short);
}

// --- Chests, achievements, season, training

void DevMenuScreen::AwardNextMatchWinBox() {
    GachaManager::Dev_AwardNextMatchWinBox();
}

void DevMenuScreen::SpeedUpComets() {
    GachaManager::Dev_SpeedUpComets();
}

void DevMenuScreen::ToggleAllAchievements(bool completeAll) {
    AchievementsProvider::Instance()->Dev_ToggleCompleteAll(completeAll);
}

void DevMenuScreen::GrantSeasonVIPAccess() {
    GSRequestTracker::Send(DEV_SeasonsGrantVipAccessRequest(),
                           ForAsker([](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
                               // The season is read when the answer arrives, not when the request
                               // is sent. The index is set only if the asker is still there, the
                               // server reported no errors and a season is active; otherwise the
                               // player's data stays as it was.
                               const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
                               if (!asker || answer.HasErrors() || !season) return;
                               GameServerBackend::Instance()->SetPlayerScriptData("vipSeasonIndex",
                                                                                  season->seasonIndex);
                           }));
}

void DevMenuScreen::SkipTraining() {
    // Zero asks for no wait, unlike the call in dev_menu_entry.cpp, which passes 1 while nobody is
    // signed in.
    QM::Automation::FTUESkipListener::SkipAfterTimeExpires(0);
}

// --- Cards

int DevMenuScreen::CustomAmountToAward() const {
    // The index is not checked here; EditCustomAmountToAward keeps it between 0 and 2, and any
    // other code that sets it must do the same.
    return c_amountsToAward[static_cast<std::size_t>(m_customAmountToAwardIndex)];
}

void DevMenuScreen::CycleCategoryFilter() {
    m_filter.CycleCategory();
    // A subcategory has meaning only within a category, so its button is off while the filter
    // takes in all.
    m_subcategoryFilterButton->SetInteractable(!m_filter.IsAll());
    DataBinding::MarkChanged(*this);
}

void DevMenuScreen::CycleSubcategoryFilter() {
    m_filter.CycleSubcategory();
    DataBinding::MarkChanged(*this);
}

void DevMenuScreen::EditCustomAmountToAward(int difference) {
    // Stops at the ends and does not wrap: from index 2, a difference of 1 gives 3, which is
    // clamped back to 2, so the amount stays 100.
    m_customAmountToAwardIndex =
        std::clamp(m_customAmountToAwardIndex + difference, 0, static_cast<int>(c_amountsToAward.size()) - 1);
    DataBinding::MarkChanged(*this);
}

void DevMenuScreen::EditCustomLevelUpUnit(int difference) {
    // May be negative, down to -13, because this number is a change of level; with 12 set, a
    // difference of 5 ends at 13.
    m_customLevelIncrease = std::clamp(m_customLevelIncrease + difference, -c_highestLevel, c_highestLevel);
    DataBinding::MarkChanged(*this);
}

void DevMenuScreen::EditCustomLevelSetupUnit(int difference) {
    // A level to be reached and not a change, so it begins at 1. Zero is kept out, as
    // CustomLevelUpUnits passes 0 for the set-up level it does not use.
    m_customLevelSetup = std::clamp(m_customLevelSetup + difference, 1, c_highestLevel);
    DataBinding::MarkChanged(*this);
}

void DevMenuScreen::CustomAwardUnits() {
    GachaManager::Dev_AwardUnits(m_filter.ForRequest(), CustomAmountToAward());
}

void DevMenuScreen::CustomLevelUpUnits() {
    UpgradeUnits(*m_levelUpButton, m_customLevelIncrease, 0);
}

void DevMenuScreen::CustomSetupUnitLevels() {
    UpgradeUnits(*m_levelSetupButton, 0, m_customLevelSetup);
}

// Serves both level buttons, each of which passes 0 for the number that belongs to the other. The
// filter is read at the time of the press, so changing it later does not affect the request.
void DevMenuScreen::UpgradeUnits(UIButton_Cor& button, int levelIncrease, int setupLevel) {
    // Off until the answer comes, so that a second press cannot send another request meanwhile.
    button.SetInteractable(false);
    // Holds the button by a Ref and not by this, since the menu may be gone when the answer
    // arrives.
    const auto onAnswer = [pressed = engine::Ref<UIButton_Cor>(&button)](const PlayerDataPtr& asker,
                                                                         const services::BackendAnswer& answer) {
        // Comes before the checks, so that a failed answer also gives the button back.
        if (pressed) pressed->SetInteractable(true);
        // Empty when the asker is gone or the answer holds no such data; the inventory is then
        // left alone.
        const auto upgraded = asker ? ScriptDataOf<DevUpgradedUnits>(answer) : std::nullopt;
        if (!upgraded) return;
        // The answer brings the whole inventory, not just the changed cards. The decks are asked
        // for again after it, because the levels of cards in them may have changed.
        asker->UpdateEntireInventory(upgraded->inventory);
        PlayerManager::Instance()->SetShouldRequestDecks(true);
    };
    GSRequestTracker::Send(
        DEV_Player_UpgradeUnitsRequest(UpgradeMethod::Level, levelIncrease, m_filter.ForRequest(), setupLevel),
        ForAsker(onAnswer));
}
