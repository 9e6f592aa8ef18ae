#include "game/meta/chests/ui/opening/gacha_sequence_unit_view.h"

#include <algorithm>
#include <cmath>

#include "engine/device/device.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_manager.h"
#include "game/ui/cameras/placement.h"
#include "game/widgets/parts.h"

void GachaSequenceUnitView::Describe(engine::TypeBuilder<GachaSequenceUnitView>& type) {
    type.Class<GachaTapSequenceStage>("GachaSequenceUnitView");
    ENGINE_FIELDS(m_generalContent, m_heroContent, m_otherContent, m_cardViewTemplate, m_cardViewRoot, m_cardViewScale,
                  m_rarityRecolor);
    type.Member("Name", &GachaSequenceUnitView::m_name);
    type.Member("Summary", &GachaSequenceUnitView::m_summary);
    type.Member("RarityString", &GachaSequenceUnitView::m_rarityString);
    type.Member("NewUnitDescription", &GachaSequenceUnitView::m_newUnitDescription);
    type.Member("Level", &GachaSequenceUnitView::m_level);
    type.Member("LevelProgressRatio", &GachaSequenceUnitView::m_levelProgressRatio);
    type.Member("LevelProgressText", &GachaSequenceUnitView::m_levelProgressText);
    type.Member("CardSprite", &GachaSequenceUnitView::m_cardSprite);
}

std::string GachaSequenceUnitView::GetUnitTypeName(UnitDefinition::UnitType type) {
    using enum UnitDefinition::UnitType;
    switch (type) {
        case General:
            return QM::Text::Get("STR_UNIT_TYPE_GENERAL");
        case Hero:
            return QM::Text::Get("STR_UNIT_TYPE_HERO");
        case Summon:
            return QM::Text::Get("STR_UNIT_TYPE_SUMMON");
        case Group:
            return QM::Text::Get("STR_UNIT_TYPE_GROUP");
        case Spell:
            return QM::Text::Get("STR_UNIT_TYPE_SPELL");
        default:
            return {};
    }
}

void GachaSequenceUnitView::UpdateBindings(const std::string& unitId, int numCardsGained) {
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId);
    if (!unit) return;
    const std::string typeName = GetUnitTypeName(unit->Type());
    m_name = unit->UnitName();
    m_summary = QM::Text::GetFormatted("STR_COMET_UNIT_SUMMARY", unit->LocalizedAllianceName(), typeName);
    m_rarityString = unit->UsesRarity() ? QM::Text::Get("STR_RARITY_" + std::to_string(unit->Rarity())) : "";
    m_newUnitDescription = QM::Text::GetFormatted("STR_COMET_OPEN_NEW", typeName);
    UnitMetaDataIndex::UnitMetaData* const pictures = UnitMetaDataIndex::Instance()->GetUnitMetaData(unitId);
    m_cardSprite = pictures ? pictures->GetCardSprite() : nullptr;
    ReadLevel(unitId);

    const bool isOther = !unit->IsGeneral() && !unit->IsHero();
    for (const auto& part : m_generalContent) ShowPart(part, unit->IsGeneral());
    for (const auto& part : m_heroContent) ShowPart(part, unit->IsHero());
    for (const auto& part : m_otherContent) ShowPart(part, isOther);
    ShowCard(*unit, numCardsGained);
    if (m_rarityRecolor) m_rarityRecolor->SetColorOf(*unit);
    DataBinding::MarkChanged(*this);
}

void GachaSequenceUnitView::ReadLevel(const std::string& unitId) {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    const auto owned = inventory ? inventory->GetUnit(unitId) : std::nullopt;
    PlayerInventory::InventoryItem item = owned.value_or(PlayerInventory::InventoryItem());
    item.unitId = unitId;
    const int cost = UnitUpgradeSettings::Current().GetLevelUpgradeCardCost(item);  // 0 at the highest level
    m_level = static_cast<float>(item.level);
    m_levelProgressRatio =
        cost > 0 ? std::min(static_cast<float>(item.levelProgress) / static_cast<float>(cost), 1.0f) : 1.0f;
    m_levelProgressText = std::to_string(item.levelProgress) + "/" + std::to_string(cost);
}

void GachaSequenceUnitView::ShowCard(const UnitDefinition& unit, int numCardsGained) {
    if (!m_cardView && m_cardViewTemplate && m_cardViewRoot) {
        m_cardView = engine::Instantiate(*m_cardViewTemplate, &m_cardViewRoot->sceneObject());
        m_cardView->ShowLevelProgressContent = true;
        m_cardView->ShowUpgradeAvailableContent = true;
        FindOrAddComponent<UniformScale>(m_cardView->sceneObject()).SetScale(m_cardViewScale);
    }
    if (!m_cardView) return;
    m_cardView->Setup(&unit, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    m_cardView->RefreshUI(numCardsGained);
}

void GachaSequenceCardAspectRatio::AspectRatioSettings::Describe(engine::TypeBuilder<AspectRatioSettings>& type) {
    type.Record("GachaSequenceCardAspectRatio.AspectRatioSettings");
    ENGINE_FIELDS(aspectRatio, anchorPosition);
}

void GachaSequenceCardAspectRatio::Describe(engine::TypeBuilder<GachaSequenceCardAspectRatio>& type) {
    type.Class<engine::Component>("GachaSequenceCardAspectRatio");
    ENGINE_FIELDS(m_aspectRatioSettings);
}

void GachaSequenceCardAspectRatio::OnEnabled() {
    const engine::Device& device = engine::Device::Current();
    const float shape = static_cast<float>(device.screenWidth) / static_cast<float>(std::max(device.screenHeight, 1));
    const auto distance = [shape](const AspectRatioSettings& setting) { return std::abs(setting.aspectRatio - shape); };
    const auto nearest = std::ranges::min_element(m_aspectRatioSettings, {}, distance);
    auto* const place = dynamic_cast<engine::RectTransform*>(&transform());
    if (place && nearest != m_aspectRatioSettings.end())
        place->SetAnchoredPosition({nearest->anchorPosition.x, nearest->anchorPosition.y});
}
