/*
 * Holds the current player and routes what the backend tells into that object. Account details and
 * a due retry raise a flag that OnUpdate turns into a request for decks once the account, the
 * inventory and the connection allow it. A logout, or the reload that ends an account swap, puts a
 * new PlayerData in place of the old one, so answers to earlier requests must be matched to the
 * player who asked.
 */
#include "game/player/model/player_manager.h"

#include <utility>

#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_requests.h"
#include "game/social/presence/social_messages.h"

void PlayerManager::Describe(engine::TypeBuilder<PlayerManager>& type) {
    type.Class<QM::Singleton<PlayerManager>>("PlayerManager");
}

bool PlayerManager::IsCurrent(const std::weak_ptr<::PlayerData>& player) {
    // An expired pointer locks to null, which differs from m_playerData, so a player who is gone
    // is not current. The instance is tested first because answers can arrive when the manager no
    // longer exists.
    return IsInstanceValid() && player.lock() == Instance()->m_playerData;
}

void PlayerManager::OnCreated() {
    OnAwake(this);
    if (!LocalProfile::IsHandedIn()) LocalProfile::Set(&m_profile);  // a match without a backend brings its own
    DeckOwner::Set(this);
    Messaging::AddListener(Messages::OnBackEndAccountDetailsUpdated, this, &PlayerManager::OnAccountDetailsUpdated);
    Messaging::AddListener(Messages::OnReceivedGameServerProperties, this, &PlayerManager::OnReceivedProperties);
    Messaging::AddListener(Messages::OnBackEndStateChange, this, &PlayerManager::OnBackEndStateChange);
    Messaging::AddListener(Messages::OnLogout, this, &PlayerManager::BeginNewPlayer);
    Messaging::AddListener(Messages::OnAccountSwapped, this, &PlayerManager::OnAccountSwapped);
    Messaging::AddListener(Messages::OnReloadGame, this, &PlayerManager::OnReloadGame);
    Messaging::AddListener(Messages::OnPlayerGuildStateChanged, this, &PlayerManager::OnPlayerGuildStateChanged);
    Messaging::AddListener(Messages::OnGuildProfileUpdate, this, &PlayerManager::OnGuildProfileUpdate);
    ServerMessageProvider::AddServerMessageListener({this, &PlayerManager::OnServerMessage});
    // Applies settings that are there already; the listener above hears only of those that come
    // later.
    OnReceivedProperties();
}

void PlayerManager::OnDestroyed() {
    // Withdraws the profile only if it is this object's own, which would dangle otherwise. One
    // that was handed in by somebody else stays in place.
    if (&LocalProfile::Get() == &m_profile) LocalProfile::Set(nullptr);
    if (&DeckOwner::Get() == this) DeckOwner::Set(nullptr);
    Singleton::OnDestroyed();
}

void PlayerManager::SetLocalDisplayName(const std::string& name) {
    // The name changes locally first, so that listeners show it without waiting for the backend.
    m_playerData->SetDisplayName(name);
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    GameServerBackend::Instance()->SetDisplayName(name);
    GameServerBackend::Instance()->RefreshPlayerDetails();
}

// --- What the backend tells

void PlayerManager::OnAccountDetailsUpdated(const QM::QMDataObjectPtr& details) {
    m_playerData->OnPlayerDataUpdateRecieved(details);
    m_shouldRequestDecks = true;
}

// What was pushed while the line was gone, as cards from the guild, has reached nobody.
void PlayerManager::OnBackEndStateChange(BackEndState state) {
    // During a swap m_playerData still belongs to the account being left, until OnReloadGame
    // replaces it, so nothing is fetched for it.
    if (state == BackEndState::Authenticated && !m_accountSwapInProgress && m_playerData->HasReceivedInventory())
        PlayerInventoryProvider::FetchAgain();
}

void PlayerManager::OnServerMessage(const services::ScriptMessage& message) {
    // This copy keeps the player alive to the end of the method, even if a listener called on the
    // way makes BeginNewPlayer replace m_playerData.
    const PlayerDataPtr player = m_playerData;
    if (const auto profile = TryReadRecord<QM::QMDataObjectPtr>(message.Data()["playerData"]); profile && *profile) {
        player->OnPlayerDataUpdateRecieved(*profile);
        player->SetHasLoadedFullPlayerData(true);
    }
    // Profile and level-up are looked for in every message, whatever its code; only the inventory
    // update below depends on the code.
    player->OnPlayerLevelUpReceived(message.Data()["playerLevelUp"]);
    if (message.ExtCode() != "specificInventoryUnitUpdate") return;
    const auto update = TryReadRecord<SpecificInventoryUnitUpdateMessage>(message.body);
    if (update && update->data) player->UpdateInventoryItem(update->data->inventoryItem);
}

void PlayerManager::OnReceivedProperties() {
    if (const UnitUpgradeSettings* settings = PropertyProvider::UnitUpgradeSettings()) settings->MakeCurrent();
}

