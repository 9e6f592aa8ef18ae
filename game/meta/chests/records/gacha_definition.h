#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "game/meta/chests/records/chest_contents.h"

// One kind of chest, as the server describes it.
struct GachaDefinition {
    void Fields(RecordFields& field);

    std::chrono::seconds UnlockDurationTimeSpan() const;  // never below 0
    // None for an unknown league, and for a tier outside the tables. It lasts as long as this definition.
    const GachaPotentialRewards* GetDropsFromCombinedTier(int playerCombinedTier) const;
    const std::string& GetVisualDisplayId() const;

    std::string gachaBoxType;
    std::string gachaBoxDisplayOverride;  // a second look to search for
    std::int64_t unlockDuration = 0;      // seconds
    int maximumAdverts = 0;               // that may shorten one chest's unlocking
    float advertReductionPercent = 0;     // of the whole duration for each, from 0 to 1
    std::string advertPlacementType;
    std::string musicID;
    std::vector<GachaPotentialRewards> dropByTier;    // the first is tier 1
    std::vector<GachaPotentialRewards> dropByLeague;  // by the league's `gachaLeagueTier`

private:
    std::string visualDisplayId;
};

// A chest's look by name: the first id, unless it says nothing.
inline const std::string& VisualDisplayIdOf(const std::string& visualDisplayId, const std::string& gachaBoxType) {
    return visualDisplayId.empty() || visualDisplayId == "undefined" ? gachaBoxType : visualDisplayId;
}

// All kinds of chests. Whoever stands above the claims asks GachaManager for them.
class GachaDefinitions {
public:
    static GachaDefinitions& Instance();

    const std::vector<GachaDefinition>& All() const { return m_definitions; }
    bool HasValidDefinitions() const { return !m_definitions.empty(); }
    bool HasReceivedAll() const { return m_hasReceivedAll; }  // not only what offers brought
    // None for an unknown kind. It lasts until the definitions change.
    const GachaDefinition* GetDefinitionByType(const std::string& gachaType) const;

    void OnGachaDefinitionsReceived(std::vector<GachaDefinition> gachaDefinitions);
    void AddOrUpdateGachaDefinition(const GachaDefinition& gachaDefinition);  // an offer's own: it outlives a new list

private:
    std::vector<GachaDefinition> m_definitions;
    std::vector<GachaDefinition> m_broughtByOffers;
    bool m_hasReceivedAll = false;
};
