// Asks for random paths, none of which may lead out of the served folder: path_fuzz [SECONDS [SEED]]
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "server/host/files.h"
#include "tests/server/host/served_folder.h"

int main(int argc, char** argv) {
    const auto end =
        std::chrono::steady_clock::now() + std::chrono::duration<double>(argc > 1 ? std::atof(argv[1]) : 60);
    // The seed is 1 unless given, so runs ask for the same paths in the same order and differ only
    // in how many.
    std::mt19937 random(argc > 2 ? std::atoi(argv[2]) : 1);
    const server::Files files({server::MakeServedFolder()});
    // The slash stands here three times among 21 pieces, so that one draw in seven separates
    // names. The last piece, put after a slash, makes an absolute path.
    const std::string pieces[] = {"/",   "/",      "/",      "..",     ".",   "%2e",        "%2F",
                                  "%00", "%",      "\\",     "?",      "a",   "in",         "a.txt",
                                  "out", "beside", "secret", "files2", "%25", "b%20c.json", engine::DataFolder::Path()};
    long asked = 0, served = 0;
    for (; std::chrono::steady_clock::now() < end; ++asked) {
        std::string target = "/";
        for (int count = random() % 8; count > 0; --count) target += pieces[random() % std::size(pieces)];
        // One target in ten gets a random byte anywhere, even in place of the leading slash. The
        // target is never empty, so the remainder is defined.
        if (random() % 10 == 0) target[random() % target.size()] = static_cast<char>(random());
        const auto answer = files.Get(target);
        if (!answer) continue;
        // Reads one word, which is enough to tell "public" from "secret".
        std::string content;
        *answer->content >> content;
        if (content != "public") return std::printf("%s gave \"%s\"\n", target.c_str(), content.c_str()), 1;
        ++served;
    }
    std::printf("%ld paths, %ld of them served\n", asked, served);
}
