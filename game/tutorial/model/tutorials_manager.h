#pragma once

#include "engine/base/process_state.h"

// Leads a new player through the lessons. It has none yet: TutorialProgress answers that everything is learnt.
class TutorialsManager_QM {
public:
    static bool HasValidData() { return true; }
    // The player had to go through the login screen in this run.
    static bool IsFirstBoot() { return engine::ProcessState<State>().isFirstBoot; }
    static void SetIsFirstBoot(bool first) { engine::ProcessState<State>().isFirstBoot = first; }

private:
    struct State {
        bool isFirstBoot = false;
    };
};
