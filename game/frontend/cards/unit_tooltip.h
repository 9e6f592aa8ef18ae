#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/core/services/singleton.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/ui/stats/stat_list_display.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/navigation/tabs/stats_tabs.h"
#include "game/widgets/widget_surroundings.h"

// A unit's picture, texts and stats over whatever screen is shown.
class UnitTooltip : public QM::SceneSingleton<UnitTooltip>, private UnitTooltipState {
public:
    static void Describe(engine::TypeBuilder<UnitTooltip>& type);

    // At the level of the override, else of the player's own card, else of one that was just found.
    void Show(const UnitDefinition& unitDef, const UnitStatsInfoPtr& unitStatsOverride = nullptr,
              std::function<void()> onTooltipClosed = {});
    bool IsVisible() const override { return m_unitDef != nullptr; }
    void OnCloseClicked();
    void OnTabPressed(const std::string& tabName);

    std::string UnitName() const { return m_shownUnit ? m_shownUnit->UnitName() : std::string(); }
    std::string UnitSubtitle() const;
    std::string UnitDescription() const { return m_shownUnit ? m_shownUnit->UnitTooltipDesc() : std::string(); }
    std::string AbilityName() const { return HasAbility() ? m_shownUnit->AbilityName() : std::string(); }
    std::string AbilityDescription() const { return HasAbility() ? m_shownUnit->AbilityDesc() : std::string(); }
    engine::Color RarityColor() const;
    engine::Ref<engine::Sprite> CardImage() const;
    bool IsShowingAbility() const { return m_isShowingAbility; }

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override { ReleaseAsset(); }
    void OnDestroyed() override;

private:
    bool HasAbility() const { return m_shownUnit && HasAbilityCard(*m_shownUnit); }
    void ShowStats();
    void ReleaseAsset();

    engine::Ref<TweenerGroup> m_rootTweenGroup;
    engine::Ref<StatListDisplay> m_statList;
    engine::Ref<UIStatsTabGroup> m_statsTabGroup;
    engine::Ref<engine::SceneObject> m_abilityTab;
    std::vector<engine::Ref<engine::Button>> m_tabButtons;
    engine::Ref<RarityColors> m_rarityColors;
    std::string m_showSound = "UI_Dialog_Show";
    std::string m_dismissSound = "UI_Dialog_Dismiss";

    const UnitDefinition* m_unitDef = nullptr;    // none once it closes
    const UnitDefinition* m_shownUnit = nullptr;  // stays while it fades
    CardAtLevel m_shownCard;
    bool m_isShowingAbility = false;
    std::unique_ptr<FrontEndUnitLoader::FrontEndUnitAssetReference> m_assetReference;
    engine::Ref<UnitContainerFrontEnd> m_container;  // once its stats are shown
    std::function<void()> m_onTooltipClosed;
};
