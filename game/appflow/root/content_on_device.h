/*
 * Puts one object behind two interfaces: matchmaking passes sets of bundles, replays pass what a
 * recording needs. It has no fields of its own, so a single instance can serve both.
 */
#pragma once

#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/sim/replay/replay.h"

// Tells matchmaking and replays which bundles this device has, and fetches those that they miss.
class ContentOnDevice final : public MatchContent, public ReplayContentCheck {
public:
    static void HandIn();

    BundleBits OnDevice() const override;
    BundleBits OfEquippedDeck() const override;
    std::optional<BundleBits> OfEventDeck(const std::string& eventInstanceId) const override;
    bool HasUnit(const BundleBits& set, const std::string& unitId) const override;
    bool HasArena(const BundleBits& set, const std::string& environment) const override;
    bool HasRoomFor(int megabytes) override;
    void RequestToDownloadBundleSet(const BundleBits& set, bool showPopupWhenDone) override;

    bool IsOnDevice(const Needed& needed) const override;
    // Only asks. The download starts from the player's answer, and only if the storage is not
    // refused.
    void OfferDownload(const Needed& needed, bool insideFeed) override;
};
