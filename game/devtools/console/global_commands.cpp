/*
 * Registers the commands that don't depend on a battle: device, date, sound, input, debug
 * switches, the player's things, training and links. Register calls one function per group, and
 * these give a name, argument names and a function to ConsoleCommands, which derives the types of
 * the arguments from the function's parameters; the names must therefore stand in the order of the
 * parameters. The functions act through managers, requests and messages, and a text they return is
 * printed. Requests to the server answer later, through callbacks that first check whether they
 * still have the player's data.
 */
#include "game/devtools/console/global_commands.h"

#include <algorithm>
#include <chrono>
#include <string>

#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/audio/mix/silence.h"
#include "game/camera/looks/ar_mode_lighting.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/debug_values.h"
#include "game/devtools/console/console_commands.h"
#include "game/devtools/console/debug_console.h"
#include "game/devtools/menu/test_dialogs.h"
#include "game/devtools/overlays/memory_report.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/overlays/performance_stats.h"
#include "game/devtools/requests/account_requests.h"
#include "game/devtools/traffic/cloud_disruptor.h"
#include "game/devtools/traffic/traffic_panel.h"
#include "game/frontend/pages/messages.h"
#include "game/meta/chests/model/claims/promo_codes.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/ui/links/deep_linking_manager.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_requests.h"
#include "game/player/ui/levels/card_upgrade.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/ui_surroundings.h"

// Stands outside the unnamed namespace, as ConsoleWord finds it through the namespace of the enum.
// The numbers must agree with the enum's own values.
static const engine::EnumTable& EnumTableOf(BundledContentManager::StorageSpaceState) {
    static constexpr engine::EnumMember members[] = {{"OK", 0}, {"Low", 1}, {"Critical", 2}, {"Full", 3}};
    static constexpr engine::EnumTable table{"StorageSpaceState", members};
    return table;
}

