/*
 * Builds, edits and compares decks, and tells listeners when the client changes one. Copies of a
 * deck share their entries, so an edit puts a new entry in place of the old one. Client edits set
 * the dirty flag and can send OnDeckChanged at once; cards from the server replace the present
 * ones, and the result tells the caller whether they differ. Owned levels come from DeckOwner, and
 * what a card is comes from UnitCatalogue.
 */
#include "game/player/catalogue/deck_data.h"

#include <algorithm>

#include "game/core/services/module_log.h"
#include "game/core/text/text_format.h"
#include "game/core/utilities/presentation_random.h"
#include "game/player/catalogue/unit_catalogue.h"

namespace {

constexpr std::string_view c_deckMatchCheckMissingUnit = "Other deck is missing a unit: {0}\n";
constexpr std::string_view c_deckMatchCheckWrongLevels =
    "Decks share a unit but with different levels! Unit: {0}, This Level: {1}, Their Level: {2}\n";
constexpr std::string_view c_deckMatchCheckExtraUnit = "Other deck has an extra unit: {0}\n";

UnitStatsInfoPtr DeckEntry(const std::string& unitId, int level) {
    return std::make_shared<UnitStatsInfo>(UnitStatsInfo{unitId, level});
}

// Compares what the entries hold, not their addresses, and allows for an absent general: two nulls
// are equal, a null and an entry are not.
bool IsSameEntry(const UnitStatsInfoPtr& a, const UnitStatsInfoPtr& b) {
    return a && b ? *a == *b : a == b;
}

// The list must not be empty, and Range has to leave out its upper bound, since begin() + size()
// is no element. Taking the drawn id off the list keeps a random deck free of repeats.
std::string DrawAndRemove(std::vector<std::string>& candidates) {
    const auto drawn = candidates.begin() + QM::PresentationRandom().Range(0, static_cast<int>(candidates.size()));
    // The text is moved out first, because erase makes the iterator invalid.
    std::string unitId = std::move(*drawn);
    candidates.erase(drawn);
    return unitId;
}

QM::DataValue DescribeEntry(const std::string& unitId, int level) {
    const auto entry = std::make_shared<QM::QMDataObject>("unitId", unitId);
    entry->SetValue("level", level);
    return entry;
}

}  // namespace

DeckData::DeckData(const std::string& generalUnitId, const std::vector<std::string>& unitIds)
    : m_general(DeckEntry(generalUnitId, 1)) {
    for (const std::string& unitId : unitIds) {
        // Looks at the general as well as at the units added so far: general "a" with units "a",
        // "b", "b" leaves just one "b".
        if (!IsCardEquipped(unitId)) m_units.push_back(DeckEntry(unitId, 1));
    }
}

DeckData::DeckData(QM::QMDataObject& deck) {
    ReadCards(deck, 0);
}

DeckData::DeckData(UnitStatsInfoPtr general, std::vector<UnitStatsInfoPtr> units, int index, bool isMirrored)
    : m_general(std::move(general)), m_units(std::move(units)), m_index(index), m_isMirrored(isMirrored) {}

// Sorts the catalogue's units that have an in-game bundle into generals and playable cards, then
// draws one general and up to c_maxUnits cards. With three playable cards, the deck gets three
// units.
DeckData DeckData::ConstructRandomDeck(const std::string& forcedGeneralId) {
    std::vector<std::string> generals, cards;
    for (const UnitDefinition& unit : UnitCatalogue::Current().Definitions()) {
        if (!UnitBundles::Get().HasInGameBundle(unit.UnitId())) continue;
        if (unit.IsGeneral()) {
            generals.push_back(unit.UnitId());
        } else if (unit.PlayerSpawnableDef()) {
            cards.push_back(unit.UnitId());
        }
    }
    // A forced id replaces all the candidates, so the draw below has only this one to pick.
    if (!forcedGeneralId.empty()) generals = {forcedGeneralId};
    DeckData deck;
    if (!generals.empty()) deck.m_general = DeckEntry(DrawAndRemove(generals), 1);
    while (!cards.empty() && std::ssize(deck.m_units) < c_maxUnits) {
        deck.m_units.push_back(DeckEntry(DrawAndRemove(cards), 1));
    }
    return deck;
}

