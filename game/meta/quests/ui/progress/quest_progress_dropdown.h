#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/core/messages/listening.h"
#include "game/meta/quests/model/quests/progress_reveals.h"
#include "game/meta/quests/model/quests/quest.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/kinds/placement.h"
#include "game/ui/tweens/kinds/text.h"
#include "game/widgets/navigation/lists/list_parts.h"

// Drops down over the menus whenever the score of a quest or an achievement has risen, one rise after the other. It
// lives beside the dialogs, for the whole run: so home shows what a battle has brought.
class QuestProgressDropdown : public AbstractDropdown {
public:
    static void Describe(engine::TypeBuilder<QuestProgressDropdown>& type);

    static void DelayReveals(float delayPeriod) { QuestProgressReveals::Delay(delayPeriod); }

    void OnCreated() override;
    void OnUpdate() override;

private:
    struct QuestTransition {
        Quest oldState, newState;
    };

    void OnDailyQuestsReceived(const std::vector<Quest>& quests);
    void OnAchievementProgressUpdated(const Quest& oldAchievement, int newScore);
    void OnResultsDisplayOnHomeScreen(bool displayed) { m_rewardsAreRevealed = displayed; }
    void OnShowHomeScreen() const;
    void OnReloadGame();

    void EndNotice();
    bool MayDropDown() const;
    void DropDown();
    void FitTitle() const;

    engine::Ref<UIText> m_titleText;
    float m_titleMaxWidth = 400;
    engine::Ref<TweenNumberValue> m_currentScoreTweener;
    engine::Ref<UIText> m_targetScoreText;
    engine::Ref<TweenSize> m_progressBarTweener;

    float m_fullBarWidth = 0;
    std::optional<std::vector<Quest>> m_currentDailyQuests;  // as they were last told
    bool m_cachedIsAnimating = false;                        // others were told that rises are being shown
    std::deque<QuestTransition> m_pendingTransitions;
    QuestTransition m_activeTransition;
    bool m_rewardsAreRevealed = false;
    QM::Listening m_listening;
};
