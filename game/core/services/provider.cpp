/*
 * Finds the provider classes by reflection at start and gives each that wants it an object below
 * one persistent root. From then on OnUpdate() turns the answers of ShouldRun() into begin,
 * perform and end calls.
 */
#include "game/core/services/provider.h"

#include "engine/objects/scene_object.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/utilities/reflection_helper.h"

namespace QM {

namespace {

// Asked of an object that nobody gets to see: the answer belongs to the class.
bool IsMadeAtStart(const engine::TypeInfo& type) {
    // Checked first because an abstract class cannot be created and the cast below holds only for
    // providers.
    if (type.IsAbstract() || !type.IsA(engine::TypeInfo::Of<Provider<>>())) return false;
    return static_cast<const Provider<>&>(*type.Create()).AutoInstantiate();
}

}  // namespace

void Provider<>::Describe(engine::TypeBuilder<Provider>& type) {
    type.Class<engine::Component>("QM.Provider");
}

void Provider<>::OnGameLoaded() {
    engine::SceneObject& root = engine::SceneObject::New("[Providers]");
    root.AddComponent<ProviderRoot>();
    PersistAcrossScenesManager::PersistAcrossScenes(root);
    for (const engine::TypeInfo* type : ReflectionHelper::GetTypesInAssemblies(
             {ScriptAssemblyType::Assembly_Framework, ScriptAssemblyType::Assembly_Game})) {
        if (!IsMadeAtStart(*type)) continue;
        engine::SceneObject& object = engine::SceneObject::New(std::string(type->ShortName()));
        object.AddComponent(*type);
        object.SetParent(&root);
    }
}

void Provider<>::OnUpdate() {
    // Asked once per frame. The answers no, yes, yes, no give nothing, begin and perform, perform,
    // end.
    const bool runs = ShouldRun();
    if (runs) {
        if (!m_runningLastFrame) BeginPerformOperation();
        PerformOperation();
    } else if (m_runningLastFrame) {
        EndPerformOperation();
    }
    // Stored last, since the branches above compare with the previous frame.
    m_runningLastFrame = runs;
}

void ProviderRoot::Describe(engine::TypeBuilder<ProviderRoot>& type) {
    type.Class<engine::Component>("QM.ProviderRoot");
}

}  // namespace QM
