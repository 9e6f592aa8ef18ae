#pragma once

#include <string>
#include <vector>

// What is wrong with the currencies, the timelines and the rarities of the content.
std::vector<std::string> CheckWidgetContent();
