#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/audio/reactions/audio_parameters.h"
#include "game/core/messages/listening.h"
#include "game/frontend/deck/panels.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/ui/cameras/placement.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/layout/configurable_layout_groups.h"
#include "game/ui/tweens/tweener_group.h"

namespace Messages {
inline constexpr QM::Message<std::string> OnDeckScreenCardDragged{"OnDeckScreenCardDragged"};  // both: the unit's id
inline constexpr QM::Message<std::string> OnDeckScreenCardAdded{"OnDeckScreenCardAdded"};
inline constexpr QM::Message<> OnDeckScreenCardCancelled{"OnDeckScreenCardCancelled"};
}  // namespace Messages

// The page of the player's decks: the equipped one above, the collection below. Every edit counts at once, and is sent.
// Shown by a reset with a unit's id, it equips that unit.
class DeckScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<DeckScreen>& type);

    enum class ScreenState { Normal, Editing };  // editing: without the bars, and no swipe or invitation disturbs

    // --- The tutorial's switches
    static bool BlockUnitDetails();
    static void SetBlockUnitDetails(bool block);
    static bool DisableReplacement();
    static void SetDisableReplacement(bool disable);
    static void SetEnforceReplaceId(std::optional<std::string> id);

    // --- Its controls
    void OnSetDeckClicked(int newIndex);
    void OnCycleSortOrder();
    void OnFinishedEditingClicked();
    void OnInventoryScrolled() { BeginEditing(); }
    void OnTestBattleClicked();
    void OnClearDeckClicked();

    // --- Its cards
    void OnCardClicked(FrontEndCard& card);
    void StartDraggableCardEquip(FrontEndCard& card);
    FrontEndCard* ActiveCard() const { return m_activeCard.Get(); }  // stays after the equip
    bool IsEquipping() const { return m_activeCard && m_activeCard->CardState() == CardState::ActiveDraggable; }

    ScreenState State() const { return m_screenState; }
    std::string AverageCost() const;
    int UnlockCount() const;
    int PossibleCardCount() const;

    std::optional<NotificationDisplay> GetNotificationDisplay() const override;
    void OnLoaded(ScreenManager& screenManager) override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnApplicationPaused(bool /*paused*/) override { StopDragAndReset(); }
    void OnApplicationFocused(bool /*focused*/) override { StopDragAndReset(); }

private:
    void BeginEditing();
    void ChangeState(ScreenState newState, bool immediate);
    void ArrangeFor(ScreenState newState, bool immediate);
    void SetLocks(bool locked);
    void FitCollection();
    void RefreshHeader();
    void RefreshDeckHighlights();
    void ApplySortMode();
    void LockTutorialButtons(bool locked);

    void EquipRequested(const std::string& unitId);
    void OfferTargets(FrontEndCard& card);
    static bool TryAddNewCard(const FrontEndCard& cardToAdd, DeckData& deck);
    void ApplyEquip(const FrontEndCard* target);               // none: adds it
    static bool FetchBattleContent(const FrontEndCard& card);  // false: there is no room for it
    void ShowUnitDetails(const FrontEndCard& card);
    void StopDragAndReset();
    void ResetPanels();
    void MarkLayouts();

    void OnInventoryChanged();
    void OnDeckChanged(const DeckData* deck, DeckData::Source source);
    void OnFECardDropped(const std::string& id, UIDragReceiver* receiver);
    void OnTutorialCompleted(const std::string& /*set*/) { LockTutorialButtons(false); }
    void OnTutorialAdvance(int setId);

    engine::Ref<UIText> m_deckLabel;
    engine::Ref<TweenerGroup> m_squadTweenerGroup, m_inventoryTweenerGroup;
    engine::Ref<DeckSquadPanel> m_squadPanel;
    engine::Ref<DeckInventoryPanel> m_inventoryPanel;
    float m_normalInventoryViewportBottomPadding = 0;
    float m_editingInventoryViewportBottomPadding = 0;
    engine::Ref<UIScaleToFit> m_scalingContent;
    engine::Ref<AudioParameters_DeckScreen> m_audioParameters;
    engine::Ref<FrontEndCardList> m_inventoryList;
    engine::Ref<UIButton_Cor> m_cycleSortOrderButton, m_devClearDeckButton;
    engine::Ref<engine::SceneObject> m_doneButton;
    std::vector<engine::Ref<UIButton_Cor>> m_buttonsDisabledDuringFTUE;
    std::vector<engine::Ref<engine::SceneObject>> m_selectedDeckHighlights;
    engine::Color m_levelUpgradeAvailableNotifiactionColor;
    engine::Ref<engine::Sprite> m_levelUpgradeAvailableNotifiactionSprite;
    engine::Ref<ConfigurableHorizontalLayoutGroup> m_configHorizontalLayoutGroup;
    engine::Ref<ConfigurableGridLayoutGroup> m_configGridLayoutGroup;

    CardSortMode m_cardSortMode = CardSortMode::Tier;
    ScreenState m_screenState = ScreenState::Normal;
    engine::Ref<FrontEndCard> m_activeCard;
    bool m_wasLeftForOptions = false;
    QM::Listening m_listening;
};
