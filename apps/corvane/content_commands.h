#pragma once

#include <string>

// Lists what is wrong with the content; 1 when anything is.
int CheckContent();

int WriteArenas();

int WriteBundles(const std::string& folder, const std::string& address);
