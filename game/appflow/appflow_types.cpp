#include "game/appflow/appflow_types.h"

#include "engine/content/content_checks.h"
#include "game/appflow/appflow_checks.h"
#include "game/appflow/consent/consent_dialogs.h"
#include "game/appflow/consent/permission_handler.h"
#include "game/appflow/root/core.h"
#include "game/appflow/root/preloader.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/hud_card.h"
#include "game/appflow/screens/indicators.h"
#include "game/appflow/screens/into_game.h"
#include "game/appflow/screens/login_panel.h"
#include "game/appflow/states/bundles_check_progress.h"
#include "game/appflow/states/loading_gameplay_provider.h"
#include "game/online/screens/screen_types.h"
#include "game/tutorial/boot/player_progress_handler.h"

void RegisterAppFlowTypes() {
    using engine::TypeRegistry;
    RegisterOnlineScreenTypes();

    TypeRegistry::Add<Core>();
    TypeRegistry::Add<ReloadRequired>();
    TypeRegistry::Add<SceneHelper>();
    TypeRegistry::Add<QM::Preloader>();
    TypeRegistry::Add<QM::PreloaderLocs>();
    TypeRegistry::Add<QM::PreloaderLocsTextID>();

    TypeRegistry::Add<CorvaneFSM>();
    TypeRegistry::Add<BundlePreLoaderProvider>();
    TypeRegistry::Add<LoadingGameplayProvider>();
    TypeRegistry::Add<PlayerProgressHandler>();

    TypeRegistry::Add<LoadingScreen>();
    TypeRegistry::Add<LoadingScreenBootSequence>();
    TypeRegistry::Add<LoadingScreenIntoGame>();
    TypeRegistry::Add<LoadingScreenGeneralPurpose>();
    TypeRegistry::Add<LoadingProgressIndicator>();
    TypeRegistry::Add<LoadingTip>();
    TypeRegistry::Add<LoadingBar>();
    TypeRegistry::Add<LoadingScreenHUDCard>();
    TypeRegistry::Add<UIPanel_Login>();

    TypeRegistry::Add<UIDialog_GDPRConfirmation>();
    TypeRegistry::Add<UIDialog_GDPRWebView>();
    TypeRegistry::Add<PermissionHandler>();
    engine::ContentChecks::Add(CheckApplicationScenes);
}
