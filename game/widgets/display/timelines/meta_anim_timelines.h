#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/services/singleton.h"
#include "game/widgets/display/timelines/timeline_manager.h"

// Finds the timeline managers by id: "global" for the front end, "ftue" for the tutorial. It comes with the dialogs.
class MetaAnimTimelines : public QM::Singleton<MetaAnimTimelines> {
public:
    static void Describe(engine::TypeBuilder<MetaAnimTimelines>& type);

    static constexpr const char* c_globalTimelineManagerID = "global";

    struct TimelineManagerMapping {
        static void Describe(engine::TypeBuilder<TimelineManagerMapping>& type);

        std::string timelineManagerId;
        engine::Ref<MetaAnimTimelineManager> timelineManager;
    };

    // None while the registry hasn't arrived. Instance() would make an empty one then, and the real one be ignored.
    static MetaAnimTimelineManager* Find(std::string_view id = c_globalTimelineManagerID);
    MetaAnimTimelineManager* LookupTimelineManager(std::string_view id) const;

    void OnCreated() override { OnAwake(this); }

private:
    std::vector<TimelineManagerMapping> m_metaAnimationTimelineManagers;
};

// Lends the timelines of a scene that comes later to one of those managers, for as long as it lives.
class MetaAnimDynamicTimelineManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MetaAnimDynamicTimelineManager>& type);

    const std::vector<MetaAnimTimelineManager::TimelineTrigger>& OwnTriggers() const { return m_timelineTriggers; }

    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::string m_timelineManagerId;
    std::vector<MetaAnimTimelineManager::TimelineTrigger> m_timelineTriggers;
    engine::Ref<MetaAnimTimelineManager> m_manager;
};
