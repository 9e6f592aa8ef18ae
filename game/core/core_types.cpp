/*
 * Puts the engine's types and then the core framework's into the type registry, so that content
 * and code can look them up. RegisterCoreTypes first has the engine name its own, then begins a
 * module under the framework's assembly name and adds the framework's classes one after another.
 * It keeps no state itself.
 */
#include "game/core/core_types.h"

#include "engine/engine.h"
#include "game/core/components/build_conditional.h"
#include "game/core/components/disable_on_create.h"
#include "game/core/components/drag_detector.h"
#include "game/core/components/scene_proxy.h"
#include "game/core/data/data_file.h"
#include "game/core/data/identifier.h"
#include "game/core/messages/example_fsm.h"
#include "game/core/pools/object_groups.h"
#include "game/core/pools/pool_manager.h"
#include "game/core/services/global_routine_host.h"
#include "game/core/services/internet.h"
#include "game/core/services/memory_monitor.h"
#include "game/core/services/module_log.h"
#include "game/core/services/provider.h"
#include "game/core/services/time_manager.h"
#include "game/core/settings/build_config.h"
#include "game/core/settings/debug_values.h"
#include "game/core/settings/settings.h"
#include "game/core/text/font_settings.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text_styles_and_fonts.h"
#include "game/core/utilities/reflection_helper.h"

namespace QM {

void RegisterCoreTypes() {
    // The engine's types come first because the framework's classes build on them:
    // CachedComponent, for one, names engine::Component as its base.
    engine::RegisterEngineTypes();
    using engine::TypeRegistry;
    // Stands between the engine's types and the first Add, so that the module begins with the
    // framework's own classes.
    TypeRegistry::BeginModule(ReflectionHelper::GetAssemblyName(ScriptAssemblyType::Assembly_Framework));
    // Named ahead of the classes that describe it as their base, such as DragDetector.
    TypeRegistry::Add<CachedComponent>();
    TypeRegistry::Add<Provider<>>();
    TypeRegistry::Add<ProviderRoot>();
    TypeRegistry::Add<ExampleFSM>();
    TypeRegistry::Add<Poolable>();
    TypeRegistry::Add<PoolManager>();
    TypeRegistry::Add<TimeManager>();
    TypeRegistry::Add<ObjectGroups>();
    // DestroyIfNotDebugBuild is the base of the two classes after it, and each still needs its own
    // entry, since content names them separately.
    TypeRegistry::Add<DestroyOnAwake, DestroyIfNotDebugBuild, DestroyOnAwakeIfNotDebugBuild,
                      DestroyIfSubmissionBuild>();
    TypeRegistry::Add<MemoryLimitMarkers>();
    TypeRegistry::Add<Identifier>();
    TypeRegistry::Add<IdentifierHolder>();
    TypeRegistry::Add<Internet>();
    TypeRegistry::Add<GlobalRoutineHost>();
    TypeRegistry::Add<DragDetector>();
    TypeRegistry::Add<DisableOnCreate>();
    TypeRegistry::Add<DisableThisOnCreate>();
    // The leading colons are needed: inside this namespace the plain name would mean
    // QM::SceneProxy, which is a different class.
    TypeRegistry::Add<::SceneProxy>();

    TypeRegistry::Add<BuildConfig>();
    TypeRegistry::Add<DataFile>();
    TypeRegistry::Add<DebugValues>();
    TypeRegistry::Add<Settings>();
    TypeRegistry::Add<ToolsSettings>();
    TypeRegistry::Add<ModuleLogList>();
    TypeRegistry::Add<LocalisationSettings>();
    TypeRegistry::Add<FontSettings>();
    TypeRegistry::Add<TextStyle>();
}

}  // namespace QM
