/*
 * Registers the camera, sequence and scenery classes with the engine, after the match and looks
 * types, and adds the content check for them. A class described elsewhere becomes known through
 * its line here, so a new camera needs one too.
 */
#include "game/camera/camera_types.h"

#include "engine/content/content_checks.h"
#include "game/camera/battle/camera_manager.h"
#include "game/camera/battle/hero_tracking_camera.h"
#include "game/camera/battle/movable_camera.h"
#include "game/camera/battle/placement_camera.h"
#include "game/camera/battle/zoomed_camera.h"
#include "game/camera/battle/zoomed_placement_camera.h"
#include "game/camera/camera_checks.h"
#include "game/camera/looks/looks_types.h"
#include "game/camera/scenery/ground.h"
#include "game/camera/scenery/props.h"
#include "game/camera/sequences/animator_param_track.h"
#include "game/camera/sequences/event_trigger_track.h"
#include "game/camera/sequences/fov_modifier_aspect_ratio.h"
#include "game/camera/sequences/rig_camera.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/match/match_types.h"

void RegisterCameraTypes() {
    // These run before the module is begun, so a module they begin themselves can't come between
    // it and the classes added below.
    RegisterMatchTypes();
    RegisterLooksTypes();
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));

    // The two base classes stand ahead of the five cameras that name one of them as their base in
    // Describe; a new base belongs up here as well.
    TypeRegistry::Add<CameraBase>();
    TypeRegistry::Add<CameraClamped>();
    TypeRegistry::Add<CameraManager>();
    TypeRegistry::Add<CameraManager_PreRigUpdate>();
    TypeRegistry::Add<CameraShake_New>();
    TypeRegistry::Add<HeroTrackingCamera>();
    TypeRegistry::Add<MovableCamera>();
    TypeRegistry::Add<PlacementCamera>();
    TypeRegistry::Add<ZoomedCamera>();
    TypeRegistry::Add<ZoomedPlacementCamera>();

    TypeRegistry::Add<AnimatorParamTrack>();
    TypeRegistry::Add<EventTriggerTrack>();
    TypeRegistry::Add<RigCamera>();
    TypeRegistry::Add<RigCameraPlayer>();
    TypeRegistry::Add<RigCameraSet>();
    TypeRegistry::Add<RigPlayerMappings>();
    TypeRegistry::Add<VirtualCameraFOVModifierAspectRatio>();

    TypeRegistry::Add<Scenery>();
    TypeRegistry::Add<SceneryGround>();
    TypeRegistry::Add<SceneryProps>();
    // Only the function is handed over; no content is read at this point.
    engine::ContentChecks::Add(CheckCameraContent);
}
