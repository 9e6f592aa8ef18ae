#pragma once

#include <string>
#include <vector>

// Once all content is loaded: ids of sounds, music, layers and sequences that nothing defines, and music whose tempo,
// bar or looping differs from its score's.
std::vector<std::string> CheckAudioContent();
