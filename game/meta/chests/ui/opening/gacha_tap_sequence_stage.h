#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "engine/shown/motion/timeline.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/tweens/tweener.h"

// What shows one reward: it plays forwards to come, and backwards to go.
class GachaTapSequenceStage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaTapSequenceStage>& type);

    // Of the seven stages for currencies: gold, gems and the shop's five shards. None for any other.
    static std::optional<std::size_t> IndexOf(std::optional<CurrencyType> currencyType);

    bool SetStageActive(bool active, float delay);  // answers `active`. Without a delay it is gone at once
    void PlayAnimation(bool forwards, bool immediate, float delay);
    void ForceComplete(bool forwards) { PlayAnimation(forwards, true, 0); }
    void StopAnimation();

private:
    void CollectParts();
    void PlayTimeline(bool forwards, bool immediate);
    engine::Routine Reverse();
    engine::Routine DeactivateAfter(float delay);

    std::vector<engine::Ref<Tweener>> m_revealTweener;  // unless they are named: those of its object
    engine::Ref<engine::TimelinePlayer> m_timeline;     // may be none

    bool m_collectedAutoComponents = false;
    engine::RoutineHandle m_reverseRoutine, m_waitForTweenerRoutine;
};
