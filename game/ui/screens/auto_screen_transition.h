#pragma once

#include <string>

#include "engine/time/routine.h"
#include "game/ui/screens/screen_transition.h"

class BaseScreen;
class InputBlock;

// The usual transition: loads the next screen, hides the present one, changes the stack and shows the next. All input
// is blocked meanwhile. Where there is no screen to show it logs that, and leaves player and stack where they were.
class AutoScreenTransitionAsync : public ScreenTransition {
public:
    AutoScreenTransitionAsync(ScreenPayload payload, ScreenType sourceScreenType, ScreenType destinationScreenType,
                              StackInteraction stackInteraction);

    bool IsComplete() const override { return m_complete; }
    void Init() override;  // chooses the group of tweens
    void OnStart(ScreenManager& screenManager) override;
    void Abort(ScreenManager& screenManager) override;

private:
    static constexpr float c_dataBindingMaxWaitTime = 3;

    class Running;
    using Hook = void (BaseScreen::*)(const ScreenPayload&, StackInteraction);

    engine::Routine ShowAsync(engine::Ref<ScreenManager> screenManager);
    std::string WhyThereIsNoTarget(const ScreenManager& screenManager, const BaseScreen* source) const;
    engine::Routine Hide(engine::Ref<BaseScreen> source);
    engine::Routine ChangeStack(engine::Ref<ScreenManager> screenManager);
    engine::Routine Show(engine::Ref<ScreenManager> screenManager, engine::Ref<BaseScreen> target);
    static engine::Routine WaitForDataBindings();
    void Call(BaseScreen& screen, Hook hook) const;
    engine::RoutineHandle StartStep(ScreenManager& screenManager, engine::Routine step);
    void Finish();

    std::string m_tweenerGroupId;
    bool m_complete = false;
    std::shared_ptr<InputBlock> m_block;
    engine::Ref<BaseScreen> m_target;
    engine::RoutineHandle m_routine;
    engine::RoutineHandle m_step;  // that the routine waits for
};
