#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/content/file_asset.h"

namespace engine {

class ClipJob;
struct Samples;
struct Score;

// Something to hear: a .score or a .wav file. Its length is known at once; its samples are made or read on demand, and
// only while there is an output.
class AudioClip : public FileAsset {
public:
    enum class LoadState { Unloaded, Loading, Loaded, Failed };

    static void Describe(TypeBuilder<AudioClip>& type);
    static std::unique_ptr<AudioClip> FromScore(std::string name, std::string text);
    static AudioClip& FromWav(const std::filesystem::path& file);

    void ReadFile(const FileSource& file) override;

    double Length() const { return m_length; }  // seconds
    const Score* GetScore() const { return m_score.get(); }
    const std::string& Fault() const { return m_fault; }  // why it has failed

    LoadState State() const { return m_state; }
    void LoadAudioData();    // unless it is loading, loaded or has failed. Takes a frame at least
    void UnloadAudioData();  // ends the sources that play it

    bool preloadAudioData = false;  // it loads with whatever holds it

private:
    friend class AudioFrames;
    friend class AudioSource;

    void ReadScore(std::string text);
    void ReadWavHeader(const FileSource& file);
    void Fail(std::string why);
    bool FinishLoading(bool wait);  // false: not yet

    std::string m_text;
    std::shared_ptr<const Score> m_score;
    FileSource m_wav;
    double m_length = 0;
    std::string m_fault;

    LoadState m_state = LoadState::Unloaded;
    std::shared_ptr<ClipJob> m_job;
    std::shared_ptr<const Samples> m_samples;
};

}  // namespace engine
