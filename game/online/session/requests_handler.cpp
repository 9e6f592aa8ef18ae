/*
 * Builds the backend's account requests and sends them through GSRequestTracker. Registration
 * makes up a name and credentials, and gives the credentials back with the answer so that the
 * caller can keep them. Nothing is stored here.
 */
#include "game/online/session/requests_handler.h"

#include "game/core/utilities/presentation_random.h"
#include "services/backend/backend_client.h"
#include "services/crypto.h"

GSRequestsHandler::Credentials GSRequestsHandler::Credentials::Generate() {
    return {GetRandomString(32), GetRandomString(32)};
}

bool GSRequestsHandler::HasGameServerAuthToken() {
    // Tells only that a token is saved, not that the server still accepts it.
    return !services::BackendClient::Current().SavedToken().empty();
}

void GSRequestsHandler::RegisterNewPlayer(
    std::function<void(const services::BackendAnswer&, const Credentials&)> onRegistration) {
    // The lambda copies this pair, so the callback gets exactly what was sent, also when the
    // answer has errors.
    const Credentials credentials = Credentials::Generate();
    GSRequestTracker::Send(
        services::BackendRequest::Registration(GenerateRandomDefaultName(), credentials.username, credentials.password,
                                               R"({"usingGeneratedCredentials": true})"),
        [=](const services::BackendAnswer& answer) { onRegistration(answer, credentials); });
}

void GSRequestsHandler::RenamePlayer(const std::string& newDisplayName, GSRequestTracker::Callback callback) {
    GSRequestTracker::Send(services::BackendRequest::ChangeDisplayName(newDisplayName), std::move(callback));
}

void GSRequestsHandler::ChangeUsernamePassword(const Credentials& details, GSRequestTracker::Callback callback) {
    GSRequestTracker::Send(services::BackendRequest::ChangeCredentials(details.username, details.password),
                           std::move(callback));
}

std::string GSRequestsHandler::GenerateRandomDefaultName() {
    // The lower bound keeps the number at six digits. Nothing here checks that the name is free.
    return "User" + std::to_string(QM::PresentationRandom().Range(100'000, 999'999));
}

std::string GSRequestsHandler::GetRandomString(std::size_t size) {
    constexpr std::string_view c_characters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890";
    std::string text = services::RandomBytes(size);
    // Each random byte picks one of 62 characters: 200 % 62 is 14, which gives 'o'. The cast reads
    // the byte as 0 to 255 where char is signed.
    for (char& byte : text) byte = c_characters[static_cast<unsigned char>(byte) % c_characters.size()];
    return text;
}
