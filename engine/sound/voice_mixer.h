#pragma once

#include <atomic>
#include <cstdint>
#include <limits>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/sound/samples.h"

namespace engine {

// What a source wants of its voice from now on. Times are frames of the mix.
struct VoiceOrder {
    std::uint64_t voice = 0;
    std::shared_ptr<const Samples> samples;  // only in the order that begins the voice
    double offset = 0;                       // seconds into them
    std::int64_t start = 0;
    std::int64_t end = std::numeric_limits<std::int64_t>::max();
    bool keepsTime = false;  // when it comes late, it skips what it has missed
    bool loop = false;
    bool paused = false;
    float left = 1, right = 1;
    double pitch = 1;
};

// Adds up voices and limits the sum. One thread may hand in orders while another mixes.
class VoiceMixer {
public:
    explicit VoiceMixer(std::int64_t firstFrame = 0) : m_first(firstFrame), m_position(firstFrame) {}

    void Submit(std::vector<VoiceOrder>& orders);  // empties the list
    void Mix(std::span<float> out);                // the next frames, left and right in turn

    std::int64_t Position() const { return m_position; }
    double LimitedShare() const;

private:
    struct Voice {
        VoiceOrder order;
        bool begun = false;
        double cursor = 0;  // frames into the samples
        float left = 0, right = 0;
        float leftGoal = 0, rightGoal = 0;
        int rampLeft = 0;  // frames

        bool AddTo(std::span<float> out, std::int64_t position);  // false: it has ended
        void Begin(std::int64_t position);
        void AimAt(float newLeft, float newRight);
        void Add(float* out, int frames);
        double Step() const { return order.pitch * order.samples->rate / c_mixRate; }
    };

    void TakeOrders();
    void Limit(std::span<float> out);

    std::mutex m_inboxMutex;
    std::vector<VoiceOrder> m_inbox;
    std::vector<VoiceOrder> m_taken;
    std::vector<Voice> m_voices;
    float m_limiterGain = 1;
    const std::int64_t m_first;
    std::atomic<std::int64_t> m_position;
    std::atomic<std::int64_t> m_limitedFrames = 0;
};

}  // namespace engine
