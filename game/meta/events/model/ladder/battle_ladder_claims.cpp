/*
 * Claims the reached rungs of one entry, a single request at a time, and holds a chest that came
 * with them until it is opened. Each run of the operation either waits for the server's answer or
 * asks for the lowest unclaimed rung; the answer stores the rewards by rung, and a later run goes
 * on from there. When nothing is left, an entry handed over for finalizing is reported to the
 * server. The stored rewards also tell whether a chest is still unopened, which decides both the
 * input restriction and whether the chest may be dropped.
 */
#include "game/meta/events/model/ladder/battle_ladder_claims.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/meta/events/model/event_messages.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/widget_surroundings.h"

namespace {

constexpr float c_rewardsResponseTimeBeforeDialog = 1.5f;  // seconds

}  // namespace

void BattleLadderClaimProvider::Describe(engine::TypeBuilder<BattleLadderClaimProvider>& type) {
    type.Class<Provider>("BattleLadderClaimProvider");
}

bool BattleLadderClaimProvider::ShouldRun() const {
    // An unopened chest keeps this running without a record, since each run checks whether it can
    // still be reached.
    return (m_playerEventRecord || m_chest || m_waitingForRewardsFromServer) && UILoadingScreens::Get().AreFinished();
}

void BattleLadderClaimProvider::SetVisibleRecord(PlayerEventRecordPtr record) {
    m_isInView = record != nullptr;
    // Closing the view falls back to the entry that waits to be finalized, so its claims go on
    // unseen.
    m_playerEventRecord = record ? std::move(record) : m_recordToFinalize;
    // Its opening was cut short; the server has given its contents.
    if (m_isInView && m_chest && !m_rewardItemsClaimedDuringSession.contains(m_chest->rung)) m_chest.reset();
    RestrictInput();
}

void BattleLadderClaimProvider::FinalizeWhenClaimed(const PlayerEventRecordPtr& record) {
    m_playerEventRecord = m_recordToFinalize = record;
}

void BattleLadderClaimProvider::PerformOperation() {
    ForgetUnreachableChest();
    if (!m_waitingForRewardsFromServer) {
        m_rewardsResponseDialog.Clear();
        return ClaimNext();
    }
    // The timer passes the limit once per claim, so the dialog is shown once: 1.49 plus 0.02 shows
    // it, and the next run returns here.
    if (m_rewardsResponseTimer > c_rewardsResponseTimeBeforeDialog) return;
    m_rewardsResponseTimer += engine::Clock::UnscaledDeltaTime();
    if (m_rewardsResponseTimer > c_rewardsResponseTimeBeforeDialog)
        m_rewardsResponseDialog.Show("STR_EVENTS_REWARD_CLAIM_DIALOG");
}

// --- Claims

void BattleLadderClaimProvider::ClaimNext() {
    // This copy keeps the record at hand after the members are cleared below, and for the answer.
    const PlayerEventRecordPtr record = m_playerEventRecord;
    // A chest holds back the claims of further rungs until OnFinalGachaClaimed lets go of it.
    if (!record || record->IsAborted || m_chest) return;
    const auto pending =
        record->BattleLadderProgression ? record->BattleLadderProgression->HasPendingRewards() : std::nullopt;
    if (!pending) {
        m_playerEventRecord = nullptr;
        if (record != m_recordToFinalize) return;  // its turn comes when no other is looked at
        m_recordToFinalize = nullptr;
        if (!record->IsFinalized) TimedEventsProvider::Instance()->RequestMarkPlayerEntryFinalized(record);
        return;
    }
    // Set before the request goes out, so that no second claim starts and the answer can clear it
    // whenever it comes.
    m_waitingForRewardsFromServer = true;
    m_rewardsResponseTimer = 0;
    m_toldBeforeClaim.emplace();
    RestrictInput();
    TimedEventsProvider::Instance()->ClaimBattleLadderRewards(
        record, pending->nextLadderIdxToClaim,
        [self = engine::Ref(this), record, rung = pending->nextLadderIdxToClaim](
            bool success, const std::vector<RewardItem>& awarded) {
            if (self) self->OnAnswer(record, rung, success, awarded);
        });
}

