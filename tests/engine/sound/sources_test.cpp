#include <thread>

#include "engine/engine.h"
#include "engine/objects/scene_object.h"
#include "engine/sound/audio_source.h"
#include "engine/sound/voice_mixer.h"
#include "engine/time/clock.h"
#include "tests/engine/sound/hearing.h"

namespace {

using namespace engine;
using testing::ElementsAre;

class Sources : public testing::Test, public Hearing {
protected:
    Sources() { RegisterEngineTypes(); }

    static AudioSource& SourceOf(const std::filesystem::path& wav, bool loop = false) {
        auto& source = SceneObject::New().AddComponent<AudioSource>();
        source.SetClip(AudioClip::FromWav(wav));
        source.loop = loop;
        return source;
    }
};

TEST_F(Sources, AClickSoundsOnItsSampleAtAnyFrameLength) {
    const auto click = WriteClick("click", 1, 0.25);
    for (const double length : {1.0 / 240, 1.0 / 60, 1.0 / 7, 0.3}) {
        ResetProcess();
        frame = length;
        Listen();
        Clock::SetTimeScale(0);
        AudioSource& source = SourceOf(click, true);
        source.PlayScheduled(30001.0 / c_mixRate);
        source.SetScheduledEnd(1.1);
        Pass(2);
        const Samples mix = Mix();
        for (const int first : {30001, 42001}) {
            EXPECT_EQ(mix.values[2 * first - 1], 0) << length;
            EXPECT_EQ(mix.values[2 * first], c_unit) << length;
        }
        EXPECT_EQ(Clicks().size(), 2u);
    }
}

TEST_F(Sources, StartsAndEndsCanBeMoved) {
    Listen();
    AudioSource& moved = SourceOf(WriteClick("a", 1, 1));
    AudioSource& cancelled = SourceOf(WriteClick("b", 2, 1));
    AudioSource& restarted = SourceOf(WriteClick("c", 4, 1));
    for (AudioSource* source : {&moved, &cancelled, &restarted}) source->PlayScheduled(0.5);
    Pass(0.2);
    moved.SetScheduledStart(0.7);
    cancelled.SetScheduledEnd(0.4);
    restarted.SetScheduledEnd(0.3);
    restarted.PlayScheduled(0.9);
    Pass(0.8);
    EXPECT_FALSE(cancelled.IsPlaying());
    cancelled.PlayScheduled(0.1);  // long ago
    Pass(0.2);
    EXPECT_THAT(Clicks(), ElementsAre(Click{0.7, 1}, Click{0.9, 4}, Click{1.0, 2}));
}

TEST_F(Sources, ItPlaysAsLongWithoutAnOutput) {
    AudioSource& source = SourceOf(WriteWav("tone", 1, 1));
    source.pitch = 2;
    source.PlayScheduled(0.5);
    EXPECT_TRUE(source.IsPlaying());
    Pass(0.75);
    source.SetPaused(true);
    Pass(3);
    source.SetPaused(false);
    Pass(0.24);
    EXPECT_TRUE(source.IsPlaying());
    Pass(0.02);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Sources, NothingBeginsInMidWaveOrEndsWithAStep) {
    Listen();
    AudioSource& source = SourceOf(WriteWav("tone", 50, 2));
    source.Play(0.5);
    Pass(0.1);
    source.volume = 0.2f;
    Pass(0.1);
    source.SetPaused(true);
    Pass(0.1);
    source.SetPaused(false);
    Pass(0.1);
    source.Clip()->UnloadAudioData();
    EXPECT_FALSE(source.IsPlaying());
    Pass(0.1);
    AudioSource& loop = SourceOf(WriteWav("loop", 50, 2), true);
    loop.Play();
    Pass(0.1);
    loop.Stop();
    Pass(0.1);
    const Samples mix = Mix();
    EXPECT_LT(LargestStep(mix, 0, mix.Frames()), 60);
    for (const auto& [time, level] :
         {std::pair{0.05, 50}, {0.15, 10}, {0.25, 0}, {0.35, 10}, {0.45, 0}, {0.55, 50}, {0.65, 0}}) {
        EXPECT_NEAR(LevelAt(mix, time), level, 0.01) << time;
    }
}

TEST_F(Sources, TheyAreHeardFromTheListenerAndNeverAsNoNumber) {
    Listen();
    SceneObject::New().AddComponent<AudioListener>();
    AudioSource& source = SourceOf(WriteWav("tone", 40, 1), true);
    source.spatialBlend = 1;
    source.fullVolumeDistance = 10;
    source.transform().SetPosition({0, 0, 20});
    source.Play();
    Pass(0.1);
    source.transform().SetPosition({5, 0, 0});
    Pass(0.1);
    source.pitch = NAN;
    source.volume = NAN;
    Pass(0.1);
    source.volume = 1;
    source.transform().SetPosition({NAN, 0, 0});
    Pass(0.1);
    const Samples mix = Mix();
    EXPECT_NEAR(LevelAt(mix, 0.08), 20, 0.01);
    EXPECT_NEAR(LevelAt(mix, 0.18, 0), 0, 0.01);
    EXPECT_NEAR(LevelAt(mix, 0.18, 1), 40, 0.01);
    EXPECT_LT(mix.Peak(0.25), -100);
}

TEST_F(Sources, GroupsMultiplySnapshotsBlendAndWhatWasSetHolds) {
    Write("master.json", R"({"asset": "AudioMixer", "groups": [{"name": "All", "exposedVolume": "Vol"}]})");
    Write("music.json",
          R"({"asset": "AudioMixer", "output": "master#All", "snapshots": ["Default", "Quiet"], "groups": [
        {"name": "Music", "snapshots": {"Quiet": -40}}, {"name": "Base", "volume": -20, "exposedPitch": "Pitch"}]})");
    Content::Open(folder);
    auto& master = dynamic_cast<AudioMixer&>(*Content::Load("master"));
    auto& music = dynamic_cast<AudioMixer&>(*Content::Load("music"));
    const AudioMixerGroup base = *music.FindGroup("Base");
    EXPECT_TRUE(master.SetFloat("Vol", 20));
    EXPECT_TRUE(music.SetFloat("Pitch", 2));
    EXPECT_FALSE(music.SetFloat("Vol", 0));
    EXPECT_FALSE(music.TransitionToSnapshot("Loud", 1));
    EXPECT_TRUE(music.TransitionToSnapshot("Quiet", 1));
    Clock::SetTimeScale(0);
    Pass(0.5);
    EXPECT_NEAR(base.Gain(), 0.1, 1e-4);
    EXPECT_EQ(base.Pitch(), 2);
}

