#include "game/frontend/deck/deck_screen.h"

#include <algorithm>
#include <utility>

#include "engine/base/letter_case.h"
#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"
#include "game/appflow/bundles/bundles_set.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/details/details_screen.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/presence/presence.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/info.h"
#include "game/ui/text/label_format.h"

namespace {

constexpr const char* c_cardSortModeKey = "CardSortMode";
constexpr CardSortMode c_defaultCardSortMode = CardSortMode::Tier;
constexpr int c_cardSortModes = static_cast<int>(CardSortMode::Rarity) + 1;
constexpr float c_fadeInSeconds = 1 / 3.0f;

struct DeckScreenSwitches {
    bool blockUnitDetails = false;
    bool disableReplacement = false;
    std::optional<std::string> enforceReplaceId;
};

DeckScreenSwitches& DeckSwitches() {
    return engine::ProcessState<DeckScreenSwitches>();
}

void RecountDeckBadge() {
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string("DeckScreen"));
}

}  // namespace

void DeckScreen::Describe(engine::TypeBuilder<DeckScreen>& type) {
    type.Class<CorvaneCarouselScreen>("DeckScreen");
    ENGINE_FIELDS(m_deckLabel, m_squadTweenerGroup, m_inventoryTweenerGroup, m_squadPanel, m_inventoryPanel,
                  m_normalInventoryViewportBottomPadding, m_editingInventoryViewportBottomPadding, m_scalingContent,
                  m_audioParameters, m_inventoryList, m_cycleSortOrderButton, m_devClearDeckButton, m_doneButton,
                  m_buttonsDisabledDuringFTUE, m_selectedDeckHighlights, m_levelUpgradeAvailableNotifiactionColor,
                  m_levelUpgradeAvailableNotifiactionSprite, m_configHorizontalLayoutGroup, m_configGridLayoutGroup);
    type.Member("AverageCost", &DeckScreen::AverageCost);
    type.Member("UnlockCount", &DeckScreen::UnlockCount);
    type.Member("PossibleCardCount", &DeckScreen::PossibleCardCount);
    type.Operation("OnSetDeckClicked", &DeckScreen::OnSetDeckClicked);
    type.Operation("OnCycleSortOrder", &DeckScreen::OnCycleSortOrder);
    type.Operation("OnFinishedEditingClicked", &DeckScreen::OnFinishedEditingClicked);
    type.Operation("OnInventoryScrolled", &DeckScreen::OnInventoryScrolled);
    type.Operation("OnTestBattleClicked", &DeckScreen::OnTestBattleClicked);
    type.Operation("OnClearDeckClicked", &DeckScreen::OnClearDeckClicked);
}

bool DeckScreen::BlockUnitDetails() {
    return DeckSwitches().blockUnitDetails;
}

void DeckScreen::SetBlockUnitDetails(bool block) {
    DeckSwitches().blockUnitDetails = block;
}

bool DeckScreen::DisableReplacement() {
    return DeckSwitches().disableReplacement;
}

void DeckScreen::SetDisableReplacement(bool disable) {
    DeckSwitches().disableReplacement = disable;
}

void DeckScreen::SetEnforceReplaceId(std::optional<std::string> id) {
    DeckSwitches().enforceReplaceId = std::move(id);
}

// --- Its figures

std::string DeckScreen::AverageCost() const {
    const DeckData& deck = PlayerManager::Player().EquippedDeck();
    if (!GameConfigurationProvider::GotUnitDefs() || !deck.HasGeneral() || deck.Units().empty()) return {};
    float sum = 0;
    for (const std::string& unitId : deck.UnitIds()) {
        if (const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId))
            sum += static_cast<float>(unit->ResourceCost());
    }
    return FormatLabel("{0:0.0}", sum / static_cast<float>(deck.Units().size()));
}

int DeckScreen::UnlockCount() const {
    const PlayerData& player = PlayerManager::Player();
    if (!player.HasReceivedInventory()) return 0;
    return static_cast<int>(player.GetOwnedUnits(nullptr, c_defaultCardSortMode).size());
}

