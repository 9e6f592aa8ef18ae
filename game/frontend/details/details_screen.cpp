#include "game/frontend/details/details_screen.h"

#include <algorithm>
#include <utility>

#include "engine/content/content.h"
#include "engine/shown/motion/animator.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/cards/parts.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/platform/memory_monitor.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/model/player_manager.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/dialogs/store_dialogs.h"

namespace {

constexpr const char* c_overviewTabId = "overview";
constexpr const char* c_abilityTabId = "ability";
constexpr float c_secondsUntilUnloaded = 2;

std::optional<std::string> ValueIn(const UnitDetailsScreen::LinkPayload& link, const char* name) {
    const auto found = link.find(name);
    return found == link.end() ? std::nullopt : std::optional(found->second);
}

// In a circle; one that isn't among them has the first and the last for its neighbours.
const std::string& Neighbour(const std::vector<std::string>& unitIds, const std::string& unitId, int step) {
    const auto found = std::ranges::find(unitIds, unitId);
    if (found == unitIds.end()) return step > 0 ? unitIds.front() : unitIds.back();
    const auto count = std::ssize(unitIds);
    return unitIds[static_cast<std::size_t>((found - unitIds.begin() + step + count) % count)];
}

// Guilds give epic cards at weekends only.
bool IsRequestDay(CardEnums::Rarity rarity) {
    return rarity < CardEnums::Rarity::Epic || CardDonationHelper::IsLocalWeekend();
}

void StopFollowingTheBody() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->StartArMocap(false);
}

}  // namespace

void UnitDetailsScreen::Describe(engine::TypeBuilder<UnitDetailsScreen>& type) {
    type.Class<BaseScreen>("UnitDetailsScreen");
    ENGINE_FIELDS(m_characterStage, m_unitPreview, m_levelUpgradeContainer, m_unitInfosContainer, m_unitInfo,
                  m_abilityInfo, m_abilityStatsContainer, m_equipButton, m_requestUnitButtonInfoIcon,
                  m_requestUnitButton, m_card, m_statsTabGroup, m_unitStatsList, m_abilityStatsList,
                  m_levelUpgradeButton, m_rarityColors, m_statSwitchSound, m_currentStarRatingContainer, m_arButton,
                  m_activateOnCreation, m_mocapButtons, m_shareButtons);
    type.Member("AllianceSprite", &UnitDetailsScreen::AllianceSprite);
    type.Member("UnitName", &UnitDetailsScreen::UnitName);
    type.Member("UnitDescription", &UnitDetailsScreen::UnitDescription);
    type.Member("UnitAlliance", &UnitDetailsScreen::UnitAlliance);
    type.Member("HasAlliance", &UnitDetailsScreen::HasAlliance);
    type.Member("SubTitle", &UnitDetailsScreen::SubTitle);
    type.Member("SubTitleColor", &UnitDetailsScreen::SubTitleColor);
    type.Member("AbilityName", &UnitDetailsScreen::AbilityName);
    type.Member("AbilityDescription", &UnitDetailsScreen::AbilityDescription);
    type.Operation("GoNext", &UnitDetailsScreen::GoNext);
    type.Operation("GoPrevious", &UnitDetailsScreen::GoPrevious);
    type.Operation("OnCycleStatDisplay", &UnitDetailsScreen::OnCycleStatDisplay);
    type.Operation("OnStatTabPressed", &UnitDetailsScreen::OnStatTabPressed);
    type.Operation("OnUpgradeLevelClicked", &UnitDetailsScreen::OnUpgradeLevelClicked);
    type.Operation("OnDonationRequestButtonClicked", &UnitDetailsScreen::OnDonationRequestButtonClicked);
    type.Operation("OnAnyExitButtonClicked", &UnitDetailsScreen::OnAnyExitButtonClicked);
    type.Operation("OnArActivated", &UnitDetailsScreen::OnArActivated);
    type.Operation("OnArDeactivated", &UnitDetailsScreen::OnArDeactivated);
}

// --- What it shows

const UnitDefinition* UnitDetailsScreen::ActiveUnitDefinition() const {
    return m_unitId.empty() ? nullptr : GameConfigurationProvider::GetUnitDefinition(m_unitId);
}

std::string UnitDetailsScreen::UnitName() const {
    return ActiveUnitDefinition() ? ActiveUnitDefinition()->UnitName() : std::string();
}

