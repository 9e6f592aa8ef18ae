#pragma once

#include <memory>
#include <string>

#include "game/core/services/installed.h"
#include "game/online/requests/record.h"
#include "services/json.h"

class BaseScreen;
class RewardItem;
struct ClaimedGacha;

// What the online providers need of the game around them. Each class is handed in by the folder that implements it.

// Without one no match ever runs, and the tutorial is complete.
class RunningMatch : public QM::Installed<RunningMatch> {
public:
    virtual ~RunningMatch() = default;

    virtual bool IsIdle() const { return true; }
    virtual bool IsTutorialMatch() const { return false; }
    virtual bool IsTutorialComplete() const { return true; }
    virtual bool IsFrozen() const { return false; }
    virtual void FreezeGame(bool /*frozen*/) {}
    virtual void BlockPlayerInteraction(bool /*blocked*/) {}
    virtual void EndBecauseSessionWasKilled() {}
};

// For telemetry.
class ApplicationStatus : public QM::Installed<ApplicationStatus> {
public:
    virtual ~ApplicationStatus() = default;

    virtual std::string GameStateName() const { return {}; }
    virtual float SecondsSinceFocus() const { return 0; }  // of real time
};

// The store. Without one its catalogue is dropped, and nothing is ever bought.
class Purchases : public QM::Installed<Purchases> {
public:
    struct Catalogue {
        OrderedMap<std::string, services::Json> virtualGoods;  // by short code, as the server lists them
        services::Json rewards;
        OrderedMap<std::string, int> previousPurchaseCounts;
        services::Json timers;
    };

    virtual ~Purchases() = default;

    virtual void AddOrUpdateVirtualGoods(const Catalogue& /*catalogue*/) {}
    virtual bool IsPurchaseInProgress() const { return false; }
    virtual bool KnowsItsGoods() const { return true; }  // or a purchase that was left over can't be shown yet
    virtual bool IsAGachaTypeResult(const services::Json& /*result*/) const { return false; }  // one instant chest
    virtual bool ReplayPurchaseResultAfterReboot(const services::Json& /*response*/) { return false; }
};

// Shows what the server still kept for the player.
class RecoveredRewards : public QM::Installed<RecoveredRewards> {
public:
    virtual ~RecoveredRewards() = default;

    virtual bool IsHomeScreen(const BaseScreen& screen) const;  // of the class "HomeScreen"
    // None, or an error, for one that can't be read: it stays with the server.
    virtual std::shared_ptr<RewardItem> ReadReward(const services::Json& /*reward*/) const { return nullptr; }
    virtual void OpenChest(const ClaimedGacha& /*alreadyInInventory*/) {}
};
