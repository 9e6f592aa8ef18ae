/*
 * Plays effect groups by name for a unit, falling back to one table shared by the match. Init()
 * must have run on the global manager before that fallback finds anything. Both public ways to
 * play lead into PlayAll(), which clones the matching groups and starts the clones, so the
 * configured groups serve as templates and can play several times at once.
 */
#include "game/units/animation/unit_effects_manager.h"

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "game/sim/host/battle_presentation.h"

namespace {

// Process-wide slot for the match's table; a global manager that is initialised later replaces the
// earlier one.
struct MatchTable {
    engine::Ref<UnitEffectsManager> manager;
};

}  // namespace

void UnitEffectsManager::Describe(engine::TypeBuilder<UnitEffectsManager>& type) {
    type.Class<engine::Component>("UnitEffectsManager");
    ENGINE_FIELDS(m_isGlobalManager, m_attackEffectGroups);
}

void UnitEffectsManager::Init() {
    if (m_isGlobalManager) engine::ProcessState<MatchTable>().manager = this;
    Present([this] {
        for (EffectGroup& group : m_attackEffectGroups) group.Init();
    });
}

UnitEffectsManager* UnitEffectsManager::OfMatch() {
    return engine::ProcessState<MatchTable>().manager.Get();
}

std::shared_ptr<EffectGroup> UnitEffectsManager::PlayEffectGroup(std::string_view groupID, engine::Vec3 position,
                                                                 engine::Quat rotation, float duration) {
    return PlayAll(groupID, Twins::Reported, position, rotation, duration);
}

std::shared_ptr<EffectGroup> UnitEffectsManager::PlayEffectGroup(std::string_view groupID, bool attachToTransform,
                                                                 engine::Transform* attachTransform,
                                                                 engine::Vec3 offset, float duration) {
    return PlayAll(groupID, Twins::Allowed, attachToTransform, attachTransform, offset, duration);
}

// Plays all groups with the name, not just the first, and returns the last one started. Twins only
// decides whether a repeated name is logged. The placement arguments are passed through unchanged
// to EffectGroup::Play().
template <class... Placement>
std::shared_ptr<EffectGroup> UnitEffectsManager::PlayAll(std::string_view groupID, Twins twins,
                                                         const Placement&... placement) {
    if (!IsBattleWatched()) return nullptr;
    std::shared_ptr<EffectGroup> played;
    engine::Guarded(this, "playing an effect group", [&] {
        for (const EffectGroup& group : m_attackEffectGroups) {
            if (group.ID != groupID) continue;
            if (played && twins == Twins::Reported) {
                engine::Log(engine::LogLevel::Warning, "two effect groups \"" + group.ID + "\" on \"" +
                                                           sceneObject().Name() + "\": give each a name of its own");
            }
            played = group.Clone();
            // The global manager passes no transform of its own, since it stands for no single
            // unit.
            played->Play(m_isGlobalManager ? nullptr : &transform(), m_speedModifier, placement...);
        }
    });
    // The global manager stops here even when it found nothing, which ends the recursion below
    // after one step. A group found there plays with that manager's speed multiplier, not this
    // unit's.
    if (played || m_isGlobalManager) return played;
    UnitEffectsManager* ofMatch = OfMatch();
    return ofMatch ? ofMatch->PlayAll(groupID, twins, placement...) : nullptr;
}
