#include "game/platform/ui/links/deep_linking_manager.h"

void DeepLinkingManager::Describe(engine::TypeBuilder<DeepLinkingManager>& type) {
    type.Class<Singleton>("DeepLinkingManager");
}

void DeepLinkingManager::OnCreated() {
    OnAwake(this);
    DeepLinks::Set(this);
}

void DeepLinkingManager::OnDestroyed() {
    if (&DeepLinks::Get() == this) DeepLinks::Set(nullptr);
    Singleton::OnDestroyed();
}

void DeepLinkingManager::JumpToDeepLinkWithID(const std::string& /*id*/, const std::string& /*title*/,
                                              const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                              const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToCarouselScreen(const std::string& /*screenName*/, const std::string& /*title*/,
                                              const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                              const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToUnitDetails(const std::string& /*unitId*/, const std::string& /*title*/,
                                           const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                           const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToAchievementsPanel(const std::string& /*title*/, const std::string& /*tooltip*/,
                                                 const std::string& /*locationId*/, const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToEditDeck(int /*deckIndex*/, const std::string& /*title*/, const std::string& /*tooltip*/,
                                        const std::string& /*locationId*/, const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToLeaderboardScreen(const std::string& /*tabName*/, const std::string& /*title*/,
                                                 const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                                 const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToStoreScreen(const std::string& /*tabName*/, const std::string& /*title*/,
                                           const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                           const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToSocialScreen(const std::string& /*title*/, const std::string& /*tooltip*/,
                                            const std::string& /*locationId*/, const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToPlayerProfile(const std::string& /*title*/, const std::string& /*tooltip*/,
                                             const std::string& /*locationId*/, const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToInviteFriends(const std::string& /*title*/, const std::string& /*tooltip*/,
                                             const std::string& /*iconId*/) {}
void DeepLinkingManager::JumpToVictoryRewardProgressionScreen() {}
