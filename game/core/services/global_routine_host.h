#pragma once

#include "game/core/services/singleton.h"

namespace QM {

// Runs routines that must outlive the screen or scene that starts them:
// GlobalRoutineHost::Instance()->StartRoutine(...).
class GlobalRoutineHost : public Singleton<GlobalRoutineHost> {
public:
    static void Describe(engine::TypeBuilder<GlobalRoutineHost>& type);
};

}  // namespace QM
