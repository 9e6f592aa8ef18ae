#pragma once

namespace engine {

// From here on Ctrl+C, `kill` and a terminal that is closed quit the loop, as closing the window does. A process that
// is still there five seconds later is ended by force.
void QuitOnSignals();

}  // namespace engine
