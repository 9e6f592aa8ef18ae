#pragma once

#include "game/battleview/bars/health_bar.h"
#include "game/core/messages/listening.h"

// Lets a lesson show or hide the health bar on the same object.
class FTUE_HealthBarListener : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FTUE_HealthBarListener>& type);

    void SetOverrideShowHealthBar(bool enabled);  // nothing while it is over nobody

    void OnCreated() override;
    void OnDestroyed() override { m_listening.Stop(); }

private:
    engine::Ref<HUDHealthBar> m_healthBar;
    QM::Listening m_listening;
};
