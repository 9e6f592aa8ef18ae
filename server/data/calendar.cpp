/*
 * Turns runs given in days of a repeating cycle into times in milliseconds, and checks such data
 * beforehand. The search relies on what the check demands: runs that lie within their cycle.
 */
#include "server/data/calendar.h"

#include <algorithm>

#include "server/data/day.h"

namespace server {

Calendar::Calendar(const Json& file)
    : m_start(MidnightOf(file["firstDay"].AsString()).value_or(0)),
      m_length(std::max<int64_t>(1, file["days"].AsInt()) * kMillisecondsADay) {}

std::vector<Calendar::Run> Calendar::RunsWithin(const Json& runs, int64_t from, int64_t until) const {
    const int64_t sinceStart = from - m_start;
    // Rounds down, where plain division would round towards zero: one day before the start of a
    // 14-day cycle gives -1, not 0.
    const int64_t cyclesBefore = sinceStart / m_length - (sinceStart % m_length < 0);
    std::vector<Run> within;
    for (int64_t cycle = m_start + cyclesBefore * m_length; cycle < until; cycle += m_length) {
        for (const Json& days : runs.Items()) {
            const Run run{cycle + days.At(0).AsInt() * kMillisecondsADay,
                          cycle + days.At(1).AsInt() * kMillisecondsADay};
            if (run.end > from && run.begin < until) within.push_back(run);
        }
    }
    std::ranges::sort(within, {}, &Run::begin);
    return within;
}

void Calendar::Check(const DataCheck& file) {
    file["firstDay"].Day();
    file["days"].Int(1, 366);
}

void Calendar::CheckRuns(const DataCheck& runs, int64_t days) {
    int64_t before = 0;
    for (const DataCheck& run : runs.Items(1)) {
        const std::vector<DataCheck> ends = run.Items(2, 2);
        // Each run begins no earlier than the one before ended, and lasts a day or more. With 14
        // days, [5, 7] passes, and the next may begin from 7 to 13.
        if (ends.size() == 2) before = ends[1].Int(ends[0].Int(before, days - 1) + 1, days);
    }
}

std::string RunId(std::string_view name, const Calendar::Run& run) {
    return std::string(name) + "@" + DayOf(run.begin);
}

}  // namespace server
