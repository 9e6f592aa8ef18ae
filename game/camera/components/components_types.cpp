/*
 * Enters the component and asset types of the camera code in the engine's type registry, under the
 * name of the game's assembly. One function does it all: it opens the module and then adds the
 * types one after another. The headers are included because each Add takes a type as its template
 * argument.
 */
#include "game/camera/components/components_types.h"

#include "game/camera/components/animators/glow.h"
#include "game/camera/components/animators/materials.h"
#include "game/camera/components/animators/rotators.h"
#include "game/camera/components/menus/particles.h"
#include "game/camera/components/menus/scrolling.h"
#include "game/camera/components/meshes/card_uvs.h"
#include "game/camera/components/meshes/lighting.h"
#include "game/camera/components/meshes/mesh_paint.h"
#include "game/camera/components/meshes/multi_mesh.h"
#include "game/camera/components/meshes/spiral.h"
#include "game/camera/components/view/explosion.h"
#include "game/camera/components/view/look_at.h"
#include "game/camera/components/view/projection.h"
#include "game/core/utilities/reflection_helper.h"

// The list is in alphabetical order, with the types from QM together under their prefix. A new
// component of this code belongs here as well as having its own Describe.
void RegisterCameraComponentTypes() {
    using engine::TypeRegistry;
    // Must come before the first Add: those calls name no module themselves and rely on the one
    // begun here.
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AlignRotationWithScreen>();
    TypeRegistry::Add<AnimateAlphaOnScroll>();
    TypeRegistry::Add<ApplySheen>();
    TypeRegistry::Add<ContinuousTransformAxisRotator>();
    TypeRegistry::Add<ExplosionVfxDebris>();
    TypeRegistry::Add<ForceSetRenderQueue>();
    TypeRegistry::Add<FreeCameraFadeToBlack>();
    TypeRegistry::Add<FrontEndScreenBlur>();
    // This type and the two others that rewrite card and extent UVs share the base
    // ExtentsMeshModifier. The base is left out, as its Rewrite is pure virtual and no object of
    // it can exist.
    TypeRegistry::Add<GenerateCardArtUVs>();
    TypeRegistry::Add<GenerateCardRingUVs>();
    TypeRegistry::Add<GenerateSpecularLUT>();
    TypeRegistry::Add<GenerateUV1FromXYExtents>();
    TypeRegistry::Add<GrabScreenCameraEffect>();
    TypeRegistry::Add<IncreaseLightIntensityOnEnable>();
    TypeRegistry::Add<LookAtWorldPosFromMessage>();
    // Its nested Mapping describes itself as a record, not as a class, and has no entry here.
    TypeRegistry::Add<MaterialTimingController>();
    TypeRegistry::Add<OffCenterProjection>();
    TypeRegistry::Add<ParticleEmitterObjectScaler>();
    TypeRegistry::Add<ParticleGroupVisibilityToggler>();
    TypeRegistry::Add<PulseEmissive>();
    TypeRegistry::Add<QM::ExplosionVfx>();
    TypeRegistry::Add<QM::MeshPaint>();
    TypeRegistry::Add<QM::MeshPaintAsset>();
    TypeRegistry::Add<QM::MeshPaintEditableInstance>();
    TypeRegistry::Add<QM::MeshPaintMesh>();
    TypeRegistry::Add<QM::MultiMesh>();
    TypeRegistry::Add<QM::MultiMeshAsset>();
    TypeRegistry::Add<RandomTransformAxisRotator>();
    TypeRegistry::Add<ScanlineController>();
    TypeRegistry::Add<SetMaterialPropertyBlock>();
    TypeRegistry::Add<ShaderAttributeTween>();
    TypeRegistry::Add<ShadowSetup>();
    TypeRegistry::Add<SpiralMeshGen>();
    TypeRegistry::Add<SpiralStrip>();
    TypeRegistry::Add<TimedDespawn>();
    TypeRegistry::Add<UVScroll>();
}
