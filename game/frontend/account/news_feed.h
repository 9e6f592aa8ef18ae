#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// The RSS document of the news, which comes from outside.
class NewsFeed {
public:
    static constexpr std::size_t c_mostBytes = 1024 * 1024;

    // Of its items, in their order, each as one line. None for a feed that is too big, broken or declares entities.
    static std::vector<std::string> ReadIdentities(std::string_view document);
};
