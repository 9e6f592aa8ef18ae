#include "game/widgets/widget_types.h"

#include "engine/types/type_info.h"
#include "game/player/model/model_types.h"
#include "game/ui/screens/screen_navigator.h"
#include "game/ui/ui_types.h"
#include "game/widgets/controls/button_handler_state.h"
#include "game/widgets/controls/input_field_with_error_states.h"
#include "game/widgets/controls/web_view.h"
#include "game/widgets/currency/animation_source.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/display_provider.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/subtraction_effect.h"
#include "game/widgets/currency/timers/timed_objects.h"
#include "game/widgets/dialogs/dialog_loader.h"
#include "game/widgets/dialogs/message_box.h"
#include "game/widgets/display/bars/feedback_text.h"
#include "game/widgets/display/bars/gradients.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/display/bars/progress_pips.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"
#include "game/widgets/display/effects/colors.h"
#include "game/widgets/display/effects/fades.h"
#include "game/widgets/display/effects/labels.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/effects/scenery.h"
#include "game/widgets/display/fitters/aspect_fitters.h"
#include "game/widgets/display/fitters/conditional.h"
#include "game/widgets/display/fitters/size_fitters.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/display/rarity/rarity_recolor.h"
#include "game/widgets/display/rarity/recursive_saturation.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"
#include "game/widgets/display/timelines/timeline_sequence.h"
#include "game/widgets/display/timelines/triggers.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/simplified_tooltip.h"
#include "game/widgets/display/viewer/placers.h"
#include "game/widgets/display/viewer/rotatable.h"
#include "game/widgets/display/viewer/rotate_with_input.h"
#include "game/widgets/display/viewer/rotators.h"
#include "game/widgets/navigation/back_button_manager.h"
#include "game/widgets/navigation/carousel_overlay.h"
#include "game/widgets/navigation/carousel_parts.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"
#include "game/widgets/navigation/lists/list_parts.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "game/widgets/navigation/tabs/pagination.h"
#include "game/widgets/navigation/tabs/stats_tabs.h"
#include "game/widgets/navigation/tabs/tab_group.h"

namespace {

template <class... Classes>
void AddWidgets() {
    (engine::TypeRegistry::Add<Classes>(), ...);
}

void AddNavigation() {
    AddWidgets<CarouselOverlay, CarouselTarget, ScrollTransitionController, ScrollForwarder, BackButtonManager>();
    AddWidgets<NavBarOverlay, NavBarButtonLockHandler, LockedCarouselScreens>();
    AddWidgets<UITabGroup, UITabButton, UIStatsTabGroup, UIStatsTab, PaginationGroup, PaginationPip>();
    AddWidgets<SnappableScrollList, ListSnapButton, AbstractJaggedListTile, AbstractDropdown, AbstractSocialRow>();
    AddWidgets<GridWrap, SelectionHighlight>();
    ScreenNavigator::Register<CarouselScreenNavigator>();
}

void AddDisplays() {
    AddWidgets<RarityColors, RarityRecolor, RecursiveSaturation, CorvaneTooltip, SimplifiedTooltip>();
    AddWidgets<MetaAnimTimelines, MetaAnimTimelineManager, MetaAnimDynamicTimelineManager, UITimelineSequence>();
    AddWidgets<FrontEndAnimationTrigger, OnEnableEventTrigger, TimelineUtilities>();
    AddWidgets<UINotificationCounter, SmoothFillBar, UIColoredFeedbackText, ProgressBarWithPips, ProgressPip>();
    AddWidgets<GradientProgressPicker, GradientCreator>();
    AddWidgets<DrivenRotatable, InputRotatable, RotateWithInput, RotatorScaler, RotatorPingPong>();
    AddWidgets<RotateAroundX, RotateAroundZ, ResetHeight, ResetOrientation, PositionMarkerToInput>();
}

void AddEffectsAndFitters() {
    AddWidgets<ImageReveal, ImageMaskUsingUV1, Skew, BurnReveal, FadeMeshWithCanvasGroup, CanvasGroupAlphaController>();
    AddWidgets<UIAutoHide, GraphicColorKeepAlpha, UICopyTextColor, FallbackText, VersionInfo>();
    AddWidgets<FrontEndArcScaler, FakeCloth, StarryBackgroundOverlay, StarryBackgroundFrontOverlay>();
    AddWidgets<AdjustRectWithAspectRatio, ContentPanelScaler, FitOtherRectTransform, ScaleFitter>();
    AddWidgets<HorizontalOrVerticalLayoutGroupFitter, ConditionalEnableOrientation, ConditionalObjectDisable>();
    AddWidgets<AssetContainer>();
}

void AddTimersAndCurrency() {
    AddWidgets<FrontEndTimer, FrontEndTimerSubtractionEffect, FrontEndCountdownWidget, AutoExpireTimer>();
    AddWidgets<HideByTimeRemaining, TimedObjectCycle, CurrencyAssets, CurrencyAnimationSource>();
    AddWidgets<CurrencyDisplayProvider>();
}

}  // namespace

void RegisterWidgetTypes() {
    RegisterUITypes();
    RegisterPlayerModelTypes();
    AddNavigation();
    AddDisplays();
    AddEffectsAndFitters();
    AddTimersAndCurrency();
    AddWidgets<ButtonHandlerState, InputFieldWithErrorStates, CorvaneWebView>();
    AddWidgets<CorvaneDialogLoader, CorvaneDialogReparenter, UIMessageBox>();
}
