#pragma once

#include <span>

// corvane match [--seed N] [--decks A,B] [--record FILE] [--quiet]: a whole match between two computer opponents.
int PlayMatch(std::span<char*> arguments);

// corvane replay FILE: plays a recorded match and confirms that it runs as it did.
int PlayReplay(std::span<char*> arguments);
