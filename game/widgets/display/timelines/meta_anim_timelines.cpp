/*
 * Looks up timeline managers by id in a shared registry, and lets a scene's component add its own
 * triggers to one of them. The component registers them when created and takes them back when
 * destroyed. The manager gets references to the triggers, not copies, so their vector must not
 * change in between.
 */
#include "game/widgets/display/timelines/meta_anim_timelines.h"

#include "game/core/components/cached_component.h"

void MetaAnimTimelines::TimelineManagerMapping::Describe(engine::TypeBuilder<TimelineManagerMapping>& type) {
    type.Record("MetaAnimTimelines.TimelineManagerMapping");
    ENGINE_FIELDS(timelineManagerId, timelineManager);
}

void MetaAnimTimelines::Describe(engine::TypeBuilder<MetaAnimTimelines>& type) {
    type.Class<QM::CachedComponent>("MetaAnimTimelines");
    ENGINE_FIELDS(m_metaAnimationTimelineManagers);
}

MetaAnimTimelineManager* MetaAnimTimelines::Find(std::string_view id) {
    return IsInstanceValid() ? Instance()->LookupTimelineManager(id) : nullptr;
}

MetaAnimTimelineManager* MetaAnimTimelines::LookupTimelineManager(std::string_view id) const {
    for (const TimelineManagerMapping& mapping : m_metaAnimationTimelineManagers) {
        // The first mapping with the id decides, even if its manager is empty; later duplicates
        // are not tried.
        if (mapping.timelineManagerId == id) return mapping.timelineManager.Get();
    }
    return nullptr;
}

void MetaAnimDynamicTimelineManager::Describe(engine::TypeBuilder<MetaAnimDynamicTimelineManager>& type) {
    type.Class<engine::Component>("MetaAnimDynamicTimelineManager");
    ENGINE_FIELDS(m_timelineManagerId, m_timelineTriggers, m_manager);
}

void MetaAnimDynamicTimelineManager::OnCreated() {
    // Find also gives null without a registry, so the check keeps it from clearing an m_manager
    // that was set through its field. With a registry the id decides, and an unknown one leaves no
    // manager.
    if (MetaAnimTimelines::IsInstanceValid()) m_manager = MetaAnimTimelines::Find(m_timelineManagerId);
    if (!m_manager) return;
    for (auto& trigger : m_timelineTriggers) m_manager->AddDynamic(trigger);
}

void MetaAnimDynamicTimelineManager::OnDestroyed() {
    if (!m_manager) return;
    for (auto& trigger : m_timelineTriggers) m_manager->RemoveDynamic(trigger);
}
