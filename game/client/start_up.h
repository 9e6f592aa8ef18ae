#pragma once

// What the client's process does before its first scene: it names its classes, opens the content, applies the log's
// switches and has every provider made when that scene loads. Tests of the whole client begin the same way.
void StartClientProcess();

// The same without a session: the online providers never run, and a match knows nothing of a backend.
void StartOfflineClientProcess();
