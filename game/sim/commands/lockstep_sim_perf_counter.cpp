#include "game/sim/commands/lockstep_sim_perf_counter.h"

#include <numeric>

#include "game/core/text/text_format.h"
#include "game/sim/commands/lockstep_manager.h"

void LockstepSimPerfCounter::Describe(engine::TypeBuilder<LockstepSimPerfCounter>& type) {
    type.Class<engine::Component>("LockstepSimPerfCounter");
    ENGINE_FIELDS(m_timeField, m_stepsPerFrameField);
}

void LockstepSimPerfCounter::OnUpdate() {
    const auto manager = LockstepManager::IsInstanceValid() ? LockstepManager::Instance() : nullptr;
    if (!manager || !manager->HasSimulationStarted() || manager->HasMatchEnded()) {
        m_timeField->SetText("Idle");
        m_stepsPerFrameField->SetText("0 SPF");
        return;
    }
    m_spfHistory[m_nextSpfEntry] = manager->LastStepsPerFrame();
    m_nextSpfEntry = (m_nextSpfEntry + 1) % c_spfHistoryLength;
    m_simTime = engine::Lerp(m_simTime, manager->LastFrameSimulationTime(), 0.025f);
    const float steps = std::accumulate(m_spfHistory.begin(), m_spfHistory.end(), 0.0f) / c_spfHistoryLength;
    m_timeField->SetText(QM::Format("{0:F1}ms", m_simTime * 1000));
    m_stepsPerFrameField->SetText(QM::Format("{0:F1} SPF", steps));
}
