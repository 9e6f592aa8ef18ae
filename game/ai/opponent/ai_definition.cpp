/*
 * Loads an opponent's character by name and answers for its optional parts: without a forced
 * general there is no forced deck, and without a combo list there are no combos.
 */
#include "game/ai/opponent/ai_definition.h"

void AIDefinition::Describe(engine::TypeBuilder<AIDefinition>& type) {
    type.Class<engine::Asset>("AIDefinition");
    ENGINE_FIELDS(m_forcedPlayerNameStringId, m_forcedGeneralUnitId, m_forcedStandardUnitIds, m_knownCombos,
                  m_capturePointAppeal, m_reassessInterval, m_deployCardInterval, m_comboListTrimProportion,
                  m_singleCardAppealBias);
}

AIDefinition& AIDefinition::Named(const std::string& name) {
    auto* definition = engine::Resources::Load<AIDefinition>("ai/" + name);
    if (!definition) throw engine::Error("no AIDefinition \"" + name + "\" in resources/ai");
    return *definition;
}

std::optional<DeckData> AIDefinition::GetForcedDeck() const {
    // The general alone decides; forced standard units without one have no effect.
    if (m_forcedGeneralUnitId.empty()) return std::nullopt;
    return DeckData(m_forcedGeneralUnitId, m_forcedStandardUnitIds);
}

const std::vector<AICombo>& AIDefinition::KnownCombos() const {
    // Static, because the method returns a reference that must outlive the call.
    static const std::vector<AICombo> none;
    return m_knownCombos ? m_knownCombos->ComboList() : none;
}
