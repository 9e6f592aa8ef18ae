#pragma once

#include "services/backend/messages.h"

// In a dialog, if the backend gives a reason for players.
void TellWhyNot(const services::BackendAnswer& answer);
