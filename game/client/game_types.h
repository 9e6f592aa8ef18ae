#pragma once

// Names every class of the game, so that the real content can be loaded.
void RegisterGameTypes();
