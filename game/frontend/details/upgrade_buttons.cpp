/*
 * Fills an upgrade button from one inventory item. Setup stores the item and calls RefreshUI,
 * which is virtual: the level version sets its glow and arrow, then the base version sets the
 * button's state and text and marks the bound values as changed. Costs and rewards are asked of
 * UnitUpgradeSettings at each call and not stored, so a new price appears only after another
 * refresh.
 */
#include "game/frontend/details/upgrade_buttons.h"

#include <utility>

#include "game/core/text/text.h"
#include "game/frontend/cards/parts.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/currency/currency_assets.h"

void UpgradeButtonController::Describe(engine::TypeBuilder<UpgradeButtonController>& type) {
    type.Class<engine::Component>("UpgradeButtonController");
    ENGINE_FIELDS(m_button);
    // A pointer to a virtual method still calls the override, so these names, registered once on
    // the base, give the derived class's answers.
    type.Member("CurrencyCostString", &UpgradeButtonController::CurrencyCostString);
    type.Member("CanAffordUpgrade", &UpgradeButtonController::CanAffordUpgrade);
    type.Member("CanUpgrade", &UpgradeButtonController::CanUpgrade);
    type.Member("IsMaxValue", &UpgradeButtonController::IsMaxValue);
    type.Member("ButtonInteractable", &UpgradeButtonController::ButtonInteractable);
    type.Operation("OnUpgradeClicked", &UpgradeButtonController::OnUpgradeClicked);
}

void UpgradeButtonController::Setup(std::optional<PlayerInventory::InventoryItem> inventoryItem) {
    // An empty item is allowed here and clears the old one; the refresh then draws the button
    // without a price and disabled.
    m_inventoryItem = std::move(inventoryItem);
    RefreshUI();
}

void UpgradeButtonController::OnEnabled() {
    // Enabling may come before Setup, and then there is nothing to draw yet.
    if (m_inventoryItem) RefreshUI();
}

void UpgradeButtonController::RefreshUI() {
    m_button->SetInteractable(ButtonInteractable());
    m_button->SetTextManual(CurrencyCostString());
    DataBinding::MarkChanged(*this);
}

void UpgradeLevelButtonController::Describe(engine::TypeBuilder<UpgradeLevelButtonController>& type) {
    type.Class<UpgradeButtonController>("UpgradeLevelButtonController");
    ENGINE_FIELDS(m_levelUpGlow, m_levelUpArrow);
    type.Member("CardLevel", &UpgradeLevelButtonController::CardLevel);
    type.Member("CardLevelProgress", &UpgradeLevelButtonController::CardLevelProgress);
    type.Member("ProgressCost", &UpgradeLevelButtonController::ProgressCost);
    type.Member("CardNormalizedLevelProgress", &UpgradeLevelButtonController::CardNormalizedLevelProgress);
    type.Member("IsMaxLevel", &UpgradeLevelButtonController::IsMaxLevel);
    type.Member("IsBelowMaxLevel", &UpgradeLevelButtonController::IsBelowMaxLevel);
    type.Member("XPReward", &UpgradeLevelButtonController::XPReward);
    type.Member("SoftCurrencyCost", &UpgradeLevelButtonController::SoftCurrencyCost);
}

std::string UpgradeLevelButtonController::CardLevelProgress() const {
    if (!m_inventoryItem) return {};
    const std::string held = std::to_string(m_inventoryItem->levelProgress);
    // With 3 copies held and 10 needed this gives "3/10"; at the highest level there is no next
    // cost, so it is just "3".
    return IsMaxValue() ? held : held + "/" + std::to_string(ProgressCost());
}

int UpgradeLevelButtonController::ProgressCost() const {
    // The highest level answers 0 without asking the settings. Without an item IsMaxValue is
    // false, so the empty item is passed on to them.
    return IsMaxValue() ? 0 : UnitUpgradeSettings::Current().GetLevelUpgradeCardCost(m_inventoryItem);
}

float UpgradeLevelButtonController::CardNormalizedLevelProgress() const {
    if (!m_inventoryItem || IsMaxValue()) return 0;
    const int needed = ProgressCost();
    // With 10 needed, 5 copies give 0.5 and 12 give 1.2, as nothing is clamped. A cost of zero
    // counts as full, which also avoids dividing by it.
    return needed > 0 ? static_cast<float>(m_inventoryItem->levelProgress) / static_cast<float>(needed) : 1;
}

std::string UpgradeLevelButtonController::XPReward() const {
    if (!m_inventoryItem) return {};
    return QM::Text::GetFormatted("STR_PLAYER_PROFILE_LEVEL_PROGRESS",
                                  UnitUpgradeSettings::Current().GetLevelUpgradeCardXPReward(m_inventoryItem));
}

int UpgradeLevelButtonController::SoftCurrencyCost() const {
    return UnitUpgradeSettings::Current().GetLevelUpgradeCurrencyCost(m_inventoryItem);
}

std::string UpgradeLevelButtonController::CurrencyCostString() const {
    // The price depends on CanUpgrade, which leaves the balance out, so it still shows when the
    // player is short of soft currency.
    if (!CanUpgrade()) return {};
    return QM::Text::GetFormatted("STR_UNITDETAILS_COST", SoftCurrencyCost(),
                                  CurrencyAssets::GetInlineSprite(CurrencyType::softCurrency));
}

bool UpgradeLevelButtonController::CanUpgrade() const {
    return m_inventoryItem && m_inventoryItem->LevelUpgradeAvailableIgnoringSoftCurrency();
}

void UpgradeLevelButtonController::RefreshUI() {
    // SetIsBlocked only stores the flag; it reaches the glow, the arrow and the button's state
    // here.
    ShowCardPart(m_levelUpGlow, !IsBlocked());
    ShowCardPart(m_levelUpArrow, !IsBlocked());
    UpgradeButtonController::RefreshUI();
}
