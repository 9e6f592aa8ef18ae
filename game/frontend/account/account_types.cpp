#include "game/frontend/account/account_types.h"

#include "engine/types/type_info.h"
#include "game/frontend/account/actions.h"
#include "game/frontend/account/credits_screen.h"
#include "game/frontend/account/display_name.h"
#include "game/frontend/account/login.h"
#include "game/frontend/account/news.h"
#include "game/frontend/account/options_screen.h"
#include "game/frontend/account/whats_new_dialog.h"

namespace {

template <class... Classes>
void AddToAccount() {
    (engine::TypeRegistry::Add<Classes>(), ...);
}

}  // namespace

void RegisterAccountTypes() {
    engine::TypeRegistry::BeginModule("account");
    AddToAccount<OptionsMenuScreen, CreditsScreen, ScrollByHandEvent, UIActions>();
    AddToAccount<UIDialog_RenamePlayer, UIDialog_ChangeName, RenamePlayerInputField, DisplayNameHint>();
    AddToAccount<ConfirmLoginDetailsScreen, UIPanel_SinglePlayer, UIConflictedPlayerData>();
    AddToAccount<NewsFeedParent, UIDialog_EmbeddedWebView, WhatsNew_ContentPage, UIDialog_WhatsNew>();
}
