#pragma once

#include <functional>
#include <string_view>

// Lets a timeline of the global manager carry something to where it is counted. Both actions run once, in this order:
// when the first and the last item has arrived, or at once when nothing can fly now.
void LetFly(std::string_view timelineID, std::function<void()> onFirstArrived, std::function<void()> onAllArrived);