int DeckScreen::PossibleCardCount() const {
    return static_cast<int>(std::ranges::count_if(GameConfigurationProvider::GetAllUnitIDs(), [](const auto& unitId) {
        const UnitDefinition& unit = *GameConfigurationProvider::GetUnitDefinition(unitId);
        return unit.IsCollectable() &&
               (unit.IsGeneral() || unit.IsHero() || unit.IsSummon() || unit.IsSpell() || unit.IsGroup());
    }));
}

std::optional<DeckScreen::NotificationDisplay> DeckScreen::GetNotificationDisplay() const {
    const PlayerInventory* const inventory =
        PlayerManager::IsInstanceValid() ? PlayerManager::Player().Inventory() : nullptr;
    if (!inventory) return std::nullopt;
    if (!TutorialProgress::Get().IsLastSetComplete() && QuestsProvider::Instance()->HaveClaimableQuests())
        return std::nullopt;
    const auto upgrades =
        std::ranges::count_if(inventory->unitList, &PlayerInventory::InventoryItem::LevelUpgradeAvailable);
    if (upgrades > 0) {
        return NotificationDisplay{static_cast<int>(upgrades), m_levelUpgradeAvailableNotifiactionColor,
                                   m_levelUpgradeAvailableNotifiactionSprite};
    }
    const int newCards = inventory->GetTotalNewCards();
    return newCards > 0 ? std::optional(NotificationDisplay{newCards}) : std::nullopt;
}

// --- Its life

void DeckScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    m_listening.To(Messages::OnInventoryChanged, this, &DeckScreen::OnInventoryChanged);
    m_listening.To(Messages::OnDeckChanged, this, &DeckScreen::OnDeckChanged);
    m_listening.To(Messages::OnFECardDropped, this, &DeckScreen::OnFECardDropped);
    m_listening.To(Messages::OnFTUE_Completed, this, &DeckScreen::OnTutorialCompleted);
    m_listening.To(Messages::OnTutorialAdvance, this, &DeckScreen::OnTutorialAdvance);
}

void DeckScreen::OnEnabled() {
    LockTutorialButtons(!TutorialProgress::Get().IsLastSetComplete());
    ChangeState(ScreenState::Normal, true);
}

void DeckScreen::OnStarted() {
    ChangeState(ScreenState::Normal, true);
    const int stored = engine::StoredSettings::GetInt(c_cardSortModeKey, static_cast<int>(c_defaultCardSortMode));
    m_cardSortMode =
        stored >= 0 && stored < c_cardSortModes ? static_cast<CardSortMode>(stored) : c_defaultCardSortMode;
    ApplySortMode();
}

void DeckScreen::OnDisabled() {
    engine::StoredSettings::SaveChanges();
}

void DeckScreen::OnDestroyed() {
    m_listening.Stop();
    CorvaneCarouselScreen::OnDestroyed();
}

void DeckScreen::OnLoaded(ScreenManager& screenManager) {
    CorvaneCarouselScreen::OnLoaded(screenManager);
    RefreshHeader();
}

void DeckScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("EnterDeckScreen"));
    const bool isFromOptions =
        std::exchange(m_wasLeftForOptions, false) && stackInteraction == StackInteraction::PopOff;
    if (stackInteraction != StackInteraction::PopOff && stackInteraction != StackInteraction::Reset)
        return ChangeState(ScreenState::Normal, true);

    // The fade comes in any case: a link may have led from the options to the details, which leave all black.
    ChangeState(isFromOptions ? ScreenState::Normal : ScreenState::Editing, true);
    FadeInFromBlack(c_fadeInSeconds);
    const std::string* const unitId = payload.As<std::string>();
    if (unitId && stackInteraction == StackInteraction::Reset) EquipRequested(*unitId);
}

void DeckScreen::OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowCompleted(payload, stackInteraction);
    if (TutorialProgress::Get().IsLastSetComplete() && PlayerManager::Player().IsInGuild())
        CardDonationHelper::TryCleanupDonationAndDisplayCompletionDialog<DeckScreen>();
}

void DeckScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnHideCompleted(payload, stackInteraction);
    m_wasLeftForOptions =
        stackInteraction == StackInteraction::PushOnto && payload.IsEmpty();  // the details get a payload
    StopDragAndReset();
    ArrangeFor(ScreenState::Normal, true);  // it slides in again as it will stand
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("LeaveDeckScreen"));
}

// --- Browsing and editing

void DeckScreen::BeginEditing() {
    if (m_screenManager && m_screenManager->CurrentScreen() != this) return;  // touched while another page snaps back
    if (m_screenState == ScreenState::Normal) ChangeState(ScreenState::Editing, false);
}

void DeckScreen::ChangeState(ScreenState newState, bool immediate) {
    ArrangeFor(newState, immediate);
    if (OverlayManager::Instance()) OverlayManager::Instance()->ShowOverlays(RequiredOverlays(), false);
}

// All but the bars, which on leaving are up to the next screen.
void DeckScreen::ArrangeFor(ScreenState newState, bool immediate) {
    m_screenState = newState;
    const bool isEditing = newState == ScreenState::Editing;
    SetLocks(isEditing);
    if (isEditing) {
        for (const char* bar : {"PlayerInfoOverlay", "NavBarOverlay", "CurrencyOverlay"}) RemoveRequiredOverlay(bar);
    } else {
        RefreshHeader();
        RestoreRequiredOverlayList();
    }
    m_doneButton->SetActive(isEditing);
    m_squadTweenerGroup->PlayOrSkip(isEditing, immediate);
    m_inventoryTweenerGroup->PlayOrSkip(isEditing, immediate);
    FitCollection();
    ResetPanels();
    RefreshDeckHighlights();
}

void DeckScreen::SetLocks(bool locked) {
    CarouselOverlay* const carousel = SharedOverlay();
    if (locked) {
        if (carousel) carousel->SetMainCarouselLock(*this);
        MatchInviteLocks::Add(*this);
    } else {
        if (carousel) carousel->ClearMainCarouselLock(*this);
        MatchInviteLocks::Remove(*this);
    }
}

// The collection ends where the bar begins.
void DeckScreen::FitCollection() {
    m_scalingContent->Fit();
    const bool isEditing = m_screenState == ScreenState::Editing;
    const float height = m_scalingContent->cachedRectTrans()->GetRect().height;
    const float inset = isEditing ? m_editingInventoryViewportBottomPadding : m_normalInventoryViewportBottomPadding;
    m_inventoryPanel->SetViewportBottomPadding(inset -
                                               (height / m_scalingContent->transform().LocalScale().y - height));
}

void DeckScreen::RefreshHeader() {
    m_deckLabel->SetText(QM::Text::GetFormatted("STR_DECK_SQUAD", PlayerManager::Player().GetEquippedDeckIndex() + 1));
}

void DeckScreen::RefreshDeckHighlights() {
    const int equipped = PlayerManager::Player().GetEquippedDeckIndex();
    for (int index = 0; const auto& highlight : m_selectedDeckHighlights) highlight->SetActive(index++ == equipped);
}

void DeckScreen::LockTutorialButtons(bool locked) {
    for (const engine::Ref<UIButton_Cor>& button : m_buttonsDisabledDuringFTUE) {
        button->SetInteractable(!locked);
        button->SwitchButtonVisualState(locked ? ButtonVisualState::Inactive : ButtonVisualState::Default);
    }
}

// --- Its controls

void DeckScreen::OnSetDeckClicked(int newIndex) {
    if (!PlayerManager::Player().SetDeckIndex(newIndex, true)) return;
    RefreshDeckHighlights();
    RefreshHeader();
    Messaging::Dispatch(Messages::OnInventoryChanged);
    AudioController::Play(m_audioParameters->AudioID_CycleDeck);
}

