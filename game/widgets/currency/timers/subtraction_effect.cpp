/*
 * Shows how much time was taken off a countdown, once plainly and once with a minus. A fraction is
 * first turned into a time, so both overloads end in the one that takes a time. That one starts
 * one tween and hides the texts when another finishes.
 */
#include "game/widgets/currency/timers/subtraction_effect.h"

#include <string>

#include "game/ui/tweens/tweenable.h"
#include "game/widgets/parts.h"

void FrontEndTimerSubtractionEffect::Describe(engine::TypeBuilder<FrontEndTimerSubtractionEffect>& type) {
    type.Class<engine::Component>("FrontEndTimerSubtractionEffect");
    ENGINE_FIELDS(m_frontEndTimer, m_timeReducedTween, m_timeOldText, m_timeDifferenceText, m_timeDifferenceTweener);
}

void FrontEndTimerSubtractionEffect::PlayTimeDifferenceEffect(TimeLeft timeReduction) {
    if (m_timeReducedTween) m_timeReducedTween->Play(ITweenable::Direction::Forward);
    if (!m_timeDifferenceText) return;
    const std::string reduction = FrontEndTimer::GetSimpleFormattedTime(timeReduction, true, false);
    if (m_timeOldText) m_timeOldText->SetText(reduction);
    m_timeDifferenceText->SetText("-" + reduction);
    ShowTexts(true);
    if (!m_timeDifferenceTweener) return;
    // Without this tweener the texts stay until the component is enabled again. The effect may be
    // gone when it finishes, hence the check of the reference.
    m_timeDifferenceTweener->OnTweenFinish = [self = engine::Ref<FrontEndTimerSubtractionEffect>(this)] {
        if (self) self->ShowTexts(false);
    };
}

void FrontEndTimerSubtractionEffect::PlayTimeDifferenceEffect(float timeReductionPercentage) {
    // Written as a negation so that NaN is refused too.
    if (!(timeReductionPercentage >= 0 && timeReductionPercentage <= 1)) return;
    // Taken from the timer's last update, even if a new end was set since: 2 hours and 0.25 give
    // 30 minutes.
    const auto remaining = static_cast<double>(m_frontEndTimer->TimeRemainingLastFrame().count());
    PlayTimeDifferenceEffect(TimeLeft(static_cast<TimeLeft::rep>(remaining * timeReductionPercentage)));
}

void FrontEndTimerSubtractionEffect::ShowTexts(bool shown) {
    ShowPart(m_timeOldText, shown);
    ShowPart(m_timeDifferenceText, shown);
}
