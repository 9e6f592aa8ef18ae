#pragma once

#include <string>
#include <vector>

// The text ids that a language lacks: those that another language has, and those that a file of the content names. Also
// those that stand in two files, as all texts of a language become one block.
std::vector<std::string> CheckTexts();
