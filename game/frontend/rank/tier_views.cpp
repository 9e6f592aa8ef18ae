/*
 * Lets bindings read a tier, its arena and a player's way through it, by registering named getters
 * for two views. Nearly everything passes through CurrentLadder, which stands in an empty ladder
 * while the properties are missing, and ArenaOfTier, which finds a tier's arena or null. The
 * getters keep no results, so an arena, season or player that changes shows at the next read. The
 * training overrides the player's own tier: while RovorodInfoWidget says so, the current tier is 0
 * and the next one 1.
 */
#include "game/frontend/rank/tier_views.h"

#include <algorithm>

#include "engine/canvas/sprite.h"
#include "game/core/text/text.h"
#include "game/frontend/rank/info_widget.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"

namespace {

// A getter for bindings: what the view's arena answers, or the value that stands for nothing.
template <class Result>
auto OfArena(Result (::ArenaDefinition::*getter)() const) {
    // Result() is the answer without an arena: a null picture, a 0 or an empty text, depending on
    // the getter. The arena is looked up at each read, not when the binding is described.
    return [getter](const TierView& view) {
        return view.ArenaDefinition() ? (view.ArenaDefinition()->*getter)() : Result();
    };
}

// Returned by value, so that default settings can stand in when the provider has none and callers
// need no null check.
SeasonsPointDecaySettings SeasonDecay() {
    const SeasonsPointDecaySettings* const decay = SeasonsProvider::Instance()->SeasonsPointDecaySettings();
    return decay ? *decay : SeasonsPointDecaySettings();
}

}  // namespace

// Ask again at each use instead of keeping the reference: one taken before the properties arrive
// goes on naming the empty ladder. That ladder is static because it is returned by reference.
const ProgressionSettings& CurrentLadder() {
    static const ProgressionSettings none;
    return PropertyProvider::ProgressionSettings() ? *PropertyProvider::ProgressionSettings() : none;
}

void TierView::Describe(engine::TypeBuilder<TierView>& type) {
    type.Class<DataBindingView>("TierView");
    ENGINE_FIELDS(m_showCurrentTier, m_showNextTier, c_seasonHeaderStringId);
    // Writing goes through SetTier, so a tier set by a binding refreshes the other members too.
    type.Member(
        "Tier", [](const TierView& view) { return view.m_tierIndex; }, &TierView::SetTier);
    DescribeArena(type);
    DescribeStanding(type);
}

void TierView::DescribeArena(engine::TypeBuilder<TierView>& type) {
    // Bindings carry no records: the arena goes by the name under which ArenaDefinitionData knows it.
    for (const char* const member : {"ArenaDefinition", "TierDefDefinition"}) {
        type.Member(member, [](const TierView& view) {
            return view.ArenaDefinition() ? view.ArenaDefinition()->ArenaEnvironment() : std::string();
        });
    }
    // The leading :: is needed here, since inside TierView the plain name ArenaDefinition means
    // the method and not the class.
    type.Member("HeaderBackground", OfArena(&::ArenaDefinition::HeaderBackground));
    type.Member("BadgeImage", OfArena(&::ArenaDefinition::BadgeImage));
    type.Member("PictureColor", [](const TierView& view) {  // an image without a picture would be a white box
        return engine::Color{1, 1, 1, view.ArenaDefinition() ? 1.0f : 0.0f};
    });
    type.Member("Color", OfArena(&::ArenaDefinition::Color));
    type.Member("Name", OfArena(&::ArenaDefinition::Name));
    type.Member("ShortName", OfArena(&::ArenaDefinition::ShortName));
    type.Member("Subtitle", OfArena(&::ArenaDefinition::Subtitle));
    type.Member("RealmNumberTitle", OfArena(&::ArenaDefinition::RealmNumberTitle));
    // The number comes from the arena, so it is 0 where none is found, while "Tier" still gives
    // the index that was set.
    type.Member("TierNumber", &TierView::TierNumber);
    type.Member("MatchPlayedSoftCurrencyReward", [](const TierView& view) {
        return view.ArenaDefinition() ? view.ArenaDefinition()->MatchPlayedSoftCurrencyReward(CurrentLadder()) : 0;
    });
    type.Member("IsTutorialTier", [](const TierView& view) { return view.m_tierIndex == 0; });
    type.Member("IsLeague", &TierView::IsLeague);
    type.Member("IsMaxTier", [](const TierView& view) { return CurrentLadder().IsMaxTier(view.m_tierIndex); });
}

// Most of these ignore the view and speak of the running season or the local player, whichever
// tier is shown. Only PointsForNextTier and IsCurrentLeague depend on the view's tier.
void TierView::DescribeStanding(engine::TypeBuilder<TierView>& type) {
    using Track = RovorodRewardsProgressProvider;
    type.Member("PointsForNextReward", [](const TierView&) { return Track::Instance()->GetPointsUntilNextReward(); });
    type.Member("HasRewardsToClaim", [](const TierView&) { return Track::Instance()->GetNextRewardItem() != nullptr; });
    type.Member("PointsForNextTier",
                [](const TierView& view) { return CurrentLadder().GetMinRankPointsForTier(view.m_tierIndex + 1); });
    type.Member("CurrentBattlePoints", [](const TierView&) { return PlayerManager::Player().RankPoints(); });
    type.Member("PlayerInWayfarer", [](const TierView&) { return PlayerManager::Player().IsWayfarer(); });
    type.Member("IsCurrentLeague", [](const TierView& view) {
        return view.IsLeague() && view.m_tierIndex == PlayerManager::Player().ActualTier();
    });
    type.Member("FormattedSeasonIndexTitle", [](const TierView& view) {
        return QM::Text::GetFormatted(view.c_seasonHeaderStringId, SeasonsProvider::Instance()->ActiveSeasonId());
    });
    type.Member("NextSeasonPrediction",
                [](const TierView&) { return SeasonsProvider::Instance()->GetNextSeasonPredictedRankPoints(); });
    // A prediction of -1 means there is none. NextSeasonPrediction hands out that -1 as it is, so
    // a label should be shown only while this member is true.
    type.Member("ShowNextSeasonPrediction",
                [](const TierView&) { return SeasonsProvider::Instance()->GetNextSeasonPredictedRankPoints() != -1; });
    // The multiplier is a fraction, so 0.5 reads as 50; the cast drops whatever is left after the
    // point.
    type.Member("SeasonPointsDecayPercentage",
                [](const TierView&) { return static_cast<int>(SeasonDecay().pointsMultiplier * 100); });
    type.Member("SeasonPointsDecayThreshold", [](const TierView&) { return SeasonDecay().decayThreshold; });
}

