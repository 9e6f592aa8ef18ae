/*
 * Switches the free chest between a ready layout and a countdown, and claims the chest on a tap.
 * Both setters store the state first and then let ShowLayout derive the visible part from it, so
 * the two layouts can't be shown together.
 */
#include "game/meta/store/ui/tiles/free_comet.h"

#include "game/audio/playback/audio_controller.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/requests/server_time.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"
#include "game/widgets/parts.h"

void FreeCometTile::Describe(engine::TypeBuilder<FreeCometTile>& type) {
    type.Class<engine::Component>("FreeCometTile");
    ENGINE_FIELDS(m_timeLeft, m_layoutCometReady, m_countDownTimer, m_audioOnClicked);
    type.Operation("OnClicked", &FreeCometTile::OnClicked);
}

void FreeCometTile::SetReady() {
    m_ready = true;
    ShowLayout();
}

void FreeCometTile::SetWaiting(QM::DateTime tileTimer) {
    m_ready = false;
    m_timeLeft->Start(tileTimer);
    ShowLayout();
}

void FreeCometTile::ShowLayout() {
    ShowPart(m_layoutCometReady, m_ready);
    ShowPart(m_countDownTimer, !m_ready);
}

void FreeCometTile::OnClicked() {
    const auto* const tile = sceneObject().GetComponentAbove<AbstractJaggedListTile>();
    // A tap counts only when the chest is ready and the server time is known. The tile above is
    // optional: without one, nothing else can disable the input.
    if (!m_ready || !ServerTime::IsServerTimeValid() || (tile && tile->InputDisabled())) return;
    GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic);
    AudioController::Play(m_audioOnClicked);
}