namespace {

using Text = const std::string&;
using StorageSpaceState = BundledContentManager::StorageSpaceState;

// The answer of commands that are known by name but have no effect.
constexpr const char* c_doesNothing = "Does nothing here.";

struct Switches {
    // Lasts for this run only. Set by desyncVerboseLogging and read through
    // DesyncTestVerboseLogging.
    bool verboseDesyncTest = false;
    char inputBlock = 0;  // its address holds the blocks that commands ask for
};
Switches& Switched() {
    return engine::ProcessState<Switches>();
}

// Hands the text back, so that a command can log it and answer it in one step.
std::string Logged(const std::string& text) {
    QM::ModuleLog::Get("DebugConsole").Write(text);
    return text;
}

const char* TrueOrFalse(bool on) {
    return on ? "True" : "False";
}

// Passes the function on with its own type, from which the parameters are deduced. That needs one
// plain signature: a lambda with auto parameters wouldn't compile.
template <class Function>
void Add(const char* name, const char* description, std::vector<ConsoleArgument> arguments, Function function) {
    ConsoleCommands::Add(name, description, std::move(arguments), std::move(function));
}

void AddUseless(const char* name, const char* description, std::vector<ConsoleArgument> arguments = {}) {
    // With an argument the function takes one word, so the list may hold one name at most. Without
    // any, it takes none, or the command would demand a word that its usage doesn't mention.
    if (arguments.empty()) return Add(name, description, {}, [] { return c_doesNothing; });
    Add(name, description, std::move(arguments), [](Text) { return c_doesNothing; });
}

// --- The device

// Those that are known to matter, and what was asked for in this run.
std::vector<std::string> RequestsToDisrupt() {
    // Begins with the members of the enum, so there is something to suggest before any request was
    // sent.
    std::vector<std::string> names = ConsoleWord<CloudDisruptor::KnownRequest>::Choices();
    for (const auto& entry : TrafficLog::Instance().Entries()) {
        // The log can hold entries of other kinds; the cast gives null for them and they are
        // passed over.
        const auto* const pair = dynamic_cast<const DisplayedRequestResponsePair*>(entry.get());
        // A request that was sent many times, or is known already, is listed once.
        if (pair && std::ranges::find(names, pair->RequestEventKey) == names.end())
            names.push_back(pair->RequestEventKey);
    }
    return names;
}

void AddDeviceCommands() {
    Add("qual", "Quality/performance settings menu", {}, [] {
        PerformanceManager::Instance()->ToggleDebugPopup();
        DebugConsole::Hide();
    });
    // Takes a number, not a switch: anything but 0 turns it on, while "true" is refused.
    Add("perfstats", "PerformanceManager Stats OSD (0=off, 1=on)", {"enable"},
        [](int enable) { DebugValues::Set(&DebugValues::PerformanceManagerShowStats, enable != 0); });
    Add("arl", "AR Lighting info", {}, [] { ARModeLighting::Instance()->ToggleDebugOverlay(); });
    Add("purgeMem", "Unload unused assets", {}, [] {
        UIAssetRelease::Get().RequestUnloadUnusedAssets();
        DebugConsole::Hide();
    });
    Add("logbundlesizes", "Write bundle cache size to log", {}, [] {
        BundledContentManager::Instance()->LogCacheSize();
        return c_doesNothing;
    });
    Add("FakeStorageStateMessage", "Fake the storage state and show the Mesage that would appear for the user",
        {"state", "phase"},
        [](StorageSpaceState, Text phase) { BundledContentManager::Instance()->GetStorageStateForPhase(phase, true); });
    Add("FakeDeviceStorageState", "Fake the storage state for the device as a whole,", {"state"},
        [](StorageSpaceState) { return c_doesNothing; });
    Add("buildinfo", "Show Build Info", {}, [] { PerformanceManager::Instance()->ShowBuildInfo(); });
    Add("fpstoggle", "Toggle performance counters (FPS, draw calls, etc.) on and off", {},
        QM::OnScreenDebug::ToggleCounters);
    Add("memory", "Show what each part of the game had in use: when it was first left, and now", {}, [] {
        MemoryReportUIController::Toggle(PerformanceStats::Memory());
        DebugConsole::Hide();
    });
    Add("traffic", "Show what passes between the game and its server, and disturb it", {}, [] {
        TrafficPanel::Toggle();
        DebugConsole::Hide();
    });
    // The suggestions are gathered anew each time they are shown, so requests sent meanwhile
    // appear too. Any other name can be typed as well, as the argument is a text.
    Add("disrupt", "Disturb one kind of request, whatever the others meet", {{"request", RequestsToDisrupt}, "preset"},
        [](Text request, CloudDisruptor::DisruptionPreset preset) {
            // Without a disruptor the choice is dropped silently.
            if (CloudDisruptor* const disruptor = CloudDisruptor::Instance()) disruptor->ChooseFor(request, preset);
        });
    Add("trafficsave", "Keep the requests of this run in a file, to be looked at elsewhere", {},
        [] { return "Kept in " + TrafficLog::Instance().Save().string(); });
    // Answers the path, so that the developer can find the file.
    Add("trafficopen", "Add the requests of such a file to the list", {"file"},
        [](Text file) { return TrafficLog::Instance().Open(file) ? "" : "That file has no requests."; });
    AddUseless("modulelogfilter", "Only show debug messages from module logs with names matching this filter",
               {"filter"});
    Add("postfxdebug", "Toggle PostFX Debugging", {}, [] { PostFXManager::ToggleDebugging(); });
    Add("fpslimit", "Limit frames per second to a maximum value (on a best effort basis)", {"targetFps"},
        [](int targetFps) {
            // Zero and negative values leave both the limit and vertical sync as they were.
            if (targetFps <= 0) return;
            // Vertical sync has to go first, as it would tie the frame rate to the display
            // whatever the target is.
            engine::Device::Current().verticalSync = false;
            engine::Clock::SetTargetFrameRate(targetFps);
        });
    Add("rb", "", {}, [] {
        // A reference, so that the flip reaches the device's own setting and not a copy.
        bool& runs = engine::Device::Current().runsInBackground;
        runs = !runs;
    });
}

// The client's own server follows the device's date; after a restart it goes on from there by itself.
void AddClock(bool serverFollows) {
    // Registered for either kind of server, so that the command can say why it doesn't work
    // instead of being unknown.
    Add("clock", "Move the date on, to see what comes hours or days later", {"time"},
        [serverFollows](std::chrono::seconds time) -> std::string {
            if (!serverFollows) return "This server has a clock of its own.";
            // Counts from the present date, moved or not: "1d" entered twice ends two days ahead.
            // The date can't be moved back this way, as ConsoleWord refuses negative times.
            engine::Clock::SetUtcNow(engine::Clock::UtcNow() + time);
            // Follows the change of date, so that the server time is taken anew from a server that
            // has already moved on.
            ServerTime::Refresh();
            return "";
        });
}

void AddSoundCommands() {
    Add("soundstatus", "Prints why nothing is heard, or less than there should be", {}, [] {
        std::string all;
        // Several reasons stand in one line, with "; " between them and none before the first.
        for (const std::string& reason : SilencedBy()) all += (all.empty() ? "" : "; ") + reason;
        return all.empty() ? "Nothing keeps sound from being heard." : all;
    });
}

// --- Input

void AddInputCommands() {
    using Input = PointerInputModule_QM;
    Add("inputlockstatus", "Prints current status of PointerInputModule_QM locking", {}, [] {
        // Two separate obstacles: somebody may block input altogether, and tags may narrow down
        // what still receives it. Either can be empty, and the answer then says nobody or
        // everything.
        const std::string by = Input::BlockedBy(), tags = Input::RestrictedTags();
        return "Blocked by: " + (by.empty() ? "nobody" : by) + ". Only for: " + (tags.empty() ? "everything" : tags);
    });
    // Blocking and releasing have to name the same holder, hence the address in process state,
    // which stays the same from one call to the next.
    Add("blockallinput", "", {"shouldBlock"},
        [](bool shouldBlock) { Input::SetBlockAllInput(shouldBlock, &Switched().inputBlock); });
    Add("blockallinputexceptdrag", "", {"shouldBlock"},
        [](bool shouldBlock) { Input::SetBlockAllInputExceptDrag(shouldBlock, &Switched().inputBlock); });
    // Stays in force until disabletagrestriction is run; blockallinput with false doesn't touch
    // it.
    Add("restrictinputtotag", "", {"tagName"}, [](Text tagName) { Input::RestrictInputToTag(tagName); });
    Add("disabletagrestriction", "", {}, [] { Input::ClearTagInputRestrictions(); });
}

// --- Switches that stay on the device

struct StoredSwitch {
    const char* name;
    const char* argument;
    const char* description;
    // Points to a member, not to a value: it picks the bool that Set writes and that Get().*value
    // reads.
    bool DebugValues::*value;
    // For switches that decide what the store shows, which has to be filled again to follow them.
    bool refreshesStore = false;
};
// These are set without a log entry or an answer.
constexpr StoredSwitch c_quietSwitches[] = {
    {"showdamage", "enabled", "Show damage numbers", &DebugValues::EnableDamageNumbers},
    {"abilitycameras", "enabled", "Use ability cameras", &DebugValues::EnableAbilityCameras},
};
// These log the new value and print it. A further switch needs only a line here, as AddSwitches
// registers whatever the table holds.
constexpr StoredSwitch c_switches[] = {
    {"forceQuickExpiryTimers", "forceShortTimers",
     "Force newly displayed Store Items to use a short timer (for expiring products)",
     &DebugValues::ForceShortExpiryTimersOnStoreItems},
    {"storeShowAllTierPacks", "storeShowAllTierPacks",
     "Show all Tier Packs in the store, regardless of your current tier.", &DebugValues::ShowAllTierPacksInStore, true},
    {"storeShowExpiredItems", "storeShowExpiredItems", "Show products in the store which have expired timers.",
     &DebugValues::ShowExpiredItemsInStore, true},
    {"storeShowForeignItems", "storeShowForeignItems",
     "Show products in the store even if they are for other countries.", &DebugValues::ShowForeignItemsInStore, true},
    {"storeShowPurchasedItems", "storeShowPurchasedItems",
     "Show products in the store which have previously been bought .", &DebugValues::ShowPurchasedItemsInStore, true},
    {"storeShowEverything", "storeShowEverything", "Show all everything in the store.",
     &DebugValues::ShowEverythingInStore, true},
    {"ignoreEventsKillswitches", "ignoreEventsKillswitches", "Ignore Events KillSwitches.",
     &DebugValues::IgnoreEventsKillSwitches},
    {"blockHomeScreenPostBattleRewardReveal", "blockHomeScreenPostBattleRewardReveal",
     "Block Home Screen Post Battle Reward Reveal", &DebugValues::BlockHomeScreenPostBattleRewardReveal},
};

void AddSwitches() {
    for (const StoredSwitch& stored : c_quietSwitches) {
        // Captured by reference, which holds because the tables are constants that last for the
        // whole run.
        Add(stored.name, stored.description, {stored.argument},
            [&stored](bool on) { DebugValues::Set(stored.value, on); });
    }
    for (const StoredSwitch& stored : c_switches) {
        Add(stored.name, stored.description, {stored.argument}, [&stored](bool on) {
            DebugValues::Set(stored.value, on);
            // Reads the value back instead of repeating the word, so that the answer shows what is
            // really set.
            const std::string told = Logged(std::string("Set to: ") + TrueOrFalse(DebugValues::Get().*stored.value));
            // Sent after the value is set, so that a refreshed store already finds it.
            if (stored.refreshesStore) Messaging::Dispatch(Messages::OnRequestStoreRefresh);
            return told;
        });
    }
    // The question mark is simply part of the name: this is a command of its own, which reads the
    // value and leaves it alone.
    Add("forceQuickExpiryTimers?",
        "Query value: Force newly displayed Store Items to use a short timer (for expiring products)", {}, [] {
            return Logged(std::string("ForceShortExpiryTimersOnStoreItems = ") +
                          TrueOrFalse(DebugValues::Get().ForceShortExpiryTimersOnStoreItems));
        });
    Add("desyncVerboseLogging", "Enables verbose logging for the desync test", {"value"}, [](bool value) {
        Switched().verboseDesyncTest = value;
        DebugConsole::Hide();
    });
}

// --- The player's things

// Level by level, until there are too few copies.
void UpgradeToTheEnd(const std::string& unitId) {
    // Keeps its own copy of the ID, as the answer arrives after this function has returned.
    const auto onAnswer = [unitId](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        const std::shared_ptr<CardUpgrade> upgrade = asker ? CardUpgrade::Read(answer, *asker) : nullptr;
        // Without the player's data, or with an answer that holds no upgrade, the chain ends here
        // quietly.
        if (!upgrade) return;
        // The card comes first, then the message that the deck's count may have changed, then the
        // remainder. All of it precedes the next request, which reads the card's level anew.
        upgrade->GiveCard();
        Messaging::Dispatch(Messages::OnFENotificationCountChange, "DeckScreen");
        upgrade->GiveTheRest();
        // Asks for the next level only after this one has been booked. A card at level 3 with
        // copies for two more levels sends requests at 3 and 4, and stops at 5.
        if (asker->GetUnitOrDefault(unitId).LevelUpgradeAvailable()) UpgradeToTheEnd(unitId);
        Messaging::Dispatch(Messages::OnUpgradeComplete, UpgradeMethod::Level);
        Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    };
    // The request names the level that the card has now, so it must not be sent before the
    // previous upgrade has reached the player's data.
    const int level = PlayerManager::Player().GetUnitOrDefault(unitId).level;
    GSRequestTracker::Send(Player_UpgradeUnitRequest(UpgradeMethod::Level, unitId, level), ForAsker(onAnswer));
}

void ClaimPromo(const std::string& code) {
    ClaimPromoCode(code, [](const PromoCodeFeedback& feedback) {
        // Only a message that names one of the failure codes opens the dialog; anything else
        // passes without one here.
        if (!engine::EnumFromName<PromoCodeFailureCodes>(feedback.messageId)) return;
        UIDialogManager::Instance()->EnqueueInfoDialog(true, "## PROMO ERROR ##", "## " + feedback.messageId + " ##",
                                                       "STR_OK");
    });
}

std::string ShowAllTierPacks() {
    const auto* const ladder = PropertyProvider::ProgressionSettings();
    // Runs from the highest tier down to 1, so three tiers are shown as 3, 2, 1. Without settings
    // the count is 0 and no dialog is asked for.
    for (int tier = ladder ? ladder->NumTiers() : 0; tier > 0; --tier) {
        StorePackInterstitialManager::Instance()->AttemptShowInterstital_TierPacks(tier);
    }
    return Logged("Queued up Realm-Up dialogs for all tiers.");
}

void ContributeToVictoryRewards(int points) {
    const auto onAnswer = [](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        // Empty when the player's data is gone or the answer doesn't hold these points; nothing is
        // changed or announced then.
        const auto contributed = asker ? ScriptDataOf<DevContributedVictoryPoints>(answer) : std::nullopt;
        if (!contributed) return;
        // The slots are updated before the message goes out, so that its listeners read the new
        // ones.
        asker->UpdateVictoryRewardsSlots(contributed->slots);
        Messaging::Dispatch(Messages::OnVictoryPointsGained);
    };
    GSRequestTracker::Send(Dev_ContributeToVictoryRewardsRequest(points), ForAsker(onAnswer));
}

void AddPlayerCommands() {
    Add("storeRefresh", "Repopulate the store. Use if you have hacked the player state.", {}, [] {
        // Only asks for a refresh; whoever listens to the message does the work.
        Messaging::Dispatch(Messages::OnRequestStoreRefresh);
        DebugConsole::Hide();
    });
    Add("storeTestRealmUpDialogs", "Test all Tier-Up dialogs.", {}, ShowAllTierPacks);
    // Plain functions serve as well as lambdas: the argument's type follows from their parameter,
    // here a text, so the ID isn't checked against the cards.
    Add("maxOutCardLevel", "Upgrade card in deck to max level.", {"unitId"}, UpgradeToTheEnd);
    Add("promoClaim", "Request claiming a Promo Code.", {"promoCode"}, ClaimPromo);
    Add("gachaTestTool", "Open the gacha test tool.", {}, [] {
        DialogDefinition_DEV_GachaTester().EnqueueNow();
        DebugConsole::Hide();
    });
    Add("guildchestcontrib", "Test the guild chest (Num Wins)", {"numWins"}, ContributeToGuildChest);
    // The points are read as a whole number, so a word such as "ten" prints the usage and sends
    // nothing.
    Add("victoryrewardscontrib", "Immediately add a number of victory points to the victory rewards progression.",
        {"points"}, ContributeToVictoryRewards);
    AddUseless("guildchestget", "Test the guild chest (Num Wins)");
    AddUseless("victorychestcontrib", "Test the victory chest (Num Wins)", {"numWins"});
}

// --- The training

std::vector<std::string> NamesOfLessons() {
    // Always offers "all", even while there is no data; the names of the sets follow in their own
    // order.
    std::vector<std::string> names{"all"};
    if (const TutorialData_QM* const lessons = TutorialsManager_QM::Instance()->Data())
        std::ranges::transform(lessons->TutorialSets(), std::back_inserter(names), &TutorialSet::ShortName);
    return names;
}
// The server refuses one without those before it.
std::string Learn(Text name) {
    const engine::Ref<TutorialsManager_QM> lessons = TutorialsManager_QM::Instance();
    if (name == "all") lessons->Debug_CompleteTutorials();
    // An unknown name changes nothing and only gets the report below. A name other than "all" can
    // be in the list only if there is data, so the loop can use it without asking again.
    if (std::ranges::count(NamesOfLessons(), name) && name != "all") {
        for (TutorialSet* const set : lessons->Data()->TutorialSets()) {
            // Completes the sets in order up to the named one: with A, B and C, learning B
            // completes A and B and leaves C alone. Sets that are complete already are passed
            // over.
            if (!set->IsComplete()) set->Debug_SetComplete();
            // Checked for complete sets too, or naming one of them would run on to the end of the
            // list.
            if (set->ShortName() == name) break;
        }
    }
    // Answers what is awaited now, so that the effect is seen at once.
    return lessons->WhatIsAwaited();
}

void AddLessons() {
    // Asks for the manager whenever a command runs, not when it is registered. The commands copy
    // this small function, as it ends with AddLessons.
    const auto lessons = [] { return TutorialsManager_QM::Instance(); };
    Add("lessons", "What each lesson of the training waits for, and what it has switched on", {},
        [=] { return lessons()->WhatIsAwaited(); });
    // The list of names is built whenever suggestions are shown, so it grows beyond "all" once the
    // data is there.
    Add("learn", "Completes a lesson and those before it", {{"lesson", NamesOfLessons}}, Learn);
    Add("lessonsForget", "Ready to begin anew, once their progress is loaded", {},
        [=] { lessons()->Debug_ResetTutorialsData(); });
    Add("lessonsStore", "Loads and keeps their progress there", {"store"}, [=](TutorialData_QM::DataStoreType store) {
        // Without data there is no store to change, and the command does nothing.
        if (TutorialData_QM* const data = lessons()->Data()) data->Debug_ChangeDataStoreType(store);
    });
    Add("lessonsPressZ", "Begins the steps that wait for it", {}, [=] { lessons()->Debug_PressZ(); });
    Add("lessonsPressC", "Ends the last step that waits for it", {}, [=] { lessons()->Debug_PressC(); });
    Add("lessonsStopChecks", "Nobody watches the battle's end, or reminds of cards", {},
        [] { FTUE_EventDispatcher::Instance()->Debug_StopActiveChecks(); });
}

// --- Links

void AddLinks() {
    // Fetched at each run, as with the lessons. These commands want exactly as many words as they
    // have arguments; one that is to stay empty is typed as "".
    const auto links = [] { return DeepLinkingManager::Instance(); };
    Add("deepLinkCarousel", "Test for deep linking to a carousel screen",
        {"screenName", "title", "tooltip", "uiTagName", "iconId"},
        [=](Text screenName, Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToCarouselScreen(screenName, title, tooltip, tag, icon);
        });
    Add("deepLinkUnitDetails", "Test for deep linking to a unit's details screen",
        {"unitId", "title", "tooltip", "uiTagName", "iconId"},
        [=](Text unitId, Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToUnitDetails(unitId, title, tooltip, tag, icon);
        });
    // The first word must read as a whole number here, or the usage is printed and no link is
    // followed.
    Add("deepLinkEditDeck", "Test for deep linking to edit a deck",
        {"deckIndex", "title", "tooltip", "uiTagName", "iconId"},
        [=](int deckIndex, Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToEditDeck(deckIndex, title, tooltip, tag, icon);
        });
    Add("deepLinkAchievements", "Test for deep linking to the achievements panel",
        {"title", "tooltip", "uiTagName", "iconId"}, [=](Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToAchievementsPanel(title, tooltip, tag, icon);
        });
    Add("deepLinkStoreScreen", "Test for deep linking to the store screen with a specific tab opened",
        {"tabName", "title", "tooltip", "uiTagName", "iconId"},
        [=](Text tabName, Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToStoreScreen(tabName, title, tooltip, tag, icon);
        });
    Add("deepLinkLeaderboard", "Test for deep linking to the conquest screen",
        {"tabName", "title", "tooltip", "uiTagName", "iconId"},
        [=](Text tabName, Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToLeaderboardScreen(tabName, title, tooltip, tag, icon);
        });
    Add("deepLinkSocialScreen", "Test for deep linking to the social screen",
        {"title", "tooltip", "uiTagName", "iconId"},
        [=](Text title, Text tooltip, Text tag, Text icon) { links()->JumpToSocialScreen(title, tooltip, tag, icon); });
    Add("deepLinkPlayerProfile", "Test for deep linking to the player profile",
        {"title", "tooltip", "uiTagName", "iconId"}, [=](Text title, Text tooltip, Text tag, Text icon) {
            links()->JumpToPlayerProfile(title, tooltip, tag, icon);
        });
    // Takes three words, not four: this link has no tag.
    Add("deepLinkInviteFriends", "Test for deep linking to the invite friends widget", {"title", "tooltip", "iconId"},
        [=](Text title, Text tooltip, Text icon) { links()->JumpToInviteFriends(title, tooltip, icon); });
}

}  // namespace

// The order of the groups doesn't matter, as commands are kept by name. The parameter only decides
// whether the clock command moves the date or explains why it can't. Nothing here removes the
// commands again, unlike those of a battle.
void OnDeviceConsoleCommands_Global::Register(bool serverFollowsClock) {
    AddDeviceCommands();
    AddClock(serverFollowsClock);
    AddSoundCommands();
    AddInputCommands();
    AddSwitches();
    AddPlayerCommands();
    AddLessons();
    AddLinks();
}

// False until the command has switched it on in this run.
bool OnDeviceConsoleCommands_Global::DesyncTestVerboseLogging() {
    return Switched().verboseDesyncTest;
}
