#include "game/meta/chests/ui/summary/comet_summary_panel.h"

#include "engine/types/fields.h"
#include "game/player/catalogue/card_catalogue.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/widgets/currency/currency_assets.h"

void CometSummaryPanel::Describe(engine::TypeBuilder<CometSummaryPanel>& type) {
    type.Class<engine::Component>("CometSummaryPanel");
    ENGINE_FIELDS(m_rewards);
}

void CometSummaryPanel::InitSummary(const CometScreenPayload* payload, UICostPtr& displayedCost,
                                    std::string& displayedOfferId) {
    displayedCost = nullptr;
    displayedOfferId.clear();
    if (!payload || !m_rewards) return;
    std::string rewards;
    for (const auto& [currency, amount] : payload->GachaDetails.GachaAwarded.currencies)
        rewards += CurrencyAssets::GetInlineSprite(currency) + " +" + std::to_string(amount) + "\n";
    for (const UnitAward& cards : payload->GachaDetails.GachaAwarded.units) {
        const UnitDefinition* const unit = CardCatalogue::Get().FindDefinition(cards.unitId);
        if (unit) rewards += unit->UnitName() + " +" + std::to_string(cards.count) + "\n";
    }
    m_rewards->SetText(rewards);
}

void CometSummaryPanel::CleanupSummary() {}
