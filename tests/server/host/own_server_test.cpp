#include "server/host/own_server.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "services/backend/backend_client.h"

namespace server {
namespace {

TEST(OwnServer, KeepsThePlayerInTheDataFolder) {
    HostSettings settings = OwnServer::ForPlayer();
    settings.server.passwordCost = 4;
    OwnServer& own = OwnServer::Install(settings);
    services::BackendClient& client = services::BackendClient::Current();
    client.Initialise();
    client.Send(services::BackendRequest::Registration("Ann", "ann-the-player", "ann's password"));
    for (int frame = 0; frame < 2; ++frame) engine::Loop::RunFrame(1);
    const std::string userId = client.UserId();
    ASSERT_NE(userId, "");

    own.Restart();
    engine::Loop::RunFrame(1);
    EXPECT_FALSE(client.IsAvailable());
    for (int frame = 0; frame < 2; ++frame) engine::Loop::RunFrame(1);
    EXPECT_EQ(client.UserId(), userId);
    engine::ResetProcess();
}

}  // namespace
}  // namespace server
