#pragma once

#include "tests/game/client/application/real_client.h"

// The page opens at level 3, which takes longer than a test has. Holds until the client starts again.
void UnlockEventsPage();

// Climbs to the comet at the top of an event, with a life that was lost and bought back, and enters again. The battles
// are settled by the server. Whoever was cut short goes on where he stands.
void SpendAnEveningInAnEvent(RealClient& client);
