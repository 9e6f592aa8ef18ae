#include "game/core/core_types.h"

#include "engine/engine.h"
#include "game/core/build_config.h"
#include "game/core/data_file.h"
#include "game/core/disable_on_create.h"
#include "game/core/drag_detector.h"
#include "game/core/example_fsm.h"
#include "game/core/global_routine_host.h"
#include "game/core/identifier.h"
#include "game/core/internet.h"
#include "game/core/localisation_settings.h"
#include "game/core/memory_monitor.h"
#include "game/core/module_log.h"
#include "game/core/object_groups.h"
#include "game/core/pool_manager.h"
#include "game/core/provider.h"
#include "game/core/reflection_helper.h"
#include "game/core/settings.h"
#include "game/core/text_styles_and_fonts.h"
#include "game/core/time_manager.h"

namespace QM {

void RegisterCoreTypes() {
    engine::RegisterEngineTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(ReflectionHelper::GetAssemblyName(ScriptAssemblyType::Assembly_Framework));
    TypeRegistry::Add<CachedComponent>();
    TypeRegistry::Add<Provider<>>();
    TypeRegistry::Add<ProviderRoot>();
    TypeRegistry::Add<ExampleFSM>();
    TypeRegistry::Add<Poolable>();
    TypeRegistry::Add<PoolManager>();
    TypeRegistry::Add<TimeManager>();
    TypeRegistry::Add<ObjectGroups>();
    TypeRegistry::Add<MemoryLimitMarkers>();
    TypeRegistry::Add<Identifier>();
    TypeRegistry::Add<IdentifierHolder>();
    TypeRegistry::Add<Internet>();
    TypeRegistry::Add<GlobalRoutineHost>();
    TypeRegistry::Add<DragDetector>();
    TypeRegistry::Add<DisableOnCreate>();
    TypeRegistry::Add<DisableThisOnCreate>();

    TypeRegistry::Add<BuildConfig>();
    TypeRegistry::Add<DataFile>();
    TypeRegistry::Add<Settings>();
    TypeRegistry::Add<ToolsSettings>();
    TypeRegistry::Add<ModuleLogList>();
    TypeRegistry::Add<LocalisationSettings>();
    TypeRegistry::Add<FontSettings>();
    TypeRegistry::Add<TextStyle>();
}

}  // namespace QM
