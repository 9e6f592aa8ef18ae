#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/ui/tweens/tweener.h"

class TutorialSet;
class TutorialStep;

// A pip for each battle of the training: which are won, and which the front end has told of.
class FTUE_BattleProgressWidget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FTUE_BattleProgressWidget>& type);

    // Of the last that was enabled. Without one in sight the step ends at once.
    static void ShowProgress(TutorialStep& step);    // tells of the last battle won
    static void ShowCompletion(TutorialStep& step);  // the widget goes

    int GetIndexOfLastTutorialBattle() const;              // -1: none
    int GetIndexOfLastAcknowledgedTutorialBattle() const;  // likewise

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    static FTUE_BattleProgressWidget* InSight();
    void OnSetComplete(const TutorialSet* set);
    engine::Routine Acknowledge(TutorialStep& step);
    engine::Routine Leave(TutorialStep& step);

    engine::Ref<Tweener> m_widgetRoot;
    engine::Ref<Tweener> m_progressStateTween;
    engine::Ref<engine::SceneObject> m_backgroundBlocker;
    std::vector<engine::Ref<Tweener>> m_progressElements;
    std::vector<engine::Ref<engine::Image>> m_progressPipImages;
    engine::Ref<engine::Sprite> m_completedPipSprite, m_incompletePipSprite;
    float m_delayBeforeAnimation = 1;  // seconds of game time
    // In the order of the pips: the sets that are battles, and those after which the front end has told of them.
    std::vector<std::string> m_tutorialBattleSetNames{"battle_1", "battle_2", "battle_3", "battle_last"};
    std::vector<std::string> m_setsWhereBattleCompletionIsAcknowledged{"frontend_1", "frontend_2", "frontend_3",
                                                                       "frontend_4"};

    QM::Listening m_listening;
    static inline engine::Ref<FTUE_BattleProgressWidget> s_activeInstance;
};
