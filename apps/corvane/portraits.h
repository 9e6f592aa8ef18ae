#pragma once

#include <string>
#include <vector>

// Draws the pictures of these cards, or of all, from their models into the content, and writes the index of them.
int DrawPortraits(const std::vector<std::string>& unitIds);

// The same for what the store sells: "portraits/goods" says what stands on each of these pictures, or on all.
int DrawGoods(const std::vector<std::string>& files);
