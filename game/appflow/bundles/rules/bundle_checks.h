#pragma once

#include <string>
#include <vector>

// What is wrong with the way the content is divided into bundles. After Content::Check, which finds the references.
std::vector<std::string> CheckBundles();
