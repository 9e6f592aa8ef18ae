#pragma once

#include <string>

#include "game/core/services/installed.h"

// A developer's test that lets clients play match after match by themselves. Unless one runs, nothing here happens.
class SoakTest : public QM::Installed<SoakTest> {
public:
    virtual ~SoakTest() = default;

    virtual bool IsTestActive() const { return false; }             // then the computer plays the person's side
    virtual std::string AIDef() const { return {}; }                // by this definition; empty: any
    virtual bool OpponentsTellErrorsOnly() const { return false; }  // to keep hours of chatter out of the log
    virtual void LogTestEvent(const std::string& /*event*/, const std::string& /*info*/,
                              const std::string& /*details*/) {}
};
