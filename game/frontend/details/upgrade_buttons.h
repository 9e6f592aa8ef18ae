#pragma once

#include <optional>
#include <string>

#include "engine/objects/scene_object.h"
#include "game/player/model/cards/inventory.h"
#include "game/ui/input/buttons/button_new.h"

// Shows on a button whether a card can be upgraded, and at what price. The upgrade itself is the screen's.
class UpgradeButtonController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UpgradeButtonController>& type);

    void Setup(std::optional<PlayerInventory::InventoryItem> inventoryItem);
    bool IsBlocked() const { return m_isBlocked; }
    void SetIsBlocked(bool blocked) { m_isBlocked = blocked; }  // from the next refresh on

    virtual std::string CurrencyCostString() const = 0;
    virtual bool CanAffordUpgrade() const = 0;
    virtual bool CanUpgrade() const = 0;  // whatever the balance
    virtual bool IsMaxValue() const = 0;
    virtual bool ButtonInteractable() const = 0;
    virtual void OnUpgradeClicked() {}
    virtual void RefreshUI();

    void OnEnabled() override;

protected:
    std::optional<PlayerInventory::InventoryItem> m_inventoryItem;
    engine::Ref<UIButton_Base_New> m_button;

private:
    bool m_isBlocked = false;
};

// To the next level, for copies of the card and soft currency.
class UpgradeLevelButtonController : public UpgradeButtonController {
public:
    static void Describe(engine::TypeBuilder<UpgradeLevelButtonController>& type);

    int CardLevel() const { return m_inventoryItem ? m_inventoryItem->level : 0; }
    std::string CardLevelProgress() const;
    int ProgressCost() const;
    float CardNormalizedLevelProgress() const;  // above 1 with more copies than it takes
    bool IsMaxLevel() const { return IsMaxValue(); }
    bool IsBelowMaxLevel() const { return !IsMaxValue(); }
    std::string XPReward() const;
    int SoftCurrencyCost() const;

    std::string CurrencyCostString() const override;
    bool CanAffordUpgrade() const override { return m_inventoryItem && m_inventoryItem->LevelUpgradeAvailable(); }
    bool CanUpgrade() const override;
    bool IsMaxValue() const override { return m_inventoryItem && m_inventoryItem->IsMaxLevel(); }
    bool ButtonInteractable() const override { return CanUpgrade() && !IsBlocked(); }
    void RefreshUI() override;

private:
    engine::Ref<engine::SceneObject> m_levelUpGlow, m_levelUpArrow;
};
