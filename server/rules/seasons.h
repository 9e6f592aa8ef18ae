#pragma once

#include "server/play/turn.h"

namespace server {

int RunningSeason(const Turn& turn);  // from 1

}  // namespace server
