#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <vector>

#include "game/ui/screens/show_request.h"

class ScreenManager;

// Turns requests to show a screen into transitions. The manager asks them by priority until one takes the request.
class ScreenNavigator {
public:
    enum class PriorityValue : std::int32_t {
        Highest = std::numeric_limits<std::int32_t>::min(),
        Normal = 100,
        Lowest = std::numeric_limits<std::int32_t>::max(),
    };

    virtual ~ScreenNavigator() = default;

    // Where a folder names its classes, and like them for the whole process. Adding one twice changes nothing.
    template <class Navigator>
    static void Register() {
        Add(std::make_unique<Navigator>());
    }
    static const std::vector<std::unique_ptr<ScreenNavigator>>& All();  // in the order in which they are asked

    virtual PriorityValue Priority() const = 0;
    virtual int CompareTo(const ScreenNavigator& other) const;  // below 0: this one is asked first
    virtual bool HandleTransition(ScreenManager& screenManager, ScreenType sourceScreenType,
                                  ScreenType destinationScreenType, StackInteraction stackInteraction,
                                  const ScreenPayload& payload) = 0;

private:
    static void Add(std::unique_ptr<ScreenNavigator> navigator);
};

// Takes whatever no other one wants, as an automatic transition.
class DefaultScreenNavigator : public ScreenNavigator {
public:
    PriorityValue Priority() const override { return PriorityValue::Lowest; }
    bool HandleTransition(ScreenManager& screenManager, ScreenType sourceScreenType, ScreenType destinationScreenType,
                          StackInteraction stackInteraction, const ScreenPayload& payload) override;
};