void PlayerManager::OnGuildProfileUpdate(const std::string& guildId) {
    if (guildId == m_playerData->GuildId()) m_playerData->OnPlayerGuildStateChanged();
}

void PlayerManager::OnReloadGame() {
    m_playerData->LastMatchRewards = nullptr;  // home has shown them
    // Clearing the flag here lets deck requests resume. A reload without a swap before it keeps
    // the player.
    if (std::exchange(m_accountSwapInProgress, false)) BeginNewPlayer();
}

void PlayerManager::BeginNewPlayer() {
    // A new object rather than a reset one: weak pointers kept by requests under way then no
    // longer match in IsCurrent. The decks are not requested here; that waits for the account
    // details and, through the flag below, for the inventory.
    m_playerData = std::make_shared<::PlayerData>();
    m_inventoryInvalidated = true;
    m_decksRetry.Reset();
}

// --- Decks

void PlayerManager::OnUpdate() {
    // A due retry is taken before the checks below and turned into the flag, which stays raised
    // until a request is really sent. Otherwise a retry that came due during a swap would be lost.
    if (m_decksRetry.TakeIfDue()) m_shouldRequestDecks = true;
    if (!m_shouldRequestDecks || m_accountSwapInProgress) return;
    if (m_inventoryInvalidated && !m_playerData->HasReceivedInventory()) return;
    if (ClientCompatibilityProvider::IsAuthenticatedAndCompatible()) RequestDecks();
}

// The server may not have heard of what was changed, and its own decks would undo that.
void PlayerManager::RequestDecks() {
    m_shouldRequestDecks = m_inventoryInvalidated = false;
    m_playerData->SendUnsavedDecksAgain();
    // The count is taken after the unsaved decks were sent, so it includes them. If it was 4 and
    // the player edits a deck before the answer comes, it is 5 by then; the answer may lack that
    // edit, and OnDecksAnswered gets null instead of the asker.
    const auto onAnswer = [self = engine::Ref(this), edits = m_playerData->DeckRequests()](
                              const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        const bool knowsAllEdits = asker && asker->DeckRequests() == edits;
        if (self) self->OnDecksAnswered(knowsAllEdits ? asker : nullptr, answer);
    };
    GSRequestTracker::Send(Player_GetDecksRequest(), ForAsker(onAnswer));
}

void PlayerManager::OnDecksAnswered(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    if (!asker) {
        // The answer is dropped, as the player was replaced or has edited since. The next OnUpdate
        // may ask again at once, without the delay of a failure.
        m_shouldRequestDecks = true;
    } else {
        const std::optional<ReceivedDecks> received = ScriptDataOf<ReceivedDecks>(answer);
        if (received) m_playerData->UpdateDecks(received->decks, received->selectedDeck);
        // An answer that could be read still counts as a failure if the player has no decks after
        // it, and the timer then brings the next attempt.
        received && m_playerData->HasReceivedDecks() ? m_decksRetry.Reset() : m_decksRetry.OnFailure();
    }
    Messaging::Dispatch(Messages::OnGetDecksRequestComplete);
}

const DeckData* PlayerManager::Profile::EquippedDeck() const {
    const DeckData& deck = Player().EquippedDeck();
    // Null means that the decks are not known yet. Once they have been received, a deck without a
    // general is returned as it is.
    return deck.GeneralUnitId().empty() && !Player().HasReceivedDecks() ? nullptr : &deck;
}

const DeckData* PlayerManager::Profile::DeckAtIndex(int index) const {
    const DeckData& deck = Player().GetDeckAtIndex(index);
    return deck.GeneralUnitId().empty() && !Player().HasReceivedDecks() ? nullptr : &deck;
}

void PlayerManager::Profile::MarkAllCardsInDeckAsSeen() {
    if (PlayerInventory* inventory = Player().Inventory()) inventory->MarkAllCardsInDeckAsSeen(Player().EquippedDeck());
}

// --- For developers

void PlayerManager::DEV_AwardXP(int xp) {
    const auto onAnswer = [](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        if (answer.HasErrors() || !asker) return;
        const auto levelUp = TryReadRecord<std::shared_ptr<LevelUpInfo>>(answer.ScriptData()["playerLevelUp"]);
        // The level-up is queued for the player who asked, and dropped if that one is no longer
        // there.
        if (levelUp && *levelUp) DialogDefinition_UpgradeUnit::EnqueueLevelUp(*levelUp, *asker);
    };
    GSRequestTracker::Send(Dev_AwardXPRequest(xp), ForAsker(onAnswer));
}

void PlayerManager::DEV_AwardRankPoints(int rankPoints) {
    GSRequestTracker::Send(Dev_AwardRankPointsRequest(rankPoints), [](const services::BackendAnswer& answer) {
        if (!answer.HasErrors()) Messaging::Dispatch(Messages::OnPlayerTierChangeInFrontEnd, Player().ActualTier());
    });
}
