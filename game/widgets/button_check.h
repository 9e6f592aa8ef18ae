#pragma once

#include <string>
#include <vector>

// Everything in the content that takes a tap and doesn't answer it with both a look and a sound.
std::vector<std::string> CheckButtons();
