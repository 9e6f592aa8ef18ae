#include "game/social/model/players/social_presence.h"

void SocialPlayerProvider::Describe(engine::TypeBuilder<SocialPlayerProvider>& type) {
    type.Class<Provider<SocialPlayerProvider>>("SocialPlayerProvider");
}

void SocialPresenceModel::Describe(engine::TypeBuilder<SocialPresenceModel>& type) {
    type.Class<Singleton<SocialPresenceModel>>("SocialPresenceModel");
}

// --- Not there yet

bool SocialPlayerProvider::ShouldRun() const {
    return false;
}

void SocialPlayerProvider::BeginPerformOperation() {}
void SocialPlayerProvider::PerformOperation() {}
void SocialPlayerProvider::EndPerformOperation() {}

void SocialPresenceModel::MarkInterested(bool /*isInterested*/) {}

std::optional<bool> SocialPresenceModel::PopNewValueIfAvailable() {
    return std::nullopt;
}
