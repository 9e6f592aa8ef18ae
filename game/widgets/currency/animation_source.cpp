#include "game/widgets/currency/animation_source.h"

#include "engine/objects/scene.h"
#include "engine/types/enum_table.h"

void CurrencyAnimationSource::Describe(engine::TypeBuilder<CurrencyAnimationSource>& type) {
    type.Class<engine::Component>("CurrencyAnimationSource");
    ENGINE_FIELDS(m_currencyType);
}

std::string CurrencyAnimationSource::StartMarkerOf(::CurrencyType type) {
    using enum ::CurrencyType;
    std::string_view group;
    if (type == softCurrency) group = "Soft";
    if (type == hardCurrency) group = "Hard";
    if (type == runes || (type >= shardRare && type <= shopShard5)) group = "ShopShard";
    if (type == questPoints) group = "QuestPoints";
    if (type == eventShardFrost || type == eventShardCNY) group = engine::EnumName(type);
    return "Convey_" + std::string(group) + "_Start";
}

void CurrencyAnimationSource::SetCurrencyType(std::string_view backendCode) {
    using enum ::CurrencyType;
    const ::CurrencyType type = engine::EnumFromName<::CurrencyType>(backendCode).value_or(UNKNOWN);
    if (type == softCurrency || type == hardCurrency || type == questPoints ||
        (type >= shopShard1 && type <= shopShard5))
        m_currencyType = type;
}

void CurrencyAnimationSource::OnEnabled() {
    m_markerId = StartMarkerOf(m_currencyType);
    // For good: at its end it would take the name from whoever has it by then.
    if (!StitchedHintRegistry::GetKeyValue(m_markerId)) {
        engine::Scenes::Persist(StitchedMarker::CreateNewMarker(nullptr, m_markerId, false).sceneObject());
    }
    Hold(StitchedHintRegistry::GetKeyValue(m_markerId));
}

void CurrencyAnimationSource::OnUpdate() {
    Hold(StitchedHintRegistry::GetKeyValue(m_markerId));  // the shared one may have come only now
    if (m_activeMarker) m_activeMarker->transform().SetPosition(transform().Position());
}

void CurrencyAnimationSource::Hold(StitchedMarker* marker) {
    if (m_activeMarker == marker) return;
    if (m_activeMarker) m_activeMarker->transform().SetPosition(m_originalPosition);
    m_activeMarker = marker;
    if (marker) m_originalPosition = marker->transform().Position();
}
