/*
 * Registers the core types, then the five classes of this module. BeginModule names the game
 * assembly first, so that the classes added after it belong to that module.
 */
#include "game/platform/platform_types.h"

#include "game/core/core_types.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/platform/performance/detail_level_control.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/privacy/crash_reporting_provider.h"

void RegisterPlatformTypes() {
    using engine::TypeRegistry;
    QM::RegisterCoreTypes();
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<CrashReportingProvider_QM, DetailLevelControl, PerformanceConfig, PerformanceManager,
                      PerformanceOverlay>();
}