std::string UnitDetailsScreen::UnitDescription() const {
    return ActiveUnitDefinition() ? ActiveUnitDefinition()->UnitDesc() : std::string();
}

UnitDefinition::Alliance UnitDetailsScreen::UnitAlliance() const {
    return ActiveUnitDefinition() ? ActiveUnitDefinition()->GetAlliance() : UnitDefinition::Alliance::None;
}

engine::Sprite* UnitDetailsScreen::AllianceSprite() const {
    using enum UnitDefinition::Alliance;
    static const std::map<UnitDefinition::Alliance, std::string> names = {
        {Dawn, "DAWN"}, {Storm, "STORM"}, {Grave, "GRAVE"}, {Ruin, "RUIN"}};
    const auto name = names.find(ActiveUnitDefinition() ? UnitAlliance() : Dawn);
    return name == names.end() ? nullptr : engine::Resources::Load<engine::Sprite>("Alliances/" + name->second + "_03");
}

std::string UnitDetailsScreen::SubTitle() const {
    if (!ActiveUnitDefinition() || !m_activeInventoryItem) return {};
    return ActiveUnitDefinition()->GetLevelAndQualityDescription(m_activeInventoryItem->level);
}

engine::Color UnitDetailsScreen::SubTitleColor() const {
    return ActiveUnitDefinition() ? ActiveUnitDefinition()->GetRarityColor(*m_rarityColors) : engine::Color{1, 1, 1, 1};
}

std::string UnitDetailsScreen::AbilityName() const {
    return HasAbility() ? ActiveUnitDefinition()->AbilityName() : std::string();
}

std::string UnitDetailsScreen::AbilityDescription() const {
    return HasAbility() ? ActiveUnitDefinition()->AbilityDesc() : std::string();
}

std::string UnitDetailsScreen::USDZFileName() const {
    return ActiveUnitDefinition() ? ActiveUnitDefinition()->USDZFileName() : std::string();
}

bool UnitDetailsScreen::HasAbility() const {
    const UnitDefinition* const unit = ActiveUnitDefinition();
    return unit && HasAbilityCard(*unit);
}

std::optional<CardEnums::Rarity> UnitDetailsScreen::UnitRarity() const {
    const UnitDefinition* const unit = ActiveUnitDefinition();
    return unit && unit->UsesRarity() ? std::optional(static_cast<CardEnums::Rarity>(unit->Rarity())) : std::nullopt;
}

// --- Coming and going

void UnitDetailsScreen::OnCreated() {
    BaseScreen::OnCreated();
    for (const Part& part : m_activateOnCreation) ShowCardPart(part, true);
}

void UnitDetailsScreen::OnEnabled() {
    BaseScreen::OnEnabled();
    ShowCardPart(m_arButton, false);
}

void UnitDetailsScreen::OnDestroyed() {
    m_listening.Stop();
    MemoryMonitor::MarkAfter(c_secondsUntilUnloaded);
    BaseScreen::OnDestroyed();
}

bool UnitDetailsScreen::IsTweening() const {
    return ScreenFade::IsInstanceValid() && ScreenFade::Instance()->IsFadeActive();
}

void UnitDetailsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    MatchInviteLocks::Add(*this);
    m_arrowsBlocked = false;  // by an upgrade's dialog whose end was not heard
    m_levelUpgradeButton->SetIsBlocked(false);
    m_statView = StatDisplay::Unit;
    if (const auto* const link = payload.As<LinkPayload>()) {
        SetDisplayedUnitFromPayload(*link);
        ShowCardPart(m_equipButton, false);
    }
    if (const auto* const tapped = payload.As<TransitionPayload>()) {
        SetDisplayedUnitFromPayload(*tapped);
        ShowCardPart(m_equipButton, tapped->DisplayType == FrontEndCardList::UnitDisplayType::Inventory);
    }
    Listen();  // first: a model that still stands is announced at once
    DisplayUnitInfo(ActiveUnitDefinition());
    FadeInFromBlack();
}

void UnitDetailsScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    ShowCardPart(m_unitPreview, false);
    m_listening.Stop();
    MatchInviteLocks::Remove(*this);
}

void UnitDetailsScreen::HandleStackReset() {
    m_screenManager->TryInsertIntoStackBeforeCurrent<DeckScreen>();
}

