/*
 * Enters the augmented reality interface components and dialogs into the engine's type registry,
 * in four calls grouped by purpose: buttons and mode hooks, placement and viewing, dialogs, and
 * movement copying. The function holds no state and creates no components itself.
 */
#include "game/ar/ui/ar_ui_types.h"

#include "engine/types/type_info.h"
#include "game/ar/ui/ar_buttons.h"
#include "game/ar/ui/ar_local_multiplayer_ui_control.h"
#include "game/ar/ui/ar_mode_event_hook.h"
#include "game/ar/ui/ar_mode_lighting_debug.h"
#include "game/ar/ui/ar_share_experience_button.h"
#include "game/ar/ui/ar_unit_viewer_controls.h"
#include "game/ar/ui/dialogs/ar_dialog_panels.h"
#include "game/ar/ui/mocap/ar_mocap_reactions.h"
#include "game/ar/ui/mocap/ar_mocap_recorder.h"
#include "game/ar/ui/mocap/ar_mocap_status.h"
#include "game/ar/ui/placement_reticule.h"

void RegisterARUITypes() {
    engine::TypeRegistry::Add<ARModeEventHook, ARModeFrontEndButton, ARModeUnitDetailsARToggleButton,
                              ARModeFullEnvironmentToggle, ARModeShareExperienceButton, ARModeLightingDebug>();
    engine::TypeRegistry::Add<ARModePlacementReticule, ARModePlacementReticuleAnimationMarkup, ARUnitViewerControls>();
    // UIDialog_ARInformation is listed along with the dialogs that name it as their base in
    // Describe.
    engine::TypeRegistry::Add<UIDialog_ARInformation, UIDialog_ARFrontEndOptions, UIDialog_ARShareExperience,
                              UIDialog_ARUnitViewerInstructions, UIDialog_ARMocapInstructions,
                              UIDialog_ArLocalMultiplayer, ArLocalMultiplayerUIControl>();
    // ARMocapReaction is abstract, yet it is listed as well, since four of the types here give it
    // as their base when they describe themselves.
    engine::TypeRegistry::Add<ARMocapStatusController, ARMocapStatusHelperAssets, ARMocapStatusVisualBlending,
                              ARMocapReaction, ARMocapToggleCurrentValueUpdater, ARMocapAnimSwapper,
                              ARMocapComponentToggle, ARMocapRecorder>();
}
