#pragma once

#include <string>
#include <vector>

// What is wrong with the currencies, the timelines, the rarities and the emblems of the content.
std::vector<std::string> CheckWidgetContent();
