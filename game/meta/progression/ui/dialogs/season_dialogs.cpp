/*
 * Computes what bindings show of a season and fills the two season dialogs that carry text. In the
 * view, one flag picks the season and the player's entry in it; the entry's highest tier gives a
 * league index, and the index gives the arena from which colours and badge are read. Each link of
 * that chain may be missing, and the members then fall back to an empty text, white, null or 0.
 * The transition dialog also looks at the loaded ladder when it is dismissed and leaves for the
 * home screen if the ladder belongs to another season.
 */
#include "game/meta/progression/ui/dialogs/season_dialogs.h"

#include "game/core/text/text.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// --- The view

void SeasonProgressView::Describe(engine::TypeBuilder<SeasonProgressView>& type) {
    type.Class<DataBindingView>("SeasonProgressView");
    ENGINE_FIELDS(m_displayPreviousSeason);
    type.Member("SeasonName", [](const SeasonProgressView& view) {
        return view.ShownSeason() ? view.ShownSeason()->Name() : std::string();
    });
    // 0 without a season.
    type.Member("SeasonEndDateTime", [](const SeasonProgressView&) {
        // Asks for the active season whatever m_displayPreviousSeason says, so the end time always
        // concerns the running one. A season without an end date gives 0 too.
        const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
        const std::optional<QM::DateTime> end = season ? season->EndDate() : std::nullopt;
        return end ? FrontEndTimer::AsBound(*end) : 0;
    });
    type.Member("GetHighestRankPoints", &SeasonProgressView::GetHighestRankPoints);
    type.Member("HighestLeagueColor", [](const SeasonProgressView& view) {
        // White stands in while no league is reached, so the binding always gets a colour;
        // HasLeague tells that case from a league that is really white.
        return view.LeagueReached() ? view.LeagueReached()->Color() : engine::Color{1, 1, 1, 1};
    });
    type.Member("HighestLeagueSecondaryColor", [](const SeasonProgressView& view) {
        return view.LeagueReached() ? view.LeagueReached()->SecondaryColor() : engine::Color{1, 1, 1, 1};
    });
    type.Member("LeagueBadge", [](const SeasonProgressView& view) {
        return view.LeagueReached() ? view.LeagueReached()->BadgeImage() : nullptr;
    });
    type.Member("HasLeague", [](const SeasonProgressView& view) { return view.LeagueReached() != nullptr; });
    type.Member("CurrentLeagueName", &SeasonProgressView::CurrentLeagueName);
}

// May be null, which the callers check before they read from it.
const Season* SeasonProgressView::ShownSeason() const {
    const SeasonsProvider& seasons = *SeasonsProvider::Instance();
    return m_displayPreviousSeason ? seasons.PreviousSeason() : seasons.GetActiveSeason();
}

const SeasonEntryRecord* SeasonProgressView::ShownEntry() const {
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    return m_displayPreviousSeason ? seasons.PreviousSeasonEntry() : seasons.CurrentSeasonEntry();
}

int SeasonProgressView::GetHighestRankPoints() const {
    // For the running season this is the player's present total and needs no entry; only the
    // previous season reads the recorded highest, with 0 if there is no entry.
    if (!m_displayPreviousSeason) return PlayerManager::Player().RankPoints();
    return ShownEntry() ? ShownEntry()->HighestRankPoints() : 0;
}

int SeasonProgressView::LeagueIndex() const {
    // Starts from the highest tier in the entry, not from the player's present tier. Without an
    // entry the result is -1, which LeagueReached turns into null.
    return ShownEntry() ? CurrentLadder().TierToLeague(ShownEntry()->state.highestTier, true) : -1;
}

const TieredArenaDefinition* SeasonProgressView::LeagueReached() const {
    const int league = LeagueIndex();
    // With three leagues, 0 to 2 pass while -1 and 3 give null. The test for a negative index must
    // stay ahead of the cast below, which would turn -1 into a huge position.
    if (!ShownSeason() || league < 0 || league >= std::ssize(ShownSeason()->config.leagues)) return nullptr;
    // Points into the season's own config, so the result must not outlive the season.
    return &ShownSeason()->config.leagues[static_cast<std::size_t>(league)].tier;
}

std::string SeasonProgressView::CurrentLeagueName() const {
    // The shown season only decides whether to ask at all; the league itself comes from the
    // provider by index, not from the season's list as in LeagueReached.
    const League* const league = ShownSeason() ? SeasonsProvider::Instance()->GetLeague(LeagueIndex(), true) : nullptr;
    return league ? league->tier.Subtitle() : std::string();
}

// --- The dialogs

void UIDialog_NewSeasonTransition::Describe(engine::TypeBuilder<UIDialog_NewSeasonTransition>& type) {
    type.Class<UIDialog>("UIDialog_NewSeasonTransition");
    ENGINE_FIELDS(m_title, m_description);
}

void UIDialog_NewSeasonTransition::Fill(const DialogDefinition_NewSeasonTransition& definition) {
    PopulateText(m_title, QM::Text::Get(definition.TitleId));
    PopulateText(m_description, QM::Text::Get(definition.DescriptionId));
}

// A ladder that was built for an older season leads nowhere.
void UIDialog_NewSeasonTransition::OnDismiss() {
    UIDialogOf::OnDismiss();
    // During a reload, stop before screens or seasons are touched.
    if (GameConfigurationProvider::GameIsReloading()) return;
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    const auto* const ladder = screens ? screens->GetLoadedScreenByType<TierProgressionScreen>() : nullptr;
    const SeasonsProvider& seasons = *SeasonsProvider::Instance();
    // A ladder can only have been found through a screen manager, so this test also covers the use
    // of screens below.
    if (!ladder || !seasons.HasActiveSeason()) return;
    // A ladder set up for season 4 while season 5 is active is replaced by the home screen; with
    // equal ids the player stays where they are.
    if (ladder->ScreenSettings().CurrentSeasonIndex != seasons.ActiveSeasonId())
        screens->Show("HomeScreen", {}, StackInteraction::Replace);
}

void UIDialog_SeasonsFirstTimeEntry::Describe(engine::TypeBuilder<UIDialog_SeasonsFirstTimeEntry>& type) {
    type.Class<UIDialog>("UIDialog_SeasonsFirstTimeEntry");
    ENGINE_FIELDS(m_title, m_description);
}

void UIDialog_SeasonsFirstTimeEntry::Fill(const DialogDefinition_SeasonsFirstTimeEntry& definition) {
    PopulateText(m_title, QM::Text::Get(definition.TitleId));
    PopulateText(m_description, QM::Text::Get(definition.DescriptionId));
}
