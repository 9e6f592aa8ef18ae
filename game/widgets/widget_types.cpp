/*
 * Enters the widget classes into the engine's type registry, one helper for each area.
 * RegisterWidgetTypes is the way in: it registers the UI and player model types, runs the helpers,
 * adds the controls and dialogs that no helper covers, and finally hands over two content checks.
 * The lists are kept by hand, so a new class needs both its header above and an entry in one of
 * them.
 */
#include "game/widgets/widget_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/player/model/model_types.h"
#include "game/ui/screens/screen_navigator.h"
#include "game/ui/ui_types.h"
#include "game/widgets/button_check.h"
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
#include "game/widgets/display/effects/generic_event_ui.h"
#include "game/widgets/display/effects/labels.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/effects/scenery.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"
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
#include "game/widgets/widget_checks.h"

namespace {

// Everything here is named at compile time: a class that is renamed or removed elsewhere breaks
// the build at its entry, while one that is merely left out of the lists goes unnoticed by the
// compiler.
void AddNavigation() {
    engine::TypeRegistry::Add<CarouselOverlay, CarouselTarget, ScrollTransitionController, ScrollForwarder,
                              BackButtonManager>();
    // The lock handler and the locked screens are registered along with the bar.
    engine::TypeRegistry::Add<NavBarOverlay, NavBarButtonLockHandler, LockedCarouselScreens>();
    engine::TypeRegistry::Add<UITabGroup, UITabButton, UIStatsTabGroup, UIStatsTab, PaginationGroup, PaginationPip>();
    engine::TypeRegistry::Add<SnappableScrollList, ListSnapButton, AbstractJaggedListTile, AbstractDropdown,
                              AbstractSocialRow>();
    engine::TypeRegistry::Add<GridWrap, SelectionHighlight>();
    // The navigator takes another way than the classes above: it is registered with
    // ScreenNavigator and not with the type registry.
    ScreenNavigator::Register<CarouselScreenNavigator>();
}

// Mixes components that sit in scene trees with plain data. RarityColors, for one, is met by the
// content check as an object loaded straight from a file, not as part of a tree.
void AddDisplays() {
    engine::TypeRegistry::Add<RarityColors, RarityRecolor, RecursiveSaturation, CorvaneTooltip, SimplifiedTooltip>();
    // CheckWidgetContent looks for both kinds of manager in the scene trees. Another kind of
    // manager would need an entry here and a loop of its own in that check.
    engine::TypeRegistry::Add<MetaAnimTimelines, MetaAnimTimelineManager, MetaAnimDynamicTimelineManager,
                              UITimelineSequence>();
    engine::TypeRegistry::Add<FrontEndAnimationTrigger, OnEnableEventTrigger, TimelineUtilities>();
    // GuildEmblemData is the data that the content check reads through its Instance, unlike its
    // neighbours in this list.
    engine::TypeRegistry::Add<UINotificationCounter, SmoothFillBar, UIColoredFeedbackText, ProgressBarWithPips,
                              ProgressPip, GuildEmblemDisplay, GuildEmblemData>();
    engine::TypeRegistry::Add<GradientProgressPicker, GradientCreator>();
    engine::TypeRegistry::Add<DrivenRotatable, InputRotatable, RotateWithInput, RotatorScaler, RotatorPingPong>();
    engine::TypeRegistry::Add<RotateAroundX, RotateAroundZ, ResetHeight, ResetOrientation, PositionMarkerToInput>();
}

// Mesh and canvas effects, text and colour helpers, background scenery, and what fits or hides
// objects by the room they have.
void AddEffectsAndFitters() {
    engine::TypeRegistry::Add<ImageReveal, ImageMaskUsingUV1, Skew, BurnReveal, FadeMeshWithCanvasGroup,
                              CanvasGroupAlphaController>();
    engine::TypeRegistry::Add<UIAutoHide, GraphicColorKeepAlpha, UICopyTextColor, FallbackText, VersionInfo>();
    engine::TypeRegistry::Add<FrontEndArcScaler, FakeCloth, StarryBackgroundOverlay, StarryBackgroundFrontOverlay>();
    engine::TypeRegistry::Add<AdjustRectWithAspectRatio, ContentPanelScaler, FitOtherRectTransform, ScaleFitter>();
    engine::TypeRegistry::Add<HorizontalOrVerticalLayoutGroupFitter, ConditionalEnableOrientation,
                              ConditionalObjectDisable>();
    engine::TypeRegistry::Add<AssetContainer, GenericEventUIView>();
}

// Timers stand with the currencies here as their headers do, in the currency folder.
void AddTimersAndCurrency() {
    engine::TypeRegistry::Add<FrontEndTimer, FrontEndTimerSubtractionEffect, FrontEndCountdownWidget,
                              AutoExpireTimer>();
    // CurrencyAssets holds the rows that the currency check asks for by type. The check expects
    // one for each currency except UNKNOWN, so a new currency needs a row as well as an enum
    // member.
    engine::TypeRegistry::Add<HideByTimeRemaining, TimedObjectCycle, CurrencyAssets, CurrencyAnimationSource>();
    engine::TypeRegistry::Add<CurrencyDisplayProvider>();
}

}  // namespace

// The types of the layers below come first and the widgets after them. The checks are added last,
// when all the types named here have been entered.
void RegisterWidgetTypes() {
    RegisterUITypes();
    RegisterPlayerModelTypes();
    AddNavigation();
    AddDisplays();
    AddEffectsAndFitters();
    AddTimersAndCurrency();
    // These belong to no helper: the controls' button state, input field and web view, then the
    // dialogs.
    engine::TypeRegistry::Add<ButtonHandlerState, InputFieldWithErrorStates, CorvaneWebView, WebPageBlock>();
    engine::TypeRegistry::Add<CorvaneDialogLoader, CorvaneDialogReparenter, UIMessageBox>();
    // The functions themselves are passed, not their results, so this code doesn't run the checks
    // while types are being registered.
    engine::ContentChecks::Add(CheckWidgetContent);
    engine::ContentChecks::Add(CheckButtons);
}
