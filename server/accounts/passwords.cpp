/*
 * Makes password recipes and derives scrypt hashes from them. Start either works a job out before
 * it returns or queues it for the single worker thread; in both cases the owner learns of the end
 * through the job's done flag and then reads stored.
 */
#include "server/accounts/passwords.h"

#include <openssl/evp.h>

#include <charconv>

#include "services/crypto.h"

namespace server {
namespace {

void WorkOutHash(PasswordJob& job) {
    constexpr uint64_t kBlockSize = 8;
    constexpr int kHighestCost = 20;
    constexpr uint64_t kMemoryLimit = uint64_t{2} << 30;
    int cost = 0;
    std::from_chars(job.recipe.data(), job.recipe.data() + job.recipe.size(), cost);
    std::string hash(32, '\0');
    // The cost is an exponent: 14 means 16,384 rounds and about 16 MiB, 20 about 1 GiB, still
    // under the limit. A recipe that doesn't start with a number leaves 0 and fails here.
    const bool worked = cost >= 1 && cost <= kHighestCost &&
                        EVP_PBE_scrypt(job.password.data(), job.password.size(),
                                       reinterpret_cast<const unsigned char*>(job.recipe.data()), job.recipe.size(),
                                       uint64_t{1} << cost, kBlockSize, 1, kMemoryLimit,
                                       reinterpret_cast<unsigned char*>(hash.data()), hash.size()) == 1;
    if (worked) job.stored = job.recipe + services::ToHex(hash);
    // Set last, after stored is written, because another thread reads stored once it sees this.
    job.done = true;
}

}  // namespace

std::string NewPasswordRecipe(int cost) {
    return std::to_string(cost) + "$" + services::RandomHex(16) + "$";
}

std::string RecipeOf(std::string_view storedPassword) {
    // "14$ab$cd" gives "14$ab$". Without any '$', npos + 1 wraps to 0 and the recipe is empty.
    return std::string(storedPassword.substr(0, storedPassword.rfind('$') + 1));
}

PasswordHasher::PasswordHasher(bool onThread) {
    if (onThread) m_thread = std::jthread([this](std::stop_token stop) { Work(stop); });
}

void PasswordHasher::Start(const std::string& player, const std::shared_ptr<PasswordJob>& job) {
    if (!m_thread.joinable()) return WorkOutHash(*job);
    const std::lock_guard lock(m_mutex);
    m_jobs[player].push_back(job);
    m_wake.notify_one();
}

void PasswordHasher::Work(std::stop_token stop) {
    std::unique_lock lock(m_mutex);
    while (m_wake.wait(lock, stop, [this] { return !m_jobs.empty(); }) && !stop.stop_requested()) {
        // The next name after the last one served, wrapping round: with jobs of A and C and A
        // served last, C is next.
        auto next = m_jobs.upper_bound(m_lastPlayer);
        if (next == m_jobs.end()) next = m_jobs.begin();
        m_lastPlayer = next->first;
        const std::shared_ptr<PasswordJob> job = next->second.front().lock();
        next->second.pop_front();
        if (next->second.empty()) m_jobs.erase(next);
        // Hashing is slow, so Start must be able to queue meanwhile.
        lock.unlock();
        if (job) WorkOutHash(*job);
        lock.lock();
    }
}

}  // namespace server
