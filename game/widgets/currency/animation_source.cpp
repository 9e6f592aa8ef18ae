#include "game/widgets/currency/animation_source.h"

#include "engine/types/enum_table.h"

void CurrencyAnimationSource::Describe(engine::TypeBuilder<CurrencyAnimationSource>& type) {
    type.Class<engine::Component>("CurrencyAnimationSource");
    type.Field("m_currencyType", &CurrencyAnimationSource::m_currencyType);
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
    const std::string id = StartMarkerOf(m_currencyType);
    m_activeMarker = StitchedHintRegistry::GetKeyValue(id);
    if (!m_activeMarker) m_activeMarker = StitchedMarker::CreateNewMarker(nullptr, id, false);
    m_originalPosition = m_activeMarker->transform().Position();
}

void CurrencyAnimationSource::OnUpdate() {
    if (m_activeMarker) m_activeMarker->transform().SetPosition(transform().Position());
}

void CurrencyAnimationSource::OnDisabled() {
    if (m_activeMarker && m_originalPosition) m_activeMarker->transform().SetPosition(*m_originalPosition);
    m_originalPosition.reset();
}
