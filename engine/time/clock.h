#pragma once

#include <chrono>
#include <cstdint>

namespace engine {

// The one clock behind everything that moves. Written once a frame; steppable by hand (see loop.h).
class Clock {
public:
    static float DeltaTime();          // this frame's game time
    static float UnscaledDeltaTime();  // this frame's real time
    static float SmoothDeltaTime();    // game time, evened out over the last frames
    static std::int64_t FrameCount();
    static float SinceStart();           // game time
    static double SinceStartUnscaled();  // real time
    static double SinceStartPrecise();   // game time, exact enough to add up waits after days
    static float SinceSceneLoad();       // game time since the last single scene load

    static float TimeScale();
    static void SetTimeScale(float scale);  // raises an error below 0
    static float FixedStep();
    static void SetFixedStep(float seconds);
    static int TargetFrameRate();  // frames a second; 0 or less: as many as possible
    static void SetTargetFrameRate(int rate);

    // The device's date: moves with the frames, and the loop moves it on by as long as the machine has slept.
    static std::chrono::system_clock::time_point UtcNow();
    static void SetUtcNow(std::chrono::system_clock::time_point now);
    static std::chrono::minutes LocalOffset();  // of the device's time zone to UTC
    static void SetLocalOffset(std::chrono::minutes offset);

    // While one lives, this frame has taken no time: for what begins in it.
    class Standstill {
    public:
        Standstill();
        ~Standstill();
        Standstill(const Standstill&) = delete;

    private:
        double m_delta;
    };

private:
    friend class Loop;
    static void Advance(double realSeconds);
    static void MarkSceneLoaded();
    friend class Scenes;
};

}  // namespace engine
