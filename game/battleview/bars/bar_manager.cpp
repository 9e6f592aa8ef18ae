/*
 * Hands out bars from pools, keeps the list of those in use and updates them. Templates are read
 * once per side at creation; ShowBar and ShowFakeBar take a bar, list it in m_bars and start it,
 * and ReleaseBar is the way back to the pool. ParentUpdate walks that list to advance the bars and
 * stack their canvases. For groups of units, RefreshBarAggregation compares the wanted groups with
 * the mapped bars and closes or opens the difference.
 */
#include "game/battleview/bars/bar_manager.h"

#include <algorithm>
#include "game/sim/host/battle_presentation.h"

#include "game/battleview/hud_parts.h"
#include "game/core/pools/pool_manager.h"
#include "game/sim/host/match_player.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/spawning/arena_spawn_zone.h"

void HUDBarManager::Describe(engine::TypeBuilder<HUDBarManager>& type) {
    type.Class<engine::Component>("HUDBarManager");
    ENGINE_FIELDS(m_activeBarParent, m_barTemplatesRootLocalPlayer, m_barTemplatesRootRemotePlayer);
}

void HUDBarManager::OnCreated() {
    m_barTemplatesLocalPlayer = ReadTemplates(*m_barTemplatesRootLocalPlayer);
    m_barTemplatesRemotePlayer = ReadTemplates(*m_barTemplatesRootRemotePlayer);
}

HUDBarManager::Templates HUDBarManager::ReadTemplates(engine::SceneObject& root) {
    // Indexed by the number of the bar type, so the type with value 2 gets 3. A new type needs an
    // entry here.
    constexpr std::array c_amountToPreAllocate{8, 5, 3, 3, 1, 1, 0};
    root.SetActive(false);
    Templates templates;
    for (const engine::Ref<engine::SceneObject>& child : root.Children()) {
        HUDBarBase* const bar = child->GetComponent<HUDBarBase>();
        // None and Count must not reach the lines below, where the type is used as an index.
        if (!bar || bar->BarType() == HUDBarType::None || bar->BarType() == HUDBarType::Count) continue;
        const auto type = static_cast<std::size_t>(bar->BarType());
        templates[type] = bar;
        QM::PoolManager::InitPool(*child, c_amountToPreAllocate[type], -1);
    }
    return templates;
}

HUDBarBase* HUDBarManager::TakeBar(bool isLocalPlayer, HUDBarType barType) {
    const Templates& templates = isLocalPlayer ? m_barTemplatesLocalPlayer : m_barTemplatesRemotePlayer;
    const auto type = static_cast<std::size_t>(barType);
    // A type out of range, or a side without such a template, yields null before anything is taken
    // from the pool.
    if (type >= templates.size() || !templates[type]) return nullptr;
    return m_bars.emplace_back(TakeFromPool(*templates[type], *m_activeBarParent)).Get();
}

// Init already runs one update, in which a bar may release itself. Answering null then keeps
// callers from holding a bar that is back in the pool.
HUDBarBase* HUDBarManager::IfHandedOut(HUDBarBase& bar) const {
    return std::ranges::count(m_bars, engine::Ref<HUDBarBase>(bar)) > 0 ? &bar : nullptr;
}

HUDBarBase* HUDBarManager::ShowBar(const std::vector<EntityHandle>& entities, HUDBarType barType) {
    if (entities.empty() || !entities.front()) return nullptr;
    LockstepEntity& first = *entities.front().Get();
    HUDBarBase* const bar = TakeBar(first.Player() && first.Player()->IsLocalPlayer(), barType);
    if (!bar) return nullptr;
    bar->Init(*this, entities);
    if (UnitBase* const unit = first.AsUnit(); unit && barType != HUDBarType::LevelQualityBar) {
        // Looks the health bar up when the event comes instead of capturing it, since the pooled
        // bar may serve another unit by then. Assigning replaces an earlier callback.
        unit->OnCapturePointVisited = [manager = engine::Ref<HUDBarManager>(this), unit](ArenaCapturePoint&) {
            Present([&] {
                if (HUDHealthBar* const own = manager ? manager->HealthBarOf(unit) : nullptr)
                    own->OnCapturePointVisited();
            });
        };
    }
    return IfHandedOut(*bar);
}

