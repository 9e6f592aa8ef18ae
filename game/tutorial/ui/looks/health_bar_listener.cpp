/*
 * Passes a request to show or hide on to the health bar of its own object. A request that comes
 * while the bar tracks no entity is dropped, not kept for later.
 */
#include "game/tutorial/ui/looks/health_bar_listener.h"

#include "game/tutorial/model/tutorial_messages.h"

void FTUE_HealthBarListener::Describe(engine::TypeBuilder<FTUE_HealthBarListener>& type) {
    type.Class<engine::Component>("FTUE_HealthBarListener");
}

void FTUE_HealthBarListener::OnCreated() {
    m_healthBar = GetComponent<HUDHealthBar>();
    m_listening.To(Messages::OnOverrideHealthBarVisibility, this, &FTUE_HealthBarListener::SetOverrideShowHealthBar);
}
void FTUE_HealthBarListener::SetOverrideShowHealthBar(bool enabled) {
    if (!m_healthBar || m_healthBar->TrackedEntities().empty()) return;
    enabled ? m_healthBar->ForceShowBar() : m_healthBar->ForceHideBar();
}
