/*
 * Draws a ladder as a row of pips, one for each rung with rewards, and plays what has changed
 * since the player last looked. RefreshUI lays the row out from the current progress and holds
 * back a win not yet revealed; a claim message then plays the reveals before the claim itself.
 * Giving up runs the other way and empties the bars from the last to the first. The pips stay in
 * ascending order of rung, which the search for a rung's pip and the bar arithmetic depend on.
 */
#include "game/meta/events/ui/ladder/ladder_display.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/events/model/event_messages.h"
#include "game/player/model/currencies.h"
#include "game/widgets/parts.h"

void BattleLadderDisplay::Describe(engine::TypeBuilder<BattleLadderDisplay>& type) {
    type.Class<BaseBattleLadderProgressDisplay>("BattleLadderDisplay");
    ENGINE_FIELDS(m_pipContainer, m_pipTemplateInScene, m_useFullLengthMinors, m_audioOnEmptied);
}

void BattleLadderDisplay::OnEnabled() {
    m_listening.To(Messages::OnTimedEventsBattleLadderRewardsClaimed, this, &BattleLadderDisplay::OnRewardsClaimed);
    m_listening.To(Messages::OnTimedEventPlayerEntryFinalized, this, &BattleLadderDisplay::OnEntryFinalized);
    m_listening.To(Messages::OnTimedEventPlayerLivesOffered, this, &BattleLadderDisplay::OnLivesOffered);
    m_listening.To(Messages::OnTimedEventPlayerLivesPurchased, this, &BattleLadderDisplay::OnLivesPurchased);
}

// --- Drawing

// Pips are used again: new rewards would be seen a frame later.
void BattleLadderDisplay::RefreshUI() {
    m_pipTemplateInScene->sceneObject().SetActive(false);
    std::size_t count = 0;
    // Counts the rungs without rewards since the last pip. With rewards on rungs 1 and 4, the pips
    // get 1 and 2 of them; such rungs after the last pip are not drawn.
    int minorsBefore = 0;
    for (int rung = 0; m_currentProgress && rung < m_currentProgress->Config().RungCount(); ++rung) {
        if (m_currentProgress->Config().RewardsOf(rung).empty()) {
            ++minorsBefore;
        } else {
            DrawPip(count++, rung, std::exchange(minorsBefore, 0));
        }
    }
    for (; m_pips.size() > count; m_pips.pop_back()) {
        m_pips.back()->sceneObject().SetActive(false);
        engine::Destroy(&m_pips.back()->sceneObject());
    }
    // Needs the final number of pips: of five, 5 / 2 = 2, so the first two are flipped.
    for (std::size_t i = 0; i < m_pips.size(); ++i) m_pips[i]->SetToastFlipped(i < m_pips.size() / 2);
}

// One that was just reached is drawn as it was before: its bar fills when the player sees it.
void BattleLadderDisplay::DrawPip(std::size_t place, int ladderIdx, int minorsBefore) {
    const BattleLadderEventProgress& way = *m_currentProgress;
    if (place == m_pips.size()) m_pips.emplace_back(engine::Instantiate(*m_pipTemplateInScene, m_pipContainer.Get()));
    // The pip before was set up earlier in this same pass, so its rung is current.
    const bool isNext = !way.IsClaimed(ladderIdx) && (place == 0 || way.IsClaimed(m_pips[place - 1]->PipIndex()));

    BattleLadderPip& pip = *m_pips[place];
    // The rung must be set before the progress is worked out, which reads it back from the pip.
    pip.SetupForDisplay(ladderIdx);
    const bool justReached = way.HasPendingWinReveal(ladderIdx);
    const int wins = way.CurrentWins() - (justReached && way.CurrentWins() > 0 ? 1 : 0);
    pip.Init(GetNormalisedProgressAlongMajorPip(place, wins), way.IsClaimed(ladderIdx), justReached, isNext,
             way.Config().RewardsOf(ladderIdx));
    pip.SetPrecedingMinors(minorsBefore, m_useFullLengthMinors, place == 0);
    pip.PlayAtRiskTweeners(m_areExtraLivesCurrentlyBeingOffered);
}

// Rung r is reached with r + 1 wins, and a bar starts where the previous pip's ended. For pips on
// rungs 1 and 4 the second bar starts at 2 wins: 3 wins give (3 - 2) / (4 - 2 + 1) = 1/3, 5 fill
// it, and more are cut to 1.
float BattleLadderDisplay::GetNormalisedProgressAlongMajorPip(std::size_t majorPipArrayIndex, int winCount) const {
    const int rung = m_pips[majorPipArrayIndex]->PipIndex();
    const int start = majorPipArrayIndex > 0 ? m_pips[majorPipArrayIndex - 1]->PipIndex() + 1 : 0;
    if (winCount <= start) return 0;
    return std::min(static_cast<float>(winCount - start) / static_cast<float>(rung - start + 1), 1.0f);
}