// Appends to m_units, so it has to run on a deck that has no units yet, as both callers ensure. An
// absent "general" leaves m_general as it was.
void DeckData::ReadCards(QM::QMDataObject& deck, int absentLevel) {
    const auto read = [absentLevel](const QM::QMDataObject& unit) {
        return DeckEntry(unit.GetString("unitId", ""), unit.GetInt("unitLevel", absentLevel));
    };
    if (const QM::QMDataObjectPtr general = deck.GetQMDataObject("general")) m_general = read(*general);
    const auto units = deck.GetQMDataObjectList("units");
    if (!units) return;
    for (const QM::QMDataObjectPtr& unit : *units) m_units.push_back(read(*unit));
}

// --- Queries

bool DeckData::HasGeneral() const {
    return m_general && UnitCatalogue::Current().Find(m_general->unitId);
}

std::vector<std::string> DeckData::UnitIds() const {
    std::vector<std::string> ids;
    for (const UnitStatsInfoPtr& unit : m_units) ids.push_back(unit->unitId);
    return ids;
}

int DeckData::GetIndexOfUnit(const std::string& unitId) const {
    // The projection reads unitId through each pointer, so m_units must hold no null.
    const auto found = std::ranges::find(m_units, unitId, &UnitStatsInfo::unitId);
    return found == m_units.end() ? -1 : static_cast<int>(found - m_units.begin());
}

UnitStatsInfoPtr DeckData::GetStatsForUnit(const std::string& unitId) const {
    if (IsGeneralEquipped(unitId)) return m_general;
    const int index = GetIndexOfUnit(unitId);
    return index < 0 ? nullptr : m_units[static_cast<std::size_t>(index)];
}

// --- Edits

void DeckData::SetGeneral(const std::string& unitId, int level, bool broadcastChangeImmediately) {
    UnitStatsInfoPtr general = DeckEntry(unitId, level);
    // Setting the same general at the same level neither marks the deck dirty nor sends a message.
    if (IsSameEntry(m_general, general)) return;
    m_general = std::move(general);
    m_isDirty = true;
    if (broadcastChangeImmediately) BroadcastDeckChanged(Source::Client);
}

bool DeckData::AddUnit(const std::string& unitId, int level, int insertionIndex, bool broadcastChangeImmediately) {
    if (IsUnitEquipped(unitId) || std::ssize(m_units) >= c_maxUnits) return false;
    // With five units, -1 and 6 append, 5 also lands at the end, and 2 goes before the third unit.
    const bool appends = insertionIndex < 0 || insertionIndex > std::ssize(m_units);
    m_units.insert(appends ? m_units.end() : m_units.begin() + insertionIndex, DeckEntry(unitId, level));
    m_isDirty = true;
    if (broadcastChangeImmediately) BroadcastDeckChanged(Source::Client);
    return true;
}

int DeckData::RemoveUnit(const std::string& unitId) {
    const int index = GetIndexOfUnit(unitId);
    if (index < 0) return -1;
    m_units.erase(m_units.begin() + index);
    m_isDirty = true;
    return index;
}

bool DeckData::ReplaceCard(const std::string& deckUnitId, const std::string& inventoryUnitId,
                           bool broadcastChangeImmediately) {
    const UnitDefinition* const leaving = UnitCatalogue::Current().Find(deckUnitId);
    const UnitDefinition* const coming = UnitCatalogue::Current().Find(inventoryUnitId);
    if (!coming || !coming->PlayerSpawnableDef()) return false;
    // A general can only be exchanged for a general, and a unit for a unit. If the catalogue
    // doesn't know the leaving card, there is nothing to compare and this test is passed over.
    if (leaving && leaving->IsGeneral() != coming->IsGeneral()) return false;
    // The same id on both sides is let through: its entry is then made anew with the owned level.
    if (inventoryUnitId != deckUnitId && IsUnitEquipped(inventoryUnitId)) return false;

    const int level = DeckOwner::Get().OwnedLevel(inventoryUnitId);
    if (coming->IsGeneral()) {
        SetGeneral(coming->UnitId(), level);
    } else {
        // RemoveUnit is an argument, so it runs before AddUnit does. A deck of seven thus has six
        // units when AddUnit looks for room, and a card taken from index 3 is followed by the new
        // one at index 3. An id that wasn't among the units gives -1, which appends.
        AddUnit(coming->UnitId(), level, RemoveUnit(deckUnitId), broadcastChangeImmediately);
    }
    return true;
}

bool DeckData::RefreshCard(const CardAtLevel& inventoryItem) {
    const bool isInDeck = IsCardEquipped(inventoryItem.unitId);
    if (IsGeneralEquipped(inventoryItem.unitId)) {
        SetGeneral(inventoryItem.unitId, inventoryItem.level);
    } else if (isInDeck) {
        // In its place: a deck that the server sent too long would not take it back.
        m_units[static_cast<std::size_t>(GetIndexOfUnit(inventoryItem.unitId))] =
            DeckEntry(inventoryItem.unitId, inventoryItem.level);
        m_isDirty = true;
        BroadcastDeckChanged(Source::Client);
    }
    // Comes after the edits above, which set the flag: a mirrored deck doesn't stay marked as
    // edited.
    if (m_isMirrored) m_isDirty = false;
    return isInDeck;
}

