/*
 * Registers the front end's classes with the engine's type registry. RegisterFrontEndTypes is the
 * only entry: it first lets progression and player register theirs, then begins the game
 * assembly's module and adds its own classes in groups. The groups exist only to keep the lists
 * readable, and all of them rely on the module having been begun before.
 */
#include "game/frontend/frontend_types.h"

#include "engine/types/type_info.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/deck/deck_types.h"
#include "game/frontend/home/home_billboard.h"
#include "game/frontend/home/home_place.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/notices/alliance_emblem.h"
#include "game/frontend/notices/connection_lost_popup.h"
#include "game/frontend/notices/small_dialogs.h"
#include "game/frontend/notices/squad_toast.h"
#include "game/frontend/pages/dummy_screen.h"
#include "game/frontend/pages/page_index.h"
#include "game/frontend/player/info_overlay.h"
#include "game/frontend/player/info_view.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/frontend/player/spire_view.h"
#include "game/frontend/player/stats_view.h"
#include "game/frontend/rank/info_widget.h"
#include "game/frontend/rank/tier_views.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/frontend/shell/controller_3d.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/frontend/stage/character_stage.h"
#include "game/meta/progression/model/progression_types.h"
#include "game/player/ui/player_types.h"

namespace {

// Begins no module itself, so it must run after BeginModule. A new class for the shell or the home
// screen goes into one of these lists.
void AddShellAndHome() {
    engine::TypeRegistry::Add<FrontEndUIScene, FrontEnd3DController, FrontEndCarouselListener, MainMenuPageIndex>();
    engine::TypeRegistry::Add<CorvaneCarouselScreen, DummyScreen>();
    engine::TypeRegistry::Add<DeckScreen, HomeScreen, HomePlace, FrontEndRewardFSM, CharacterStage>();
    engine::TypeRegistry::Add<HomeBillboardSelector, HomeBillboard>();
    engine::TypeRegistry::Add<ConnectionLostPopup, SquadNotificationToast, UIAllianceEmblemDisplay>();
    engine::TypeRegistry::Add<UIDialog_ChangeTier, UIDialog_CometNotifications,
                              UIDialog_CometNotifications_SettingsOS>();
}

// Like the group above, this counts on the caller having begun the module.
void AddPlayerAndRank() {
    engine::TypeRegistry::Add<PlayerInfoOverlay, OpponentInfoOverlay, PlayerInfoView, PlayerStatsView>();
    engine::TypeRegistry::Add<UIDialog_PlayerProfile, SpireView>();
    engine::TypeRegistry::Add<RovorodInfoWidget, TierView, TierProgressView>();
}

}  // namespace

void RegisterFrontEndTypes() {
    RegisterProgressionTypes();
    RegisterPlayerTypes();
    // Stands after the two registrations above and before the first group below; calls that add
    // front end classes belong under this line.
    engine::TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    AddShellAndHome();
    AddPlayerAndRank();
    // Cards and deck keep a list of their own, added last under the same module.
    AddCardsAndDeckTypes();
}
