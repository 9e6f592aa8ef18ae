#pragma once

// How somebody without eyes finds through the game: the buttons to press, by the names of a panel and what lies in it.
struct Ways {
    // What stands between the player and the front end.
    static constexpr const char* c_on[] = {
        "DLG_GDPRConfirmation/Accept", "LoginScreen/NewPlayer", "DLG_General/First",   "DLG_Info/Button",
        "DLG_WhatsNew/Continue",       "Results/Continue",      "DLG_ReviewGame/Later"};
    // Out of whatever opened there by itself.
    static constexpr const char* c_back[] = {"DLG_UpgradeUnit/Collect",
                                             "DLG_TrackedResponseRecovery/Collect",
                                             "DLG_ServerMaintenance/Button",
                                             "DLG_GDPRWebView/First",
                                             "Reveal/Skip",
                                             "Summary/Done",
                                             "Searching/Cancel",
                                             "TierProgressionScreen/Back",
                                             "UnitDetailsScreen/Back",
                                             "OptionsMenuScreen/Back",
                                             "VictoryRewardProgressionScreen/Back",
                                             "DLG_FullScreenStorePack/Close",
                                             "DLG_CardRequestCompletedNotice/Close",
                                             "DLG_SeasonsFirstTimeEntry/Button",
                                             "DLG_NewSeasonTransition/Button",
                                             "DeckScreen/Done",
                                             "HomeNavButton"};
    // Out of a replay, which never ends by itself once it is paused. The clock opens the drawer.
    static constexpr const char* c_outOfReplay[] = {"Drawer/Exit", "Toolbar/Clock"};
};
