#pragma once

#include <string>

class OfflineMatch;

// Shows the match in a window, at the speed at which it is played. False when the window was closed before the end.
// Without a display it says so, and the match goes on unseen.
bool WatchMatch(OfflineMatch& match, const std::string& quality);

// Runs the match up to that second and writes what the battle camera then sees, as a PNG. Needs no display.
void SaveMatchPicture(OfflineMatch& match, int second, const std::string& file, const std::string& quality);
