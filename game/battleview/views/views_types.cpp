/*
 * Registers the battle view component types with the engine's type registry, as one batch.
 * RegisterViewsTypes opens the module of the game assembly and then adds the types one after
 * another, from arena props to spell views and effect helpers. It holds no state of its own, so
 * the registry is the one thing it changes. A new view component is added by including its header
 * above and giving it a line in the list.
 */
#include "game/battleview/views/views_types.h"

#include "game/battleview/views/arena/portal.h"
#include "game/battleview/views/models/listeners.h"
#include "game/battleview/views/models/placers.h"
#include "game/battleview/views/spells/mercury_blades.h"
#include "game/battleview/views/spells/phoenix.h"
#include "game/battleview/views/spells/pitlaunchers.h"
#include "game/battleview/views/spells/strikes.h"
#include "game/battleview/views/spells/swarms.h"
#include "game/core/utilities/reflection_helper.h"

// BeginModule comes before the first Add, so the module name is in place when the types arrive.
void RegisterViewsTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AnimVFXTriggerListener>();
    TypeRegistry::Add<BatSwarm_BatFlutter>();
    TypeRegistry::Add<BatSwarm_View>();
    TypeRegistry::Add<BlazingSkull_View>();
    TypeRegistry::Add<FootOfThudd_View>();
    TypeRegistry::Add<GruddsMightyMushroom_View>();
    TypeRegistry::Add<LerpWorldPositions>();
    TypeRegistry::Add<LockstepTimelineMeshSwapper>();
    TypeRegistry::Add<MercuryBlades_View>();
    TypeRegistry::Add<PhantomHordes_View>();
    TypeRegistry::Add<Pitlaunchers_View>();
    TypeRegistry::Add<PlayGateOpeningAnimationOnEvent>();
    TypeRegistry::Add<PortalColorController>();
    TypeRegistry::Add<PortalRuneVisualManager>();
    TypeRegistry::Add<QM::VFXAnimArray>();
    TypeRegistry::Add<RimecrestPhoenix_View>();
    TypeRegistry::Add<RotateOnAttackComponent_View>();
    TypeRegistry::Add<StarhollowPendulum_View>();
    TypeRegistry::Add<UnflipParticlesX>();
    TypeRegistry::Add<VFXAnimEventHandler>();
    TypeRegistry::Add<VFXAttach>();
    TypeRegistry::Add<VFXScalerComponent>();
}
