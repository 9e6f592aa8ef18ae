#pragma once

#include <string>

#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"

// Tells the backend's analytics how augmented reality is used.
inline void SendArEvent(const std::string& type, const std::string& first = "", const std::string& second = "") {
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest(type, first, second, 0, 0));
}
