#pragma once

#include <vector>

#include "game/meta/events/ui/ladder/ladder_view.h"
#include "game/ui/tweens/tweener_group.h"

// One life of an entry, whole or lost.
class BattleLadderStrike : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BattleLadderStrike>& type);

    void Init(bool showCross, bool showAnimation) { SetCrossedState(showCross, showAnimation); }
    void SetCrossedState(bool isCrossed, bool showAnimation);
    void SetWobbleActive(bool active);         // it can be bought back
    float SetRemoveStrikeActive(bool active);  // it was: how many seconds that takes to be seen

    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_struckRoot, m_wobbleRoot, m_removeStrikeRoot;
    UITweenGroup m_strikeTweens;
    std::vector<engine::Ref<Tweener>> m_wobbleTweens, m_removeStrikeTweens;
};

// The lives of an entry in a row. A loss that the player hasn't seen yet is struck once the loading screen has gone.
class BattleLadderStrikeDisplay : public BaseBattleLadderProgressDisplay {
public:
    static void Describe(engine::TypeBuilder<BattleLadderStrikeDisplay>& type);

    void RefreshUI() override;
    void AnimateAllPendingStrikes();
    void AnimateWobbleAnticipatedRepurchasedStrikes(int count);
    float AnimateRemoveRepurchasedStrikes(int count);  // how many seconds it takes

    void OnEnabled() override { RefreshUI(); }
    void OnUpdate() override;

private:
    bool IsLast(std::size_t strike, int count) const { return static_cast<int>(m_strikes.size() - strike) <= count; }

    engine::Ref<BattleLadderStrike> m_strikeObjectTemplate;
    bool m_dynamicStrikes = false;  // shows which lives would come back
    bool m_animateStrikesIntoPlaceOnRefresh = false;

    std::vector<engine::Ref<BattleLadderStrike>> m_strikes;
    bool m_isToAnimate = false;
};
