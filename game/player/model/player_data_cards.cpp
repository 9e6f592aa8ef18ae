#include <algorithm>

#include "game/core/services/module_log.h"
#include "game/core/utilities/presentation_random.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_data.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"

namespace {

bool IsDeckIndex(int index) {
    return index >= 0 && index < PlayerData::MaxEquippedDecks;
}

int RandomPlaceIn(const std::vector<std::string>& list) {
    return QM::PresentationRandom().Range(0, static_cast<int>(list.size()));
}

}  // namespace

// --- Decks

const DeckData* PlayerData::LastKnownServerEquippedDeck() const {
    const std::optional<DeckData>& deck = m_lastKnownServerDecks[static_cast<std::size_t>(m_equippedDeckIndex)];
    return deck ? &*deck : nullptr;
}

bool PlayerData::HasReceivedDecks() const {
    return std::ranges::any_of(m_lastKnownServerDecks, &std::optional<DeckData>::has_value);
}

bool PlayerData::SetDeckIndex(int newIndex, bool selectedByPlayerFromUI) {
    if (!IsDeckIndex(newIndex) || newIndex == m_equippedDeckIndex) return false;
    m_equippedDeckIndex = newIndex;
    EquippedDeck().BroadcastDeckChanged(selectedByPlayerFromUI ? DeckData::Source::Client : DeckData::Source::Server);
    if (selectedByPlayerFromUI) SendDeckUpdateRequest(newIndex);
    return true;
}

void PlayerData::SendDeckUpdatesToServerIfRequired() {
    if (!GameServerBackend::IsSignedIn()) return;  // signing in sends what is edited
    for (int index = 0; index < MaxEquippedDecks; ++index) {
        if (GetDeckAtIndex(index).IsDirty()) SendDeckUpdateRequest(index);
    }
}

void PlayerData::SendDeckUpdateRequest(int deckIndex) {
    // A screen may still hold a player who has left: those decks must not become the next one's.
    if (!PlayerManager::IsCurrent(weak_from_this())) return;
    const int request = ++m_deckRequests;
    if (!GameServerBackend::IsSignedIn()) return;  // signing in sends the choice, too
    const auto onAnswer = [request](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        if (asker && GSRequestTracker::IsTimeout(answer))
            return PlayerManager::Instance()->SetShouldRequestDecks(true);  // which sends it again
        if (asker) asker->m_answeredDeckRequest = request;
        const std::optional<ReceivedDecks> received = ScriptDataOf<ReceivedDecks>(answer);
        const bool isLatest = asker && request == asker->m_deckRequests;  // a later one's answer has this edit, too
        if (isLatest && received) asker->UpdateDecks(received->decks, received->selectedDeck);
        if (isLatest && !received) {
            asker->ResetDecksToLastKnownServerState();
            PlayerManager::Instance()->SetShouldRequestDecks(true);  // also which one is equipped
        }
        Messaging::Dispatch(Messages::OnSetDecksRequestComplete, !received);
    };
    GSRequestTracker::Send(Player_SetDeckRequest(deckIndex, m_equippedDeckIndex, GetDeckAtIndex(deckIndex)),
                           ForAsker(onAnswer));
}

// A card's new level makes its deck dirty, too. That is no reason to undo what another device has changed meanwhile.
void PlayerData::SendUnsavedDecksAgain() {
    const bool mayLackChoice = m_answeredDeckRequest != m_deckRequests;
    for (int index = 0; index < MaxEquippedDecks; ++index) {
        const DeckData& deck = GetDeckAtIndex(index);
        const std::optional<DeckData>& saved = m_lastKnownServerDecks[static_cast<std::size_t>(index)];
        const bool isEdited =
            saved && (deck.GeneralUnitId() != saved->GeneralUnitId() || deck.UnitIds() != saved->UnitIds());
        if (isEdited || (mayLackChoice && index == m_equippedDeckIndex)) SendDeckUpdateRequest(index);
    }
}

void PlayerData::UpdateDecks(const std::vector<DeckData>& decks, int selectedDeck) {
    const bool isAnotherEquipped = IsDeckIndex(selectedDeck) && selectedDeck != m_equippedDeckIndex;
    if (isAnotherEquipped) m_equippedDeckIndex = selectedDeck;
    bool anyChanged = false;
    for (const DeckData& received : decks) {
        if (!IsDeckIndex(received.DeckIndex())) continue;
        DeckData& deck = GetDeckAtIndex(received.DeckIndex());
        const bool changed = deck.OnDeckUpdateReceived(received);
        m_lastKnownServerDecks[static_cast<std::size_t>(received.DeckIndex())] = deck.CreateCopy();
        if (changed) deck.BroadcastDeckChanged(DeckData::Source::Server);
        anyChanged |= changed;
    }
    if (isAnotherEquipped) EquippedDeck().BroadcastDeckChanged(DeckData::Source::Server);
    if (anyChanged) Messaging::Dispatch(Messages::OnInventoryChanged);
}

