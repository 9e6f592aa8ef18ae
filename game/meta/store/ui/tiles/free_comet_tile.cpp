/*
 * Hosts the free comet in a list and drives it from a forecast of the waiting boxes. A message or
 * a fresh set-up reads the inventory anew, while the update loop only lets the forecast count on.
 * Both ways end in RefreshUI, which sets the timers, the comet and the badge.
 */
#include "game/meta/store/ui/tiles/free_comet_tile.h"

#include "engine/objects/scene_object.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void JaggedListTile_FreeComet::Describe(engine::TypeBuilder<JaggedListTile_FreeComet>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_FreeComet");
    ENGINE_FIELDS(m_titleText, m_tileContainer, m_freeCometTileTemplate, m_frontEndTimer);
    type.Member("Title", &JaggedListTile_FreeComet::Title);
}

void JaggedListTile_FreeComet::InitTile(const std::string& tileId) {
    AbstractJaggedListTile::InitTile(tileId);
    // Made once and kept, so that setting the tile up again doesn't stack a second comet in the
    // container.
    if (!m_cometTile) m_cometTile = engine::Instantiate(*m_freeCometTileTemplate, &m_tileContainer->sceneObject());
    RefreshUI(true);
}

void JaggedListTile_FreeComet::OnEnabled() {
    m_listening.To(Messages::OnPeriodicGachaBoxesChanged, this, &JaggedListTile_FreeComet::OnPeriodicGachaBoxesChanged);
    // Without the comet there is nothing to refresh yet; InitTile does it once it has made one.
    if (m_cometTile) RefreshUI(true);
}

// No countdown can tell: they rest while the page is out of sight, and its badge doesn't.
void JaggedListTile_FreeComet::OnUpdate() {
    if (m_forecast.CountIfDue()) RefreshUI(false);
}

void JaggedListTile_FreeComet::RefreshUI(bool hardUpdateFromInventory) {
    if (!PropertyProvider::GachaSettings() || !PlayerManager::Player().Inventory()) return;
    if (hardUpdateFromInventory) m_forecast.ReadInventory();
    const bool isReady = m_forecast.PendingBoxCount() > 0;
    // With one box waiting and room for more, this timer runs beside the ready comet. With none
    // waiting, or when full, it is hidden.
    ShowPart(m_frontEndTimer, isReady && !m_forecast.IsFull());  // the tile counts by itself while none waits
    if (!m_forecast.IsFull()) m_frontEndTimer->Start(m_forecast.NextAwardTime());
    if (isReady) {
        m_cometTile->SetReady();
    } else {
        m_cometTile->SetWaiting(m_forecast.NextAwardTime());
    }
    // Until the tutorial is complete the tile still refreshes, but no badge is announced.
    if (!TutorialProgress::Get().IsLastSetComplete()) return;
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string("StoreScreen"));
    Messaging::Dispatch(Messages::OnSnapUINotificationUpdate);
}

int JaggedListTile_FreeComet::GetNotificationCount() const {
    return m_forecast.PendingBoxCount();
}
