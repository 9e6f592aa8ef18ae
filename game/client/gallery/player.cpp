/*
 * Signs in to the game server and then shows the player's cards, one at a time. The routine waits
 * until the unit definitions and the inventory are there, because the screen reads both. The
 * screen lists the cards when it is enabled, and m_page says which of them is shown. Turning the
 * page and messages about changed player data all end in Refresh, which fills the labels anew from
 * the current data.
 */
#include "game/client/gallery/player.h"

#include "game/online/providers/game_configuration_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/privacy/compliance.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"

void GallerySignIn::Describe(engine::TypeBuilder<GallerySignIn>& type) {
    type.Class<engine::Component>("GallerySignIn");
}

engine::Routine GallerySignIn::SignIn() {
    // Who is signed in already skips the connection, but still waits for the data below.
    if (!GameServerBackend::IsSignedIn()) {
        Compliance::SetGDPRAccepted(true);
        GameServerBackend::Instance()->SetPermissionToConnect(true);
        GameServerBackend::Instance()->Init();
        // Looks again until the backend is available, without blocking the game; Login comes only
        // after that.
        co_await engine::Until([] { return GameServerBackend::Instance()->IsAvailable(); });
        GameServerBackend::Instance()->Login();
    }
    co_await engine::Until(
        [] { return GameConfigurationProvider::GotUnitDefs() && PlayerManager::Player().HasReceivedInventory(); });
    ScreenManager::Instance()->Show<GalleryPlayerScreen>({}, StackInteraction::Reset);
}

void GalleryPlayerScreen::Describe(engine::TypeBuilder<GalleryPlayerScreen>& type) {
    using Self = GalleryPlayerScreen;
    type.Class<BaseScreen>("GalleryPlayerScreen");
    ENGINE_FIELDS(m_name, m_level, m_description, m_copiesText, m_abilityName, m_abilityDescription, m_art, m_copies,
                  m_experience, m_upgrade, m_stats, m_abilityStats, m_ability);
    type.Operation("Turn", &Self::Turn);
    type.Operation("OfferUpgrade", &Self::OfferUpgrade);
}

void GalleryPlayerScreen::OnEnabled() {
    BaseScreen::OnEnabled();
    const PlayerData& player = PlayerManager::Player();
    // Owned cards come first, then the others. The list is made only here: a card that is won
    // while the screen is open keeps its place until the screen is enabled again.
    m_cards = player.GetOwnedUnits(nullptr, CardSortMode::Type);
    for (const std::string& unitId : player.GetUnownedUnits(CardSortMode::Tier)) m_cards.push_back(unitId);
    m_listening.To(Messages::OnInventoryChanged, this, &GalleryPlayerScreen::Refresh);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &GalleryPlayerScreen::Refresh);
    Refresh();
}

void GalleryPlayerScreen::OnDisabled() {
    m_listening.Stop();
    BaseScreen::OnDisabled();
}

const UnitDefinition* GalleryPlayerScreen::ShownCard() const {
    // Null when the list is empty, when it has become shorter than the page number, or when the
    // catalogue doesn't know the card. Refresh then leaves the labels as they are.
    return m_page < m_cards.size() ? UnitCatalogue::Current().Find(m_cards[m_page]) : nullptr;
}

void GalleryPlayerScreen::Turn(int pages) {
    // Without this an empty list would lead to a remainder by zero.
    if (m_cards.empty()) return;
    // The size is added first so that a step back from the first card doesn't go below zero: with
    // 5 cards, page 0 and a step of -1, (0 + 5 - 1) % 5 = 4. The cast of -1 wraps round, and the
    // unsigned sum wraps back.
    m_page = (m_page + m_cards.size() + static_cast<std::size_t>(pages)) % m_cards.size();
    Refresh();
}

void GalleryPlayerScreen::OfferUpgrade() {
    const UnitDefinition* const unit = ShownCard();
    if (!unit) return;
    DialogDefinition_UpgradeUnit(unit, UnitContainerFrontEnd::Find(unit->UnitId()), UpgradeMethod::Level).EnqueueNow();
}

void GalleryPlayerScreen::Refresh() {
    const UnitDefinition* const unit = ShownCard();
    if (!unit) return;
    // A LevelProgressView has to be on the same object, as it is used without a test.
    const LevelProgressView& level = *GetComponent<LevelProgressView>();
    m_experience->SetProgress(level.PointsWithinLevel(), level.PointsForNextLevel());

    const PlayerData::InventoryItem card = PlayerManager::Player().GetUnitOrDefault(unit->UnitId());
    // At least 1, because the number of copies is divided by it below. With 30 copies of 40 the
    // bar gets 0.75; with 45 it gets 1.125, which is passed on as it is.
    const int needed = std::max(UnitUpgradeSettings::Current().GetLevelUpgradeCardCost(card), 1);
    m_name->SetText(unit->UnitName());
    m_level->SetText(unit->GetLevelAndQualityDescription(card.level));
    m_description->SetText(unit->UnitDesc());
    auto* const art = UnitMetaDataIndex::Instance()->GetUnitMetaData(unit->UnitId());
    // A card without metadata clears the sprite, so that the picture of the card before it doesn't
    // stay.
    m_art->SetSprite(art ? art->GetCardSprite() : nullptr);
    m_copies->SetLevelProgress(static_cast<float>(card.levelProgress) / static_cast<float>(needed));
    m_copiesText->SetText(std::to_string(card.levelProgress) + " / " + std::to_string(needed));
    m_upgrade->SetInteractable(card.LevelUpgradeAvailable());

    const UnitContainerFrontEnd* const container = UnitContainerFrontEnd::Find(unit->UnitId());
    m_stats->SetCurrentUnit(unit, container, UpgradeMethod::Unset);
    // Cards without an ability hide the whole panel; its texts are still set, and so never keep
    // those of another card.
    m_ability->SetActive(!unit->AbilityName().empty());
    m_abilityName->SetText(unit->AbilityName());
    m_abilityDescription->SetText(unit->AbilityDesc());
    m_abilityStats->SetCurrentUnit(unit, container, UpgradeMethod::Unset);
}
