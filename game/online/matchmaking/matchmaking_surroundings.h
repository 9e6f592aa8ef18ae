#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/services/installed.h"

// A set of bundles as it travels: a 1 or a 0 for each bundle of the manifest.
using BundleBits = std::vector<int>;

// Which content is on this device. Until that is handed in everything is, and there is room for more.
class MatchContent : public QM::Installed<MatchContent> {
public:
    virtual ~MatchContent() = default;

    virtual BundleBits OnDevice() const { return {}; }
    virtual BundleBits OfEquippedDeck() const { return {}; }
    virtual std::optional<BundleBits> OfEventDeck(const std::string& /*eventInstanceId*/) const { return std::nullopt; }
    virtual bool HasUnit(const BundleBits& /*set*/, const std::string& /*unitId*/) const { return true; }  // in a match
    virtual bool HasArena(const BundleBits& /*set*/, const std::string& /*environment*/) const { return true; }

    virtual bool HasRoomFor(int /*megabytes*/) { return true; }  // the storage is OK or Low
    virtual void RequestToDownloadBundleSet(const BundleBits& /*set*/, bool /*showPopupWhenDone*/) {}
};
