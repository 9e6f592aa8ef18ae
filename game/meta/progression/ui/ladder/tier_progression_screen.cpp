/*
 * Lays out the ladder as a row of entries, tutorial first, then realms, a divider and leagues, and
 * plays the move from one tier to another. Each way in builds a Settings value, and OnShowStarted
 * sets up the row from it before it either starts the animation or offers a season dialog.
 * m_settings says what the row shows, which during a change differs from where the player stood.
 * While a change runs, ChangeInProgress holds the input block, the lifted scroll limits and the
 * flag that keeps season dialogs back, and gives all of them back when the routine ends or is
 * stopped.
 */
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas_update.h"
#include "engine/time/clock.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/progression/model/messages.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/meta/progression/ui/ladder/wayfarer_entry.h"
#include "game/meta/progression/ui/progression_ui_types.h"
#include "game/meta/quests/model/quests/progress_reveals.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/model/player_messages.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

namespace {

PlayerData& Me() {
    return PlayerManager::Player();
}

// Does nothing while no tooltip instance exists; a null trigger gives a tooltip without an anchor.
void ShowTooltip(engine::SceneObject* trigger, const char* title, const char* text,
                 const engine::Ref<engine::Sprite>& icon) {
    const auto tooltip = CorvaneTooltip::Instance();
    if (!tooltip) return;
    tooltip->ShowStandardMode(title, text, icon, trigger ? engine::RectTransform::Of(*trigger) : nullptr);
}

// Lets code that knows only TierLadder, such as the ladder button, ask for the screen without
// depending on it.
class OpenLadder : public TierLadder {
    bool IsActive() const override {
        const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
        return screens && screens->IsScreenActive<TierProgressionScreen>();
    }
    void HighlightTier(int tier, StackInteraction interaction) override {
        TierProgressionScreen::HighlightTier(tier, interaction);
    }
    void ShowTierChange(int previousTier, int currentTier, bool isNewTier, StackInteraction interaction) override {
        TierProgressionScreen::ShowTierChange(previousTier, currentTier, isNewTier, interaction);
    }
};

}  // namespace

void InstallTierLadder() {
    // Static, so that the pointer given to Set stays valid after this function returns.
    static OpenLadder ladder;
    TierLadder::Set(&ladder);
}

// However the animation ends, the player can act again, is in the new tier, and the row has its limits.
class TierProgressionScreen::ChangeInProgress {
public:
    // The limits are read in the initialisers, before the body lifts them, or the destructor would
    // put back the lifted ones.
    explicit ChangeInProgress(TierProgressionScreen& screen)
        : m_screen(&screen),
          m_player(PlayerManager::Instance()->PlayerData()),
          m_limits(screen.m_scrollRect->Limits()) {
        screen.m_scrollRect->SetLimits(engine::ScrollLimits::Unrestricted);
        screen.m_isShowingTierChange = true;
    }
    ChangeInProgress(const ChangeInProgress&) = delete;
    // The screen may be gone by now, so it is checked. The player data is held by a pointer of its
    // own, so the pending tier change is cleared even then.
    ~ChangeInProgress() {
        if (m_screen) {
            m_screen->m_scrollRect->SetLimits(m_limits);
            m_screen->m_isShowingTierChange = false;
        }
        m_player->SetPendingTierChange(0);
    }

private:
    // Declared first and so destroyed last: input comes back only after the limits and the flag
    // have been restored.
    const InputBlock m_block{"a tier is locked or unlocked"};
    engine::Ref<TierProgressionScreen> m_screen;
    PlayerDataPtr m_player;
    engine::ScrollLimits m_limits;
};

void TierProgressionScreen::TransitionSettings::Describe(engine::TypeBuilder<TransitionSettings>& type) {
    type.Record("TierProgressionScreen.TransitionSettings");
    ENGINE_FIELDS(m_transitionType, m_initialDelay, m_scrollDuration, m_animationDelay, m_scrollCurve);
}

