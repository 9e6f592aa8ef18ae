#pragma once

// What the client's process does before its first scene: it names its classes, opens the content, applies the log's
// switches and has every provider made when that scene loads. Tests of the whole client begin the same way.
void StartClientProcess();

// That, and the first scene: from here on, frames boot the game. The backend and the data folder are chosen before.
void StartApplication();

// A process without a session: the online providers never run, and a match knows nothing of a backend.
void StartOfflineClientProcess();
