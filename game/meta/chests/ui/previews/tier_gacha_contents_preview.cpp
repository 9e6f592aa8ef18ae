/*
 * Looks up what a kind of chest holds at a tier and passes it to the preview, along with the name
 * of the tier. SetType has to come before Refresh, which searches by the stored kind.
 */
#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"

#include "game/core/text/text.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/ui/text/label_format.h"

std::string NameOfChestTier(int tier) {
    const TieredArenaDefinition* const arena = ArenaOfTier(tier);
    if (!arena) return {};
    // The ladder is asked about a league only if it has tiers at all.
    const bool isLeague = CurrentLadder().NumTiers() > 0 && CurrentLadder().IsLeagueTier(tier);
    return isLeague ? arena->Subtitle() : FormatLabel(QM::Text::Get("STR_REALM_NUMBER"), arena->TierNumber());
}

void TierGachaContentsPreview::Describe(engine::TypeBuilder<TierGachaContentsPreview>& type) {
    type.Class<engine::Component>("TierGachaContentsPreview");
    ENGINE_FIELDS(m_gachaPreview, m_cometView, m_tierLabel);
}

void TierGachaContentsPreview::SetType(const std::string& gachaType) {
    // Stored even if no definition is found; Refresh then leaves the contents shown before as they
    // are.
    m_gachaType = gachaType;
    if (m_cometView && GachaManager::GetDefinitionByType(gachaType)) m_cometView->SetBoxType(gachaType);
}

void TierGachaContentsPreview::Refresh(int tier) {
    const GachaDefinition* const definition = GachaManager::GetDefinitionByType(m_gachaType);
    const GachaPotentialRewards* const drops = definition ? definition->GetDropsFromCombinedTier(tier) : nullptr;
    // Checked before anything is set, so label and contents change together or not at all.
    if (!drops || definition->dropByTier.empty()) return;
    if (m_tierLabel) m_tierLabel->SetText(NameOfChestTier(tier));
    m_gachaPreview->Populate(*drops);
}
