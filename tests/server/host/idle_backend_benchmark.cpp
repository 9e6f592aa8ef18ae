// What the client's own server and a signed-in client of it add to a frame in which nothing is asked.
#include <benchmark/benchmark.h>

#include "engine/base/reset.h"
#include "engine/time/loop.h"
#include "server/host/own_server.h"
#include "services/backend/backend_client.h"

namespace {

void EmptyFrame(benchmark::State& state) {
    for (auto _ : state) engine::Loop::RunFrame(1.0 / 60);
    engine::ResetProcess();
}

void EmptyFrameWithIdleBackend(benchmark::State& state) {
    server::OwnServer::Install(server::HostSettings::ForTests());
    services::BackendClient& client = services::BackendClient::Current();
    client.Initialise();
    client.Send(services::BackendRequest::Registration("Ann", "ann-the-player", "ann's password"));
    for (auto _ : state) engine::Loop::RunFrame(1.0 / 60);
    if (state.iterations() > 2 && !client.IsAuthenticated()) state.SkipWithError("not signed in");
    engine::ResetProcess();
}

BENCHMARK(EmptyFrame);
BENCHMARK(EmptyFrameWithIdleBackend);

}  // namespace