void PlayerData::ResetDecksToLastKnownServerState() {
    for (std::size_t i = 0; i < m_decks.size(); ++i) {
        if (!m_lastKnownServerDecks[i]) continue;
        m_decks[i] = m_lastKnownServerDecks[i]->CreateCopy();
        m_decks[i].BroadcastDeckChanged(DeckData::Source::Server);
    }
    Messaging::Dispatch(Messages::OnInventoryChanged);
}

void PlayerData::DsyncTest_ShuffleEquippedDeck() {
    std::vector<std::string> generals, cards;
    for (std::string& unitId : GetOwnedUnits(nullptr, CardSortMode::Tier)) {
        (UnitCatalogue::Current().Find(unitId)->IsGeneral() ? generals : cards).push_back(std::move(unitId));
    }
    if (generals.empty()) return;
    while (std::ssize(cards) > MaxEquippedUnits) cards.erase(cards.begin() + RandomPlaceIn(cards));
    EquippedDeck().DevSetDeck(*(generals.begin() + RandomPlaceIn(generals)), cards);
}

// --- Cards and chests

PlayerData::InventoryItem PlayerData::GetUnitOrDefault(const std::string& unitId) const {
    return *(m_inventory ? m_inventory->GetUnit(unitId, true) : PlayerInventory().GetUnit(unitId, true));
}

std::vector<std::string> PlayerData::GetOwnedUnits(const DeckData* deckToExclude, CardSortMode cardSortMode) const {
    return m_inventory ? m_inventory->GetOwnedUnits(deckToExclude, cardSortMode) : std::vector<std::string>();
}

std::vector<std::string> PlayerData::GetUnownedUnits(CardSortMode cardSortMode) const {
    return m_inventory ? m_inventory->GetUnownedUnits(cardSortMode) : std::vector<std::string>();
}

PlayerInventory* PlayerData::InventoryToChange(std::string_view what) {
    if (!m_inventory) QM::ModuleLog::Get("PlayerData").Warning(std::string(what) + " came before the inventory");
    return Inventory();
}

void PlayerData::UpdateEntireInventory(const std::optional<PlayerInventory>& inventory) {
    if (!inventory) return;
    m_inventory = inventory;
    ++m_timesInventoryWasTold;
    Messaging::Dispatch(Messages::OnInventoryChanged);
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    Messaging::Dispatch(Messages::OnEntireInventoryChanged);
    Messaging::Dispatch(Messages::OnPeriodicGachaBoxesChanged);
}

void PlayerData::UpdateInventoryItem(const std::optional<InventoryItem>& item) {
    if (!item || !InventoryToChange("A card")) return;
    m_inventory->AddOrReplaceUnit(*item);
    Messaging::Dispatch(Messages::OnInventoryChanged);
    for (DeckData& deck : m_decks) {
        if (!deck.IsMirrored()) deck.RefreshCard(*item);
    }
}

void PlayerData::MarkUnitSeen(const InventoryItem& item) {
    const Player_MarkNewUnitSeenRequest request({item.unitId});
    UpdateInventoryItem(item);
    GSRequestTracker::Send(request);
}

void PlayerData::UpdateInventoryWithMatchWinBoxes(const std::optional<PlayerInventory::MatchWinSlots>& boxes) {
    if (!boxes || !InventoryToChange("Chests")) return;
    m_inventory->matchWinGachaBoxList = *boxes;
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
}

void PlayerData::UpdateInventoryWithMatchWinBox(int index, const std::string& gachaBoxType) {
    if (!InventoryToChange("A chest")) return;
    if (!m_inventory->PutChestIntoSlot(index, gachaBoxType)) {
        return QM::ModuleLog::Get("PlayerData").Warning("There is no chest slot " + std::to_string(index));
    }
    Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
}

void PlayerData::UpdateInventoryWithPeriodicBoxes(const std::optional<std::vector<PeriodicGachaBox>>& boxes,
                                                  std::int64_t lastPeriodicGachaAward) {
    if (!boxes || !InventoryToChange("Free chests")) return;
    m_inventory->periodicGachaBoxList = *boxes;
    m_inventory->lastPeriodicGachaAward = lastPeriodicGachaAward;
    Messaging::Dispatch(Messages::OnPeriodicGachaBoxesChanged);
}
