#pragma once

namespace engine {

// The first thing that a program does. A standard stream that was closed before the start gives its number to the next
// file that opens, and a line for the terminal would be written into a player's save.
void OpenClosedStreams();

}  // namespace engine
