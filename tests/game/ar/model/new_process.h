#pragma once

#include "engine/base/reset.h"

// The first base of a fixture: all that it makes belongs to a process of its own.
struct NewProcess {
    NewProcess() { engine::ResetProcess(); }
    ~NewProcess() { engine::ResetProcess(); }
};
