#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/time_left.h"

// Shows beside a countdown how much time was just taken off.
class FrontEndTimerSubtractionEffect : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndTimerSubtractionEffect>& type);

    void PlayTimeDifferenceEffect(TimeLeft timeReduction);
    void PlayTimeDifferenceEffect(float timeReductionPercentage);  // from 0 to 1, of what the timer showed last

    void OnEnabled() override { ShowTexts(false); }

private:
    void ShowTexts(bool shown);

    engine::Ref<FrontEndTimer> m_frontEndTimer;
    engine::Ref<TweenerGroup> m_timeReducedTween;
    engine::Ref<UIText> m_timeOldText, m_timeDifferenceText;
    engine::Ref<Tweener> m_timeDifferenceTweener;  // the texts go when it finishes
};