void UnitDetailsScreen::Listen() {
    m_listening.Stop();
    m_listening.To(Messages::OnUpgradeComplete, this, &UnitDetailsScreen::OnUpgradeFinished);
    m_listening.To(Messages::OnUpgradeDialogClosed, this, &UnitDetailsScreen::OnUpgradeFinished);
    m_listening.To(Messages::OnEntireInventoryChanged, this,
                   &UnitDetailsScreen::OnUpgradeProcessed);  // its answer was lost
    m_listening.To(Messages::OnPlayUpgradeAnimation, this, &UnitDetailsScreen::OnPlayUpgradeAnimation);
    m_listening.To(Messages::OnUpgradeProcessed, this, &UnitDetailsScreen::OnUpgradeProcessed);
    m_listening.To(Messages::OnCharacterStageLoaded, this, &UnitDetailsScreen::OnCharacterStageLoaded);
}

void UnitDetailsScreen::OnAnyExitButtonClicked(bool equipButton) {
    if (!equipButton) return GoBack();
    m_screenManager->Show<DeckScreen>(m_unitId, StackInteraction::Reset);
}

// --- The unit

void UnitDetailsScreen::SetDisplayedUnitFromPayload(const TransitionPayload& transitionPayload) {
    m_cardSortMode = transitionPayload.CardSortMode;
    SetDisplayedUnitId(transitionPayload.UnitId);
}

void UnitDetailsScreen::SetDisplayedUnitFromPayload(const LinkPayload& payload) {
    const std::string sortMode = ValueIn(payload, "sortMode").value_or("");
    m_cardSortMode = engine::EnumFromName<CardSortMode>(sortMode).value_or(CardSortMode::Type);
    const std::string unitId = ValueIn(payload, "unitId").value_or("");
    const bool isKnown = GameConfigurationProvider::GetUnitDefinition(unitId) != nullptr;
    SetDisplayedUnitId(isKnown ? unitId : PlayerManager::Player().EquippedDeck().GeneralUnitId());
}

void UnitDetailsScreen::SetDisplayedUnitId(std::string unitId) {
    using List = FrontEndCardList::UnitDisplayType;
    m_unitId = std::move(unitId);
    m_displayType = PlayerManager::Player().IsCardEquipped(m_unitId) ? List::Deck : List::Inventory;
}

void UnitDetailsScreen::DisplayUnitInfo(const UnitDefinition* unitDef) {
    if (!unitDef) return ShowCardPart(m_levelUpgradeContainer, false);
    m_unitId = unitDef->UnitId();
    if (!HasAbility()) m_statView = StatDisplay::Unit;
    ReadInventoryItem();
    MarkCardSeen();
    ShowWithoutModel(*unitDef);
    RefreshRequestButton();
    DataBinding::MarkChanged(*this);

    ShowCardPart(m_unitPreview, true);
    m_characterStage->DisplayCharacter(m_unitId, true);  // then OnCharacterStageLoaded shows the rest
    Messaging::Dispatch(Messages::OnDisplayUnitInfo, m_unitId);
}

void UnitDetailsScreen::ShowWithoutModel(const UnitDefinition& unit) {
    for (const Part& part : {m_levelUpgradeContainer, m_unitInfosContainer, m_abilityStatsContainer})
        ShowCardPart(part, false);
    m_activeContainer = nullptr;
    m_statsTabGroup->SetTabVisible(c_abilityTabId, HasAbility());
    m_statsTabGroup->sceneObject().SetActive(HasAbility());  // one tab is no choice
    m_card->RefreshContents(&unit);
    m_card->SetState(HUDCard::State::Unselected);
    if (WantsAbilityFace()) m_card->SetAbilityMode(true, true);
    ShowCardPart(m_currentStarRatingContainer, !unit.IsGeneral());
}

void UnitDetailsScreen::ReadInventoryItem() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    m_activeInventoryItem = inventory ? inventory->GetUnit(m_unitId) : std::nullopt;
}

void UnitDetailsScreen::MarkCardSeen() {
    if (!m_activeInventoryItem || !std::exchange(m_activeInventoryItem->isNewCard, false)) return;
    PlayerManager::Player().MarkUnitSeen(*m_activeInventoryItem);
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string("DeckScreen"));
}

