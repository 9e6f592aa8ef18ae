#pragma once

#include <cstdint>
#include <ostream>

namespace engine {

// Counts the work that a screen at rest must not cause. A test or benchmark compares two moments:
//     const WorkDone before = WorkDone::SoFar();  ...frames...  EXPECT_EQ(WorkDone::Since(before), WorkDone{});
struct WorkDone {
    std::int64_t layouts = 0;         // rebuilds of a topmost element, and texts broken into lines
    std::int64_t meshes = 0;          // of graphics
    std::int64_t textsFormatted = 0;  // formats filled and numbers written
    std::int64_t textsSet = 0;        // handed to a label, also where it had the same already

    static WorkDone& SoFar() {  // by this thread
        static thread_local WorkDone done;
        return done;
    }

    static WorkDone Since(const WorkDone& before) {
        const WorkDone& now = SoFar();
        return {now.layouts - before.layouts, now.meshes - before.meshes, now.textsFormatted - before.textsFormatted,
                now.textsSet - before.textsSet};
    }

    bool operator==(const WorkDone&) const = default;

    friend std::ostream& operator<<(std::ostream& out, const WorkDone& done) {
        return out << done.layouts << " layouts, " << done.meshes << " meshes, " << done.textsFormatted
                   << " texts formatted, " << done.textsSet << " set";
    }
};

}  // namespace engine
