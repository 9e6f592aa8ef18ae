#pragma once

// A lesson's battle is on: nothing of it is filmed or broadcast.
bool IsTutorialMatch();
