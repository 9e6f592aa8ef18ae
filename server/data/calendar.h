#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "server/data/data_check.h"

namespace server {

// What comes back in a cycle of days, for ever, and did so before the first one, too. A data file says when:
//     "firstDay": "2026-11-02", "days": 14       the cycle, from midnight, UTC
//     "runs": [[5, 7], [12, 14]]                 from the beginning of the one day to that of the other
class Calendar {
public:
    struct Run {
        int64_t begin = 0;
        int64_t end = 0;
        bool IsOn(int64_t time) const { return begin <= time && time < end; }
    };

    explicit Calendar(const Json& file);
    // All that are on at some moment from the one time to just before the other, by their beginning.
    std::vector<Run> RunsWithin(const Json& runs, int64_t from, int64_t until) const;

    static void Check(const DataCheck& file);
    static void CheckRuns(const DataCheck& runs, int64_t days);

private:
    int64_t m_start;
    int64_t m_length;
};

// One run of something, by name: "primeTime@2026-11-07".
std::string RunId(std::string_view name, const Calendar::Run& run);

}  // namespace server
