#pragma once

#include <string>
#include <vector>

// What the open content gets wrong about cameras, sequences and scenery without a word on loading.
std::vector<std::string> CheckCameraContent();
