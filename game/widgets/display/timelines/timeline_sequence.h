/*
 * Holds a list of timelines, each with the object that shows it, and the handle of the routine
 * that plays them.
 */
#pragma once

#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/timeline.h"
#include "engine/time/routine.h"
#include "engine/types/type_info.h"
#include "game/ui/tweens/tweener.h"

// Plays timelines one after another whenever it is enabled, with a tween in and out around each.
class UITimelineSequence : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITimelineSequence>& type);

    struct TimelineWithRoot {
        static void Describe(engine::TypeBuilder<TimelineWithRoot>& type);

        engine::Ref<engine::TimelinePlayer> director;
        engine::Ref<engine::SceneObject> directorRootObject;
    };

    void OnEnabled() override;

private:
    engine::Routine PlayAll();
    engine::Routine PlayOne(TimelineWithRoot entry);

    // May be empty; the timelines then follow each other without a tween.
    engine::Ref<Tweener> m_transitionTweener;
    std::vector<TimelineWithRoot> m_timelineToShow;
    // Read after each round, so clearing it lets the current round finish.
    bool m_loop = false;
    // Kept so that OnEnabled can stop the previous run.
    engine::RoutineHandle m_playing;
};
