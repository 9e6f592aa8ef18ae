#pragma once

#include <memory>
#include <string>

#include "game/ui/screens/show_request.h"

class ScreenManager;

// One change of the current screen. The manager runs one at a time.
class ScreenTransition : public std::enable_shared_from_this<ScreenTransition> {
public:
    ScreenTransition(ScreenPayload payload, ScreenType sourceScreenType, ScreenType destinationScreenType,
                     StackInteraction stackInteraction);
    virtual ~ScreenTransition() = default;

    virtual bool IsComplete() const = 0;
    virtual void Init() {}  // source or destination have changed
    virtual void OnStart(ScreenManager& /*screenManager*/) {}
    virtual void Process(float /*deltaTime*/, ScreenManager& /*screenManager*/) {}
    virtual void Abort(ScreenManager& /*screenManager*/) {}

    // Queued behind one that leaves the same screen, it starts where that one ends.
    void AppendToTransition(const ScreenTransition& transitionToAppendTo);

    std::string ToString() const;  // "HomeScreen -> StoreScreen"

protected:
    ScreenPayload m_payload;
    ScreenType m_sourceScreenType;
    ScreenType m_destinationScreenType;  // none for going back
    StackInteraction m_stackInteraction;
};

// A change between screens that are loaded and seen side by side, moved along from outside: by the page carousel.
// Nothing is deactivated, no extras or tweens run, and input stays free.
class DrivenScreenTransition : public ScreenTransition {
public:
    using ScreenTransition::ScreenTransition;

    bool IsComplete() const override { return m_isCompleted; }
    void Process(float deltaTime, ScreenManager& screenManager) override;

    void SetFinalScreen(ScreenType finalScreenType) { m_destinationScreenType = finalScreenType; }
    void FireStartedEvents(ScreenManager& screenManager);
    void FireCompletedEvents(ScreenManager& screenManager);

private:
    bool m_isCompleted = false;
};
