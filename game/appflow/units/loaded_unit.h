#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/appflow/units/container_load.h"
#include "game/audio/mix/audio_controller_loader.h"
#include "game/sim/entities/entity.h"
#include "game/sim/host/match_host.h"
#include "game/units/stats/unit_container.h"

// One unit of a match: its container, the template that its entities are copied from, and its sounds.
class LoadedUnit {
public:
    static constexpr const char* c_audioControllerGroup = "Units";

    LoadedUnit(std::string unitId, const UnitDefinition* definition, std::string bundleName,
               engine::SceneObject& categoryRoot);

    void AddPlayers(int bitfield) { m_usedByPlayersBitfield |= bitfield; }
    int UsedByPlayers() const { return m_usedByPlayersBitfield; }

    bool UpdateLoading();  // true while it goes on
    std::string Failure() const { return m_load.Failure(); }
    void OnUnload();

    const UnitDefinition* Definition() const { return m_unitDef; }  // none of a unit outside the catalogue
    UnitContainer* Container() const { return m_container.Get(); }
    engine::SceneObject* Template() const { return m_templateInstance.Get(); }
    std::vector<std::string> GetDependentUnitIds() const;  // none before it is loaded
    const StatsData_Container* StatData() const { return m_statDataContainer; }
    void BorrowStatData(const StatsData_Container* ofParent);  // from now on; none changes nothing

    // None without a template.
    LockstepEntity* Spawn(LockstepEntity* parent, FixedVec3 pos, EntitySpawnType spawnType, int playerIdx,
                          std::optional<Fixed> orientation, UnitStatsInfoPtr overrideStats);

private:
    void TakeContainer(UnitContainer& container);

    std::string m_unitId;
    const UnitDefinition* m_unitDef;
    engine::Ref<engine::SceneObject> m_unitCategoryRoot;
    int m_usedByPlayersBitfield = 0;
    ContainerLoad m_load;
    engine::Ref<UnitContainer> m_container;
    engine::Ref<engine::SceneObject> m_templateInstance;
    const StatsData_Container* m_statDataContainer = nullptr;  // of a container that the match holds
    AudioControllerLoaderPtr m_audioLoader;
};
