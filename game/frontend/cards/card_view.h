#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/model/cards/inventory.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/number_ticker.h"

// A card that may be won: a unit's, or one that is not revealed yet.
struct CardRewardData {
    std::string unitId{};  // or none
    int rarity = 0;
    engine::Ref<engine::Sprite> raritySprite{};
    bool isGeneral = false;
};

// A unit as a card, wherever the front end shows one: set it up, choose its switches, then refresh it.
class SimpleFrontEndCardView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<SimpleFrontEndCardView>& type);

    enum class DisplayContext { DailyDeals, EverywhereElse };
    enum class StatusIconMode { Hidden, Owned, Unowned, Locked };

    void Setup(const std::string& unitID, DisplayContext context);
    void Setup(const UnitDefinition* unit, DisplayContext context) { Setup(unit, nullptr, context); }
    void Setup(const UnitDefinition* unit, UnitStatsInfoPtr unitStats, DisplayContext context);
    void Setup(UnitStatsInfoPtr unitStats, DisplayContext context);
    void Setup(const CardRewardData& mysteryCard);

    void RefreshUI(int numCardsGained);  // the inventory holds those already; they are counted up
    void UpdateState();                  // the status icon, from the inventory
    void OnClicked();

    std::string UnitID() const { return m_unit ? m_unit->UnitId() : std::string(); }
    int UnlockedAtTier() const { return m_unit ? m_unit->UnlockedAtTier() : 0; }
    std::string NotFoundStringId() const;
    int Level() const { return m_level; }
    int QuantityOwned() const { return m_quantityOwned; }
    int QuantityRequiredForNextLevel() const { return m_quantityRequiredForNextLevel; }
    float ProgressToNextLevel() const { return m_progressToNextLevel; }
    std::string QuantityOwnedString() const { return m_quantityOwnedString; }
    int ResourceCost() const { return m_resourceCost; }
    bool BelowMaxLevel() const { return m_belowMaxLevel; }

    void OnUpdate() override;

    // --- From the next refresh on
    bool ShowCurrentLevelContent = false;
    bool ShowLevelProgressContent = false;
    bool ShowResourceCostContent = false;
    bool ShowUpgradeAvailableContent = false;
    bool ShowNewCardContent = false;
    bool ShowLockedContent = false;
    bool ShowNotFoundContent = false;
    bool ShowGeneralBorder = true;
    bool ShowTooltipWhenClicked = false;
    bool ShowTooltipOnlyIfCurrentTierOrLess = false;
    bool ShowTopLockIcon = true;
    bool ShowCardBorder = true;
    bool ShowGeneralString = true;
    bool ShowOwnedSheenAnimation = true;
    StatusIconMode StatusIcon = StatusIconMode::Hidden;

    std::function<void(const UnitDefinition*)> OnClickCustomAction;

private:
    using Group = engine::Ref<engine::SceneObject>;
    using Picture = engine::Ref<engine::Sprite>;

    static void DescribeSwitches(engine::TypeBuilder<SimpleFrontEndCardView>& type);
    static void DescribeLayout(engine::TypeBuilder<SimpleFrontEndCardView>& type);
    std::string LevelText() const;
    std::string UnlockText() const;
    std::string NotFoundText() const;
    engine::Vec2 ProgressAnchor() const { return {m_progressToNextLevel, 1}; }

    bool IsDailyDeal() const { return m_displayContext == DisplayContext::DailyDeals; }
    bool IsNewCard() const { return m_inventoryItem && m_inventoryItem->isNewCard; }
    bool ShowsProgress() const { return IsDailyDeal() || (m_inventoryItem && ShowLevelProgressContent); }
    float ProgressOf(int held) const;
    void ReadInventory();
    void CountCards(int numCardsGained);
    void RefreshGroups();
    void RefreshFrame();
    void RefreshIcons();
    void RefreshArt();
    Picture AllianceIcon() const;
    Picture TypeIcon() const;
    engine::Routine AnimateGain(int numCardsGained);

    engine::Ref<engine::Image> m_cardArt, m_frame, m_allianceIcon, m_typeIcon;
    Picture m_placeholderArt;
    Picture m_graveIcon, m_ruinIcon, m_dawnIcon, m_stormIcon;
    Picture m_generalIcon, m_heroIcon, m_summonIcon, m_spellIcon, m_troopIcon;
    std::vector<engine::Ref<engine::Material>> m_frameMaterials;  // both by rarity
    std::vector<Picture> m_frameSprites;
    engine::Ref<engine::Material> m_generalFrameMaterial;
    Group m_generalExtras, m_legendaryExtras, m_epicExtras, m_generalText;
    Group m_resourceCostGroup, m_currentLevelGroup, m_levelProgressGroup, m_newCardGroup, m_mainDisplayGroup;
    Group m_lockedGroup, m_notFoundGroup, m_maxLevelGroup, m_tooltipClickArea;
    Group m_ownedIcon, m_unownedIcon, m_lockedIcon, m_unownedOverlay;
    std::vector<Group> m_upgradeAvailableGroups;
    engine::Ref<engine::RectTransform> m_mainDisplayRect;
    bool m_showHeroArt = true;
    float m_sheenScrollRate = 1;
    float m_sheenCycleLength = 3;
    float m_progressVerticalOffset = 59;
    float m_cardGainAnimationDuration = 1;
    engine::Ref<UITextNumberTickerAudioType> tickerAudio;

    DisplayContext m_displayContext = DisplayContext::EverywhereElse;
    const UnitDefinition* m_unit = nullptr;
    std::optional<PlayerInventory::InventoryItem> m_inventoryItem;
    UnitStatsInfoPtr m_unitStats;
    std::optional<CardRewardData> m_mysteryCard;

    int m_level = 0;
    int m_quantityOwned = 0;
    int m_quantityRequiredForNextLevel = 0;
    float m_progressToNextLevel = 0;
    std::string m_quantityOwnedString;
    int m_resourceCost = 0;
    bool m_belowMaxLevel = true;
    engine::Ref<engine::Material> m_lastFrameMaterial;
    bool m_sheenIsOn = false;
    engine::RoutineHandle m_gainAnimation;
};
