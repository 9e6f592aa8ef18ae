#pragma once

#include <string>
#include <vector>

// What a quest's link, its place and its picture, and the reminders name that isn't there.
std::vector<std::string> CheckLinksAndReminders();
