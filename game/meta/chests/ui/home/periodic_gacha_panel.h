#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/messages/listening.h"
#include "game/meta/chests/model/claims/free_chests.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// The free comets of the home screen: those that wait, and when the next one comes.
class PeriodicGachaPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PeriodicGachaPanel>& type);

    int PendingBoxCount() const { return m_forecast.PendingBoxCount(); }
    void RefreshUI(bool hardUpdateFromInventory);
    void OnClicked();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnPeriodicGachaBoxesChanged() { RefreshUI(true); }
    void OnTimerRequestsRefresh();

    engine::Ref<engine::SceneObject> m_panel1, m_panel2;  // for one that waits, and for a second one
    engine::Ref<FrontEndTimer> m_frontEndTimer;

    FreeChestForecast m_forecast;
    QM::Listening m_listening;
    engine::Event<>::Token m_onRefresh = 0;
};
