/*
 * Shows the estimated light of the room on a panel, refreshed every frame while AR lighting is
 * active and hidden otherwise.
 */
#include "game/ar/ui/ar_mode_lighting_debug.h"

#include "engine/time/clock.h"
#include "game/camera/looks/ar_mode_lighting.h"
#include "game/core/text/text_format.h"

void ARModeLightingDebug::Describe(engine::TypeBuilder<ARModeLightingDebug>& type) {
    type.Class<engine::Component>("ARModeLightingDebug");
    ENGINE_FIELDS(m_panel, m_estIntensity, m_estColorTemp, m_estColor, m_batterySaverWarning);
}

void ARModeLightingDebug::OnUpdate() {
    const auto room = ARModeLighting::Instance();
    const bool isUsed = room && room->IsARLightingActive();
    if (m_panel) m_panel->SetActive(isUsed);
    if (!isUsed) return;
    // Each widget is optional; the numbers show one decimal.
    if (m_estIntensity) m_estIntensity->SetText(QM::Format("{0:F1}", room->EstimatedLightIntensity()));
    if (m_estColorTemp) m_estColorTemp->SetText(QM::Format("{0:F1}", room->EstimatedLightColorTemp()));
    const engine::Color color = room->EstimatedLightColor();
    // Halved, so a channel of 2 still fits as 1; alpha is fixed at 1.
    if (m_estColor) m_estColor->SetColor({color.r / 2, color.g / 2, color.b / 2, 1});
    const int rate = engine::Clock::TargetFrameRate();
    // Shown for a target of 30, hidden for 60, and hidden for 0 or less, where no rate is set.
    if (m_batterySaverWarning) m_batterySaverWarning->SetActive(rate >= 1 && rate < 60);
}
