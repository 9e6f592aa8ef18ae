/*
 * Hands the engine's type registry the classes of this folder, grouped under the module name
 * "account". The lists are kept by hand: a new class with a Describe method has to be added to one
 * of them, or this function won't register it.
 */
#include "game/frontend/account/account_types.h"

#include "engine/types/type_info.h"
#include "game/frontend/account/actions.h"
#include "game/frontend/account/credits_screen.h"
#include "game/frontend/account/display_name.h"
#include "game/frontend/account/login.h"
#include "game/frontend/account/news.h"
#include "game/frontend/account/options_screen.h"
#include "game/frontend/account/whats_new_dialog.h"

void RegisterAccountTypes() {
    engine::TypeRegistry::BeginModule("account");
    engine::TypeRegistry::Add<OptionsMenuScreen, CreditsScreen, ScrollByHandEvent, UIActions>();
    engine::TypeRegistry::Add<UIDialog_RenamePlayer, UIDialog_ChangeName, RenamePlayerInputField, DisplayNameHint>();
    engine::TypeRegistry::Add<ConfirmLoginDetailsScreen, UIPanel_SinglePlayer, UIConflictedPlayerData>();
    engine::TypeRegistry::Add<NewsFeedParent, UIDialog_EmbeddedWebView, WhatsNew_ContentPage, UIDialog_WhatsNew>();
}
