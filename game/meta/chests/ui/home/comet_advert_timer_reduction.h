#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/messages/listening.h"

// Whoever has just begun to unlock a comet is offered an advert that makes it faster. One offer runs at a time.
class CometAdvertTimerReduction : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometAdvertTimerReduction>& type);

    void OnCreated() override;

private:
    void OnCometUnlockRegular(int slotIndex);

    bool m_requestPending = false;  // an offer is in progress
    QM::Listening m_listening;
};
