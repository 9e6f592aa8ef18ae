#pragma once

#include "game/core/services/soak_test.h"

// As in a soak test: the computer plays the person's side, until the process is reset.
inline void LetTheComputerPlay() {
    static struct : SoakTest {
        bool IsTestActive() const override { return true; }
        std::string AIDef() const override { return "standard"; }
    } test;
    SoakTest::Set(&test);
}
