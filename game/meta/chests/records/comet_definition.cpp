/*
 * Finds the name, category, colour and picture of a kind of chest in the "CometDefinitions" asset.
 * The Describe methods tell the engine's type system which fields the asset and its entries have.
 * Get hands out a reference and never a null, and the localized getters turn the text ids of what
 * it found into text.
 */
#include "game/meta/chests/records/comet_definition.h"

#include <algorithm>

#include "game/core/text/text.h"

void CometDefinition::Describe(engine::TypeBuilder<CometDefinition>& type) {
    type.Record("CometDefinition");
    ENGINE_FIELDS(m_boxType, m_color, m_nameId, m_categoryId, m_previewImage);
}

const CometDefinition& CometDefinition::Get(const std::string& boxType) {
    // Returned by reference when the asset can't be loaded, so it has to be static to outlive the
    // call. It carries the default text ids and no picture.
    static const CometDefinition withoutContent;
    const auto* const all = engine::Resources::Load<CometDefinitionsData>("CometDefinitions");
    if (!all) return withoutContent;
    // The search compares m_boxType exactly and stops at the first match, so a second entry for
    // the same kind is never reached. The result points into the asset and isn't a copy.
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
    ENGINE_FIELDS(m_periodicFreeBoxTypeName, m_definitions, m_fallback);
}
