/*
 * Fills two kinds of row for debugging timed events: one for an event, one for a player's entry in
 * an event. Filling a row stores the item it shows, along with the entry cost or the reward index
 * worked out from it, and then sets texts, colours and what is visible. The button handlers take
 * no arguments and act on those stored values, so a row has to be filled before its buttons are
 * used. What a button sends is therefore what was worked out at the last filling, not at the
 * press.
 */
#include "game/devtools/menu/debug_event_rows.h"

#include <optional>

#include "engine/objects/scene_object.h"
#include "game/core/text/device_time.h"
#include "game/core/text/text_format.h"
#include "game/meta/events/model/data/timed_events_provider.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/dialogs/store_dialogs.h"

namespace {

std::string EndedAt(QM::DateTime time) {
    return "Ended at: " + QM::DeviceTime::ToText(time);
}

// The label and the timer take turns: a running event shows the timer counting to its end, any
// other shows the label with the end date. The label's text is set in both cases, but the timer is
// started only when it is shown.
void ShowEnd(UIText& label, FrontEndTimer& timer, bool isRunning, QM::DateTime end) {
    label.SetText(EndedAt(end));
    label.sceneObject().SetActive(!isRunning);
    timer.sceneObject().SetActive(isRunning);
    if (isRunning) timer.Start(end);
}

// Each state other than Running and Ended reads as "Unknown". The overload below does the same for
// entries, whose state is a type of its own.
const char* NameOfState(TimedEventInstance::RunningState state) {
    using State = TimedEventInstance::RunningState;
    return state == State::Running ? "Running" : state == State::Ended ? "Ended" : "Unknown";
}
const char* NameOfState(PlayerEventRecord::RunningState state) {
    using State = PlayerEventRecord::RunningState;
    return state == State::Running ? "Running" : state == State::Ended ? "Ended" : "Unknown";
}

}  // namespace

// --- An event

void DebugUITimedEventInstance::Describe(engine::TypeBuilder<DebugUITimedEventInstance>& type) {
    type.Class<CachedComponent>("DebugUITimedEventInstance");
    ENGINE_FIELDS(m_root, m_idText, m_endTimer, m_endedText, m_status, m_enrollButton, m_stateBackground,
                  m_bgColRunning, m_bgColEntered, m_bgColElse, m_genericEventImages, m_shardCollectionRoot,
                  m_currencyImage, m_linkedVirtualGoodTile);
    type.Operation("UI_RequestEnroll", &DebugUITimedEventInstance::UI_RequestEnroll);
}

void DebugUITimedEventInstance::Popuplate(const TimedEventInstancePtr& instance) {
    // Stored first, because ShowEnrolling and ShowCollection read the event from this field.
    m_displayedInstance = instance;
    const auto state = instance->CurrentRunningState();
    const bool isRunning = state == TimedEventInstance::RunningState::Running;
    m_idText->SetText(instance->EventInstanceID);
    ShowEnd(*m_endedText, *m_endTimer, isRunning, instance->CloseTimeUTC);
    m_status->SetText(NameOfState(state));
    ShowEnrolling(isRunning);
    // The running state is asked first: an event that isn't running gets the last colour even if
    // the player has an active entry. Only among running events does an entry make a difference.
    m_stateBackground->SetColor(!isRunning                      ? m_bgColElse
                                : instance->GetHasActiveEntry() ? m_bgColEntered
                                                                : m_bgColRunning);
    const bool hasTheme = instance->UIType() == TimedEventUIType::Generic;
    for (const auto& image : m_genericEventImages) {
        // Set in both directions, so a row filled again with another kind of event doesn't keep
        // the pictures of the one before.
        image->sceneObject().SetActive(hasTheme);
        if (hasTheme) image->PopulateFromGenericEvent(instance);
    }
    ShowCollection();
}

void DebugUITimedEventInstance::ShowEnrolling(bool isRunning) {
    const TimedEventEntryConfig& entry = m_displayedInstance->EntryConfig;
    m_enrollButton->sceneObject().SetActive(entry.IsKnown());
    // Null means that the next entry is free: the button then reads "Enroll (Free)", and
    // UI_RequestEnroll sends no currency. The cost is kept so that the press uses the one on the
    // button.
    m_displayedEntryCost = entry.NextEntryCostOrNull();
    // The running state changes only the look of the button; whether it is there at all depends on
    // the entry configuration being known.
    m_enrollButton->SetVisualStyleFromString(isRunning ? "Secondary" : "Negative");
    m_enrollButton->SetManualText("Enroll " +
                                  (m_displayedEntryCost ? m_displayedEntryCost->IconAndNumberString() : "(Free)"));
}

void DebugUITimedEventInstance::ShowCollection() {
    const auto& collection = m_displayedInstance->ShardCollection;
    const bool hasGoods = m_displayedInstance->HasAnyLinkedVirtualGoods();
    m_shardCollectionRoot->SetActive(collection.has_value());
    m_currencyImage->sceneObject().SetActive(collection.has_value());
    m_linkedVirtualGoodTile->sceneObject().SetActive(hasGoods);
    if (collection) m_currencyImage->SetSprite(CurrencyAssets::GetAssets(collection->Currency).UISprite);
    // Only the first linked good gets a tile, however many there are.
    if (hasGoods) m_linkedVirtualGoodTile->InitStoreItemTile(collection->VirtualGoods.front()->StoreId(), false);
}

