#pragma once

#include <string>
#include <vector>

// What the client lacks for the server's store: a template for each tile of its layout, and name, sentence and picture
// of each good.
std::vector<std::string> CheckStoreContent();
