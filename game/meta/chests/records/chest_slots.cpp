/*
 * Works out a match-win chest's timer and advert limits from its stored start time and the
 * definition of its kind. The definition is looked up by gachaBoxType at each call, so a changed
 * definition moves the end of a chest that is already unlocking. EndTime is the start plus the
 * kind's duration, and both the remaining time and the completeness test build on it.
 */
#include "game/meta/chests/records/chest_slots.h"

#include "game/online/requests/server_time.h"

void MatchWinGachaBox::Fields(RecordFields& field) {
    field("gachaBoxType", gachaBoxType)("visualDisplayId", visualDisplayId)("isNew", isNew);
    field("advertsWatched", advertsWatched)("askedForAdvert", askedForAdvert);
    field("gachaGuaranteedContents", gachaGuaranteedContents);
    field("isUnlocking", isUnlocking)("unlockStartTime", unlockStartTime);
    field("isFromMatchRewards", isFromMatchRewards)("isQueued", isQueued)("queuedTime", queuedTime);
}

const GachaDefinition* MatchWinGachaBox::Definition() const {
    return GachaDefinitions::Instance().GetDefinitionByType(gachaBoxType);
}

QM::DateTime MatchWinGachaBox::StartTime() const {
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(unlockStartTime);
}

std::chrono::seconds MatchWinGachaBox::UnlockDuration() const {
    const GachaDefinition* const definition = Definition();
    return definition ? definition->UnlockDurationTimeSpan() : std::chrono::hours(24);
}

QM::DateTime MatchWinGachaBox::EndTime() const {
    // The conversion from seconds to milliseconds has to come before count(), as the start is in
    // milliseconds: 3 hours add 10,800,000 to it.
    const std::chrono::duration<double, std::milli> duration = UnlockDuration();
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(unlockStartTime + duration.count());
}

std::chrono::milliseconds MatchWinGachaBox::GetTimeRemaining() const {
    // Floor rounds down, also below 0: half a millisecond past the end gives -1, not 0, so a
    // passed timer is told from one that ends right now.
    return std::chrono::floor<std::chrono::milliseconds>(EndTime() - ServerTime::UTCTimeNow());
}

bool MatchWinGachaBox::TimerIncomplete() const {
    // An unknown clock counts as incomplete, so no chest is taken for unlocked before the server's
    // time is there. At exactly EndTime the timer is complete.
    return !ServerTime::IsServerTimeValid() || ServerTime::UTCTimeNow() < EndTime();
}

int MatchWinGachaBox::MaximumAdverts() const {
    // An unknown kind allows no adverts, though UnlockDuration still gives it a day.
    return Definition() ? Definition()->maximumAdverts : 0;
}

float MatchWinGachaBox::AdvertReductionPercent() const {
    return Definition() ? Definition()->advertReductionPercent : 0;
}

std::string MatchWinGachaBox::AdvertPlacementType() const {
    return Definition() ? Definition()->advertPlacementType : std::string();
}

bool MatchWinGachaBox::AboveMinimumTimeForAdverts() const {
    // A queued chest passes before the clock is asked, since its own timer doesn't matter here.
    // For others exactly 1200 seconds left is still enough, and a millisecond less is not.
    if (isQueued) return true;
    return ServerTime::IsServerTimeValid() && GetTimeRemaining() >= std::chrono::seconds(c_minimumAdvertUnlockTime);
}
