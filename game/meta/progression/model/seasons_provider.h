#pragma once

#include "game/meta/progression/model/seasons/seasons_provider.h"  // where it lies now