bool UnitDetailsScreen::WantsAbilityFace() const {
    return m_statView == StatDisplay::Ability && HasAbility() && !ActiveUnitDefinition()->IsGeneral();
}

void UnitDetailsScreen::OnCharacterStageLoaded(UnitContainerFrontEnd* container) {
    if (container != m_characterStage->GetLoadedUnitContainer()) return;  // of the stage at home
    m_activeContainer = container;
    ShowCardPart(m_levelUpgradeContainer, true);
    RefreshUI();
    ManageMocapButtons();
    SetModelAtUnitScale(ARView::IsOn());
}

void UnitDetailsScreen::RefreshUI() {
    if (m_characterStage->IsLoadingCharacter()) return;
    ReadInventoryItem();
    if (m_card->IsInAbilityMode() != WantsAbilityFace()) m_card->SetAbilityMode(WantsAbilityFace(), false);
    m_levelUpgradeButton->Setup(m_activeInventoryItem);
    for (const engine::Ref<StatListDisplay>& list : {m_unitStatsList, m_abilityStatsList})
        list->SetCurrentUnit(ActiveUnitDefinition(), m_activeContainer.Get(), UpgradeMethod::Unset);
    ShowStatView();
}

void UnitDetailsScreen::Page(int step) {
    if (m_arrowsBlocked) return;
    if (ARView::IsOn() && m_characterStage->GetStagedCharacter()) m_characterStage->CacheCurrentCharTransformData();
    StopFollowingTheBody();
    const std::vector<std::string> unitIds = ListedUnitIds();
    if (unitIds.empty()) return;
    DisplayUnitInfo(GameConfigurationProvider::GetUnitDefinition(Neighbour(unitIds, m_unitId, step)));
}

std::vector<std::string> UnitDetailsScreen::ListedUnitIds() const {
    const PlayerData& player = PlayerManager::Player();
    const DeckData& deck = player.EquippedDeck();
    if (m_displayType != FrontEndCardList::UnitDisplayType::Deck) return player.GetOwnedUnits(&deck, m_cardSortMode);
    std::vector<std::string> unitIds = deck.UnitIds();
    if (deck.HasGeneral()) unitIds.insert(unitIds.begin(), deck.GeneralUnitId());
    return unitIds;
}

// --- Stats

void UnitDetailsScreen::OnCycleStatDisplay() {
    TrySwitchStatView(m_statView == StatDisplay::Unit ? StatDisplay::Ability : StatDisplay::Unit);
}

void UnitDetailsScreen::OnStatTabPressed(const std::string& tabId) {
    TrySwitchStatView(tabId == c_abilityTabId ? StatDisplay::Ability : StatDisplay::Unit);
}

void UnitDetailsScreen::TrySwitchStatView(StatDisplay mode) {
    if (!ActiveUnitDefinition() || !m_activeContainer) return;
    if (!HasAbility()) {
        m_statView = StatDisplay::Unit;
    } else if (std::exchange(m_statView, mode) != mode) {
        AudioController::Play(m_statSwitchSound);
    }
    RefreshUI();
}

void UnitDetailsScreen::ShowStatView() {
    const bool showsAbility = m_statView == StatDisplay::Ability;
    for (const Part& part : {m_unitInfo, m_unitInfosContainer}) ShowCardPart(part, !showsAbility);
    for (const Part& part : {m_abilityInfo, m_abilityStatsContainer}) ShowCardPart(part, showsAbility);
    m_statsTabGroup->ActivateTab(showsAbility ? c_abilityTabId : c_overviewTabId, false);
}

// --- Upgrades

void UnitDetailsScreen::OnUpgradeLevelClicked() {
    if (!m_activeInventoryItem || !m_activeContainer || !m_levelUpgradeButton->ButtonInteractable()) return;
    if (m_activeInventoryItem->LevelUpgradeAvailable()) {
        BlockForUpgrade(true);
        DialogDefinition_UpgradeUnit(ActiveUnitDefinition(), m_activeContainer, UpgradeMethod::Level).EnqueueNow();
    } else {
        const int cost = UnitUpgradeSettings::Current().GetLevelUpgradeCurrencyCost(m_activeInventoryItem);
        DialogDefinition_MiniStore(CurrencyType::softCurrency, cost, true).EnqueueNow();
    }
    MemoryMonitor::Mark();
}