// A rung that the server calls claimed and tells as unclaimed isn't asked for again until the next look.
void BattleLadderClaimProvider::OnAnswer(const PlayerEventRecordPtr& record, int rung, bool success,
                                         const std::vector<RewardItem>& awarded) {
    m_waitingForRewardsFromServer = false;
    if (success) {
        // Stored before TakeChest, which takes the entry out again if the chest can't be opened
        // here.
        m_rewardItemsClaimedDuringSession[rung] = awarded;
        TakeChest(record, rung, awarded);
    }
    if (!success || !record->BattleLadderProgression->IsClaimed(rung)) {
        // Dropped from both places, or ClaimNext would find the same rung pending and ask for it
        // again on the next run.
        for (PlayerEventRecordPtr* const waiting : {&m_playerEventRecord, &m_recordToFinalize}) {
            if (*waiting == record) waiting->reset();
        }
    }
    RestrictInput();
    Messaging::Dispatch(Messages::OnTimedEventsBattleLadderRewardsClaimed, rung, awarded, false);
}

// Removing the rewards of the chest's rung also marks the chest as being opened: it then no longer
// counts as waiting in RestrictInput, and ForgetUnreachableChest leaves it alone.
std::vector<RewardItem> BattleLadderClaimProvider::GetMostRecentRewardsForPip(int pipIndex, bool removeIfFound) {
    const auto found = m_rewardItemsClaimedDuringSession.find(pipIndex);
    if (found == m_rewardItemsClaimedDuringSession.end()) return {};
    std::vector<RewardItem> rewards = found->second;
    if (removeIfFound) m_rewardItemsClaimedDuringSession.erase(found);
    return rewards;
}

// --- The chest

void BattleLadderClaimProvider::TakeChest(const PlayerEventRecordPtr& record, int rung,
                                          const std::vector<RewardItem>& awarded) {
    const RewardItem* const chest = FindInstantChest(awarded);
    if (!chest) return;
    m_chest = GrantedChest{record, rung};
    // Without a definition for this chest, both the chest and its stored rewards are let go, and
    // the inventory is fetched again instead. The message below is sent in either case.
    if (!GachaManager::GetDefinitionByType(chest->InstantGachaBoxId())) {
        m_rewardItemsClaimedDuringSession.erase(rung);
        m_chest.reset();
        PlayerInventoryProvider::FetchAgain();
    }
    // The panels ask whether one waits.
    Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, record);
}

// The entry has ended elsewhere, or there are no events any more: no screen offers the chest. Its contents are there.
void BattleLadderClaimProvider::ForgetUnreachableChest() {
    // Once its rewards have been taken out, the opening is under way and must not be cut off from
    // here.
    if (!m_chest || !m_rewardItemsClaimedDuringSession.contains(m_chest->rung)) return;
    const PlayerEventRecordPtr record = m_chest->record;
    if (record->IsActive() && TimedEventsDataStore::Instance()->GetPlayerEventRecordFromOID(record->DB_OID)) return;
    m_rewardItemsClaimedDuringSession.erase(m_chest->rung);
    PlayerInventoryProvider::FetchAgain();
    OnFinalGachaClaimed();
}

void BattleLadderClaimProvider::OnFinalGachaClaimed() {
    if (!m_chest) return;
    // The chest is cleared first, so that RestrictInput and whoever hears the message find none
    // waiting, and a second call does nothing.
    const PlayerEventRecordPtr record = std::exchange(m_chest, std::nullopt)->record;
    RestrictInput();
    Messaging::Dispatch(Messages::OnTimedEventPlayerEntryUpdated, record);
}

// While a claim runs and a chest waits, only its button answers. Whoever has left the details can go anywhere.
void BattleLadderClaimProvider::RestrictInput() {
    const bool isWaiting = m_chest && m_rewardItemsClaimedDuringSession.contains(m_chest->rung);
    const bool shouldRestrict = m_isInView && (m_waitingForRewardsFromServer || isWaiting);
    // Only a change gets past here, so the tag is added once and removed once, however often this
    // is called.
    if (std::exchange(m_isRestrictingInput, shouldRestrict) == shouldRestrict) return;
    if (shouldRestrict) {
        PointerInputModule_QM::RestrictInputToTag(c_finalGachaButtonTag);
    } else {
        PointerInputModule_QM::RemoveTagFromInputRestrictions(c_finalGachaButtonTag);
    }
}
