#pragma once

#include "engine/types/gradient.h"
