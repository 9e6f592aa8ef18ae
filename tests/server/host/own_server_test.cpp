/*
 * Runs the client against its own server across a restart, then builds hosts directly to see what
 * they log about their folders. The first test moves time on by hand, frame by frame.
 */
#include "server/host/own_server.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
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
    // Without this, two empty ids would pass for a kept player below.
    ASSERT_NE(userId, "");

    own.Restart();
    engine::Loop::RunFrame(1);
    // One frame after the restart the client must have noticed the loss; two more must bring the
    // same player back.
    EXPECT_FALSE(client.IsAvailable());
    for (int frame = 0; frame < 2; ++frame) engine::Loop::RunFrame(1);
    EXPECT_EQ(client.UserId(), userId);
    engine::ResetProcess();
}

TEST(OwnServer, NamesTheFolderOfFilesThatItLacks) {
    std::string errors;
    const engine::LogSink usual = engine::SetLogSink([&](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::Error) errors += line;
    });
    HostSettings settings = HostSettings::ForTests();
    const Host whole(settings);
    EXPECT_EQ(errors, "");
    // The message is expected with the path tidied: "content/.." drops out.
    settings.fileFolders = {"/nowhere/content/../server/files"};
    const Host lacking(settings);
    EXPECT_NE(errors.find("no folder /nowhere/server/files"), std::string::npos) << errors;
    // The sink refers to the local errors, so it must not outlive this test.
    engine::SetLogSink(usual);
}

}  // namespace
}  // namespace server