// The flag is kept as well, so that pips drawn later get the same look.
void BattleLadderDisplay::SetExtraLivesBeingOffered(bool offered) {
    m_areExtraLivesCurrentlyBeingOffered = offered;
    for (const auto& pip : m_pips) pip->PlayAtRiskTweeners(offered);
}

// --- What is new

void BattleLadderDisplay::AnimateAllPendingLadderProgress(const std::function<void()>& onFinished) {
    struct Reveal {
        std::size_t pip;
        int winsBefore, winsAfter;
    };
    std::vector<Reveal> reveals;
    for (int rung = 0; m_currentProgress && rung < m_currentProgress->Config().RungCount(); ++rung) {
        if (!m_currentProgress->HasPendingWinReveal(rung)) continue;
        // Marked as seen before anything moves, even when no pip follows the rung, so a second
        // call doesn't play it again.
        m_currentProgress->SetSeenWinReveal(rung);
        const auto leadsTo = std::ranges::find_if(m_pips, [rung](const auto& pip) { return pip->PipIndex() >= rung; });
        if (leadsTo == m_pips.end()) continue;
        const auto place = static_cast<std::size_t>(leadsTo - m_pips.begin());
        // Pending rungs on the way to the same pip become one movement. With the pip on rung 4 and
        // rungs 2, 3 and 4 pending, it runs from 2 wins to 5.
        if (reveals.empty() || reveals.back().pip != place) reveals.push_back({place, rung, rung + 1});
        reveals.back().winsAfter = rung + 1;
    }
    if (reveals.empty()) return onFinished();
    for (const Reveal& reveal : reveals) {
        BattleLadderPip& pip = *m_pips[reveal.pip];
        // Jumps to the old state first, then fills visibly to the new one.
        pip.RevealProgress(GetNormalisedProgressAlongMajorPip(reveal.pip, reveal.winsBefore), false, {});
        pip.RevealProgress(GetNormalisedProgressAlongMajorPip(reveal.pip, reveal.winsAfter), true,
                           &reveal == &reveals.back() ? onFinished : nullptr);
    }
}

// A chest is opened by its own button.
void BattleLadderDisplay::OnRewardsClaimed(int ladderIdx, const std::vector<RewardItem>& rewards, bool force) {
    const bool showsClaim = force || (!rewards.empty() && !FindInstantChest(rewards));
    AnimateAllPendingLadderProgress([ladder = engine::Ref(this), ladderIdx, showsClaim] {
        if (ladder && showsClaim) ladder->AnimateIndividualRewardClaimed(ladderIdx);
    });
}

void BattleLadderDisplay::AnimateIndividualRewardClaimed(int ladderIdx) {
    const auto found = std::ranges::find_if(m_pips, [=](const auto& pip) { return pip->PipIndex() == ladderIdx; });
    if (found == m_pips.end()) return;
    (*found)->ShowRewardsClaimed(true, true);
    (*found)->SetIsNext(false);
    if (const auto next = std::next(found); next != m_pips.end())
        (*next)->SetIsNext(!m_currentProgress->IsClaimed((*next)->PipIndex()));
    ShowCardsWon((*found)->Rewards());
}

void BattleLadderDisplay::ShowCardsWon(const std::vector<RewardItem>& rewards) const {
    GachaAwarded won;
    for (const RewardItem& reward : rewards) {
        if (reward.GetRewardType() == RewardItem::RewardType::Unit) won.units.emplace_back(reward);
        if (reward.GetRewardType() == RewardItem::RewardType::Currency)
            won.currencies[CurrencyHelper::GetCurrencyTypeFromString(reward.CurrencyType())] = reward.AmountToGive();
    }
    // Currency alone doesn't open the card screen; it only comes along with units.
    if (won.units.empty()) return;
    CometScreenPayload::ShowWithScreenManager(
        CometScreenPayload("", GachaVisualType::None, won, "", true, "", m_eventUI, {}, true));
}

// --- Giving up

float BattleLadderDisplay::AnimateRegressVisibleProgressToZero() {
    std::size_t count = m_pips.size();
    while (count > 0 && !m_pips[count - 1]->HasAnyProgress()) --count;
    if (count == 0) return 0;
    AudioController::Play(m_audioOnEmptied);
    RegressFrom(count - 1);
    float seconds = 0;
    // The bars empty one after another, so their times add up.
    for (std::size_t i = 0; i < count; ++i) seconds += m_pips[i]->BarFillDuration();
    return seconds;
}

void BattleLadderDisplay::RegressFrom(std::size_t pip) {
    m_pips[pip]->RegressProgress(true, [ladder = engine::Ref(this), pip] {
        // The row may have been redrawn shorter while the bar moved. The test for 0 must come
        // before the subtraction, as the index is unsigned.
        if (ladder && pip > 0 && pip - 1 < ladder->m_pips.size()) ladder->RegressFrom(pip - 1);
    });
}
