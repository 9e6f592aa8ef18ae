#include "game/frontend/cards/mini_cards.h"

#include "game/camera/components/meshes/card_uvs.h"
#include "game/frontend/cards/parts.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/unit_meta_data_index.h"

void MicroFrontEndCardView::Describe(engine::TypeBuilder<MicroFrontEndCardView>& type) {
    type.Class<engine::Component>("MicroFrontEndCardView");
    ENGINE_FIELDS(m_cardArt, m_cardFrame, m_heroExtras, m_generalExtras, m_placeholder, m_frameMaterials,
                  m_generalFrameMaterial, m_unitId);
}

void MicroFrontEndCardView::Refresh(const std::string& unitId) {
    m_unitId = unitId;
    if (unitId.empty()) return sceneObject().SetActive(false);

    UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
    UnitMetaDataIndex::UnitMetaData* const art = index ? index->GetUnitMetaData(unitId) : nullptr;
    const UnitDefinition* const unit = art ? GameConfigurationProvider::GetUnitDefinition(unitId) : nullptr;
    const bool isGeneral = unit && unit->IsGeneral(), isHero = unit && unit->IsHero();
    const auto rarity = static_cast<std::size_t>(unit ? unit->Rarity() : 0);

    m_cardArt->SetSprite(unit ? art->GetMiniCardSprite() : m_placeholder.Get());
    m_cardFrame->SetMaterial(isGeneral ? m_generalFrameMaterial
                                       : m_frameMaterials.at(rarity < m_frameMaterials.size() ? rarity : 0));
    if (auto* const ring = m_cardFrame->GetComponent<GenerateCardRingUVs>())
        ring->SetVerticalOffset(isHero ? c_cardRingOfsNormal : c_cardRingOfsHidden);
    ShowCardPart(m_generalExtras, isGeneral);
    ShowCardPart(m_heroExtras, isHero);
    sceneObject().SetActive(true);
}

void MicroFrontEndCardView::OnEnabled() {
    if (!m_unitId.empty() && !m_cardArt->GetSprite()) Refresh(m_unitId);
}

void MiniDeckDisplay::Describe(engine::TypeBuilder<MiniDeckDisplay>& type) {
    type.Class<engine::Component>("MiniDeckDisplay");
    ENGINE_FIELDS(m_generalCard, m_otherCards);
}

void MiniDeckDisplay::Refresh(const DeckData& deck) {
    SetCardArt(m_generalCard.Get(), deck.GeneralUnitId());
    const std::vector<std::string> unitIds = deck.UnitIds();
    for (std::size_t slot = 0; slot < m_otherCards.size(); ++slot)
        SetCardArt(m_otherCards[slot].Get(), slot < unitIds.size() ? unitIds[slot] : std::string());
}

void MiniDeckDisplay::SetCardArt(MicroFrontEndCardView* card, const std::string& unitId) {
    if (card) card->Refresh(unitId);
}
