#pragma once

// A claim whose answer was lost is shown at home later, also in the same run. What the client knew of balances, track,
// row and season entry is out of date then: this asks for all of it again.
void FetchRanksAgain();
