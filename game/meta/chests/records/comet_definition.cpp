#include "game/meta/chests/records/comet_definition.h"

#include <algorithm>

#include "game/core/text/text.h"

void CometDefinition::Describe(engine::TypeBuilder<CometDefinition>& type) {
    type.Record("CometDefinition");
    type.Field("m_boxType", &CometDefinition::m_boxType);
    type.Field("m_color", &CometDefinition::m_color);
    type.Field("m_nameId", &CometDefinition::m_nameId);
    type.Field("m_categoryId", &CometDefinition::m_categoryId);
    type.Field("m_previewImage", &CometDefinition::m_previewImage);
}

const CometDefinition& CometDefinition::Get(const std::string& boxType) {
    static const CometDefinition withoutContent;
    const auto* const all = engine::Resources::Load<CometDefinitionsData>("CometDefinitions");
    if (!all) return withoutContent;
    const auto found = std::ranges::find(all->m_definitions, boxType, &CometDefinition::m_boxType);
    return found != all->m_definitions.end() ? *found : all->m_fallback;
}

std::string CometDefinition::LocalizedName() const {
    return QM::Text::Get(m_nameId);
}

std::string CometDefinition::LocalizedCategory() const {
    return QM::Text::Get(m_categoryId);
}

void CometDefinitionsData::Describe(engine::TypeBuilder<CometDefinitionsData>& type) {
    type.Class<engine::Asset>("CometDefinitionsData");
    type.Field("m_periodicFreeBoxTypeName", &CometDefinitionsData::m_periodicFreeBoxTypeName);
    type.Field("m_definitions", &CometDefinitionsData::m_definitions);
    type.Field("m_fallback", &CometDefinitionsData::m_fallback);
}
