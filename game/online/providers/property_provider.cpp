/*
 * Requests the property set, repeats the request until an answer can be read, then stores the set
 * and announces it. Storing it makes ShouldRun false, so success also ends the work.
 */
#include "game/online/providers/property_provider.h"

#include "game/online/providers/client_compatibility_provider.h"

void PropertyProvider::Describe(engine::TypeBuilder<PropertyProvider>& type) {
    type.Class<Provider>("PropertyProvider");
}

bool PropertyProvider::ShouldRun() const {
    return !m_propertySet && ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void PropertyProvider::BeginPerformOperation() {
    StartRoutine(RequestProperties(0));
}

engine::Routine PropertyProvider::RequestProperties(float wait) {
    if (wait > 0) co_await engine::RealSeconds{wait};
    GSRequestTracker::Send(services::BackendRequest::PropertySet("Client"),
                           WhileAlive(this, &PropertyProvider::OnResponse));
}

void PropertyProvider::OnResponse(const services::BackendAnswer& answer) {
    constexpr float c_retryDelay = 0.5f;
    // A restart of the provider can leave two requests in flight. The first set stays, since
    // replacing it could break pointers that Section gave out.
    if (m_propertySet) return;
    if (!answer.HasErrors()) {
        if (auto response = TryReadRecord<ClientPropertySetResponse>(answer.body)) {
            m_propertySet = std::move(response->propertySet);
        }
    }
    if (m_propertySet) return Messaging::Dispatch(Messages::OnReceivedGameServerProperties);
    // Once the player is signed out or incompatible the chain ends here, and the next
    // BeginPerformOperation starts a new one.
    if (ShouldRun()) StartRoutine(RequestProperties(c_retryDelay));
}