void TierProgressionScreen::Describe(engine::TypeBuilder<TierProgressionScreen>& type) {
    type.Class<BaseScreen>("TierProgressionScreen");
    ENGINE_FIELDS(m_scrollRect, m_entryContainer, m_realmEntryTemplate, m_leagueEntryTemplate,
                  m_lastLeagueEntryTemplate, m_minEntryAspectRatio, m_maxEntryAspectRatio,
                  m_proportionOfScrollerWidthPerEntry, m_centerScrollPositionOffset, m_wayfarerEntry,
                  m_tutorialTierEntry, m_seasonsDivider, m_transitionSettings, m_tierProgressBar,
                  m_FTUECometTooltipSprite, m_battlePointsTooltipSprite);
    type.Operation("LeaveScreen", &TierProgressionScreen::LeaveScreen);
    type.Operation("ShowBattlePointsTooltip", &TierProgressionScreen::ShowBattlePointsTooltip);
    type.Operation("ShowFTUECometTooltip", &TierProgressionScreen::ShowFTUECometTooltip);
    type.Operation("ShowSeasonsHelpInfo", &TierProgressionScreen::ShowSeasonsHelpInfo);
}

// --- Ways to it

TierProgressionScreen::Settings TierProgressionScreen::SettingsFor(int tier) {
    // All three tiers are alike, which means a ladder at rest. ShowTierChange and HighlightTier
    // start from this and replace only what differs.
    return {tier, tier, tier, false, false, SeasonsProvider::Instance()->ActiveSeasonId()};
}

void TierProgressionScreen::ShowTierChange(int previousTier, int currentTier, bool isNewTier,
                                           StackInteraction stackInteraction) {
    // The focus stays on the previous tier, so the row opens there and the animation scrolls it to
    // the current one.
    Settings settings = SettingsFor(previousTier);
    settings.CurrentTier = currentTier;
    settings.IsNewTier = isNewTier;
    ScreenManager::Instance()->Show<TierProgressionScreen>(settings, stackInteraction);
}

void TierProgressionScreen::HighlightTier(int tier, StackInteraction stackInteraction) {
    // Until the ladder tutorial is complete the player is shown at tier 0, whatever the real tier.
    Settings settings = SettingsFor(TutorialProgress::Get().IsSetComplete(TutorialSets::c_ladder) ? Me().Tier() : 0);
    // Keeps a tier beyond either end on the ladder: with 15 tiers, 20 becomes 15 and -1 becomes 0.
    settings.FocusOnTier = std::clamp(tier, 0, CurrentLadder().NumTiers());
    ScreenManager& screens = *ScreenManager::Instance();
    // A ladder that is already open is only scrolled. Its settings are replaced, but its entries
    // stay as InitTiers left them.
    if (auto* const open = dynamic_cast<TierProgressionScreen*>(screens.CurrentScreen())) {
        return open->FocusOnTier(settings);
    }
    screens.Show<TierProgressionScreen>(settings, stackInteraction);
}

// --- Coming and going

void TierProgressionScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    const Settings* const settings = payload.As<Settings>();
    // A screen shown without settings, for instance by its name alone, rests at the player's
    // actual tier.
    m_settings = settings ? *settings : SettingsFor(Me().ActualTier());
    InitTiers(ShowsTierChange());
    if (!TutorialProgress::Get().IsLastSetComplete())
        Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "RovorodOpened");
    ShowOverlays();
    if (ShowsTierChange()) {
        // Season dialogs wait for a change of tier: AnimateTierChange asks for them itself at its
        // end.
        StartTierChange();
    } else {
        OnSeasonsRefreshed();
    }
    // Comes after InitTiers, which has by then placed the pips and moved each end pip to the front
    // of the next entry.
    m_tierProgressBar->CreateBarSegments();
    Messaging::Dispatch(Messages::OnEnterTierProgressionScreen);
}

void TierProgressionScreen::ShowOverlays() {
    if (m_settings.HideOverlays) {
        RemoveRequiredOverlay("PlayerInfoOverlay");
        RemoveRequiredOverlay("CurrencyOverlay");
    } else {
        // An earlier visit may have removed overlays from this same screen, so the list is
        // restored and not taken for complete.
        RestoreRequiredOverlayList();
    }
    if (const auto overlays = OverlayManager::Instance())
        overlays->ShowOverlays(RequiredOverlays(), m_settings.HideOverlays);
}

void TierProgressionScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    // Ends a running change before the screen goes; the guard inside the routine then gives back
    // the input and the scroll limits.
    StopRoutine(m_tierChange);
    BaseScreen::OnHideStarted(payload, stackInteraction);
}

void TierProgressionScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    // Waits until the screen is hidden, so that the offer does not cover the ladder. It is made
    // only after a change into a new tier, not after a drop or a return.
    if (m_settings.IsNewTier && ShowsTierChange())
        StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(m_settings.CurrentTier);
}

void TierProgressionScreen::OnEnabled() {
    m_listening.To(Messages::OnPlayerEnrolledInSeason, this, &TierProgressionScreen::OnSeasonsRefreshed);
    m_listening.To(Messages::OnGotNewActiveSeason, this, &TierProgressionScreen::OnNewSeason);
    m_listening.To(Messages::OnFTUEBattlePointsChanged, this, &TierProgressionScreen::OnRankPointsGiven);
}

// The lesson that leads here gives some as it ends.
void TierProgressionScreen::OnRankPointsGiven(int /*change*/) {
    // Only texts and bar depend on the points gained, so the entries are not set up again.
    for (TierView* const tier : sceneObject().GetComponentsBelow<TierView>()) DataBinding::MarkChanged(*tier);
    m_tierProgressBar->CreateBarSegments();
}

void TierProgressionScreen::OnDisabled() {
    m_listening.Stop();
    // Repeated from OnHideStarted for a screen that is disabled without being hidden first.
    StopRoutine(m_tierChange);
}

void TierProgressionScreen::LeaveScreen() {
    // While input is restricted the press is dropped whole, so the tutorial is not told of a
    // closing that does not happen.
    if (PointerInputModule_QM::IsInputRestricted()) return;
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "TierProgressionScreenClosed");
    ScreenManager::Instance()->Show("HomeScreen", {}, StackInteraction::Replace);
}

// --- The row

float TierProgressionScreen::EntryWidth() const {
    // The wanted share of the view's width is held between two shapes given by its height. With a
    // view of 1600 by 800, a share of 0.5 and ratios of 0.6 and 0.9, the wish is 800 and the
    // limits are 480 and 720, so the entry is 720 wide. The minimum ratio must not exceed the
    // maximum, or clamp has no defined result.
    const engine::Rect view = m_scrollRect->Viewport().GetRect();
    return std::floor(std::clamp(view.width * m_proportionOfScrollerWidthPerEntry, view.height * m_minEntryAspectRatio,
                                 view.height * m_maxEntryAspectRatio));
}

TierProgressionEntry& TierProgressionScreen::EntryAt(std::size_t place,
                                                     const engine::Ref<TierProgressionEntry>& prototype) {
    // Makes an entry only for the place right after the last one, so places have to be asked for
    // in rising order. The prototype matters only then; an existing entry is returned as it was
    // made.
    if (place == m_spawnedEntries.size())
        m_spawnedEntries.emplace_back(&engine::Instantiate(*prototype, &m_entryContainer->sceneObject()));
    return *m_spawnedEntries[place];
}

void TierProgressionScreen::SetUpEntry(TierProgressionEntry& entry, int tier, float width, bool tierChange) {
    entry.sceneObject().SetActive(true);
    // Moves the entry to the end of the row. As InitTiers goes through the tiers in rising order,
    // this leaves reused and new entries alike in the order of their tiers.
    entry.sceneObject().SetSiblingIndex(m_entryContainer->sceneObject().ChildCount() - 1);
    // Before SetTier, which places the pips along this width.
    entry.SetWidth(width);
    entry.SetTier(tier, m_settings.CurrentTier, WhileAlive(this, &TierProgressionScreen::RefreshTierCardLists),
                  tierChange);
    // A new tier is new only while it is reached.
    entry.SetState(m_settings.CurrentTier < tier, tierChange && m_settings.IsNewTier && tier == m_settings.CurrentTier);
}

