#pragma once

#include <span>

// corvane match [--seed N] [--decks A,B] [--record FILE] [--quiet]: a whole match between two computer opponents.
// --window shows it as it is played; --screenshot FILE --at SECONDS writes a picture of that moment, and ends there.
int PlayMatch(std::span<char*> arguments);

// corvane alone: a match that nobody has seen yet, in a window where there is a display.
int WatchAnyMatch();

// corvane replay FILE: plays a recorded match and confirms that it runs as it did.
int PlayReplay(std::span<char*> arguments);
