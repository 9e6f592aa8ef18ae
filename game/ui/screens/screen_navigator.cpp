/*
 * Keeps one process-wide list of navigators, sorted as they are added, and supplies the default
 * one, which turns a request into an AutoScreenTransitionAsync. ScreenManager::Show walks the list
 * until one returns true.
 */
#include "game/ui/screens/screen_navigator.h"

#include <algorithm>
#include <typeinfo>

#include "game/ui/screens/auto_screen_transition.h"
#include "game/ui/screens/screen_manager.h"

namespace {

std::vector<std::unique_ptr<ScreenNavigator>>& KnownNavigators() {
    // Built on first use, so Register works even from static initialisers in other files.
    static auto navigators = [] {
        std::vector<std::unique_ptr<ScreenNavigator>> first;
        first.push_back(std::make_unique<DefaultScreenNavigator>());
        return first;
    }();
    return navigators;
}

}  // namespace

const std::vector<std::unique_ptr<ScreenNavigator>>& ScreenNavigator::All() {
    return KnownNavigators();
}

void ScreenNavigator::Add(std::unique_ptr<ScreenNavigator> navigator) {
    const ScreenNavigator& added = *navigator;
    auto& known = KnownNavigators();
    for (const auto& other : known) {
        if (const ScreenNavigator& existing = *other; typeid(existing) == typeid(added)) return;
    }
    // Goes in before the first one that isn't asked ahead of it. With the base CompareTo, the
    // later of two equal priorities is asked first, and even one with Lowest lands before the
    // default.
    const auto place = std::ranges::find_if(known, [&](const auto& other) { return added.CompareTo(*other) <= 0; });
    known.insert(place, std::move(navigator));
}

int ScreenNavigator::CompareTo(const ScreenNavigator& other) const {
    // Compares instead of subtracting, since Lowest minus Highest doesn't fit in 32 bits. Normal
    // against Lowest gives 0 - 1 = -1.
    return (Priority() > other.Priority()) - (Priority() < other.Priority());
}

bool DefaultScreenNavigator::HandleTransition(ScreenManager& screenManager, ScreenType sourceScreenType,
                                              ScreenType destinationScreenType, StackInteraction stackInteraction,
                                              const ScreenPayload& payload) {
    screenManager.SetActiveTransition(std::make_shared<AutoScreenTransitionAsync>(
        payload, sourceScreenType, destinationScreenType, stackInteraction));
    return true;
}
