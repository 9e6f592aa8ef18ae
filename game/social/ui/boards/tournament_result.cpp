/*
 * Shows the player's place in a finished tournament, claims the prize when they go on, and plays
 * its reveal. Show fills the panel and leaves the clip stopped; OnContinueClicked sends the claim,
 * and a good answer starts ShowPrize, which ends by calling OnClosed. m_isBusy covers the time
 * from tap to close and turns away a second tap. Rewards reach the player's data through
 * Prize::Apply, which is called on several paths so that closing the panel midway doesn't lose
 * them.
 */
#include "game/social/ui/boards/tournament_result.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/core/components/auto_component.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/social/ui/boards/tournament_display.h"
#include "game/widgets/parts.h"

namespace {

// Names the tournament: another result may wait, and a claim whose answer was lost is sent again.
struct ClaimTournamentPrizeRequest : ConsumePendingRewardsRequest {
    explicit ClaimTournamentPrizeRequest(std::int64_t tournamentEnd)
        : ConsumePendingRewardsRequest("", "TournamentComplete", false) {
        SetEventAttribute("tournamentEnd", tournamentEnd);
    }
};

}  // namespace

// What the server has given already. The player's data gets it when it has been shown, or when that is cut off.
class TournamentEndedDisplay::Prize {
public:
    explicit Prize(std::vector<ConsumedRewards::ConsumeResult> results) : m_results(std::move(results)) {}

    void Apply() {  // once
        // Emptied before anything is given, so a second call, even one made during the first,
        // finds nothing left. ShowPrize, OnDisabled and a late answer can therefore all call it
        // freely.
        const auto results = std::exchange(m_results, {});
        if (results.empty()) return;
        m_toldBefore.Give([&] {
            for (const ConsumedRewards::ConsumeResult& result : results)
                RewardHelper::ProcessRewardItems(result.rewardItems, false);
        });
    }

private:
    std::vector<ConsumedRewards::ConsumeResult> m_results;
    // Made together with the prize, so when the answer arrives and not when the rewards are given.
    const ToldHoldings m_toldBefore;
};

void TournamentEndedDisplay::Describe(engine::TypeBuilder<TournamentEndedDisplay>& type) {
    type.Class<CachedComponent>("TournamentEndedDisplay");
    type.Wire("m_animation", &TournamentEndedDisplay::m_animation);
    type.Wire("m_tweenerGroup", &TournamentEndedDisplay::m_tweenerGroup);
    ENGINE_FIELDS(m_groupsByPosition, m_positionSounds, m_rewardsList, m_fourthOrLaterLabel);
    type.Operation("OnContinueClicked", &TournamentEndedDisplay::OnContinueClicked);
    type.Operation("PlayPositionRevealAudio", &TournamentEndedDisplay::PlayPositionRevealAudio);
}

void TournamentEndedDisplay::Show(LeaderboardEntryPtr localEntryData,
                                  const LeaderboardTournamentRecord& tournamentRecord,
                                  std::vector<std::vector<RewardItem>> tournamentRewardsByPosition) {
    sceneObject().SetActive(true);
    QM::AutoComponent::Setup(*this);
    m_localEntryData = std::move(localEntryData);
    m_tournamentEnd = tournamentRecord.endTime;
    m_rewardsByPosition = std::move(tournamentRewardsByPosition);
    const int rank = m_localEntryData->rank;
    // Index 3 stands for all places from the fourth on: rank 2 shows the group at index 1, rank 17
    // the one at index 3.
    for (int place = 0; place < std::ssize(m_groupsByPosition); ++place)
        ShowPart(m_groupsByPosition[static_cast<std::size_t>(place)], place == 3 ? rank > 3 : rank == place + 1);
    if (rank > 3 && m_fourthOrLaterLabel)
        m_fourthOrLaterLabel->SetText(LeaderboardTournamentDisplay::GetPositionLabelText(rank));
    // With four sounds, rank 2 gives index 1 and rank 9 the last, 3. Without sounds, or with rank
    // 0, it becomes -1 and PlayPositionRevealAudio stays silent.
    m_soundIndex = std::min(static_cast<int>(m_positionSounds.size()), rank) - 1;
    // The clip is started, sampled and stopped at once, so the panel waits in the clip's pose;
    // ShowPrize plays it through.
    if (!m_animation || !m_animation->Play()) return;
    m_animation->Sample();
    m_animation->Stop();
}