void TierProgressionScreen::InitTiers(bool tierChange) {
    const float width = EntryWidth();
    // Tiers start at 1, so a league threshold of 11 leaves 10 realms, at places 0 to 9. With 5
    // leagues the row goes on to place 14, which is tier 15. Without an active season there are no
    // leagues at all.
    const auto realmCount = static_cast<std::size_t>(std::max(0, CurrentLadder().LeaguesTierThreshold() - 1));
    const SeasonsProvider& seasons = *SeasonsProvider::Instance();
    const auto leagueCount = static_cast<std::size_t>(seasons.HasActiveSeason() ? seasons.GetLeaguesCount() : 0);
    // This entry is part of the scene and not of m_spawnedEntries. It keeps its own width and is
    // never locked.
    m_tutorialTierEntry->SetTier(0, m_settings.CurrentTier,
                                 WhileAlive(this, &TierProgressionScreen::RefreshTierCardLists), false);
    m_tutorialTierEntry->SetState(false, false);
    for (std::size_t place = 0; place < realmCount + leagueCount; ++place) {
        const bool isLast = place + 1 == realmCount + leagueCount;
        // The realm test comes first, so the template for the last entry is used only when that
        // entry is a league.
        TierProgressionEntry& entry = EntryAt(place, place < realmCount ? m_realmEntryTemplate
                                                     : isLast           ? m_lastLeagueEntryTemplate
                                                                        : m_leagueEntryTemplate);
        // Goes to the end just before the first league entry does, and so comes to stand between
        // realms and leagues.
        if (place == realmCount) m_seasonsDivider->SetSiblingIndex(m_entryContainer->sceneObject().ChildCount() - 1);
        SetUpEntry(entry, static_cast<int>(place) + 1, width, tierChange);
    }
    m_seasonsDivider->SetActive(leagueCount > 0);
    // Entries left from a longer row are hidden and kept for reuse.
    for (std::size_t place = realmCount + leagueCount; place < m_spawnedEntries.size(); ++place)
        m_spawnedEntries[place]->sceneObject().SetActive(false);
    if (m_wayfarerEntry) m_wayfarerEntry->SetMinWidth(width);
    // Brings the layout up to date at once. FitCards and the scroll position below read sizes and
    // places that would otherwise still be those from before the set-up.
    engine::CanvasUpdate::RebuildNow(*m_entryContainer);
    m_tutorialTierEntry->FitCards();
    for (int tier = 1; tier <= static_cast<int>(realmCount + leagueCount); ++tier) {
        // All entries have been set up by now, so no later SetTier can destroy a pip that was just
        // moved. For tier 1 the one before is the tutorial entry.
        EntryOf(tier)->HoldEndPipOf(*EntryOf(tier - 1));
        EntryOf(tier)->FitCards();
    }
    FocusOnTier(m_settings);
}

TierProgressionEntry* TierProgressionScreen::EntryOf(int tier) const {
    // Tier 0 is the tutorial entry and tier n stands at place n - 1. A tier past the end gives
    // null, and so does a negative one, which turns into a huge place.
    if (tier == 0) return m_tutorialTierEntry.Get();
    const auto place = static_cast<std::size_t>(tier) - 1;
    return place < m_spawnedEntries.size() ? m_spawnedEntries[place].Get() : nullptr;
}

// Replaces the settings as a whole, not only the focus, so callers have to pass a complete set.
void TierProgressionScreen::FocusOnTier(const Settings& settings) {
    m_settings = settings;
    m_scrollRect->SetNormalizedPosition(engine::Axis::Horizontal, GetNormalizedPositionForTier(settings.FocusOnTier));
}

