/*
 * Binds a match-win chest's members to their names in a record and tells by the server's clock
 * whether its unlocking still runs.
 */
#include "game/core/text/text.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/online/requests/server_time.h"

void MatchWinGachaBox::Fields(RecordFields& field) {
    field("gachaBoxType", gachaBoxType)("visualDisplayId", visualDisplayId)("isNew", isNew);
    field("advertsWatched", advertsWatched)("askedForAdvert", askedForAdvert);
    field("gachaGuaranteedContents", gachaGuaranteedContents);
    field("isUnlocking", isUnlocking)("unlockStartTime", unlockStartTime);
    field("isFromMatchRewards", isFromMatchRewards)("isQueued", isQueued)("queuedTime", queuedTime);
}

bool MatchWinGachaBox::IsActivelyUnlocking() const {
    // While the clock isn't valid, a started chest counts as still unlocking; one that wasn't
    // started gives false either way.
    if (!isUnlocking || !ServerTime::IsServerTimeValid()) return isUnlocking;
    // The product is formed in 64 bits: 30 days are 2,592,000 seconds, and their 2,592,000,000
    // milliseconds don't fit in 32.
    const std::int64_t duration = std::int64_t{1000} * ChestKinds::Get().UnlockSeconds(gachaBoxType);
    return ServerTime::UnixMillisecondsNow() < QM::SaturatedSum(unlockStartTime, duration);
}