void DebugUITimedEventInstance::UI_RequestEnroll() {
    const UICostPtr& cost = m_displayedEntryCost;
    // A cost the player can't pay opens the store and ends here; no enrolment is sent, so the
    // button has to be pressed again after buying. A free entry has no cost and skips the check.
    if (cost && !cost->PlayerCanAffordThis()) {
        DialogDefinition_MiniStore(cost->CurrencyType(), cost->CurrencyAmount().value_or(0), true).EnqueueNow();
        return;
    }
    // The request names only the event and the currency, not the amount shown on the button.
    TimedEventsProvider::Instance()->RequestEnrollmentInEventInstance(
        m_displayedInstance->EventInstanceID, cost ? std::optional(cost->CurrencyType()) : std::nullopt);
}

// --- An entry

void UITimedEventParticipation::Describe(engine::TypeBuilder<UITimedEventParticipation>& type) {
    type.Class<CachedComponent>("UITimedEventParticipation");
    ENGINE_FIELDS(m_root, m_idText, m_endTimer, m_endedText, m_statusText, m_claimLadderRewardsButton,
                  m_stateBackground, m_bgColToClaim, m_bgColAborted, m_bgColElse, m_battleLadderStuff,
                  m_battleLadderStatusText);
    type.Operation("UI_RequestClaimLadderRewards", &UITimedEventParticipation::UI_RequestClaimLadderRewards);
    type.Operation("UI_RequestFinalize", &UITimedEventParticipation::UI_RequestFinalize);
}

void UITimedEventParticipation::Populate(const PlayerEventRecordPtr& record) {
    m_displayedRecord = record;
    // The entry number tells several entries in one event apart: entry 2 in an event with the id
    // "cup" reads "cup (2)".
    m_idText->SetText(record->EventInstanceId + " (" + std::to_string(record->EntryNumber) + ")");
    ShowLadder();
    // An entry without a ladder and a ladder with nothing to claim both come out empty here. The
    // index is then -1 and the button reads "Claim (-1)" in the negative style; with index 2
    // pending it reads "Claim (2)" in the primary one.
    const auto pending =
        record->BattleLadderProgression ? record->BattleLadderProgression->HasPendingRewards() : std::nullopt;
    m_rewardClaimIdx = pending ? pending->nextLadderIdxToClaim : -1;
    m_claimLadderRewardsButton->SetVisualStyleFromString(pending ? "Primary" : "Negative");
    m_claimLadderRewardsButton->SetManualText("Claim (" + std::to_string(m_rewardClaimIdx) + ")");
    ShowState(pending.has_value());
}

void UITimedEventParticipation::ShowLadder() {
    const auto& ladder = m_displayedRecord->BattleLadderProgression;
    m_battleLadderStuff->SetActive(ladder.has_value());
    // The text keeps its old content here, which doesn't show because its group has just been
    // switched off.
    if (!ladder) return;
    // With 3 wins of 12 and 1 loss of 3 lives this reads "Wins: 3/12 | Losses: 1/3".
    m_battleLadderStatusText->SetText(QM::Format("Wins: {0}/{1} | Losses: {2}/{3}", ladder->CurrentWins(),
                                                 ladder->MaxWins(), ladder->CurrentLosses(), ladder->Lives()));
}

void UITimedEventParticipation::ShowState(bool hasPendingRewards) {
    using State = PlayerEventRecord::RunningState;
    const PlayerEventRecord& record = *m_displayedRecord;
    const State state = record.CurrentRunningState();
    // An aborted entry counts as not running whatever its state says, so it shows its end date and
    // no timer.
    ShowEnd(*m_endedText, *m_endTimer, !record.IsAborted && state == State::Running, record.EndTimeUTC);
    // An aborted entry goes on even with an unknown state, since neither its text nor its colour
    // needs one.
    if (!record.IsAborted && state == State::Unknown) return;  // the server's clock isn't known yet
    m_statusText->SetText(record.IsAborted ? "Status: ABORTED. This entry has lost its instance. It is probably OLD."
                                           : QM::Format("Aborted: {0}, RunningState: {1}, Finalized: {2}",
                                                        record.IsAborted, NameOfState(state), record.IsFinalized));
    m_statusText->sceneObject().SetActive(true);
    m_claimLadderRewardsButton->sceneObject().SetActive(!record.IsAborted);
    // Aborted comes before pending rewards: such an entry keeps the aborted colour even with
    // rewards left, in line with its claim button being hidden above.
    m_stateBackground->SetColor(record.IsAborted ? m_bgColAborted : hasPendingRewards ? m_bgColToClaim : m_bgColElse);
}

void UITimedEventParticipation::UI_RequestClaimLadderRewards() {
    // Sends the index that Populate stored, the same one the button shows; after a claim the row
    // has to be filled again to move on to the next.
    TimedEventsProvider::Instance()->ClaimBattleLadderRewards(m_displayedRecord, m_rewardClaimIdx, {});
}

void UITimedEventParticipation::UI_RequestFinalize() {
    TimedEventsProvider::Instance()->RequestMarkPlayerEntryFinalized(m_displayedRecord);
}
