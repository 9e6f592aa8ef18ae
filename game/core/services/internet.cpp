/*
 * Keeps the last known network state in the process state, apart from the singleton, so it can be
 * read without an instance. OnUpdate() and IsConnected() refresh it; Reachability() only reads,
 * and gives NotReachable before the first check.
 */
#include "game/core/services/internet.h"

#include "engine/base/process_state.h"
#include "engine/time/clock.h"

namespace QM {

namespace {

struct Connection {
    bool isConnected = false;
    engine::NetworkReachability reachability = engine::NetworkReachability::NotReachable;

    void Check() {
        reachability = engine::Device::Current().Reachability();
        isConnected = reachability != engine::NetworkReachability::NotReachable;
    }
};

Connection& CurrentConnection() {
    return engine::ProcessState<Connection>();
}

}  // namespace

void Internet::Describe(engine::TypeBuilder<Internet>& type) {
    type.Class<Singleton<Internet>>("QM.Internet");
}

bool Internet::IsConnected(bool forceCheck) {
    if (const engine::Ref<Internet> internet = Instance()) {
        if (forceCheck || internet->m_initialCheck) CurrentConnection().Check();
        internet->m_initialCheck = false;
    }
    return CurrentConnection().isConnected;
}

engine::NetworkReachability Internet::Reachability() {
    return CurrentConnection().reachability;
}

void Internet::OnUpdate() {
    m_timer += engine::Clock::UnscaledDeltaTime();
    // The excess is dropped with the reset: frames of 0.4 s reach 1.2, check, and start again from
    // 0, not 0.2.
    if (m_timer <= c_testPeriod) return;
    m_timer = 0;
    CurrentConnection().Check();
}

}  // namespace QM
