#include "game/social/model/feeds/activity_feed_provider.h"

void ActivityFeedProvider::Describe(engine::TypeBuilder<ActivityFeedProvider>& type) {
    type.Class<QM::Provider<ActivityFeedProvider>>("ActivityFeedProvider");
}

// --- Not there yet

bool ActivityFeedProvider::PostGuildChatMessage(const std::string& /*message*/,
                                                std::function<void(bool success)> /*callback*/) {
    return false;
}

std::chrono::milliseconds ActivityFeedProvider::GetActivityAge(std::int64_t /*activityTimeStampMillis*/) {
    return {};
}

bool ActivityFeedProvider::ShouldRun() const {
    return false;
}

void ActivityFeedProvider::BeginPerformOperation() {}
void ActivityFeedProvider::EndPerformOperation() {}
