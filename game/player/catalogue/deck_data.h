#pragma once

#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/installed.h"
#include "game/player/catalogue/unit_stats_info.h"

// A deck: one general and the units to play, each with its level. Entries are replaced and never changed, so an edit
// doesn't reach a match that has a copy.
class DeckData {
public:
    enum class Source { Client, Server };
    static constexpr int c_maxUnits = 7;  // besides the general

    DeckData() = default;
    DeckData(const std::string& generalUnitId, const std::vector<std::string>& unitIds);  // all of level 1, each once
    explicit DeckData(QM::QMDataObject& deck);  // "general" and the list "units"; an absent level is 0
    DeckData(UnitStatsInfoPtr general, std::vector<UnitStatsInfoPtr> units, int index, bool isMirrored);
    // Short when the catalogue has too few cards.
    static DeckData ConstructRandomDeck(const std::string& forcedGeneralId = {});
    DeckData CreateCopy() const { return {m_general, m_units, m_index, m_isMirrored}; }  // a clean one

    std::string GeneralUnitId() const { return m_general ? m_general->unitId : std::string(); }
    bool HasGeneral() const;  // one that the catalogue knows
    const std::vector<UnitStatsInfoPtr>& Units() const { return m_units; }
    std::vector<std::string> UnitIds() const;  // in deck order
    bool IsCardEquipped(const std::string& unitId) const { return IsGeneralEquipped(unitId) || IsUnitEquipped(unitId); }
    bool IsUnitEquipped(const std::string& unitId) const { return GetIndexOfUnit(unitId) >= 0; }
    bool IsGeneralEquipped(const std::string& unitId) const { return m_general && m_general->unitId == unitId; }
    int GetIndexOfUnit(const std::string& unitId) const;                // -1 when it is none of the units
    UnitStatsInfoPtr GetStatsForUnit(const std::string& unitId) const;  // none when it is not in the deck
    bool IsFull() const { return m_general && std::ssize(m_units) >= c_maxUnits; }
    int DeckIndex() const { return m_index; }
    bool IsDirty() const { return m_isDirty; }  // edited since the server confirmed it
    bool IsMirrored() const { return m_isMirrored; }

    // --- Edits
    void SetGeneral(const std::string& unitId, int level, bool broadcastChangeImmediately = true);
    // At the end for an index below 0. False when the deck has it, or is full.
    bool AddUnit(const std::string& unitId, int level, int insertionIndex = -1, bool broadcastChangeImmediately = true);
    int RemoveUnit(const std::string& unitId);  // where it was, or -1; tells nobody
    bool ReplaceCard(const std::string& deckUnitId, const std::string& inventoryUnitId,
                     bool broadcastChangeImmediately = true);
    bool RefreshCard(const CardAtLevel& inventoryItem);  // false when it is not in the deck
    void BroadcastDeckChanged(Source source) const;

    // --- The server's word. True when a card, its level or its place changed.
    bool OnDeckUpdateReceived(const DeckData& newDeckData);
    bool OnDeckUpdateReceived(QM::QMDataObject& deck);  // the cards only; an absent level is 1

    // --- For developers
    void DevClear();
    void DevSetDeck(const std::string& generalId, const std::vector<std::string>& unitIds);
    bool MatchesOtherDeck(const DeckData& otherDeck, bool logError) const;  // in units and levels
    std::string ToString() const;
    QM::QMDataObjectPtr ToQMDataObject() const;

private:
    void ReadCards(QM::QMDataObject& deck, int absentLevel);
    bool TakeCards(const DeckData& other);

    UnitStatsInfoPtr m_general;
    std::vector<UnitStatsInfoPtr> m_units;
    int m_index = 0;
    bool m_isMirrored = false;
    bool m_isDirty = false;
};

namespace Messages {
inline constexpr QM::Message<const DeckData*, DeckData::Source> OnDeckChanged{"OnDeckChanged"};
}

// The player whose cards go into decks.
class DeckOwner : public QM::Installed<DeckOwner> {
public:
    virtual ~DeckOwner() = default;

    virtual int OwnedLevel(const std::string& /*unitId*/) const { return 1; }  // 1 for a card that isn't owned
    virtual void SendDirtyDecks() {}
};