HUDBarBase* HUDBarManager::ShowFakeBar(engine::Vec3 position, UnitInfoBarConfig& barConfig, const TeamColors* colors,
                                       const UnitStats* stats, bool isLocalPlayer, HUDBarType barType) {
    // Checked before a bar is taken: without a Spawn scenario it would stay Hidden.
    if (!barConfig.GetCurrentScenario(HUDBarBase::Scenarios::Spawn)) return nullptr;
    HUDBarBase* const bar = TakeBar(isLocalPlayer, barType);
    if (!bar) return nullptr;
    bar->Init(*this, position, barConfig, colors, stats, isLocalPlayer);
    return IfHandedOut(*bar);
}

void HUDBarManager::ReleaseBar(HUDBarBase& bar) {
    std::erase_if(m_adhocGroupMappings, [&](const auto& mapping) { return mapping.second.Get() == &bar; });
    // Only a bar still in the list goes back, so a second release does nothing.
    if (std::erase(m_bars, engine::Ref<HUDBarBase>(bar)) > 0) QM::PoolManager::ReturnToPool(&bar.sceneObject());
}

void HUDBarManager::Reset() {
    m_bars.clear();
    m_adhocGroupMappings.clear();
    // The bars are destroyed here, not returned to their pools.
    for (const engine::Ref<engine::SceneObject>& bar : m_activeBarParent->Children()) engine::Destroy(bar.Get());
}

void HUDBarManager::ParentUpdate() {
    // Lower bars come first and get the higher sorting orders: with two canvases each, -1 and -2,
    // then -3 and -4. The stable sort keeps bars at equal height from swapping layers.
    std::ranges::stable_sort(m_bars, {},
                             [](const engine::Ref<HUDBarBase>& bar) { return bar->transform().LocalPosition().y; });
    int layer = -1;
    for (const engine::Ref<HUDBarBase>& bar : std::vector<engine::Ref<HUDBarBase>>(m_bars)) {  // a bar may end itself
        bar->BarUpdate();
        if (!bar || bar->BarType() == HUDBarType::HealthBar_Tower || bar->BarType() == HUDBarType::HealthBar_General)
            continue;
        layer = bar->SetCanvasLayer(layer);
    }
}

HUDHealthBar* HUDBarManager::HealthBarOf(const LockstepEntity* entity) const {
    if (!entity) return nullptr;
    for (const engine::Ref<HUDBarBase>& bar : m_bars) {
        // The first match decides, and the answer is null if that bar is not a HUDHealthBar.
        if (bar->BarType() != HUDBarType::LevelQualityBar && bar->Tracks(*entity))
            return dynamic_cast<HUDHealthBar*>(bar.Get());
    }
    return nullptr;
}

bool HUDBarManager::IsBarActive(const LockstepEntity& unit, HUDBarType barType) const {
    return std::ranges::any_of(m_bars, [&](const engine::Ref<HUDBarBase>& bar) {
        return bar->BarType() == barType && bar->Tracks(unit) && bar->sceneObject().IsActive();
    });
}

HUDBarBase* HUDBarManager::FindExistingBarForEntity(const LockstepEntity& entity) const {
    if (!entity.GetUnitDefinition() || !entity.GetUnitDefinition()->IsMinion()) return nullptr;
    // Minions of one group share a bar, so one live tracked member with the same group index is
    // enough.
    const auto isOfGroup = [&](const EntityHandle& other) { return other && other->GroupIdx() == entity.GroupIdx(); };
    for (const engine::Ref<HUDBarBase>& bar : m_bars) {
        if (std::ranges::any_of(bar->TrackedEntities(), isOfGroup)) return bar.Get();
    }
    return nullptr;
}

// Order counts: the same members listed differently make another group, whose bar is replaced.
bool HUDBarManager::AdhocGroupData::operator==(const AdhocGroupData& other) const {
    const auto entityOf = [](const EntityHandle& member) { return member.Get(); };
    return hudBarType == other.hudBarType &&
           std::ranges::equal(groupMembers, other.groupMembers, {}, entityOf, entityOf);
}

void HUDBarManager::RefreshBarAggregation(const std::vector<AdhocGroupData>& groups) {
    for (const auto& [group, bar] : std::vector(m_adhocGroupMappings)) {  // releasing a bar forgets its group
        if (std::ranges::count(groups, group) == 0) ReleaseBar(*bar);
    }
    for (const AdhocGroupData& group : groups) {
        if (std::ranges::any_of(m_adhocGroupMappings, [&](const auto& mapping) { return mapping.first == group; }))
            continue;
        // A group that gets no bar is not recorded, so the next refresh tries again.
        if (HUDBarBase* const bar = ShowBar(group.groupMembers, group.hudBarType))
            m_adhocGroupMappings.emplace_back(group, bar);
    }
}
