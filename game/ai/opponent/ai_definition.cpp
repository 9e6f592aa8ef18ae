#include "game/ai/opponent/ai_definition.h"

void AIDefinition::Describe(engine::TypeBuilder<AIDefinition>& type) {
    type.Class<engine::Asset>("AIDefinition");
    type.Field("m_forcedPlayerNameStringId", &AIDefinition::m_forcedPlayerNameStringId);
    type.Field("m_forcedGeneralUnitId", &AIDefinition::m_forcedGeneralUnitId);
    type.Field("m_forcedStandardUnitIds", &AIDefinition::m_forcedStandardUnitIds);
    type.Field("m_knownCombos", &AIDefinition::m_knownCombos);
    type.Field("m_capturePointAppeal", &AIDefinition::m_capturePointAppeal);
    type.Field("m_reassessInterval", &AIDefinition::m_reassessInterval);
    type.Field("m_deployCardInterval", &AIDefinition::m_deployCardInterval);
    type.Field("m_comboListTrimProportion", &AIDefinition::m_comboListTrimProportion);
    type.Field("m_singleCardAppealBias", &AIDefinition::m_singleCardAppealBias);
}

AIDefinition& AIDefinition::Named(const std::string& name) {
    auto* definition = engine::Resources::Load<AIDefinition>("ai/" + name);
    if (!definition) throw engine::Error("no AIDefinition \"" + name + "\" in resources/ai");
    return *definition;
}

std::optional<DeckData> AIDefinition::GetForcedDeck() const {
    if (m_forcedGeneralUnitId.empty()) return std::nullopt;
    return DeckData(m_forcedGeneralUnitId, m_forcedStandardUnitIds);
}

const std::vector<AICombo>& AIDefinition::KnownCombos() const {
    static const std::vector<AICombo> none;
    return m_knownCombos ? m_knownCombos->ComboList() : none;
}
