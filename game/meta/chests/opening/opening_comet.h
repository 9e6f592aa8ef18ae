#pragma once

#include "engine/base/process_state.h"

// Whether the chest screen is open and has begun to open a chest. The controls of the front end then refuse to act.
class OpeningComet {
public:
    static bool IsOpeningComet() { return engine::ProcessState<OpeningComet>().m_isOpening; }
    static void SetIsOpeningComet(bool isOpening) { engine::ProcessState<OpeningComet>().m_isOpening = isOpening; }

private:
    bool m_isOpening = false;
};
