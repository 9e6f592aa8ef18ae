#include "game/devtools/stand_ins/stand_ins.h"

#include <memory>

#include "engine/types/type_info.h"
#include "game/devtools/stand_ins/devices_on_this_machine.h"
#include "game/devtools/stand_ins/logged_attribution.h"
#include "game/devtools/stand_ins/screen_recording_editor.h"
#include "game/devtools/stand_ins/simulated_room.h"
#include "game/devtools/stand_ins/stand_in_card.h"
#include "game/devtools/stand_ins/visible_accounts.h"
#include "game/devtools/stand_ins/visible_adverts.h"
#include "game/devtools/stand_ins/visible_notifications.h"

void StandIns::Register() {
    engine::TypeRegistry::Add<StandInCard>();
}

namespace {

// As new at each start: tests start more than once.
template <class End, class StandIn>
void HandInNew() {
    // One for each pair of types. End gets a bare pointer, so the object is kept here until the
    // next call replaces it, and nobody may use the old pointer after that.
    static std::unique_ptr<StandIn> standIn;
    standIn = std::make_unique<StandIn>();
    End::Set(standIn.get());
}

}  // namespace

void StandIns::HandIn() {
    HandInNew<services::Adverts, VisibleAdverts>();
    HandInNew<services::ARKit, SimulatedRoom>();
    HandInNew<services::NearbyDevices, DevicesOnThisMachine>();
    HandInNew<services::InstallAttribution, LoggedAttribution>();
    HandInNew<services::Notifications, VisibleNotifications>();
    HandInNew<services::GamesService, VisibleGamesService>();
    HandInNew<services::SocialNetwork, VisibleSocialNetwork>();
    static ScreenRecordingEditor recording;
    // The object stays at its address, and just its flags go back to false.
    recording = {};
    ScreenRecording::SetInterface(&recording);
    static ScreenBroadcastingEditor broadcasting;
    ScreenBroadcasting::SetInterface(&broadcasting);
}
