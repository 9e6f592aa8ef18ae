/*
 * Declares a screen that holds one unit as its subject, together with the display type, sort mode
 * and stat face it is shown in. A payload, a link's string map or a bare id can set the unit, and
 * the arrow and button handlers act on whatever is set at the time. The class is a screen and an
 * ARUnitDetails at once, so its overrides let code that knows only a base ask for the definition,
 * the name, the model file or the staged model.
 */
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/bodies/bone_controller.h"
#include "game/battleview/hand/card.h"
#include "game/core/messages/listening.h"
#include "game/frontend/deck/card_list.h"
#include "game/frontend/details/upgrade_buttons.h"
#include "game/frontend/stage/character_stage.h"
#include "game/player/ui/stats/stat_list_display.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/navigation/tabs/stats_tabs.h"

namespace Messages {
// Being inline, this is a single object for all files that include the header, so sender and
// listener name the same message. It carries the id alone, while DisplayUnitInfo wants a
// definition.
inline constexpr QM::Message<std::string> OnDisplayUnitInfo{"OnDisplayUnitInfo"};  // the unit's id
}  // namespace Messages

// One card with its model, texts and stats: here it is upgraded or equipped. Arrows page through the list it lies in.
class UnitDetailsScreen : public BaseScreen, public ARUnitDetails {
public:
    static void Describe(engine::TypeBuilder<UnitDetailsScreen>& type);

    // The member CardSortMode hides the global type of that name inside the struct, which is why
    // the type is written with a leading ::.
    struct TransitionPayload {
        // Left unset, this is the enumerator of value zero, so a sender that cares about the equip
        // offer should fill it in.
        FrontEndCardList::UnitDisplayType DisplayType{};  // only Inventory offers to equip it
        ::CardSortMode CardSortMode = ::CardSortMode::Tier;
        std::string UnitId;
    };
    using LinkPayload = std::map<std::string, std::string>;  // "sortMode" and "unitId"
    enum class StatDisplay { Unit, Ability };

    void SetDisplayedUnitFromPayload(const TransitionPayload& transitionPayload);
    void SetDisplayedUnitFromPayload(const LinkPayload& payload);
    void SetDisplayedUnitId(std::string unitId);
    void DisplayUnitInfo(const UnitDefinition* unitDef);
    void RefreshUI();

    // --- Its controls
    void GoNext() { Page(1); }
    // Both arrows go through Page and differ only in the sign of the step, so a rule for paging
    // belongs there and not in the two handlers.
    void GoPrevious() { Page(-1); }
    void OnCycleStatDisplay();
    void OnStatTabPressed(const std::string& tabId);
    void OnUpgradeLevelClicked();
    void OnDonationRequestButtonClicked();
    // One handler serves several ways out; the flag tells it whether the equip button was the one
    // pressed.
    void OnAnyExitButtonClicked(bool equipButton);
    void OnArActivated();
    void OnArDeactivated();
    void ManageMocapButtons();
    void ShowMocapButton(bool value);

    // --- What it shows
    const UnitDefinition* ActiveUnitDefinition() const override;
    // This follows m_activeContainer, which is filled only once the model stands, so a caller must
    // expect null before that.
    UnitContainerFrontEnd* ActiveFrontendContainer() const { return m_activeContainer.Get(); }
    CharacterStage* GetCharacterStage() const { return m_characterStage.Get(); }
    BoneController* GetCurrentCharacterARMocapBoneController() const override;
    std::string UnitName() const override;
    std::string UnitDescription() const;
    UnitDefinition::Alliance UnitAlliance() const;
    bool HasAlliance() const { return UnitAlliance() != UnitDefinition::Alliance::None; }
    engine::Sprite* AllianceSprite() const;
    std::string SubTitle() const;
    engine::Color SubTitleColor() const;
    std::string AbilityName() const;
    std::string AbilityDescription() const;
    std::string USDZFileName() const override;
    // Hands out the member itself and not a copy, so the reference must not be kept longer than
    // the screen.
    const std::vector<engine::Ref<engine::SceneObject>>& ShareArExperienceButtons() const override {
        return m_shareButtons;
    }
    // Needs m_characterStage to be set, because it is followed without a check; GetCharacterStage
    // merely passes the pointer on.
    engine::SceneObject* StagedCharacter() const override { return m_characterStage->GetStagedCharacter(); }
    void ResetStagedCharacter() override;

    bool IsTweening() const override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void HandleStackReset() override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    using Part = engine::Ref<engine::SceneObject>;

    bool HasAbility() const;
    // An empty result means there is no rarity to give, so callers have to test it before use.
    std::optional<CardEnums::Rarity> UnitRarity() const;
    void ReadInventoryItem();
    void MarkCardSeen();
    bool WantsAbilityFace() const;
    void ShowWithoutModel(const UnitDefinition& unit);
    void Page(int step);
    std::vector<std::string> ListedUnitIds() const;  // those that the arrows lead to
    void TrySwitchStatView(StatDisplay mode);
    void ShowStatView();
    bool MayRequestCards() const;
    void RefreshRequestButton();
    void BlockForUpgrade(bool blocked);
    void Listen();
    void SetModelAtUnitScale(bool unitScale) const;

    void OnCharacterStageLoaded(UnitContainerFrontEnd* container);
    void OnUpgradeFinished(UpgradeMethod method);
    void OnUpgradeProcessed();
    void OnPlayUpgradeAnimation(UpgradeMethod method);

    engine::Ref<CharacterStage> m_characterStage;
    Part m_unitPreview, m_levelUpgradeContainer, m_unitInfosContainer, m_unitInfo, m_abilityInfo,
        m_abilityStatsContainer;
    Part m_equipButton, m_requestUnitButtonInfoIcon, m_currentStarRatingContainer, m_arButton;
    std::vector<Part> m_activateOnCreation, m_mocapButtons, m_shareButtons;
    engine::Ref<StyledButton> m_requestUnitButton;
    engine::Ref<HUDCard> m_card;
    engine::Ref<UIStatsTabGroup> m_statsTabGroup;
    engine::Ref<StatListDisplay> m_unitStatsList, m_abilityStatsList;
    engine::Ref<UpgradeButtonController> m_levelUpgradeButton;
    engine::Ref<RarityColors> m_rarityColors;
    std::string m_statSwitchSound = "UI_Click";

    std::string m_unitId;
    // These defaults hold until a payload or an id says otherwise: the inventory, sorted by tier,
    // with the unit's own stats in front.
    FrontEndCardList::UnitDisplayType m_displayType = FrontEndCardList::UnitDisplayType::Inventory;
    CardSortMode m_cardSortMode = CardSortMode::Tier;
    StatDisplay m_statView = StatDisplay::Unit;
    // Held by value, so it has to be assigned anew to take in a changed level or count. Empty
    // means there is no item, and that must be tested before reading.
    std::optional<PlayerInventory::InventoryItem> m_activeInventoryItem;
    engine::Ref<UnitContainerFrontEnd> m_activeContainer;  // once the model stands
    bool m_arrowsBlocked = false;
    QM::Listening m_listening;
};
