#include "game/social/ui/home/activity_feed.h"

void ActivityFeedEntry::Describe(engine::TypeBuilder<ActivityFeedEntry>& type) {
    type.Class<engine::Component>("ActivityFeedEntry");
}

void ActivityFeed::Describe(engine::TypeBuilder<ActivityFeed>& type) {
    type.Class<engine::Component>("ActivityFeed");
}

// --- Not there yet

void ActivityFeedEntry::Show(bool /*immediate*/) {}
void ActivityFeedEntry::Hide(bool /*immediate*/) {}
void ActivityFeed::SetFixedEntry(const std::string& /*entryId*/) {}
void ActivityFeed::ReleaseFixedEntry() {}
