/*
 * Makes the developers' menu reachable from home and supplies the function that skips the
 * training. AddToHome registers both, and Open later adds the menu's screens to the manifest and
 * passes the press on to the HomeScreen above it.
 */
#include "game/devtools/menu/dev_menu_entry.h"

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/core/services/module_log.h"
#include "game/devtools/bots/ftue_skip_listener.h"
#include "game/devtools/requests/account_requests.h"
#include "game/frontend/home/home_place.h"
#include "game/frontend/home/home_screen.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/screens/screen_manager.h"

namespace {

// The reload leaves the lesson's match first.
void SkipTraining() {
    // The request needs a signed-in player, so until then the listener is asked again with a wait
    // of 1.
    if (!GameServerBackend::IsSignedIn()) return QM::Automation::FTUESkipListener::SkipAfterTimeExpires(1);
    GSRequestTracker::Send(Dev_SkipIntroBattlesRequest(), [](const services::BackendAnswer& answer) {
        // After an error neither the flag is set nor the game reloaded, so the lesson goes on.
        if (answer.HasErrors()) return;
        if (const auto lessons = TutorialsManager_QM::Instance()) lessons->SetFTUESkipped(true);
        Messaging::Dispatch(Messages::OnRequestReloadGame, std::string("skip_training"));
    });
}

}  // namespace

void DevMenuEntry::Describe(engine::TypeBuilder<DevMenuEntry>& type) {
    type.Class<Component>("DevMenuEntry");
    type.Operation("Open", &DevMenuEntry::Open);
}

void DevMenuEntry::AddToHome() {
    HomePlace::Add("Wrench", "frontend/wrench");
    QM::Automation::FTUESkipListener::SetSkipFTUE(SkipTraining);
}

void DevMenuEntry::Open() {
    auto* const screens = dynamic_cast<ScreenManifest*>(engine::Content::Load("frontend/dev_screens"));
    // Has to come before the press is passed on, so that the menu's screens are known when home
    // opens it. If the manifest does not load, home is still told.
    if (screens && ScreenManager::Instance()) ScreenManager::Instance()->Manifest()->Include(*screens);
    if (HomeScreen* const home = sceneObject().GetComponentAbove<HomeScreen>()) home->OnDevMenuClicked();
}