TEST_F(Sources, TheLimiterKeepsTheSumBelowMinusOneDecibel) {
    Listen();
    for (int i = 0; i < 3; ++i) SourceOf(WriteWav("loud", 150, 0.2)).Play();
    Pass(2);
    EXPECT_GT(AudioOutput::LimitedShare(), 0.09);
    EXPECT_LT(AudioOutput::LimitedShare(), 0.5);
    EXPECT_THAT(Mix().Peak(), testing::AllOf(testing::Lt(-1), testing::Gt(-1.5)));
}

TEST(VoiceMixer, AnOrderThatComesLateSkipsWhatItMissed) {
    auto samples = std::make_shared<Samples>();
    for (int i = 0; i < 4000; ++i) samples->values.insert(samples->values.end(), 2, static_cast<std::int16_t>(i));
    VoiceMixer mixer(1000);
    std::vector<VoiceOrder> orders{{.voice = 1, .samples = samples, .start = 400, .keepsTime = true}};
    mixer.Submit(orders);
    std::vector<float> wave(2 * 1000);
    mixer.Mix(wave);
    EXPECT_EQ(ToSample(wave[2 * 900]), 1500);
}

TEST_F(Sources, ADeviceGoesOnThroughALongFrameAndLeadsTheClock) {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (folder / "device.raw").c_str(), 1);
    ASSERT_TRUE(AudioOutput::OpenDevice());
    AudioSource& source = SourceOf(WriteWav("tone", 10, 0.05), true);
    source.Play();
    while (source.Clip()->State() == AudioClip::LoadState::Loading) Loop::RunFrame(0);
    Loop::RunFrame(0);
    const double before = AudioClock::Now();
    // No frame until the device has taken 300 ms more, and its file's buffer on top.
    const auto written = [&] { return std::filesystem::file_size(folder / "device.raw") / sizeof(float) / 2; };
    for (const auto goal = written() + c_mixRate * 4 / 10; written() < goal;)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Loop::RunFrame(0);
    EXPECT_GT(AudioClock::Now(), before + 0.3);
    AudioOutput::Close();

    std::vector<float> wave(2 * written());
    std::ifstream(folder / "device.raw").read(reinterpret_cast<char*>(wave.data()), wave.size() * sizeof(float));
    const auto begin = std::ranges::find_if(wave, [](float value) { return value != 0; });
    EXPECT_GT(wave.end() - begin, 2 * c_mixRate * 3 / 10);
    EXPECT_EQ(std::count(begin, wave.end(), 0.0f), 0);

    setenv("SDL_AUDIODRIVER", "none that exists", 1);
    EXPECT_FALSE(AudioOutput::OpenDevice());
    unsetenv("SDL_AUDIODRIVER");
    EXPECT_EQ(complaints.size(), 1u);
    const double silent = AudioClock::Now();
    Loop::RunFrame(0.5);
    EXPECT_NEAR(AudioClock::Now(), silent + 0.5, 1e-9);
}

TEST_F(Sources, ADeviceThatComesLaterPlaysWhatGoesOn) {
    setenv("SDL_AUDIODRIVER", "none that exists", 1);
    ASSERT_FALSE(AudioOutput::OpenDevice());
    AudioSource& source = SourceOf(WriteWav("tone", 10, 0.05), true);
    source.Play();
    while (source.Clip()->State() == AudioClip::LoadState::Loading) Loop::RunFrame(0);
    Loop::RunFrame(1);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (folder / "device.raw").c_str(), 1);
    Loop::RunFrame(3);
    while (!AudioOutput::IsOpen()) Loop::RunFrame(0.001);
    while (source.Clip()->State() == AudioClip::LoadState::Loading) Loop::RunFrame(0);
    Loop::RunFrame(0);
    const auto written = [&] { return std::filesystem::file_size(folder / "device.raw") / sizeof(float) / 2; };
    while (written() < c_mixRate / 2) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    AudioOutput::Close();
    unsetenv("SDL_AUDIODRIVER");

    std::vector<float> wave(2 * written());
    std::ifstream(folder / "device.raw").read(reinterpret_cast<char*>(wave.data()), wave.size() * sizeof(float));
    EXPECT_GT(std::ranges::count_if(wave, [](float value) { return value != 0; }), c_mixRate / 2);
}

}  // namespace
