#include "game/social/model/boards/tournament_helper.h"

void TournamentHelper::LocallyMarkResultsSeen() {}