// In the middle of the view. A share of the row's width alone would miss the last tiers by more than one: the row
// scrolls only by what it is wider than the view.
float TierProgressionScreen::GetNormalizedPositionForTier(int tier) const {
    // The tutorial entry and an empty row both mean the left end.
    if (tier < 1 || m_spawnedEntries.empty()) return 0;
    const int place = std::min(tier, static_cast<int>(m_spawnedEntries.size()));
    const engine::RectTransform& entry = *engine::RectTransform::Of(EntryOf(place)->sceneObject());
    const engine::Rect row = m_entryContainer->GetRect();
    const float view = m_scrollRect->Viewport().GetRect().width;
    // A row that fits in the view cannot scroll, and the division below would have nothing valid
    // to divide by.
    if (row.width <= view) return 0;
    // Taking off the rectangle's left edge measures the middle from the start of the row, wherever
    // the row has its pivot.
    const float middle = entry.LocalPosition().x + entry.GetRect().Center().x - row.x;
    // With a row of 5000, a view of 1000, no offset and an entry whose middle is at 3000, the view
    // has to start at 2500 of the 4000 it can move, which gives 0.625. The first and last tiers
    // cannot reach the middle and are clamped to the ends.
    return std::clamp((middle - view * (0.5f + m_centerScrollPositionOffset)) / (row.width - view), 0.0f, 1.0f);
}

void TierProgressionScreen::RefreshTierCardLists() {
    for (const engine::Ref<TierProgressionEntry>& entry : m_spawnedEntries) entry->RefreshCards();
}

// --- A change of tier

void TierProgressionScreen::PlayFTUETierUpTransition() {
    // The row is already on the screen and is not set up again. Only the first entry is put into
    // the state of one about to open, and the change then runs from 0 to 1.
    m_settings = {0, 0, 1, true, false, SeasonsProvider::Instance()->ActiveSeasonId()};
    if (TierProgressionEntry* const first = EntryOf(1)) first->SetState(true, true);
    StartTierChange();
}

void TierProgressionScreen::StartTierChange() {
    // The old routine has to end first. Its guard restores the limits then; otherwise the new
    // guard would save the lifted limits as the ones to put back.
    StopRoutine(m_tierChange);
    m_tierChange = StartRoutine(AnimateTierChange());
}

TierProgressionScreen::TransitionSettings TierProgressionScreen::TimingOf(TransitionType transition) const {
    const auto found = std::ranges::find(m_transitionSettings, transition, &TransitionSettings::m_transitionType);
    // A transition without settings still runs, with the default timings.
    return found == m_transitionSettings.end() ? TransitionSettings{transition} : *found;
}

engine::Routine TierProgressionScreen::AnimateTierChange() {
    // A copy, because FocusOnTier may replace m_settings while the routine waits.
    const Settings change = m_settings;
    // Equal tiers do not count as a promotion and would take the lock transition.
    const bool isPromotion = change.PreviousTier < change.CurrentTier;
    const TransitionType transition = !isPromotion       ? TransitionType::LockTier
                                      : change.IsNewTier ? TransitionType::UnlockNewTier
                                                         : TransitionType::UnlockTier;
    // The guard lives in the awaited routine, so it is gone when this returns. OnSeasonsRefreshed
    // below needs that, as it does nothing while the flag is set.
    co_await PlayTierChange(TimingOf(transition), change);
    Messaging::Dispatch(Messages::OnFTUETierRevealAnimationComplete);
    OnSeasonsRefreshed();
}

