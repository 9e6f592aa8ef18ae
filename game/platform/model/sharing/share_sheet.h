#pragma once

#include <filesystem>
#include <string>

// Hands a text, and perhaps a picture, to whatever the player shares things with. A desktop has no such list: the text
// is copied, the picture lies with his own, and a dialog says so.
class ShareSheet {
public:
    struct Content {
        std::string title{};
        std::string subject{};  // for a device whose list knows letters
        std::string text{};
        std::filesystem::path file{};  // empty: the text alone
    };

    static void Open(const Content& content);
};
