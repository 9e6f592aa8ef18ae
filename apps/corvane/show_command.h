#pragma once

#include <string>

struct ShowOptions {
    std::string name;  // of a scene, or the path of a template
    std::string language = "en";
    std::string size = "1280x720";
    std::string screenshotFile;
};

// Shows a piece of the interface until its window is closed, or writes a picture of it. Names the labels that are at
// fault, and then fails.
int ShowInterface(const ShowOptions& options);
