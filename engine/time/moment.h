#pragma once

#include "engine/time/clock.h"

namespace engine {

// A moment to wait for, by game time or by real time.
class Moment {
public:
    static Moment InGameTime(float secondsFromNow) { return {Clock::SinceStartPrecise, secondsFromNow}; }
    static Moment InRealTime(float secondsFromNow) { return {Clock::SinceStartUnscaled, secondsFromNow}; }

    bool HasCome() const { return m_clock() >= m_time; }
    bool IsBefore(const Moment& other) const { return m_time < other.m_time; }  // of the same clock

private:
    using ReadClock = double (*)();
    Moment(ReadClock clock, float seconds) : m_clock(clock), m_time(clock() + seconds - c_rounding) {}

    // Half a second must be over after 30 frames of 1/60, though their sum can fall short of it by a hair.
    static constexpr double c_rounding = 1e-5;

    ReadClock m_clock;
    double m_time;
};

}  // namespace engine