void UnitDetailsScreen::BlockForUpgrade(bool blocked) {
    m_arrowsBlocked = blocked;
    m_levelUpgradeButton->SetIsBlocked(blocked);
    RefreshUI();
}

void UnitDetailsScreen::OnUpgradeFinished(UpgradeMethod /*method*/) {
    DataBinding::MarkChanged(*this);
    SetDisplayedUnitId(m_unitId);
    BlockForUpgrade(false);
}

void UnitDetailsScreen::OnUpgradeProcessed() {
    DataBinding::MarkChanged(*this);
    RefreshUI();
    RefreshRequestButton();  // no more cards are needed at the highest level
}

void UnitDetailsScreen::OnPlayUpgradeAnimation(UpgradeMethod method) {
    static constexpr engine::NameHash c_upgrade = "Upgrade";
    for (engine::Animator* animator : m_characterStage->GetLoadedAnimators()) animator->SetTrigger(c_upgrade);
    engine::Transform* const model = m_characterStage->GetLoadedCharacterTransform();
    if (m_activeContainer && model) m_activeContainer->SpawnUpgradeParticles(*model, method);
}

// --- Asking the guild for cards

bool UnitDetailsScreen::MayRequestCards() const {
    if (!UnitRarity() || ActiveUnitDefinition()->IsGeneral()) return false;
    if (m_activeInventoryItem && m_activeInventoryItem->IsMaxLevel()) return false;
    return TutorialProgress::Get().IsLastSetComplete() &&
           SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::InGuild &&
           CardDonationHelper::MeetsCardDonationRequestRequirements();
}

void UnitDetailsScreen::RefreshRequestButton() {
    const bool mayRequest = MayRequestCards();
    const bool mayRequestToday = mayRequest && IsRequestDay(*UnitRarity());
    m_requestUnitButton->sceneObject().SetActive(mayRequest && *UnitRarity() < CardEnums::Rarity::Legendary);
    m_requestUnitButton->SetInteractable(mayRequestToday);
    ShowCardPart(m_requestUnitButtonInfoIcon, !mayRequestToday);
}

void UnitDetailsScreen::OnDonationRequestButtonClicked() {
    const std::optional<CardEnums::Rarity> rarity = UnitRarity();
    if (!rarity || *rarity == CardEnums::Rarity::Legendary) return;
    if (!IsRequestDay(*rarity)) {
        DialogDefinition_CardRequestWeekendConstraint().EnqueueNow();
    } else {
        CardDonationHelper::TryOpenNewCardDonationRequest(m_unitId);
    }
}

// --- Augmented reality

BoneController* UnitDetailsScreen::GetCurrentCharacterARMocapBoneController() const {
    const engine::SceneObject* const model = m_characterStage ? m_characterStage->GetStagedCharacter() : nullptr;
    return model ? model->GetComponent<BoneController>() : nullptr;
}

void UnitDetailsScreen::ResetStagedCharacter() {
    m_characterStage->transform().SetLocalRotation({});
    engine::SceneObject* const model = StagedCharacter();
    if (!model) return;
    model->transform().SetLocalPosition({});
    model->transform().SetLocalRotation({});
}

void UnitDetailsScreen::SetModelAtUnitScale(bool unitScale) const {
    if (BoneController* const bones = GetCurrentCharacterARMocapBoneController()) bones->SetModelAtUnitScale(unitScale);
}

void UnitDetailsScreen::ManageMocapButtons() {
    const bool canFollow = ARModeManager::IsMocapSupported() && GetCurrentCharacterARMocapBoneController();
    if (!canFollow) StopFollowingTheBody();
    ShowMocapButton(canFollow);
}

void UnitDetailsScreen::ShowMocapButton(bool value) {
    for (const Part& button : m_mocapButtons) ShowCardPart(button, value);
}

void UnitDetailsScreen::OnArActivated() {
    for (const char* bar : {"PlayerInfoOverlay", "CurrencyOverlay"}) RemoveRequiredOverlay(bar);
    OverlayManager::Instance()->ShowOverlays(RequiredOverlays(), true);
    SetModelAtUnitScale(true);
}

void UnitDetailsScreen::OnArDeactivated() {
    if (!OverlayManager::Instance()) return;  // the menus are going
    RestoreRequiredOverlayList();
    OverlayManager::Instance()->ShowOverlays(RequiredOverlays(), false);
    SetModelAtUnitScale(false);
}
