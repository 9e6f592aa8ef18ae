/*
 * Gives NewsFeed::ReadIdentities randomly damaged feeds until the time is up. At the first
 * identity that is empty or contains a line break it prints the feed and ends with 1. The seed
 * fixes the series of feeds for a given build, so a fault can be met again.
 */
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "game/frontend/account/news_feed.h"

// Reads feeds that were cut, spliced and spoiled. Each identity must be one line: news_feed_fuzz [SECONDS [SEED]]
int main(int count, char** arguments) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 60);
    std::mt19937 random(count > 2 ? std::atoi(arguments[2]) : 1);
    const std::string pieces[] = {
        "<channel>",       "</channel>", "<item><guid>", "</guid></item>", "<![CDATA[", "]]>", "<!DOCTYPE r [",
        "<!ENTITY a 'b'>", "]>",         "&#10;",        "&#0;",           "&#xD800;",  "\n",  "\xFF"};
    long rounds = 0;
    for (; std::chrono::steady_clock::now() < end; ++rounds) {
        std::string feed =
            "<rss><channel><item><guid>first</guid></item><item><guid>second</guid></item></channel></rss>";
        for (unsigned changes = random() % 4; changes > 0; --changes) {
            // A position equal to the size is allowed and appends the piece.
            feed.replace(random() % (feed.size() + 1), random() % 4, pieces[random() % std::size(pieces)]);
            // The feed cannot be empty here, which would divide by zero: at most three changes
            // remove at most three bytes each.
            if (random() % 4 == 0) feed[random() % feed.size()] = static_cast<char>(random());
        }
        for (const std::string& identity : NewsFeed::ReadIdentities(feed)) {
            if (!identity.empty() && identity.find('\n') == std::string::npos) continue;
            std::printf("an identity that is not one line, in: %s\n", feed.c_str());
            return 1;
        }
    }
    std::printf("%ld rounds without a fault\n", rounds);
}
