#pragma once

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

// One run of the corvane-server beside this program, on any free port. Its end is a kill.
class ServerProcess {
public:
    explicit ServerProcess(const std::vector<std::string>& options) {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "corvane-server";
        std::vector<const char*> arguments{program.c_str(), "--port", "0", "--password-cost", "2"};
        for (const std::string& option : options) arguments.push_back(option.c_str());
        arguments.push_back(nullptr);

        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        m_output.reset(fdopen(ends[0], "r"));
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
        const int failed =
            posix_spawn(&m_id, arguments[0], &actions, nullptr, const_cast<char**>(arguments.data()), environ);
        posix_spawn_file_actions_destroy(&actions);
        close(ends[1]);
        if (failed) throw std::runtime_error("can't start " + program);
    }
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess() {
        kill(m_id, SIGKILL);
        waitpid(m_id, nullptr, 0);
    }

    std::string WaitForAddress() {
        char address[200];
        if (std::fscanf(m_output.get(), "listening on %199s", address) != 1)
            throw std::runtime_error("the server doesn't come up");
        return address;
    }
    bool HasEnded() const {
        siginfo_t state{};
        waitid(P_PID, m_id, &state, WEXITED | WNOHANG | WNOWAIT);
        return state.si_pid != 0;
    }

private:
    pid_t m_id = 0;
    std::unique_ptr<FILE, int (*)(FILE*)> m_output{nullptr, std::fclose};
};
