#pragma once

#include <array>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/battleview/bars/bar.h"
#include "game/battleview/bars/bar_config.h"
#include "game/battleview/bars/health_bar.h"
#include "game/match/players/team_colors.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/entity_handle.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/stats/unit_stats.h"

// Hands out the bars over units from their pools, updates them, and lets the lower on the screen lie over the higher.
class HUDBarManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDBarManager>& type);

    static constexpr bool GroupUpUnits = false;  // every unit has a bar of its own

    // Units that share a bar.
    struct AdhocGroupData {
        bool operator==(const AdhocGroupData& other) const;

        std::vector<EntityHandle> groupMembers;
        HUDBarType hudBarType = HUDBarType::None;
    };

    // None where that side has no such template, and for a bar that ended at once.
    HUDBarBase* ShowBar(const std::vector<EntityHandle>& entities, HUDBarType barType);
    HUDBarBase* ShowBar(LockstepEntity& ent, HUDBarType barType) {
        return ShowBar(std::vector<EntityHandle>{ent}, barType);
    }
    HUDBarBase* ShowFakeBar(engine::Vec3 position, UnitInfoBarConfig& barConfig, const TeamColors* colors,
                            const UnitStats* stats, bool isLocalPlayer, HUDBarType barType);
    void ReleaseBar(HUDBarBase& bar);
    void Reset();
    void ParentUpdate();

    const std::vector<engine::Ref<HUDBarBase>>& Bars() const { return m_bars; }
    HUDHealthBar* HealthBarOf(const LockstepEntity* entity) const;  // or none
    bool IsBarActive(const LockstepEntity& unit, HUDBarType barType) const;
    HUDBarBase* FindExistingBarForEntity(const LockstepEntity& entity) const;  // of a minion's group
    // Releases the bars of groups that are no longer among these, and shows one for each new group.
    void RefreshBarAggregation(const std::vector<AdhocGroupData>& groups);

    void OnCreated() override;

private:
    using Templates = std::array<engine::Ref<HUDBarBase>, static_cast<int>(HUDBarType::Count)>;

    static Templates ReadTemplates(engine::SceneObject& root);
    HUDBarBase* TakeBar(bool isLocalPlayer, HUDBarType barType);
    HUDBarBase* IfHandedOut(HUDBarBase& bar) const;

    engine::Ref<engine::SceneObject> m_activeBarParent;
    engine::Ref<engine::SceneObject> m_barTemplatesRootLocalPlayer;
    engine::Ref<engine::SceneObject> m_barTemplatesRootRemotePlayer;

    Templates m_barTemplatesLocalPlayer;
    Templates m_barTemplatesRemotePlayer;
    std::vector<engine::Ref<HUDBarBase>> m_bars;  // in the order of drawing, the topmost first
    std::vector<std::pair<AdhocGroupData, engine::Ref<HUDBarBase>>> m_adhocGroupMappings;
};