engine::Routine TierProgressionScreen::PlayTierChange(TransitionSettings timing, Settings change) {
    const ChangeInProgress inProgress(*this);
    const float length = timing.m_initialDelay + timing.m_scrollDuration + timing.m_animationDelay;
    co_await engine::Until([length] {         // or nobody would see it
        // Renewed with each test of the condition, so that the full length still lies ahead when
        // the loading screen goes.
        QuestProgressReveals::Delay(length);  // they drop down over the tier's name
        return LoadingScreenGeneralPurpose::HasGone();
    });
    co_await engine::RealSeconds{timing.m_initialDelay};
    const int lastTier = static_cast<int>(m_spawnedEntries.size());
    // A change from tier 0 acts on the first spawned entry, so from 0 to 1 both pointers are the
    // same. The inner max keeps the clamp's range valid for an empty row, where EntryOf gives
    // null, hence the checks below.
    TierProgressionEntry* const previous = EntryOf(std::clamp(change.PreviousTier, 1, std::max(1, lastTier)));
    TierProgressionEntry* const current = EntryOf(std::clamp(change.CurrentTier, 1, std::max(1, lastTier)));
    const bool isPromotion = timing.m_transitionType != TransitionType::LockTier;
    // A lost tier locks while it is still in view, and only then does the row scroll down. A
    // promotion goes the other way round: scroll first, then open the tier that has come into
    // view.
    if (!isPromotion) {
        if (previous) previous->PlayTransition(timing.m_transitionType);
        co_await engine::RealSeconds{timing.m_animationDelay};
    }
    const float from = GetNormalizedPositionForTier(change.PreviousTier);
    const float to = GetNormalizedPositionForTier(change.CurrentTier);
    for (float along = 0; along < 1;) {
        // Advanced before it is used and capped at 1, so the last step evaluates the curve exactly
        // at its end. A duration of 0 or less gets there in a single step.
        along = timing.m_scrollDuration > 0
                    ? std::min(1.0f, along + engine::Clock::UnscaledDeltaTime() / timing.m_scrollDuration)
                    : 1;
        m_scrollRect->SetNormalizedPosition(engine::Axis::Horizontal,
                                            from + (to - from) * timing.m_scrollCurve.Evaluate(along));
        co_await engine::NextFrame{};
    }
    if (!isPromotion || !current) co_return;
    current->PlayTransition(timing.m_transitionType);
    co_await engine::RealSeconds{timing.m_animationDelay};
    // Held back until the unlocking has had its time, so the button does not call to action over
    // the animation. The first tier gets no such call.
    if (change.CurrentTier > 1) current->SetCometInfoButton(true, true);
}

// --- Seasons, and the help

// Also for who is in no league: only those are enrolled, and told of it.
void TierProgressionScreen::OnNewSeason(const Season* /*season*/) {
    // All entries are told, but only leagues have more than bindings to renew.
    for (const engine::Ref<TierProgressionEntry>& entry : m_spawnedEntries) entry->ShowSeason();
}

void TierProgressionScreen::OnSeasonsRefreshed() {
    // Messages can arrive in the middle of a change. Nothing is lost by returning, because the
    // provider's flags stay set until they are read here.
    if (m_isShowingTierChange) return;  // they come when it has ended
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    if (seasons.ShouldShowWayfarerEndTransition()) {
        // Each flag is cleared before its dialog is queued, so a second message does not bring the
        // same dialog again. At most one dialog comes from each call, and the flags of the later
        // branches stay set for the next.
        seasons.SetShouldShowWayfarerEndTransition(false);
        DialogDefinition_WayfarerEnd().EnqueueNow();
    } else if (seasons.ShouldShowSeasonTransition()) {
        seasons.SetShouldShowSeasonTransition(false);
        DialogDefinition_NewSeasonTransition("STR_SEASONS_NEW_SEASON_TRANSITION_TITLE",
                                             "STR_SEASONS_NEW_SEASON_TRANSITION_DESCRIPTION")
            .EnqueueNow();
    } else if (seasons.ShouldShowWelcomeToSeasonsTransition()) {
        seasons.SetShouldShowWelcomeToSeasonsTransition(false);
        DialogDefinition_SeasonsFirstTimeEntry("STR_SEASONS_WELCOME_TITLE", "STR_SEASONS_WELCOME_DESCRIPTION")
            .EnqueueNow();
    }
}

void TierProgressionScreen::ShowBattlePointsTooltip(engine::SceneObject* trigger) {
    ShowTooltip(trigger, "STR_RANK_POINTS", "STR_TOOLTIP_BATTLE_POINTS", m_battlePointsTooltipSprite);
}

void TierProgressionScreen::ShowFTUECometTooltip(engine::SceneObject* trigger) {
    ShowTooltip(trigger, "STR_STORE_SECTION_COMETS", "STR_TOOLTIP_COMETS", m_FTUECometTooltipSprite);
}

void TierProgressionScreen::ShowSeasonsHelpInfo() {
    DialogDefinition_SeasonsInfo().EnqueueNow();
}
