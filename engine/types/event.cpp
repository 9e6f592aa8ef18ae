/*
 * Runs a call authored in content: the operation is looked up by name at each run, inside Guarded,
 * so an unknown name is handled like a failing operation.
 */
#include "engine/types/event.h"

#include "engine/types/type_info.h"

namespace engine {

void RunAuthoredCall(const AuthoredCall& call, const Value& argument) {
    Object* const target = call.target.Get();
    if (!target) return;
    Guarded(target, call.operation, [&] {
        const OperationInfo* const operation = target->Type().FindOperation(call.operation);
        if (!operation) throw Error(target->Type().FullName() + " has no operation \"" + call.operation + "\"");
        operation->call(*target, argument);
    });
}

}  // namespace engine
