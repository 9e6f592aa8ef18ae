#include "game/ui/ui_types.h"

#include "engine/content/content_checks.h"
#include "game/audio/audio_types.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/ui/cameras/placement.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/cameras/ui_renderer.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/dialogs/dialog_object_tracker.h"
#include "game/ui/images/autocropped_image.h"
#include "game/ui/images/choose_image_sprite.h"
#include "game/ui/images/detail_image.h"
#include "game/ui/images/dynamic_load.h"
#include "game/ui/images/mesh_effects.h"
#include "game/ui/images/qm_image.h"
#include "game/ui/images/tintable.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/input/buttons/interaction.h"
#include "game/ui/input/buttons/press_and_hold.h"
#include "game/ui/input/buttons/slide_toggle.h"
#include "game/ui/input/drag_receiver.h"
#include "game/ui/input/draggable.h"
#include "game/ui/input/forward_events.h"
#include "game/ui/input/input_field.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/input/toggle_group.h"
#include "game/ui/layout/call_to_action.h"
#include "game/ui/layout/configurable_layout_groups.h"
#include "game/ui/layout/description.h"
#include "game/ui/layout/device_size_canvas_scaler.h"
#include "game/ui/layout/safezone_manager.h"
#include "game/ui/overlays/locked_screen_overlay.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/overlays/screen_blocker.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/overlays/simple_canvas_fader.h"
#include "game/ui/panels/info_panel.h"
#include "game/ui/panels/panel_manager.h"
#include "game/ui/panels/panel_tweener.h"
#include "game/ui/screens/screen_checks.h"
#include "game/ui/screens/screen_ground.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/scrolling/hint_arrows.h"
#include "game/ui/scrolling/infinite_auto_scroller.h"
#include "game/ui/scrolling/page_index.h"
#include "game/ui/scrolling/snap_element_to_top.h"
#include "game/ui/skin/button_motion.h"
#include "game/ui/skin/press_feedback.h"
#include "game/ui/skin/root.h"
#include "game/ui/skin/text_check.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/ftue.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "game/ui/text/data_binding_manager.h"
#include "game/ui/text/entry_length_label.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/text/string_id.h"
#include "game/ui/text/tag.h"
#include "game/ui/tooltips/creators.h"
#include "game/ui/tooltips/layout_variants.h"
#include "game/ui/tooltips/notification_toast.h"
#include "game/ui/tweens/cycler.h"
#include "game/ui/tweens/delays.h"
#include "game/ui/tweens/driven.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/ui/tweens/kinds/placement.h"
#include "game/ui/tweens/kinds/progress.h"
#include "game/ui/tweens/kinds/text.h"
#include "game/ui/tweens/paths/hints.h"
#include "game/ui/tweens/tweener_audio.h"
#include "game/ui/tweens/tweener_group.h"

