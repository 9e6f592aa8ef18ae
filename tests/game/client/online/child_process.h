#pragma once

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <functional>

// Does the work in a process of its own, which ends with it, and with this one at the latest. An error is written and
// makes its status 1.
inline pid_t StartProcess(const std::function<void()>& work) {
    std::fflush(nullptr);  // or both would write what still waits
    const pid_t process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    int status = 0;
    try {
        work();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        status = 1;
    }
    std::fflush(stdout);
    std::_Exit(status);
}
