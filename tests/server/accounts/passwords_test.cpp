#include "server/accounts/passwords.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>
#include <vector>

namespace server {
namespace {

TEST(PasswordHasherTest, APlayerWithManyPasswordsKeepsNobodyWaiting) {
    constexpr int c_cost = 14;  // some 50 ms each
    PasswordHasher hasher(true);
    std::vector<std::shared_ptr<PasswordJob>> greedy;
    for (int i = 0; i < 200; ++i) {  // far more than are done while this thread is held up
        greedy.push_back(std::make_shared<PasswordJob>("guess", NewPasswordRecipe(c_cost)));
        hasher.Start("greedy", greedy.back());
    }
    const auto modest = std::make_shared<PasswordJob>("secret", NewPasswordRecipe(c_cost));
    hasher.Start("modest", modest);
    while (!modest->done) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_FALSE(modest->stored.empty());
    EXPECT_FALSE(greedy.back()->done);
}

}  // namespace
}  // namespace server
