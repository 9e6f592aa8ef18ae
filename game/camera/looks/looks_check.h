#pragma once

#include <string>
#include <vector>

// Of the units in the content: death decals that the catalogue lacks, and models that nothing would ever reveal.
std::vector<std::string> CheckUnitLooks();
