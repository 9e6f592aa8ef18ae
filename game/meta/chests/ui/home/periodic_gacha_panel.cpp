#include "game/meta/chests/ui/home/periodic_gacha_panel.h"

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void PeriodicGachaPanel::Describe(engine::TypeBuilder<PeriodicGachaPanel>& type) {
    type.Class<engine::Component>("PeriodicGachaPanel");
    ENGINE_FIELDS(m_panel1, m_panel2, m_frontEndTimer);
    type.Operation("OnClicked", &PeriodicGachaPanel::OnClicked);
}

void PeriodicGachaPanel::OnEnabled() {
    m_listening.To(Messages::OnPeriodicGachaBoxesChanged, this, &PeriodicGachaPanel::OnPeriodicGachaBoxesChanged);
    m_onRefresh = m_frontEndTimer->OnTimerRequestsRefresh.Add([this] { OnTimerRequestsRefresh(); });
    RefreshUI(true);
}

void PeriodicGachaPanel::OnDisabled() {
    m_listening.Stop();
    m_frontEndTimer->OnTimerRequestsRefresh.Remove(m_onRefresh);
}

void PeriodicGachaPanel::RefreshUI(bool hardUpdateFromInventory) {
    if (!PropertyProvider::GachaSettings()) return;
    if (hardUpdateFromInventory) m_forecast.ReadInventory();
    ShowPart(m_frontEndTimer, !m_forecast.IsFull());
    if (!m_forecast.IsFull()) m_frontEndTimer->Start(m_forecast.NextAwardTime());
    ShowPart(m_panel1, PendingBoxCount() > 0);
    ShowPart(m_panel2, PendingBoxCount() > 1);
}

void PeriodicGachaPanel::OnTimerRequestsRefresh() {
    while (m_forecast.CountIfDue()) {
    }  // the machine may have slept over several
    RefreshUI(false);
}

void PeriodicGachaPanel::OnClicked() {
    if (PendingBoxCount() > 0 && ServerTime::IsServerTimeValid())
        GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic);
}