void TournamentEndedDisplay::PlayPositionRevealAudio() {
    if (m_soundIndex >= 0) AudioController::Play(m_positionSounds[static_cast<std::size_t>(m_soundIndex)]);
}

// --- The prize

void TournamentEndedDisplay::OnContinueClicked() {
    // The exchange marks it busy in the same step as the test, so a double tap sends one claim.
    if (!m_localEntryData || std::exchange(m_isBusy, true)) return;
    TournamentHelper::LocallyMarkResultsSeen();
    const auto onClaimed = [self = engine::Ref(this), claim = ++m_claims](const PlayerDataPtr& asker,
                                                                          const services::BackendAnswer& answer) {
        // A timeout doesn't tell whether the server has given the prize, so the inventory is
        // fetched again to find out.
        if (GSRequestTracker::IsTimeout(answer) && asker) PlayerInventoryProvider::FetchAgain();
        const auto claimed = ScriptDataOf<ConsumedRewards>(answer);
        auto prize = std::make_shared<Prize>(claimed && asker ? claimed->results : decltype(claimed->results)());
        if (claimed && asker) TournamentHelper::FetchAgain();
        // The panel is gone, was disabled, or has sent a newer claim: nothing is left to show, but
        // the rewards still have to reach the player's data.
        if (!self || !self->m_isBusy || self->m_claims != claim) return prize->Apply();
        // A failed claim frees the button for another try; a good one keeps the panel busy until
        // ShowPrize is done.
        self->m_isBusy = claimed.has_value();
        if (!claimed) return;
        self->m_prize = std::move(prize);
        self->StartRoutine(self->ShowPrize());
    };
    GSRequestTracker::Send(ClaimTournamentPrizeRequest(m_tournamentEnd), ForAsker(onClaimed));
}

const std::vector<RewardItem>* TournamentEndedDisplay::RewardsOfPlace() const {
    // Rank 1 is index 0. Rank 0 wraps around to a huge index, which the size check turns into
    // null, as it does places beyond the last reward.
    const auto place = static_cast<std::size_t>(m_localEntryData->rank) - 1;
    return place < m_rewardsByPosition.size() ? &m_rewardsByPosition[place] : nullptr;
}

engine::Routine TournamentEndedDisplay::ShowPrize() {
    const std::vector<RewardItem>* const rewards = RewardsOfPlace();
    if (rewards && !rewards->empty()) {
        if (m_rewardsList) m_rewardsList->ShowGenericRewards(*rewards);
        if (m_animation) m_animation->Play();
        co_await engine::RealSeconds{3};
        // Three seconds into the reveal, so the player's data changes while the clip may still
        // run.
        m_prize->Apply();
        co_await engine::Until([this] { return !m_animation || !m_animation->IsPlaying(); });
    }
    // Does the work when there were no rewards to show; after a reveal it finds nothing left.
    m_prize->Apply();
    if (m_tweenerGroup) m_tweenerGroup->PlayReverse();
    co_await engine::Until([this] { return !m_tweenerGroup || !m_tweenerGroup->IsTweening(); });
    // Must come before onClosed: that leads to a refresh of the tournament display, which does
    // nothing while this is busy.
    m_isBusy = false;
    if (const auto onClosed = OnClosed) onClosed();  // it may show the next result, and be replaced
}

void TournamentEndedDisplay::OnDisabled() {
    // Being hidden cuts the reveal short, so whatever hasn't been given yet is given now. Clearing
    // m_isBusy also sends an answer still on its way straight to Apply.
    if (m_prize) m_prize->Apply();
    m_isBusy = false;
}
