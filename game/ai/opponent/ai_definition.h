#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ai/opponent/ai_combo.h"
#include "game/core/utilities/ranges.h"
#include "game/player/catalogue/deck_data.h"

// The character of one computer opponent: which combos it knows, how fast it thinks and how well it chooses. Each range
// is drawn from anew for every decision.
class AIDefinition : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AIDefinition>& type);

    // resources/ai/NAME. Raises an error when there is none.
    static AIDefinition& Named(const std::string& name);

    const std::string& ForcedPlayerNameStringId() const { return m_forcedPlayerNameStringId; }
    std::optional<DeckData> GetForcedDeck() const;  // none without a forced general
    const std::vector<AICombo>& KnownCombos() const;
    const std::vector<UnitAIData::AppealSetting>& CapturePointAppeal() const { return m_capturePointAppeal; }

    float GetRandomReassessInterval() const { return m_reassessInterval.GetRandomValue(); }      // seconds
    float GetRandomDeployCardInterval() const { return m_deployCardInterval.GetRandomValue(); }  // seconds
    float GetRandomComboListTrimProportion() const { return m_comboListTrimProportion.GetRandomValue(); }
    float GetRandomSingleCardAppealBias() const { return m_singleCardAppealBias.GetRandomValue(); }

private:
    std::string m_forcedPlayerNameStringId;
    std::string m_forcedGeneralUnitId;
    std::vector<std::string> m_forcedStandardUnitIds;
    engine::Ref<AIComboList> m_knownCombos;
    std::vector<UnitAIData::AppealSetting> m_capturePointAppeal;
    QM::MinMaxRange m_reassessInterval;
    QM::MinMaxRange m_deployCardInterval;
    QM::MinMaxRange m_comboListTrimProportion;  // the share of the best combos that it passes over, 0 to 1
    QM::MinMaxRange m_singleCardAppealBias;     // 1: the best card, 0: the worst
};
