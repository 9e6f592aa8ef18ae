/*
 * Shows the time left in the match and changes its look when the match controller calls for an
 * alert. Each update reads the clock afresh and compares it with what was last shown, so text and
 * sprite are written only on a change.
 */
#include "game/battleview/toolbar/timer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/canvas/graphic.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"

void HUDTimer::Describe(engine::TypeBuilder<HUDTimer>& type) {
    type.Class<engine::Component>("HUDTimer");
    ENGINE_FIELDS(m_timerText, m_burgerIcon, m_backgroundImage, m_normalBgSprite, m_alertBgSprite,
                  m_timeRunningOutColor);
}

void HUDTimer::Init() {
    // No clamped count of seconds is -1, so the update below writes the text even at 0.
    m_displayedtime = -1;
    SetAlert(false);
    OnUpdate();
}

void HUDTimer::OnUpdate() {
    const MatchController* const clock = GameManager::Instance()->GetMatchController();
    if (!clock) return;
    // Rounded up, so 00:00 waits until no time is left: 59.2 seconds read 01:00, and 0.3 read
    // 00:01.
    const int seconds = std::max(0, static_cast<int>(std::ceil(clock->TimeRemaining())));
    if (std::exchange(m_displayedtime, seconds) != seconds)
        m_timerText->SetText(QM::Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
    if (clock->TimerShouldBeInAlertState() != m_alert) SetAlert(!m_alert);
}

void HUDTimer::SetAlert(bool alert) {
    m_alert = alert;
    m_backgroundImage->SetSprite(alert ? m_alertBgSprite : m_normalBgSprite);
    if (!alert) return;
    const engine::Color color = m_timeRunningOutColor;
    // Each part keeps its own alpha; only red, green and blue come from the alert colour.
    for (engine::Graphic* const part : std::array<engine::Graphic*, 2>{&*m_timerText, &*m_burgerIcon})
        part->SetColor({color.r, color.g, color.b, part->GetColor().a});
}
