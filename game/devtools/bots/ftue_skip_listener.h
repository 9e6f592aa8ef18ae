#pragma once

#include <functional>

#include "engine/objects/component.h"
#include "engine/time/routine.h"

namespace QM::Automation {

// Skips the training once it is asked to: by the menu, or by whoever starts the game for a test.
class FTUESkipListener : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FTUESkipListener>& type);

    static void SkipAfterTimeExpires(int skipTime);           // seconds
    static void SetSkipFTUE(std::function<void()> skipFTUE);  // what is then done

    void OnUpdate() override;

private:
    static engine::Routine WaitAndSkip(int seconds);
};

}  // namespace QM::Automation