void DeckScreen::OnCycleSortOrder() {
    StopDragAndReset();  // a floating card is about to show another unit
    m_cardSortMode = static_cast<CardSortMode>((static_cast<int>(m_cardSortMode) + 1) % c_cardSortModes);
    engine::StoredSettings::SetInt(c_cardSortModeKey, static_cast<int>(m_cardSortMode));
    ApplySortMode();
}

void DeckScreen::ApplySortMode() {
    m_inventoryList->SetSort(m_cardSortMode, PlayerManager::Player().EquippedDeck());
    m_cycleSortOrderButton->SetStringID("STR_DECK_SORT_" + engine::UpperCase(engine::EnumName(m_cardSortMode)));
}

void DeckScreen::OnFinishedEditingClicked() {
    if (m_activeCard) {
        Messaging::Dispatch(Messages::OnInventoryChanged);
        Messaging::Dispatch(Messages::OnDeckScreenCardCancelled);
    }
    ChangeState(ScreenState::Normal, false);
}

void DeckScreen::OnTestBattleClicked() {
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Singleplayer,
                                               MatchmakingManager::MatchEntryPoint::DeckTest);
    if (AudioDirector* const director = AudioDirector::Instance()) director->PlayMatchmakingResultAudio(true);
}

void DeckScreen::OnClearDeckClicked() {
    PlayerManager::Player().EquippedDeck().DevClear();
    Messaging::Dispatch(Messages::OnInventoryChanged);
    AudioController::Play(m_audioParameters->AudioID_ClearDeck);
}

// --- Equipping

void DeckScreen::OnCardClicked(FrontEndCard& card) {
    if (BlockUnitDetails()) return;
    card.SetCardState(CardState::Normal);
    if (!IsEquipping()) return ShowUnitDetails(card);
    if (card.DisplayType() != FrontEndCardList::UnitDisplayType::Deck) return;
    ApplyEquip(&card);
    ResetPanels();
}

void DeckScreen::ShowUnitDetails(const FrontEndCard& card) {
    if (m_screenState == ScreenState::Normal && SharedOverlay()) SharedOverlay()->SetMainCarouselLock(*this);
    AudioController::Play(m_audioParameters->AudioID_CardDetails);
    ScreenFade::Instance()->ForceToFadedOut(ScreenFade::Style::FadeToBlack);
    m_screenManager->Show<UnitDetailsScreen>(
        UnitDetailsScreen::TransitionPayload{card.DisplayType(), m_cardSortMode, card.UnitId()});
}

void DeckScreen::StartDraggableCardEquip(FrontEndCard& card) {
    BeginEditing();
    m_configGridLayoutGroup->MarkDirty();
    card.SetCardState(CardState::Normal);
    if (IsEquipping()) m_activeCard->SetCardState(CardState::Normal);
    AudioController::Play(m_audioParameters->AudioID_CardEquipPrep);
    card.SetCardState(CardState::ActiveDraggable);
    card.StartDrag();
    OfferTargets(card);
    Messaging::Dispatch(Messages::OnDeckScreenCardDragged, card.UnitId());
}

void DeckScreen::EquipRequested(const std::string& unitId) {
    PlayerData& player = PlayerManager::Player();
    FrontEndCard* const card = m_inventoryList->LookupFrontEndCard(unitId);
    if (!card || !player.IsUnitOwned(unitId) || player.IsCardEquipped(unitId)) return;
    if (!TryAddNewCard(*card, player.EquippedDeck())) OfferTargets(*card);
}

void DeckScreen::OfferTargets(FrontEndCard& card) {
    m_activeCard = card;
    m_inventoryPanel->SetToDragging(card);
    m_squadPanel->SetToEquipTarget(card);
}

bool DeckScreen::TryAddNewCard(const FrontEndCard& cardToAdd, DeckData& deck) {
    if (!cardToAdd.IsGeneral() && std::ssize(deck.Units()) >= PlayerData::MaxEquippedUnits) return false;
    deck.ReplaceCard(cardToAdd.IsGeneral() ? deck.GeneralUnitId() : std::string(), cardToAdd.UnitId());
    Messaging::Dispatch(Messages::OnInventoryChanged);
    return true;
}

