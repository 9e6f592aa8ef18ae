#include "engine/engine.h"
#include "engine/objects/scene_object.h"
#include "engine/sound/audio_source.h"
#include "engine/sound/kept_scores.h"
#include "engine/sound/sound_device.h"
#include "engine/sound/synthesizer.h"
#include "engine/sound/voice_mixer.h"
#include "tests/engine/sound/hearing.h"

static int s_searchesForDevices = 0;

// In place of SDL's own.
extern "C" int SDL_GetNumAudioDevices(int) {
    return s_searchesForDevices++;
}

namespace {

using namespace engine;

std::string NotesOf(const Score& score, std::size_t part = 0) {
    std::ostringstream text;
    for (const Score::Note& note : score.parts.at(part).notes) text << note.key << "@" << note.beat << " ";
    return text.str();
}

TEST(Scores, SayWhichNotesSoundWhen) {
    const std::pair<const char*, const char*> cases[] = {
        {"Piano: c4 f#4:0.5 bb3 r c4,e4", "60@0 66@1 58@1.5 60@2.5 64@2.5 "},
        {"Drums: kick:1/4*2 // twice\n  snare", "36@0 36@0.25 38@0.5 "},
        {"Up = c4:0.5 d4; Piano: Up Up+12 Up-1 e4 e4", "60@0 62@0.5 72@1 74@1.5 59@2 61@2.5 64@3 64@4 "},
        {"key d minor; Third = d4,f4; Piano transpose 12: Third^-2 Third^1", "70@0 74@0 76@1 79@1 "},
        {"loop; bar 2; Piano: c4:2 |; Harp: c4:4", "60@0 60@2 "},
        {"loop; key d minor; chords d bb; Piano over chords: f4:4; Harp: r:12", "65@0 62@4 65@8 "},
    };
    for (const auto& [text, notes] : cases) EXPECT_EQ(NotesOf(Score::Parse(text)), notes) << text;
}

TEST(Scores, OneThatExtendsAnotherChangesItsPatternsAndNamedParts) {
    const std::string base = "tempo 60; tail 1; Line = c4; Piano: Line; Harp as second: c2";
    const Score score = Score::Parse("extends base; Line = d4 e4; Flute as second: c6", [&](auto) { return &base; });
    ASSERT_EQ(score.parts.size(), 2u);
    EXPECT_EQ(NotesOf(score, 0), "62@0 64@1 ");
    EXPECT_EQ(NotesOf(score, 1), "84@0 ");
    EXPECT_EQ(score.Length(), 3);
}

TEST(Scores, ABadOneSaysWhatIsWrong) {
    const std::pair<std::string, const char*> cases[] = {
        {"tempo 0; Piano: c4", "out of range"},
        {"tempo nan; Piano: c4", "tempo nan"},
        {"bar -4; Piano: c4", "out of range"},
        {"Piano: c4:1/0", "out of range"},
        {"Pinao: c4", "no instrument"},
        {"Piano: h4", "no note"},
        {"Piano: c4,", "no note"},
        {"Piano: g9+12", "out of range"},
        {"Piano: c4 c4 c4 | c4", "bar of the wrong length"},
        {"loop; Piano: c4:4 c4:8; Harp: c4:8", "whole number of times"},
        {"Piano: c4:601", "5 minutes"},
        {"A = c4:0.001*999; B = A*999; Piano: B*999", "too many"},
        {"A = A; Piano: A", "contains itself"},
        {"extends itself", "extends itself"},
        {"key c major; chords f#; Piano over chords: c4", "no note of the key"},
    };
    for (const auto& [text, fault] : cases) {
        const auto parse = [&, &text = text] { Score::Parse(text, [&](auto) { return &text; }); };
        EXPECT_THAT(parse, testing::ThrowsMessage<Error>(testing::HasSubstr(fault))) << text;
    }
}

TEST(Scores, RenderTheSameEachTimeAndLoopWithoutASeam) {
    const std::string text = "loop; reverb 60; Strings: d3,a3,f4:4";
    const Samples first = RenderScore(Score::Parse(text)).samples;
    const Samples cut = RenderScore(Score::Parse(text + "; tail 0")).samples;
    EXPECT_EQ(RenderScore(Score::Parse(text)).samples.values, first.values);
    EXPECT_EQ(first.Frames(), 2u * c_mixRate);
    EXPECT_NEAR(first.Peak(), -3, 0.1);
    EXPECT_TRUE(IsSeamless(first));
    EXPECT_FALSE(IsSeamless(cut));
    EXPECT_THAT(RenderScore(Score::Parse("Drums: kick c0")).silentNotes, testing::ElementsAre("Drums on key 12"));
}

// It is played in two passages, which meet at 13 s.
TEST(Scores, ALongOneSoundsInItsMiddleAsAtItsStart) {
    const Samples samples =
        RenderScore(Score::Parse("tempo 60; tail 0; Strings: r:1 d4:4 r:6 d4:4 r:6 d4:4 r:1")).samples;
    for (const double later : {10, 20}) {
        for (double second = 1; second < 5; second += 0.5) {
            const double then = second + later;
            EXPECT_NEAR(samples.Loudness(then, then + 0.5), samples.Loudness(second, second + 0.5), 1) << then;
        }
    }
}

TEST(Scores, PlayingOneLeavesTheDeviceToTheGame) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    VoiceMixer silence;
    const SoundDevice device(silence);
    RenderScore(Score::Parse("tempo 60; Piano: c4:30"));  // by several synthesizers
    unsetenv("SDL_AUDIODRIVER");
    EXPECT_EQ(s_searchesForDevices, 0);
}

TEST(Scores, WhatWasPlayedIntoMemoryOnceComesBackTheSame) {
    const std::string text = "tempo 60; Strings: d4:4";
    const Samples played = RenderScore(Score::Parse(text)).samples;
    for (int time = 0; time < 3; ++time) EXPECT_EQ(RenderScoreOnce(Score::Parse(text)).values, played.values);
    EXPECT_NE(RenderScoreOnce(Score::Parse("tempo 60; Strings: d4:4@40")).values, played.values);
    EXPECT_NE(RenderScoreOnce(Score::Parse("tempo 60; Piano: d4:4")).values, played.values);
}

TEST(Clips, DamagedFilesFailAndTheGameGoesOn) {
    Hearing hearing;
    RegisterEngineTypes();
    std::filesystem::resize_file(hearing.WriteWav("cut", 1, 1), 1000);
    hearing.Write("text.wav", "RIFF....WAVEnothing else");
    hearing.Write("endless.score", "tempo 1; Piano: c4:9");
    const auto goneLater = hearing.WriteWav("gone", 1, 1);
    Content::Open(hearing.folder);
    EXPECT_EQ(Content::Check().size(), 3u);
    std::filesystem::remove(goneLater);

    hearing.Listen();
    for (const char* name : {"cut", "text", "endless", "gone"}) {
        auto& source = SceneObject::New().AddComponent<AudioSource>();
        source.SetClip(dynamic_cast<AudioClip*>(Content::Load(name)));
        source.loop = true;
        source.Play();
        hearing.Pass(0.1);
        EXPECT_EQ(source.Clip()->State(), AudioClip::LoadState::Failed) << name;
        EXPECT_FALSE(source.IsPlaying()) << name;
    }
}

}  // namespace
