#include "engine/sound/audio_frames.h"

#include <algorithm>
#include <cmath>

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/sound/audio_clock.h"
#include "engine/sound/audio_output.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

// What is ordered for now in a frame of the usual length reaches the device in time.
constexpr int c_framesAheadOfDevice = SoundDevice::c_bufferFrames;
constexpr double c_secondsBetweenSearches = 3;

}  // namespace

std::int64_t MixFrameAt(double clockTime) {
    return std::llround(std::clamp(clockTime, 0.0, 1e12) * c_mixRate);
}

AudioFrames& AudioFrames::Get() {
    // Sounds also end while the process is being reset, so only the loop itself can tell whether it still has us.
    static std::weak_ptr<int> heldByLoop;
    if (heldByLoop.expired()) {
        const auto token = std::make_shared<int>();
        heldByLoop = token;
        Loop::Join(FrameStep::Input, [token] { Get().BeginFrame(); });
        Loop::Join(FrameStep::Layout, [] { Get().TellMixer(); });
    }
    return ProcessState<AudioFrames>();
}

void AudioFrames::Add(AudioSource& source) {
    if (std::ranges::find(m_sources, Ref(&source)) == m_sources.end()) m_sources.push_back(source);
}

void AudioFrames::StopSourcesOf(const AudioClip& clip) {
    for (const Ref<AudioSource>& source : m_sources) {
        if (source && source->Clip() == &clip) source->Stop();
    }
}

void AudioFrames::Order(VoiceOrder order) {
    if (m_output) m_output->orders.push_back(std::move(order));
}

void AudioFrames::BeginFrame() {
    if (m_nextSearch) SeekDevice();
    if (m_output && m_output->device) FollowDevice();
    const bool toFile = m_output && m_output->file;
    std::erase_if(m_loading, [&](const Ref<AudioClip>& clip) { return !clip || clip->FinishLoading(toFile); });
    if (!toFile) return;
    TellMixer();  // what was asked for after the last frame's turn
    WriteFile();
}

void AudioFrames::FollowDevice() {
    if (m_output->device->IsLost()) {
        Log(LogLevel::Warning, "the sound device is lost; the game goes on without sound");
        m_output = nullptr;
        m_nextSearch = Clock::SinceStartUnscaled();
        return;
    }
    const double ahead = static_cast<double>(m_output->mixer.Position() + c_framesAheadOfDevice) / c_mixRate;
    m_lastFrameTime = std::max(m_lastFrameTime, ahead);
    m_clockOffset = m_lastFrameTime - Clock::SinceStartUnscaled();
}

// A sound system that isn't there can't tell when it comes.
void AudioFrames::SeekDevice() {
    const double now = Clock::SinceStartUnscaled();
    if (m_search.valid()) {
        if (m_search.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        m_nextSearch = now + c_secondsBetweenSearches;
        if (m_search.get()) Guarded(nullptr, "opening the sound device", [this] { ConnectDevice(); });
    } else if (now >= *m_nextSearch) {
        m_search = std::async(std::launch::async, SoundDevice::IsThere);
    }
}

// What plays already is heard from where it is by now.
void AudioFrames::ConnectDevice() {
    const double now = AudioClock::Now();
    auto output = std::make_unique<Output>(MixFrameAt(now) - c_framesAheadOfDevice);
    output->device = std::make_unique<SoundDevice>(output->mixer);
    m_output = std::move(output);
    m_lastFrameTime = now;
    m_nextSearch.reset();
    for (const Ref<AudioSource>& source : m_sources) {
        if (source) source->BeginAnew();
    }
}

void AudioFrames::TellMixer() {
    std::erase_if(m_sources, [](const Ref<AudioSource>& source) { return !source || !source->Step(); });
    if (m_output) m_output->mixer.Submit(m_output->orders);
}

void AudioFrames::WriteFile() {
    const std::int64_t frames = MixFrameAt(AudioClock::Now()) - m_output->mixer.Position();
    if (frames <= 0) return;
    std::vector<float> wave(2 * frames);
    m_output->mixer.Mix(wave);
    std::vector<std::int16_t> values(wave.size());
    std::ranges::transform(wave, values.begin(), ToSample);
    m_output->file->Write(values);
}

double AudioClock::Now() {
    return Clock::SinceStartUnscaled() + ProcessState<AudioFrames>().m_clockOffset;
}

bool AudioOutput::OpenDevice() {
    Close();
    AudioFrames& frames = AudioFrames::Get();
    try {
        frames.ConnectDevice();
        return true;
    } catch (const Error& error) {
        Log(LogLevel::Warning, std::string("there is no sound device (") + error.what() + "); the game runs silent");
        frames.m_nextSearch = Clock::SinceStartUnscaled() + c_secondsBetweenSearches;
        return false;
    }
}

void AudioOutput::OpenFile(const std::filesystem::path& file) {
    Close();
    auto output = std::make_unique<AudioFrames::Output>(MixFrameAt(AudioClock::Now()));
    output->file = std::make_unique<WavWriter>(file);
    AudioFrames::Get().m_output = std::move(output);
}

void AudioOutput::Close() {
    AudioFrames& frames = ProcessState<AudioFrames>();
    frames.m_nextSearch.reset();
    frames.m_search = {};
    frames.m_output = nullptr;
}

bool AudioOutput::IsOpen() {
    return ProcessState<AudioFrames>().HasOutput();
}

double AudioOutput::LimitedShare() {
    const auto& output = ProcessState<AudioFrames>().m_output;
    return output ? output->mixer.LimitedShare() : 0;
}

}  // namespace engine
