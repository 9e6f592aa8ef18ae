#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

namespace server {

// A stored password is "cost$salt$hash". Its recipe is all before the hash.
std::string NewPasswordRecipe(int cost);
std::string RecipeOf(std::string_view storedPassword);

// One slow hash to be worked out.
struct PasswordJob {
    PasswordJob(std::string password, std::string recipe) : password(std::move(password)), recipe(std::move(recipe)) {}

    const std::string password;
    const std::string recipe;
    std::string stored;  // once done: the password as it is stored; empty when hashing failed
    std::atomic<bool> done = false;
};

// Works out password hashes, at once or on a thread of its own, where players take turns. A job that its owner let go
// is skipped.
class PasswordHasher {
public:
    explicit PasswordHasher(bool onThread);
    void Start(const std::string& player, const std::shared_ptr<PasswordJob>& job);

private:
    void Work(std::stop_token stop);

    std::mutex m_mutex;
    std::condition_variable_any m_wake;
    std::map<std::string, std::deque<std::weak_ptr<PasswordJob>>> m_jobs;  // by player
    std::string m_lastPlayer;
    std::jthread m_thread;  // last: it ends before what it uses
};

}  // namespace server
