/*
 * Enters the assets and components of this part of the engine into the TypeRegistry, where a class
 * can be looked up by name. The loader of timeline tracks depends on that: it searches there for
 * the "class" that content writes and reports a fault when it finds none. So this has to run
 * before such content is loaded.
 */
#include "engine/shown/shown_types.h"

#include "engine/shown/bodies/collider.h"
#include "engine/shown/bodies/mesh_collider.h"
#include "engine/shown/bodies/rigid_body.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/models/shape_mesh.h"
#include "engine/shown/models/still_mesh.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/clip_player.h"
#include "engine/shown/motion/timeline.h"
#include "engine/shown/pictures/alpha_texture.h"
#include "engine/shown/pictures/made_textures.h"
#include "engine/shown/pictures/render_texture.h"
#include "engine/shown/pictures/texture_3d.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/light.h"
#include "engine/shown/views/light_probes.h"
#include "engine/shown/views/reflection_probe.h"
#include "engine/shown/views/virtual_camera.h"

namespace engine {

// A track class that content is to name needs its line here as well as its Describe, or the loader
// skips the track.
void RegisterShownTypes() {
    TypeRegistry::Add<Texture>();
    TypeRegistry::Add<RenderTexture>();
    TypeRegistry::Add<AlphaTexture>();
    TypeRegistry::Add<Texture3D>();
    TypeRegistry::Add<GradientTexture>();
    TypeRegistry::Add<NoiseTexture>();
    TypeRegistry::Add<ColorLookUp>();
    TypeRegistry::Add<Material>();
    TypeRegistry::Add<Mesh>();
    TypeRegistry::Add<StillMesh>();
    TypeRegistry::Add<ShapeMesh>();
    TypeRegistry::Add<MeshFilter>();
    TypeRegistry::Add<MeshRenderer>();
    TypeRegistry::Add<SkinnedMeshRenderer>();
    TypeRegistry::Add<LineRenderer>();
    TypeRegistry::Add<TrailRenderer>();
    TypeRegistry::Add<Light>();
    TypeRegistry::Add<ReflectionProbe>();
    TypeRegistry::Add<LightProbes>();
    TypeRegistry::Add<Camera>();
    TypeRegistry::Add<ParticleSystem>();
    TypeRegistry::Add<AnimationClip>();
    TypeRegistry::Add<AnimatorStates>();
    TypeRegistry::Add<ClipOverrides>();
    TypeRegistry::Add<Animator>();
    TypeRegistry::Add<ClipPlayer>();
    // This and the next two can stand in the track list of a timeline. Their base TimelineTrack is
    // not entered here; the loader reaches it through TypeInfo::Of, to test that a class it found
    // is a kind of track.
    TypeRegistry::Add<TimelineGroup>();
    TypeRegistry::Add<ActivationTrack>();
    TypeRegistry::Add<AnimationTrack>();
    TypeRegistry::Add<Timeline>();
    TypeRegistry::Add<TimelinePlayer>();
    TypeRegistry::Add<VirtualCamera>();
    TypeRegistry::Add<CameraBrain>();
    TypeRegistry::Add<ShotTrack>();
    TypeRegistry::Add<BoxCollider>();
    TypeRegistry::Add<SphereCollider>();
    TypeRegistry::Add<CapsuleCollider>();
    TypeRegistry::Add<MeshCollider>();
    TypeRegistry::Add<RigidBody>();
}

}  // namespace engine
