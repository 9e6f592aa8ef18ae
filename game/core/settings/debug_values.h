#pragma once

#include <filesystem>

#include "engine/content/content.h"

namespace QM {

class DebugValues_QM : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<DebugValues_QM>& type);

    bool PerformanceManagerShowStats = true;
    bool RTLMAutoBakeAllowed = true;
    bool RTLMClearToPink = false;
};

}  // namespace QM

// A developer's switches. They begin as "Data/DebugValues" says; what is changed stays on the device, for each version
// of the game by itself. A player's build has the values below and reads no file.
class DebugValues : public QM::DebugValues_QM {
public:
    static void Describe(engine::TypeBuilder<DebugValues>& type);

    static const DebugValues& Get();
    static void Set(bool DebugValues::*value, bool on);
    static std::filesystem::path FilePath();

    bool EnableDamageNumbers = true;
    bool EnableAbilityCameras = true;
    bool ForceShortExpiryTimersOnStoreItems = false;
    bool ShowAllTierPacksInStore = false;
    bool ShowExpiredItemsInStore = false;
    bool ShowForeignItemsInStore = false;  // meant for other countries
    bool ShowPurchasedItemsInStore = false;
    bool ShowEverythingInStore = false;
    bool IgnoreEventsKillSwitches = false;
    bool BlockHomeScreenPostBattleRewardReveal = false;
};
