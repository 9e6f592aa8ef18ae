#include "game/widgets/currency/timers/countdown_widget.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

#include "game/core/text/text.h"

std::string CountdownText(TimeLeft left) {
    const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();
    return QM::Text::GetFormatted("STR_COMET_SCREEN_COUNTDOWN", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void FrontEndCountdownWidget::Describe(engine::TypeBuilder<FrontEndCountdownWidget>& type) {
    type.Class<engine::Component>("FrontEndCountdownWidget");
    ENGINE_FIELDS(m_text);
}

void FrontEndCountdownWidget::OnUpdate() {
    const std::optional<TimeLeft> left = TimeUntil(EndTime);
    if (!left) {
        m_secondsRemainingLastFrame.reset();
        return m_text->SetText({});
    }
    const std::chrono::duration<double> remaining = std::max(*left, TimeLeft::zero());
    const double seconds = std::nearbyint(remaining.count());
    if (std::exchange(m_secondsRemainingLastFrame, seconds) == seconds) return;
    // Without the characters that fill the buffer up.
    m_text->SetText(m_countdownString.GetFormattedTime(QM::Text::Get("STR_COMET_SCREEN_COUNTDOWN"), remaining).c_str());
}
