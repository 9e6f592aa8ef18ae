#pragma once

#include <string>
#include <vector>

// All that keeps sound from being heard now, or makes it quieter, in words; empty when nothing does. It makes no part
// of the audio that isn't there yet.
std::vector<std::string> SilencedBy();
