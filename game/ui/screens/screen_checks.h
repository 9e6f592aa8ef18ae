#pragma once

#include <string>
#include <vector>

// What is wrong with the screens, overlays, panels and dialogs of the open content, a line each: names of classes and
// scenes that lead nowhere, dialogs without a listed template, and looping tweens that someone would wait for.
std::vector<std::string> CheckScreensAndDialogs();