void DeckScreen::ApplyEquip(const FrontEndCard* target) {
    if (!m_activeCard || target == m_activeCard.Get()) return;
    if (FetchBattleContent(*m_activeCard)) {
        DeckData& deck = PlayerManager::Player().EquippedDeck();
        if (target) {
            deck.ReplaceCard(target->UnitId(), m_activeCard->UnitId());
        } else {
            TryAddNewCard(*m_activeCard, deck);
        }
    }
    Messaging::Dispatch(Messages::OnInventoryChanged);
}

bool DeckScreen::FetchBattleContent(const FrontEndCard& card) {
    const BundleContents* const contents = BundleContents::Instance();
    const auto* const bundled = contents ? contents->FindBundleForUnitInGame(card.UnitId()) : nullptr;
    if (!bundled) return true;
    BundlesSet_QM cached;
    cached.Init();
    if (cached.Get(bundled->m_bundleName)) return true;

    const auto downloads = BundledContentManager::Instance();
    if (!BundledContentManager::Refuses(downloads->GetStorageStateForBundle(bundled->m_bundleName, false))) {
        downloads->RequestToDownloadBundle(bundled->m_bundleName);
        return true;
    }
    using QM::Text;
    DialogDefinition_Info(true, Text::Get("STR_USER_ERROR_MISSING_CONTENT_TITLE"),
                          Text::GetFormatted("STR_USER_ERROR_MISSING_CONTENT_BODY_EQUIP_CARD", card.Unit()->UnitName()),
                          Text::Get("STR_OK"))
        .EnqueueNow();
    return false;
}

void DeckScreen::OnFECardDropped(const std::string& /*id*/, UIDragReceiver* receiver) {
    const std::optional<std::string>& enforced = DeckSwitches().enforceReplaceId;
    const FrontEndCard* const target = receiver ? receiver->sceneObject().GetComponentAbove<FrontEndCard>() : nullptr;
    const bool isOnDeckArea = receiver && receiver->sceneObject().Tag() == "DeckPanel";
    const bool added = m_activeCard && (target ? !DisableReplacement() && (!enforced || enforced == target->UnitId())
                                               : isOnDeckArea && (DisableReplacement() || !enforced));
    if (added) {
        const std::string unitId = m_activeCard->UnitId();  // after the equip that card shows another unit
        ApplyEquip(target);
        Messaging::Dispatch(Messages::OnDeckScreenCardAdded, unitId);
    }
    Messaging::Dispatch(Messages::OnInventoryChanged);
    if (!added) Messaging::Dispatch(Messages::OnDeckScreenCardCancelled);
    ResetPanels();
    MarkLayouts();
}

void DeckScreen::StopDragAndReset() {
    if (IsEquipping()) {
        m_activeCard->CancelDrag();
        Messaging::Dispatch(Messages::OnDeckScreenCardCancelled);
    }
    ResetPanels();
    MarkLayouts();
}

void DeckScreen::ResetPanels() {
    m_squadPanel->ResetToNormal();
    m_inventoryPanel->ResetToNormal();
}

void DeckScreen::MarkLayouts() {
    m_configHorizontalLayoutGroup->MarkDirty();
    m_configGridLayoutGroup->MarkDirty();
}

// --- What it hears

void DeckScreen::OnInventoryChanged() {
    StopDragAndReset();
    DataBinding::MarkChanged(*this);
    RecountDeckBadge();
}

void DeckScreen::OnDeckChanged(const DeckData* /*deck*/, DeckData::Source source) {
    PlayerData& player = PlayerManager::Player();
    if (source == DeckData::Source::Server) {
        StopDragAndReset();
        m_inventoryList->RefreshInventory(player.EquippedDeck());  // what sprang back out of the deck is there again
        RefreshHeader();
    } else {
        player.SendDeckUpdatesToServerIfRequired();
    }
    RefreshDeckHighlights();
    DataBinding::MarkChanged(*this);
    MarkLayouts();
}

void DeckScreen::OnTutorialAdvance(int /*setId*/) {
    RecountDeckBadge();
}
