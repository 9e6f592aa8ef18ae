/*
 * Fills one ladder entry with the picture, cards, rewards and lock state of its tier. SetTier does
 * most of the work and may be called again on the same entry: card views are kept and reused,
 * while reward pips are destroyed and built anew. The width has to be set before it, because pips
 * are placed along the layout element's minimum width. SetState then puts the entry at rest as
 * locked or open, and PlayTransition animates it away from that state. The tier type, which comes
 * with the entry's template, decides how picture, cards and pips are chosen.
 */
#include "game/meta/progression/ui/ladder/tier_progression_entry.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/tag.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_cardWidth = 184, c_cardHeight = 260, c_cardGap = 20;

// The result may be empty; AddRewardPip then treats the reward as not claimed.
std::optional<bool> IsClaimed(const std::string& rewardId, bool ofLeague) {
    if (ofLeague) return SeasonsProvider::Instance()->IsLeagueRewardAlreadyClaimed(rewardId);
    return RovorodRewardsProgressProvider::Instance()->IsRewardAlreadyClaimed(rewardId);
}

}  // namespace

const engine::EnumTable& EnumTableOf(TierTransition) {
    // The numbers repeat the order of the enumerators in the header, so a change of order there
    // has to be made here too, or a value would get another one's name.
    static constexpr engine::EnumMember members[] = {{"LockTier", 0}, {"UnlockTier", 1}, {"UnlockNewTier", 2}};
    static constexpr engine::EnumTable table{"TierProgressionScreen.TransitionType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(TierProgressionEntry::TierType) {
    static constexpr engine::EnumMember members[] = {{"TUTORIAL", 0}, {"REALM", 1}, {"LEAGUE", 2}};
    static constexpr engine::EnumTable table{"TierProgressionEntry.TierType", members};
    return table;
}

void TierProgressionEntry::TransitionSettings::Describe(engine::TypeBuilder<TransitionSettings>& type) {
    type.Record("TierProgressionEntry.TransitionSettings");
    ENGINE_FIELDS(m_transitionType, m_animationClip, m_delayBeforeReveal, m_revealDuration, m_revealTarget,
                  m_revealAudioSuffix);
}

void TierProgressionEntry::Describe(engine::TypeBuilder<TierProgressionEntry>& type) {
    type.Class<engine::Component>("TierProgressionEntry");
    ENGINE_FIELDS(m_tierType, m_tierView, m_cardViewRoot, m_newCardsGroup, m_cardViewTemplate, m_darken, m_animation,
                  m_pulsingVignette, m_lockedTierVignette, m_battlePointsGroup, m_backgroundImage, m_leagueBadgeImage,
                  m_leagueFlairImage, m_rewardsRoot, m_rewardsClaimableAnimationRoot, m_cometsGainedLabel,
                  m_transitionSettings, m_recursiveSaturationList, m_layoutElement, m_borderColour_locked,
                  m_borderColour_unlocked, m_borderGraphics, m_tierUpAudioPrefix, m_newCardsAudioSuffix,
                  m_newCardAudioDelayFactor, m_tierRewardTemplate, m_endOfTierPip, m_timer, m_cometInfoButton,
                  m_cometInfoButtonDefaultStyle, m_cometInfoButtonCTAStyle, m_tutorialRewardHintOffset,
                  m_tutorialHintScale);
    type.Operation("ShowTierCometInfo", &TierProgressionEntry::ShowTierCometInfo);
    type.Operation("PlayNewCardAudio", &TierProgressionEntry::PlayNewCardAudio);
}

void TierProgressionEntry::SetWidth(float width) {
    m_layoutElement->SetMinWidth(width);
}

// Here currentPlayerTier is the tier that the screen wants to show, which may be 0 for a player
// still in the tutorial. With 5, entries 1 to 5 look open, 5 alone has the vignette and battle
// points of the current tier, and 6 onwards look locked.
void TierProgressionEntry::SetTier(int tier, int currentPlayerTier, const std::function<void()>& onRewardClaimAction,
                                   bool tierChange) {
    m_tier = tier;
    m_tierView->SetTier(tier);
    // Only the tier just entered calls to action. The comet info of lower tiers stays open to a
    // press in the default style, and that of higher tiers cannot be pressed.
    SetCometInfoButton(currentPlayerTier >= tier, currentPlayerTier == tier && tierChange);
    ShowPart(m_cometsGainedLabel, currentPlayerTier >= tier);
    ShowPicture();
    ShowCards(currentPlayerTier);
    ShowPart(m_pulsingVignette, tier == currentPlayerTier);
    ShowPart(m_battlePointsGroup, tier == currentPlayerTier);
    ShowPart(m_lockedTierVignette, tier > currentPlayerTier);
    for (const engine::Ref<engine::Graphic>& graphic : m_borderGraphics) {
        graphic->SetColor(tier > currentPlayerTier ? m_borderColour_locked : m_borderColour_unlocked);
    }
    ShowRewards(onRewardClaimAction);
    ShowSeason();
}

void TierProgressionEntry::SetCometInfoButton(bool interactable, bool callsToAction) {
    if (!m_cometInfoButton) return;
    m_cometInfoButton->SetVisualStyleFromString(callsToAction ? m_cometInfoButtonCTAStyle
                                                              : m_cometInfoButtonDefaultStyle);
    m_cometInfoButton->SetInteractable(interactable);
}

void TierProgressionEntry::ShowTierCometInfo() {
    DialogDefinition_TierGachaDetails(m_tier).EnqueueNow();
}

// --- Picture and cards

void TierProgressionEntry::ShowPicture() {
    // May be null. A league then falls back to a white background without a badge, while the other
    // types keep the picture that they have.
    const TieredArenaDefinition* const arena = ArenaOfTier(m_tier);
    if (m_tierType == TierType::LEAGUE) {
        m_backgroundImage->SetColor(arena ? arena->SecondaryColor() : engine::Color{1, 1, 1, 1});
        if (m_leagueBadgeImage) m_leagueBadgeImage->SetSprite(arena ? arena->BadgeImage() : nullptr);
        if (m_leagueFlairImage && arena) m_leagueFlairImage->SetColor(arena->Color());
        return;
    }
    if (!arena) return;
    // The picture may arrive after the entry is destroyed or has been given another tier. The
    // captured tier catches the second case: if the entry went from 3 to 4 during the load, the
    // late picture of 3 is dropped.
    const auto onLoaded = [self = engine::Ref(this), tier = m_tier](engine::Sprite* picture) {
        if (!self || self->m_tier != tier || !picture) return;
        self->m_backgroundImage->SetSprite(picture);
        self->m_backgroundImage->sceneObject().SetActive(true);
    };
    StartRoutine(arena->LoadOrGetDialogBackgroundAsync(onLoaded));
}

// Both are made again where somebody still shows them.
void TierProgressionEntry::OnDestroyed() {
    for (const engine::Ref<engine::Image>& image : {m_backgroundImage, m_leagueBadgeImage}) {
        if (image && image->GetSprite() && image->GetSprite()->GetTexture())
            image->GetSprite()->GetTexture()->UnloadPixels();
    }
}

// The tutorial entry takes tutorial units whatever tier unlocks them, a realm takes the other
// units unlocked at exactly its tier, and a league has no cards. Only units that drop from gacha
// count.
std::vector<const UnitDefinition*> TierProgressionEntry::CardsOfTier() const {
    std::vector<const UnitDefinition*> cards;
    if (m_tierType == TierType::LEAGUE) return cards;
    for (const UnitDefinition* const unit : UnitDefinitionsProvider::Instance()->GetAllUnitDefinitions()) {
        const bool isHere = m_tierType == TierType::TUTORIAL
                                ? unit->TutorialUnit()
                                : !unit->TutorialUnit() && unit->UnlockedAtTier() == m_tier;
        if (isHere && unit->ColState() == UnitDefinition::CollectableState::GachaDrop) cards.push_back(unit);
    }
    // Stable, so that cards of the same rarity keep the provider's order and do not change places
    // between two calls.
    std::ranges::stable_sort(cards, {}, &UnitDefinition::Rarity);
    return cards;
}

void TierProgressionEntry::ShowCards(int currentPlayerTier) {
    if (!m_cardViewRoot) return;
    const std::vector<const UnitDefinition*> cards = CardsOfTier();
    m_cardCount = static_cast<int>(cards.size());
    ShowPart(m_newCardsGroup, !cards.empty());
    // Views are added when there are too few but never removed. If an entry goes from 5 cards to
    // 3, the views at places 3 and 4 are only hidden, and m_cardCount tells the other methods to
    // stop at 3.
    while (m_spawnedCardViews.size() < cards.size()) {
        SimpleFrontEndCardView& view = engine::Instantiate(*m_cardViewTemplate, &m_cardViewRoot->sceneObject());
        view.ShowTopLockIcon = view.ShowGeneralString = view.ShowOwnedSheenAnimation = false;
        view.ShowTooltipWhenClicked = view.ShowTooltipOnlyIfCurrentTierOrLess = true;
        m_spawnedCardViews.emplace_back(&view);
    }
    for (std::size_t place = 0; place < m_spawnedCardViews.size(); ++place) {
        SimpleFrontEndCardView& view = *m_spawnedCardViews[place];
        view.sceneObject().SetActive(place < cards.size());
        if (place >= cards.size()) continue;
        // Set at each call, unlike the flags given at creation, because the current tier can
        // change while the view is reused.
        view.ShowCardBorder = currentPlayerTier == m_tier;
        view.Setup(cards[place], SimpleFrontEndCardView::DisplayContext::EverywhereElse);
        view.UpdateState();
        view.RefreshUI(0);
    }
}

// Stops at m_cardCount, not at the number of views: those beyond it are hidden and still hold the
// cards of an earlier set-up.
void TierProgressionEntry::RefreshCards() {
    for (int place = 0; place < m_cardCount; ++place) {
        m_spawnedCardViews[static_cast<std::size_t>(place)]->UpdateState();
        m_spawnedCardViews[static_cast<std::size_t>(place)]->RefreshUI(0);
    }
}

// Scales the whole card root, so the cards keep their shape and spacing. It reads the parent's
// rectangle, so the layout must have been rebuilt first; with no cards it returns before dividing
// by a size made from zero columns.
void TierProgressionEntry::FitCards() {
    const engine::RectTransform* const room = m_cardViewRoot ? m_cardViewRoot->ParentRect() : nullptr;
    if (!room || m_cardCount == 0) return;
    constexpr int c_mostInOneRow = 6;
    const int rows = m_cardCount > c_mostInOneRow ? 2 : 1;
    // Rounds up, so that an odd card still gets a column. Seven cards make 2 rows and (7 + 2 - 1)
    // / 2 = 4 columns, which is 4 * 204 - 20 = 796 wide and 2 * 280 - 20 = 540 high; the gap after
    // the last card is taken off.
    const int columns = (m_cardCount + rows - 1) / rows;
    const engine::Vec2 size{static_cast<float>(columns) * (c_cardWidth + c_cardGap) - c_cardGap,
                            static_cast<float>(rows) * (c_cardHeight + c_cardGap) - c_cardGap};
    // The tighter direction decides, and 1 keeps a few cards from being blown up. The 796 by 540
    // block in a room of 398 by 540 gets a scale of 0.5.
    const float scale = std::min({1.0f, room->GetRect().width / size.x, room->GetRect().height / size.y});
    m_cardViewRoot->SetSizeDelta(size);
    m_cardViewRoot->SetLocalScale({scale, scale, 1});
}

void TierProgressionEntry::PlayNewCardAudio() {
    // One sound for each card, staggered by its place: with a factor of 10 the delays are 0, 0.1,
    // 0.2 and so on.
    for (int place = 0; place < m_cardCount; ++place) {
        AudioController::Play(m_tierUpAudioPrefix + m_newCardsAudioSuffix, 1,
                              static_cast<float>(place) / m_newCardAudioDelayFactor);
    }
}

// --- Rewards

void TierProgressionEntry::ShowRewards(const std::function<void()>& onRewardClaimAction) {
    // The end pip is destroyed through m_endPip and not by clearing m_rewardsRoot, because
    // HoldEndPipOf may have moved it under the next entry.
    for (const engine::Ref<TierRewardPip>& pip : m_rewardInstances) {
        if (pip) engine::Destroy(&pip->sceneObject());
    }
    m_rewardInstances.clear();
    if (m_endPip) engine::Destroy(&m_endPip->sceneObject());

    const auto* const rewards = RovorodRewardsProgressProvider::Instance()->GetRovorodRewardsDefinition(m_tier);
    // A tier without a definition gives an empty list, so the body runs only when rewards is not
    // null and may use it unchecked.
    for (const RovorodRewardItem& reward : rewards ? rewards->rewards : std::vector<RovorodRewardItem>()) {
        const int tier = m_tierType == TierType::LEAGUE ? m_tier : rewards->tierIndex;
        m_rewardInstances.emplace_back(&AddRewardPip(reward, tier, onRewardClaimAction));
    }
    if (m_tierType == TierType::TUTORIAL) {
        for (TierRewardPip* const pip : m_rewardsRoot->GetComponentsBelow<TierRewardPip>()) {
            if (!pip->RovorodRewardItem()) pip->SetupUI();  // a battle's, which the template has
        }
        SpreadPips();
        // The tutorial ends at the same number of points at which tier 1 starts below, so the two
        // entries join without a gap.
        return AddEndPip(ProgressionSettings::c_battlePointsForTierAfterFTUE);
    }
    const ProgressionSettings& ladder = CurrentLadder();
    const int start =
        m_tier == 1 ? ProgressionSettings::c_battlePointsForTierAfterFTUE : ladder.GetMinRankPointsForTier(m_tier);
    const int end = ladder.GetMinRankPointsForTier(m_tier + 1);
    // Nothing marks the last tier's end: its rewards take the whole width, or they would lie over each other.
    const bool endsWithRewards = ladder.IsMaxTier(m_tier) && !m_rewardInstances.empty();
    // Takes the last pip as the farthest, so the rewards have to come in rising order of points.
    // If the tier ends at 6000 and the last reward needs 5000, the scale ends at 5100 and the last
    // pip stands a little short of the right edge.
    PlacePips(start, endsWithRewards ? std::min(end, m_rewardInstances.back()->RankPointsRequired() + 100) : end);
    if (!ladder.IsMaxTier(m_tier)) AddEndPip(end);
}

// The pip gets its item, tier, card container and claimed state before SetupUI, and the claim
// callback after it. The container is null for an entry that has no card root.
TierRewardPip& TierProgressionEntry::AddRewardPip(const RovorodRewardItem& reward, int tier,
                                                  const std::function<void()>& onRewardClaimAction) {
    TierRewardPip& pip = engine::Instantiate(*m_tierRewardTemplate, m_rewardsRoot.Get());
    pip.sceneObject().SetActive(true);
    pip.SetRovorodRewardItem(reward);
    pip.SetTier(tier);
    pip.SetTierCardListContainer(m_cardViewRoot ? &m_cardViewRoot->sceneObject() : nullptr);
    pip.SetClaimed(IsClaimed(reward.rewardId, m_tierType == TierType::LEAGUE).value_or(false));
    pip.SetupUI();
    pip.SetClaimAnimationCallback(onRewardClaimAction);
    return pip;
}

// Turns points into a distance from the left edge. With a tier from 400 to 600 and a width of 800,
// a reward at 450 lies at (450 - 400) / 200 = 0.25, so at 200. Nothing is clamped: a reward
// outside the range would lie outside the entry. An empty range puts all pips at the left edge
// instead of dividing by zero.
void TierProgressionEntry::PlacePips(int start, int end) {
    const float width = m_layoutElement->MinWidth();
    for (const engine::Ref<TierRewardPip>& pip : m_rewardInstances) {
        const float along =
            end > start ? static_cast<float>(pip->RankPointsRequired() - start) / static_cast<float>(end - start) : 0;
        engine::RectTransform& place = *engine::RectTransform::Of(pip->sceneObject());
        place.SetAnchoredPosition({along * width, place.AnchoredPosition().y});
    }
}

// The lessons' rewards, whatever their points.
void TierProgressionEntry::SpreadPips() {
    // Equal steps that end at the right edge: four pips stand at a quarter, a half, three quarters
    // and the full width, the last of them where AddEndPip puts its own. Without pips the loop
    // does not run, so the count is never a zero divisor.
    const float width = m_layoutElement->MinWidth();
    for (std::size_t place = 0; place < m_rewardInstances.size(); ++place) {
        TierRewardPip& pip = *m_rewardInstances[place];
        engine::RectTransform& rect = *engine::RectTransform::Of(pip.sceneObject());
        const float along = static_cast<float>(place + 1) / static_cast<float>(m_rewardInstances.size());
        rect.SetAnchoredPosition({along * width, rect.AnchoredPosition().y});
        UITag& tag = pip.sceneObject().AddComponent<UITag>();
        // Off until name, offset and scale are set, so that the tag is enabled with all three in
        // place.
        tag.SetEnabled(false);
        tag.SetTagName(c_tutorialRewardTag);
        tag.SetHintOffset(m_tutorialRewardHintOffset);
        tag.SetHintScale(m_tutorialHintScale);
        tag.SetEnabled(true);
        if (pip.RovorodRewardItem()->rewardId.empty()) pip.SetupUI();
    }
}

void TierProgressionEntry::AddEndPip(int rankPoints) {
    if (!m_endOfTierPip) return;
    TierPip& pip = engine::Instantiate(*m_endOfTierPip, m_rewardsRoot.Get());
    pip.sceneObject().SetActive(true);
    pip.SetRankPoints(rankPoints);
    engine::RectTransform& place = *engine::RectTransform::Of(pip.sceneObject());
    place.SetAnchoredPosition({m_layoutElement->MinWidth(), place.AnchoredPosition().y});
    m_endPip = &pip;
}

// Only the parent changes. The earlier entry keeps its reference, so its next ShowRewards still
// destroys the pip, wherever it hangs.
void TierProgressionEntry::HoldEndPipOf(TierProgressionEntry& before) {
    if (!before.m_endPip) return;
    before.m_endPip->sceneObject().SetParent(m_rewardsRoot.Get());
    before.m_endPip->sceneObject().SetSiblingIndex(0);  // the bar takes them in order
}

void TierProgressionEntry::ShowSeason() {
    // Bindings are marked for every type of entry, before the return that leaves all but leagues
    // with a timer and an active season. A season without an end date hides the timer.
    DataBinding::MarkChanged(*this);
    DataBinding::MarkChanged(*m_tierView);
    const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
    if (m_tierType != TierType::LEAGUE || !m_timer || !season) return;
    const std::optional<QM::DateTime> end = season->EndDate();
    ShowPart(m_timer, end.has_value());
    if (end) m_timer->SetEndTime(*end);
}

// --- Locked or not

void TierProgressionEntry::SetState(bool isLocked, bool willUnlockNewTier) {
    // An entry about to open counts as locked until PlayTransition runs, even though the player's
    // tier already reaches it.
    m_isLocked = isLocked || willUnlockNewTier;
    if (m_darken) {
        m_darken->SetRevealAmount(m_isLocked ? 1 : 0);
        // An entry that simply stays locked has the dark layer switched off and shows its state by
        // zero saturation and the end pose of the lock clip. An open one keeps the layer on at
        // amount 0, so that a later lock transition has something to raise.
        m_darken->sceneObject().SetActive(willUnlockNewTier || !isLocked);
    }
    // Start from the default pose, since a reused entry may still hold the one of its former
    // state.
    Pose("ResetToDefault", 0);
    if (willUnlockNewTier) {
        // The first frame of the unlock clip, from which PlayTransition can go on; a locked tier
        // gets the last frame of its clip instead, as if the locking had just ended.
        Pose("UnlockNewTier", 0);
    } else if (isLocked) {
        Pose("LockTier", 1);
    }
    for (const engine::Ref<RecursiveSaturation>& saturation : m_recursiveSaturationList) {
        saturation->SetSaturation(isLocked && !willUnlockNewTier ? 0 : 1);
        saturation->Recache();
    }
}

// Holds it there.
void TierProgressionEntry::Pose(std::string_view clip, double normalizedTime) {
    if (!m_animation || !m_animation->Play(clip)) return;
    // Dereferenced unchecked because Play has just accepted the clip.
    engine::ClipPlayer::ClipState& state = *m_animation->FindState(clip);
    state.normalizedTime = normalizedTime;
    // The sample has to come before Stop, as it is what puts the pose of the chosen time on the
    // objects.
    m_animation->Sample();
    m_animation->Stop();
}

void TierProgressionEntry::PlayTransition(TierTransition transition) {
    // Changes at once, before any animation, and also when no settings are found for the
    // transition.
    m_isLocked = transition == TierTransition::LockTier;
    const auto settings = std::ranges::find(m_transitionSettings, transition, &TransitionSettings::m_transitionType);
    if (settings == m_transitionSettings.end()) return;
    if (m_animation && !settings->m_animationClip.empty()) m_animation->Play(settings->m_animationClip);
    StartRoutine(Reveal(*settings));
}

// Takes the settings by value, because the routine runs on after PlayTransition has returned.
engine::Routine TierProgressionEntry::Reveal(TransitionSettings settings) {
    ShowPart(m_lockedTierVignette, false);
    co_await engine::RealSeconds{settings.m_delayBeforeReveal};
    AudioController::Play(m_tierUpAudioPrefix + settings.m_revealAudioSuffix);
    // The start mirrors the target: a target of 0 fades the darkness from 1 to 0, a target of 1
    // brings it from 0 to 1.
    const float start = 1 - settings.m_revealTarget;
    // Unscaled time keeps the fade running when game time is slowed or paused. A duration of 0
    // skips the loop, so the division inside never meets it.
    for (float passed = 0; passed < settings.m_revealDuration; passed += engine::Clock::UnscaledDeltaTime()) {
        if (m_darken)
            m_darken->SetRevealAmount(engine::Lerp(start, settings.m_revealTarget, passed / settings.m_revealDuration));
        co_await engine::NextFrame{};
    }
    // The loop stops short of the target, so it is set exactly here. With a duration of 0.5 and
    // frames of 0.2 seconds, the last step drawn in the loop is at 0.4, which is 80 percent of the
    // way.
    if (m_darken) m_darken->SetRevealAmount(settings.m_revealTarget);
    for (const engine::Ref<TierRewardPip>& pip : m_rewardInstances) pip->RemoveDesaturation();
}
