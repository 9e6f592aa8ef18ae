#pragma once

#include <string>
#include <vector>

// The text ids that a language lacks: those that another language has, and those that a file of the content names.
std::vector<std::string> CheckTexts();
