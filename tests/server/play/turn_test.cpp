#include <gtest/gtest.h>

#include <utility>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace {

std::string g_ran;

void TellOneThingAfterTheOther(server::World& world) {
    server::Turn turn(world);
    turn.BeforeCommit("member", [&turn] {
        g_ran += "member ";
        turn.BeforeCommit("guild", [] { g_ran += "guild "; });
    });
    turn.Commit();
}

TEST(Turns, WhatIsToldLastMayBringUpAnything) {
    server_test::TestServer host;
    server::Features().push_back({.name = "chain", .onTick = TellOneThingAfterTheOther});
    host.Pass(1);
    server::Features().pop_back();
    EXPECT_EQ(std::exchange(g_ran, {}), "member guild ") << "though its name comes earlier";
}

}  // namespace
