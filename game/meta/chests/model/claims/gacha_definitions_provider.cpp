#include "game/meta/chests/model/claims/gacha_definitions_provider.h"

#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/requests/auto_refetch_provider.h"

void GachaDefinitionsProvider::Describe(engine::TypeBuilder<GachaDefinitionsProvider>& type) {
    type.Class<QM::Provider<GachaDefinitionsProvider>>("GachaDefinitionsProvider");
}

bool GachaDefinitionsProvider::ShouldRun() const {
    return FetchGate::Get().IsOpen() && !GachaDefinitions::Instance().HasReceivedAll();
}

void GachaDefinitionsProvider::BeginPerformOperation() {
    m_retry.Reset();
    Request();
}

void GachaDefinitionsProvider::PerformOperation() {
    if (m_retry.TakeIfDue()) Request();
}

void GachaDefinitionsProvider::Request() {
    GSRequestTracker::Send(GetGachaDefinitionsRequest(), WhileAlive(this, &GachaDefinitionsProvider::OnRequestComplete),
                           true);
}

void GachaDefinitionsProvider::OnRequestComplete(const services::BackendAnswer& response) {
    const auto received = ScriptDataOf<ReceivedGachaDefinitions>(response);
    if (received) GachaDefinitions::Instance().OnGachaDefinitionsReceived(received->Definitions());
    if (!GachaDefinitions::Instance().HasReceivedAll()) m_retry.OnFailure();
}