namespace {

void AddTweens() {
    engine::TypeRegistry::Add<Tweenable_Base, Tweener, SmoothTweener, TweenerGroup, TweenPreviewer>();
    engine::TypeRegistry::Add<TweenSequencer, SetTweenDelayByChildIndex, TweenCycler, TweenerAudio>();
    engine::TypeRegistry::Add<TweenAlpha, TweenColor, TweenScaleAndBrightness, TweenScaleAndLightness,
                              TweenerMaterialAlpha>();
    engine::TypeRegistry::Add<TweenerScaleAndAlpha, TweenPosition, TweenRotation, TweenScale, TweenRectAnchors,
                              TweenRectSize>();
    engine::TypeRegistry::Add<TweenSize, TweenerUILayoutElement, TweenImageFill, TweenTimeline>();
    engine::TypeRegistry::Add<TweenNumberValue, TweenTextAlpha, TweenTextReveal>();
    engine::TypeRegistry::Add<DrivenTweener, DrivenTweenAlpha, DrivenTweenPosition, DrivenTweenScale,
                              DrivenTweenerGroup>();
    engine::TypeRegistry::Add<BaseAnimatableOverTime, BezierLerpOverTime, LerpPositionOverTime, RotateTowardsTarget>();
    engine::TypeRegistry::Add<StitchedMarker, BezierLerpOverTimeHint, LerpPositionOverTimeHint,
                              RotateTowardsTargetHint>();
    engine::TypeRegistry::Add<SetPositionHint>();
}

void AddTextsAndBindings() {
    engine::TypeRegistry::Add<UITextStyle, UIText, UIStringID, UITag, UITextEntryLengthLabel>();
    engine::TypeRegistry::Add<UITextNumberTicker, UITextNumberTickerAudioType>();
    engine::TypeRegistry::Add<DataBinding, DataBindingView, DataBindingManager, CallToActionManager_QM,
                              CallToActionElement_QM>();
}

void AddInput() {
    engine::TypeRegistry::Add<PointerInputModule_QM, ButtonHandler, ForwardUIEvents, BetterToggleGroup>();
    engine::TypeRegistry::Add<UIDraggable, UIDragReceiver, UIDragAudioType, UIDropAudioType, InputFieldEx,
                              InputFieldEventWrapper>();
    engine::TypeRegistry::Add<StyledButton, UIButton_Base, UIButton_Cor, UIButtonStyle_Cor, UISlideToggle>();
    engine::TypeRegistry::Add<UIButton_Base_New, UIButton_Cor_New, UIButtonStyle_Cor_New>();
    engine::TypeRegistry::Add<PressAndHoldButton, ButtonInteraction, ButtonHoldInteraction,
                              ButtonPressureInteraction>();
}

void AddImagesAndCameras() {
    engine::TypeRegistry::Add<DetailImage, QMImage, AutocroppedImage, ChooseImageSprite, UIDynamicLoad, UITintable>();
    engine::TypeRegistry::Add<ClippedImageEffect, UIVertexGradient>();
    engine::TypeRegistry::Add<UICamera, CanvasCameraConnector, UICameraDependentClearFlags, UIRenderer>();
    engine::TypeRegistry::Add<UIScaleToFit, AlignCameraToRectTransform, BillboardTransform, UniformScale>();
}

void AddLayout() {
    engine::TypeRegistry::Add<SafezoneDevicePreset, SafezoneManager_QM, SafezoneManager, SafezoneAdjustment>();
    engine::TypeRegistry::Add<iPhoneXAdjustRectTransform, DeviceSizeCanvasScaler_QM, DeviceSizeCanvasScaler,
                              Description>();
    engine::TypeRegistry::Add<ConfigurableGridLayoutGroup, ConfigurableHorizontalLayoutGroup,
                              ConfigurableVerticalLayoutGroup>();
    engine::TypeRegistry::Add<ScrollPanelHintArrows, ScrollPanelHintLayout, SnapVerticalScrollElementToTop>();
    engine::TypeRegistry::Add<UIInfiniteAutoScroller, UIScrollPageIndex>();
}

void AddScreens() {
    engine::TypeRegistry::Add<BaseUI, BaseScreen, ScreenManager, ScreenManifest, ScreenGround, BaseOverlay,
                              OverlayManager>();
    engine::TypeRegistry::Add<ScreenFade, SimpleCanvasFader, LockedScreenOverlay, UITouchKeyboardBlocker>();
}

void AddPanelsAndTooltips() {
    engine::TypeRegistry::Add<UIPanel, UIPanelTweener, UIPanelList, UIPanelManager, UIPanelRegister, UIPanelLoader>();
    engine::TypeRegistry::Add<RevealableUIElement, UIInfoPanel_QM, UIInfoElement_Base, UIInfoElement_Text,
                              UIInfoElement_Image>();
    engine::TypeRegistry::Add<UIInfoElement_DesiredHeight, UIInfoElement_Button, UIInfoElement_Static>();
    engine::TypeRegistry::Add<UIToolTipLayout, UIToolTipLayout_Bouncing, UIToolTipLayout_Spotlight>();
    engine::TypeRegistry::Add<UIToolTipCreatorBase, UIToolTip_Simple, AbstractNotificationToast<>>();
}

void AddDialogs() {
    engine::TypeRegistry::Add<UIDialogManager, DialogDisplayer, DialogObjectTracker, DialogsScene, UIStyle_Dialog,
                              UIDialog>();
    engine::TypeRegistry::Add<DialogDefinitionAsset_Base, DialogDefinitionAsset_General, DialogDefinitionAsset_Info>();
    engine::TypeRegistry::Add<DialogDefinitionAsset_FTUE, DialogDefinitionAsset_Server>();
    engine::TypeRegistry::Add<UIDialog_General, UIDialog_Info, UIDialog_Guidance, UIDialog_FTUE,
                              UIDialog_AuthConflict>();
    engine::TypeRegistry::Add<UIDialog_Server, UIDialog_ServerMaintenance, UIDialog_UpdateRequired>();
}

}  // namespace

void RegisterUITypes() {
    RegisterAudioTypes();
    engine::TypeRegistry::BeginModule(
        QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Framework));
    AddTweens();
    AddTextsAndBindings();
    AddInput();
    AddImagesAndCameras();
    AddLayout();
    AddScreens();
    AddPanelsAndTooltips();
    AddDialogs();
    engine::TypeRegistry::Add<UIRoot, ButtonMotion, PressFeedback>();
    engine::ContentChecks::Add(CheckScreensAndDialogs);
    engine::ContentChecks::Add(CheckTexts);
}
