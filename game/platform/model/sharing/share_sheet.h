#pragma once

#include <filesystem>
#include <string>

// Hands a text, and perhaps a file, to whatever the player shares things with.
class ShareSheet {
public:
    struct Content {
        std::string title{}, subject{}, text{};
        std::filesystem::path file{};  // empty: the text alone
    };

    static void Open(const Content& content);
};