// Listeners get a pointer to this very deck, not a copy, so it is good only as long as the deck
// lives.
void DeckData::BroadcastDeckChanged(Source source) const {
    Messaging::Dispatch(Messages::OnDeckChanged, this, source);
}

// --- The server's word

bool DeckData::TakeCards(const DeckData& other) {
    // The order counts: the same units in other places are a change.
    if (IsSameEntry(m_general, other.m_general) && std::ranges::equal(m_units, other.m_units, IsSameEntry)) {
        return false;
    }
    m_general = other.m_general;
    m_units = other.m_units;
    return true;
}

// The dirty flag is cleared even when the cards are equal, since the server has then confirmed
// them. No message is sent from here.
bool DeckData::OnDeckUpdateReceived(const DeckData& newDeckData) {
    m_index = newDeckData.m_index;
    m_isMirrored = newDeckData.m_isMirrored;
    m_isDirty = false;
    return TakeCards(newDeckData);
}

// Reads into a separate deck, so that the present cards are still there to compare with. The index
// and both flags stay as they are.
bool DeckData::OnDeckUpdateReceived(QM::QMDataObject& deck) {
    DeckData received;
    received.ReadCards(deck, 1);
    return TakeCards(received);
}

// --- For developers

void DeckData::DevClear() {
    m_general = nullptr;
    m_units.clear();
    m_isDirty = true;
    BroadcastDeckChanged(Source::Client);
}

void DeckData::DevSetDeck(const std::string& generalId, const std::vector<std::string>& unitIds) {
    DeckOwner& owner = DeckOwner::Get();
    m_units.clear();
    // This and the AddUnit calls pass false, so that listeners hear of the change once, when the
    // deck is complete.
    SetGeneral(generalId, owner.OwnedLevel(generalId), false);
    for (const std::string& unitId : unitIds) AddUnit(unitId, owner.OwnedLevel(unitId), -1, false);
    // Still needed after the edits: with the same general and an empty list, only the clearing
    // above has changed the deck, and that sets no flag.
    m_isDirty = true;
    BroadcastDeckChanged(Source::Client);
    owner.SendDirtyDecks();
}

// The first pass finds units that the other deck lacks and levels that differ, the second finds
// units that only the other deck has. Units a:1, b:2 against a:1, b:3, c:1 give two lines, one for
// b and one for c. The order of the units plays no part.
bool DeckData::MatchesOtherDeck(const DeckData& otherDeck, bool logError) const {
    std::string differences;
    for (const UnitStatsInfoPtr& unit : m_units) {
        if (!otherDeck.IsUnitEquipped(unit->unitId)) {
            differences += QM::Format(c_deckMatchCheckMissingUnit, unit->unitId);
        } else if (const int theirs = otherDeck.GetStatsForUnit(unit->unitId)->unitLevel; theirs != unit->unitLevel) {
            differences += QM::Format(c_deckMatchCheckWrongLevels, unit->unitId, unit->unitLevel, theirs);
        }
    }
    for (const UnitStatsInfoPtr& unit : otherDeck.m_units) {
        if (!IsUnitEquipped(unit->unitId)) differences += QM::Format(c_deckMatchCheckExtraUnit, unit->unitId);
    }
    if (logError && !differences.empty()) QM::ModuleLog::Get("DeckData").Error("Deck Match Check:\n" + differences);
    return differences.empty();
}

std::string DeckData::ToString() const {
    std::string text = "General: " + (m_general ? m_general->unitId : "NONE") + "\nUnits:";
    for (const UnitStatsInfoPtr& unit : m_units) text += "\t" + unit->unitId + "\n";
    return text;
}

QM::QMDataObjectPtr DeckData::ToQMDataObject() const {
    const auto units = std::make_shared<QM::DataList>();
    for (const UnitStatsInfoPtr& unit : m_units) units->push_back(DescribeEntry(unit->unitId, unit->unitLevel));
    // A deck without a general still writes one, with the id "NONE" and level 0.
    const auto deck = std::make_shared<QM::QMDataObject>(
        "general", m_general ? DescribeEntry(m_general->unitId, m_general->unitLevel) : DescribeEntry("NONE", 0));
    deck->SetValue("units", units);
    return deck;
}
