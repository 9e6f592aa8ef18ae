#include "game/ui/ui_types.h"

#include "game/audio/audio_types.h"
#include "game/core/utilities/reflection_helper.h"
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
#include "game/ui/text/data_binding_manager.h"
#include "game/ui/text/entry_length_label.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/text/string_id.h"
#include "game/ui/text/tag.h"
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

template <class... Classes>
void AddUIClasses() {
    (engine::TypeRegistry::Add<Classes>(), ...);
}

void AddTweens() {
    AddUIClasses<Tweenable_Base, Tweener, SmoothTweener, TweenerGroup, TweenPreviewer>();
    AddUIClasses<TweenSequencer, SetTweenDelayByChildIndex, TweenCycler, TweenerAudio>();
    AddUIClasses<TweenAlpha, TweenColor, TweenScaleAndBrightness, TweenScaleAndLightness, TweenerMaterialAlpha>();
    AddUIClasses<TweenerScaleAndAlpha, TweenPosition, TweenRotation, TweenScale, TweenRectAnchors, TweenRectSize>();
    AddUIClasses<TweenSize, TweenerUILayoutElement, TweenImageFill, TweenTimeline>();
    AddUIClasses<TweenNumberValue, TweenTextAlpha, TweenTextReveal>();
    AddUIClasses<DrivenTweener, DrivenTweenAlpha, DrivenTweenPosition, DrivenTweenScale, DrivenTweenerGroup>();
    AddUIClasses<BaseAnimatableOverTime, BezierLerpOverTime, LerpPositionOverTime, RotateTowardsTarget>();
    AddUIClasses<StitchedMarker, BezierLerpOverTimeHint, LerpPositionOverTimeHint, RotateTowardsTargetHint>();
    AddUIClasses<SetPositionHint>();
}

void AddTextsAndBindings() {
    AddUIClasses<UITextStyle, UIText, UIStringID, UITag, UITextEntryLengthLabel>();
    AddUIClasses<UITextNumberTicker, UITextNumberTickerAudioType>();
    AddUIClasses<DataBinding, DataBindingView, DataBindingManager, CallToActionManager_QM, CallToActionElement_QM>();
}

void AddInput() {
    AddUIClasses<PointerInputModule_QM, ButtonHandler, ForwardUIEvents, BetterToggleGroup>();
    AddUIClasses<UIDraggable, UIDragReceiver, UIDragAudioType, UIDropAudioType, InputFieldEx, InputFieldEventWrapper>();
    AddUIClasses<StyledButton, UIButton_Base, UIButton_Cor, UIButtonStyle_Cor, UISlideToggle>();
    AddUIClasses<UIButton_Base_New, UIButton_Cor_New, UIButtonStyle_Cor_New>();
    AddUIClasses<PressAndHoldButton, ButtonInteraction, ButtonHoldInteraction, ButtonPressureInteraction>();
}

}  // namespace

void RegisterUITypes() {
    RegisterAudioTypes();
    engine::TypeRegistry::BeginModule(
        QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Framework));
    AddTweens();
    AddTextsAndBindings();
    AddInput();
}
