/*
 * Keeps the known kinds of chests and answers questions about one: how long it unlocks, what it
 * drops at a tier and which look it has. Definitions arrive as a whole list or singly with an
 * offer. The offers' ones are stored a second time, so that they can be laid over the next list,
 * where they win over an entry of the same kind.
 */
#include "game/meta/chests/records/gacha_definition.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/core/services/season_pass.h"

namespace {

void AddOrReplace(std::vector<GachaDefinition>& definitions, const GachaDefinition& definition) {
    const auto known = std::ranges::find(definitions, definition.gachaBoxType, &GachaDefinition::gachaBoxType);
    // The kind is the key, so adding through here makes no second entry. A known one is
    // overwritten in its place, while a new one may make the vector move its elements and so end
    // pointers into it.
    if (known == definitions.end()) return definitions.push_back(definition);
    *known = definition;
}

}  // namespace

void GachaDefinition::Fields(RecordFields& field) {
    field("gachaBoxType", gachaBoxType)("visualDisplayId", visualDisplayId);
    field("gachaBoxDisplayOverride", gachaBoxDisplayOverride)("unlockDuration", unlockDuration);
    field("maximumAdverts", maximumAdverts)("advertReductionPercent", advertReductionPercent);
    field("advertPlacementType", advertPlacementType)("musicID", musicID);
    field("dropByTier", dropByTier)("dropByLeague", dropByLeague);
    // The clamp has to follow the field calls, as it corrects the value they have just read: 1.5
    // becomes 1 and -0.2 becomes 0.
    advertReductionPercent = std::clamp(advertReductionPercent, 0.0f, 1.0f);
}

std::chrono::seconds GachaDefinition::UnlockDurationTimeSpan() const {
    // This is 3,153,600,000 seconds. The first factor is 64 bits wide because the product doesn't
    // fit in 32.
    constexpr std::int64_t c_longest = std::int64_t{100} * 365 * 24 * 3600;  // no timer can tell a longer one
    return std::chrono::seconds(std::clamp(unlockDuration, std::int64_t{0}, c_longest));
}

const GachaPotentialRewards* GachaDefinition::GetDropsFromCombinedTier(int playerCombinedTier) const {
    const bool isLeague = SeasonPass::Get().IsLeagueTier(playerCombinedTier);
    const std::vector<GachaPotentialRewards>& drops = isLeague ? dropByLeague : dropByTier;
    // Tiers count from 1 and the table from 0: tier 5 reads index 4, and 0 or less is treated as
    // tier 1. A league without a number becomes -1, which the range check below turns into none.
    const int index = isLeague ? SeasonPass::Get().GachaLeagueTier(playerCombinedTier).value_or(-1)
                               : std::max(playerCombinedTier, 1) - 1;
    return index >= 0 && index < std::ssize(drops) ? &drops[static_cast<std::size_t>(index)] : nullptr;
}

const std::string& GachaDefinition::GetVisualDisplayId() const {
    return VisualDisplayIdOf(visualDisplayId, gachaBoxType);
}

GachaDefinitions& GachaDefinitions::Instance() {
    return engine::ProcessState<GachaDefinitions>();
}

const GachaDefinition* GachaDefinitions::GetDefinitionByType(const std::string& gachaType) const {
    const auto found = std::ranges::find(m_definitions, gachaType, &GachaDefinition::gachaBoxType);
    return found != m_definitions.end() ? &*found : nullptr;
}

void GachaDefinitions::OnGachaDefinitionsReceived(std::vector<GachaDefinition> gachaDefinitions) {
    // Must be read before the move on the next line, which takes the list's contents. An empty
    // list sets the flag back to false, even if a full one came before.
    m_hasReceivedAll = !gachaDefinitions.empty();
    m_definitions = std::move(gachaDefinitions);
    for (const GachaDefinition& brought : m_broughtByOffers) AddOrReplace(m_definitions, brought);
}

void GachaDefinitions::AddOrUpdateGachaDefinition(const GachaDefinition& gachaDefinition) {
    // The first copy survives the next list from the server, and the second makes the kind
    // findable at once. HasReceivedAll stays as it was.
    AddOrReplace(m_broughtByOffers, gachaDefinition);
    AddOrReplace(m_definitions, gachaDefinition);
}
