#pragma once

#include <string>

// Clicks the active object of that name below the panel, or anywhere without one. False: there is no such button.
bool PressButton(const std::string& panelObj, const std::string& buttonObj);
