/*
 * Registers the routine host's type with the engine, its singleton base included.
 */
#include "game/core/services/global_routine_host.h"

namespace QM {

void GlobalRoutineHost::Describe(engine::TypeBuilder<GlobalRoutineHost>& type) {
    type.Class<Singleton<GlobalRoutineHost>>("QM.GlobalRoutineHost");
}

}  // namespace QM