// The index is stored before the refresh because the getters read it. It is not checked against
// the ladder: a tier without an arena simply gives the empty answers.
void TierView::SetTier(int tier) {
    m_tierIndex = tier;
    RefreshBindings();
}

const TieredArenaDefinition* TierView::ArenaDefinition() const {
    return ArenaOfTier(m_tierIndex);
}

const TieredArenaDefinition* ArenaOfTier(int tier) {
    // The ladder is asked about leagues only once it has tiers. A league without an entry in the
    // season gives null here and does not fall through to the realms below.
    if (CurrentLadder().NumTiers() > 0 && CurrentLadder().IsLeagueTier(tier)) {
        const League* const league = SeasonsProvider::Instance()->GetLeagueFromPlayerTier(tier);
        return league ? &league->tier : nullptr;
    }
    const std::vector<TieredArenaDefinition>& arenas = ArenaDefinitionData::Instance().TieredArenas();
    const auto found = std::ranges::find(arenas, tier, &TieredArenaDefinition::TierNumber);
    return found == arenas.end() ? nullptr : &*found;
}

engine::Sprite* TierView::HeaderBackground() const {
    return ArenaDefinition() ? ArenaDefinition()->HeaderBackground() : nullptr;
}

// With m_showCurrentTier, which is on by default, each enabling replaces a tier given through
// SetTier; a view that is handed its tier needs both flags off. If both are on, the current tier
// wins.
void TierView::OnEnabled() {
    const int tier = RovorodInfoWidget::ShouldDisplayTutorialTier() ? 0 : PlayerManager::Player().Tier();
    if (m_showCurrentTier) return SetTier(tier);
    // On a ladder of 10 tiers, a player in tier 4 gets 5, while one in tier 10 has no next tier
    // and the view keeps the index it had.
    if (m_showNextTier && tier != CurrentLadder().NumTiers()) SetTier(tier + 1);
}

void TierProgressView::Describe(engine::TypeBuilder<TierProgressView>& type) {
    type.Class<PlayerView>("TierProgressView");
    type.Member("TotalPoints", &TierProgressView::TotalPoints);
    type.Member("CurrentTier", &TierProgressView::CurrentTier);
    type.Member("NextTier", &TierProgressView::NextTier);
    type.Member("IsAtMaxTier", &TierProgressView::IsAtMaxTier);
    type.Member("PointsWithinTier", &TierProgressView::PointsWithinTier);
    type.Member("PointsForNextTier", &TierProgressView::PointsForNextTier);
    type.Member("PointsRemainingToNextTier", &TierProgressView::PointsRemainingToNextTier);
    type.Member("ProgressToNextTier", &TierProgressView::ProgressToNextTier);
    type.Member("HighestTier", &TierProgressView::HighestTier);
    type.Member("IsInLeagues", &TierProgressView::IsInLeagues);
    // At the top there is no target, so the label is the points alone; below it reads like "340 /
    // 400".
    type.Member("PointsLabel", [](const TierProgressView& view) {
        return QM::Format(view.IsAtMaxTier() ? "{0}" : "{0} / {1}", view.TotalPoints(), view.PointsForNextTier());
    });
}

int TierProgressView::CurrentTier() const {
    if (!Data()) return 1;
    return RovorodInfoWidget::ShouldDisplayTutorialTier() ? 0 : Data()->Tier();
}

int TierProgressView::NextTier() const {
    return RovorodInfoWidget::ShouldDisplayTutorialTier() ? 1 : CurrentTier() + 1;
}

// The training has a fixed target of its own, so it is tested before the ladder is asked. At the
// top the answer is 0, and no tier beyond the last is looked up.
int TierProgressView::PointsForNextTier() const {
    if (RovorodInfoWidget::ShouldDisplayTutorialTier()) return ProgressionSettings::c_battlePointsForTierAfterFTUE;
    return IsAtMaxTier() ? 0 : CurrentLadder().GetMinRankPointsForTier(NextTier());
}

float TierProgressView::ProgressToNextTier() const {
    if (!RovorodInfoWidget::ShouldDisplayTutorialTier())
        return CurrentLadder().GetProgressToNextTier(CurrentTier(), TotalPoints());
    // The cast comes before the division, as whole numbers would give 0 until the target is
    // reached. Half the target gives 0.5, and points beyond it stay at 1.
    return std::clamp(static_cast<float>(TotalPoints()) / ProgressionSettings::c_battlePointsForTierAfterFTUE, 0.0f,
                      1.0f);
}
