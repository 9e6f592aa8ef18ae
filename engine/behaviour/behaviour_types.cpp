/*
 * Registers the task, asset and tree classes, so that TypeRegistry finds them by name.
 */
#include "engine/behaviour/behaviour_types.h"

#include "engine/behaviour/behaviour_tree.h"

namespace engine {

void RegisterBehaviourTypes() {
    TypeRegistry::Add<BehaviourTask>();
    TypeRegistry::Add<BehaviourTreeAsset>();
    TypeRegistry::Add<BehaviourTree>();
}

}  // namespace engine
