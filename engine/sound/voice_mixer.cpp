#include "engine/sound/voice_mixer.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace engine {
namespace {

constexpr int c_rampFrames = c_mixRate * 4 / 1000;
constexpr float c_limiterCeiling = 0.88f;             // just below -1 dB
constexpr float c_limiterRelease = 2.0f / c_mixRate;  // of gain, each frame

}  // namespace

void VoiceMixer::Submit(std::vector<VoiceOrder>& orders) {
    const std::lock_guard lock(m_inboxMutex);
    std::ranges::move(orders, std::back_inserter(m_inbox));
    orders.clear();
}

void VoiceMixer::TakeOrders() {
    {
        const std::lock_guard lock(m_inboxMutex);
        m_taken.swap(m_inbox);
    }
    for (VoiceOrder& order : m_taken) {
        if (order.samples) {
            m_voices.push_back({std::move(order)});
            continue;
        }
        const auto voice = std::ranges::find(m_voices, order.voice, [](const Voice& v) { return v.order.voice; });
        if (voice == m_voices.end()) continue;
        order.samples = std::move(voice->order.samples);
        order.offset = voice->order.offset;
        voice->order = std::move(order);
    }
    m_taken.clear();
}

void VoiceMixer::Mix(std::span<float> out) {
    TakeOrders();
    std::ranges::fill(out, 0.0f);
    for (Voice& voice : m_voices) {
        if (!voice.AddTo(out, m_position)) voice.order.samples = nullptr;
    }
    std::erase_if(m_voices, [](const Voice& voice) { return !voice.order.samples; });
    Limit(out);
    m_position += static_cast<std::int64_t>(out.size() / 2);
}

// It doesn't look ahead: that would put all music behind its grid.
void VoiceMixer::Limit(std::span<float> out) {
    std::int64_t limited = 0;
    for (std::size_t i = 0; i < out.size(); i += 2) {
        const float peak = std::max(std::abs(out[i]), std::abs(out[i + 1]));
        m_limiterGain = std::min(m_limiterGain + c_limiterRelease, 1.0f);
        if (peak * m_limiterGain > c_limiterCeiling) m_limiterGain = c_limiterCeiling / peak;
        out[i] *= m_limiterGain;
        out[i + 1] *= m_limiterGain;
        limited += m_limiterGain < 1;
    }
    m_limitedFrames += limited;
}

double VoiceMixer::LimitedShare() const {
    return static_cast<double>(m_limitedFrames) / static_cast<double>(std::max<std::int64_t>(m_position - m_first, 1));
}

void VoiceMixer::Voice::Begin(std::int64_t position) {
    begun = true;
    cursor = std::round(order.offset * order.samples->rate);
    if (order.keepsTime) cursor += static_cast<double>(position - order.start) * Step();
    const std::vector<std::int16_t>& wave = order.samples->values;
    const bool followsItsEnd = order.loop && wave.size() > 1 && (wave.end()[-2] != 0 || wave.back() != 0);
    if (cursor > 0 || followsItsEnd) return;  // in mid-wave it is ramped in
    left = leftGoal = order.left;
    right = rightGoal = order.right;
}

void VoiceMixer::Voice::AimAt(float newLeft, float newRight) {
    if (newLeft == leftGoal && newRight == rightGoal) return;
    leftGoal = newLeft;
    rightGoal = newRight;
    rampLeft = c_rampFrames;
}

// In stretches within which nothing happens: no start, no end, no end of a ramp or of the samples.
bool VoiceMixer::Voice::AddTo(std::span<float> out, std::int64_t position) {
    const std::int64_t last = position + static_cast<std::int64_t>(out.size() / 2);
    std::int64_t now = begun ? position : std::max(position, order.start);
    if (!begun) {
        if (order.end <= position) return false;
        if (order.end <= order.start || order.paused || now >= last) return true;
        Begin(now);
    }

    const auto length = static_cast<double>(order.samples->Frames());
    while (now < last) {
        const bool ended = now >= order.end;
        const bool silent = ended || order.paused;
        AimAt(silent ? 0 : order.left, silent ? 0 : order.right);
        if (silent && rampLeft == 0) return !ended;
        if (cursor >= length && !order.loop) return false;
        cursor = std::fmod(cursor, length);

        std::int64_t frames = std::min(last - now, static_cast<std::int64_t>(std::ceil((length - cursor) / Step())));
        if (!ended) frames = std::min(frames, order.end - now);
        if (rampLeft > 0) frames = std::min<std::int64_t>(frames, rampLeft);
        Add(&out[2 * (now - position)], static_cast<int>(frames));
        now += frames;
    }
    return true;
}

void VoiceMixer::Voice::Add(float* out, int frames) {
    constexpr float c_scale = 1.0f / 32768;
    const std::int16_t* const values = order.samples->values.data();
    const double step = Step();
    const float leftGain = left * c_scale, rightGain = right * c_scale;

    if (rampLeft == 0 && step == 1 && cursor == std::floor(cursor)) {
        const std::int16_t* const from = values + 2 * static_cast<std::size_t>(cursor);
        for (int i = 0; i < 2 * frames; i += 2) {
            out[i] += from[i] * leftGain;
            out[i + 1] += from[i + 1] * rightGain;
        }
        cursor += frames;
        return;
    }

    const float leftSlope = rampLeft > 0 ? (leftGoal - left) / rampLeft : 0;
    const float rightSlope = rampLeft > 0 ? (rightGoal - right) / rampLeft : 0;
    const auto lastFrame = static_cast<std::int64_t>(order.samples->Frames()) - 1;
    for (int i = 0; i < frames; ++i) {
        const double at = cursor + i * step;
        const std::int64_t index = std::min(static_cast<std::int64_t>(at), lastFrame);
        const auto share = static_cast<float>(at - static_cast<double>(index));
        const std::int16_t* const a = values + 2 * index;
        const std::int16_t* const b = index < lastFrame ? a + 2 : order.loop ? values : a;
        out[2 * i] += (a[0] + (b[0] - a[0]) * share) * (leftGain + i * leftSlope * c_scale);
        out[2 * i + 1] += (a[1] + (b[1] - a[1]) * share) * (rightGain + i * rightSlope * c_scale);
    }
    cursor += frames * step;
    rampLeft = std::max(rampLeft - frames, 0);
    left = rampLeft > 0 ? left + frames * leftSlope : leftGoal;
    right = rampLeft > 0 ? right + frames * rightSlope : rightGoal;
}

}  // namespace engine
