#pragma once

#include <string>

#include "services/json.h"

// A file of content/server as the backend reads it, for checks of the content and for matches without a backend. Null
// where the content lacks it.
services::Json ServedData(const std::string& name);
