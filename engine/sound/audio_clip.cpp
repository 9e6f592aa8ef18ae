/*
 * Makes audio clips from score texts or wav files and loads their samples on demand. Reading a
 * clip only finds its length and any fault; LoadAudioData then starts a job that renders or reads
 * the samples, and FinishLoading collects them. The state ties these together: a fault makes it
 * Failed, which neither loading nor unloading leaves.
 */
#include "engine/sound/audio_clip.h"

#include "engine/base/log.h"
#include "engine/shown/new_asset.h"
#include "engine/sound/audio_frames.h"
#include "engine/sound/clip_job.h"
#include "engine/sound/kept_scores.h"
#include "engine/sound/wav_file.h"

namespace engine {

void AudioClip::Describe(TypeBuilder<AudioClip>& type) {
    type.Class<Asset>("AudioClip");
}

std::unique_ptr<AudioClip> AudioClip::FromScore(std::string name, std::string text) {
    std::unique_ptr<AudioClip> clip = MakeAsset<AudioClip>(std::move(name));
    clip->ReadScore(std::move(text));
    return clip;
}

AudioClip& AudioClip::FromWav(const std::filesystem::path& file) {
    AudioClip& clip = NewAsset<AudioClip>(file.stem());
    clip.ReadWavHeader(file);
    return clip;
}

// Unlike FromScore and FromWav, which return a clip that holds its fault, this throws it. Texts
// may have up to 1,048,576 bytes.
void AudioClip::ReadFile(const FileSource& file) {
    constexpr std::uintmax_t c_longestText = 1 << 20;
    if (file.path.extension() == ".wav") {
        ReadWavHeader(file);
    } else if (std::string text = file.Read(); *file.Open() && text.size() <= c_longestText) {
        ReadScore(std::move(text));
    } else {
        Fail("can't be read, or is too long");
    }
    if (!m_fault.empty()) throw Error(m_fault);
}

void AudioClip::ReadScore(std::string text) {
    m_text = std::move(text);
    try {
        // Finds the text of another score that this one names. A clip from a wav file has none, so
        // it yields null.
        m_score = std::make_shared<Score>(Score::Parse(m_text, [](std::string_view path) {
            const auto* const base = dynamic_cast<const AudioClip*>(Content::Load(path));
            return base && base->m_wav.path.empty() ? &base->m_text : nullptr;
        }));
        m_length = m_score->Length();
        preloadAudioData = m_score->preload;
    } catch (const Error& error) {
        Fail(error.what());
    }
}

void AudioClip::ReadWavHeader(const FileSource& file) {
    m_wav = file;
    try {
        m_length = WavLength(file);
    } catch (const Error& error) {
        Fail(error.what());
    }
}

void AudioClip::Fail(std::string why) {
    m_fault = std::move(why);
    m_state = LoadState::Failed;
}

void AudioClip::LoadAudioData() {
    AudioFrames& frames = AudioFrames::Get();
    // A clip loaded while there was no output has no samples, so it is loaded again once there is
    // one.
    const bool loadedBeforeTheOutput = m_state == LoadState::Loaded && !m_samples && frames.HasOutput();
    if (m_state != LoadState::Unloaded && !loadedBeforeTheOutput) return;
    m_state = LoadState::Loading;
    frames.AwaitLoad(*this);
    // With no job, FinishLoading will call the clip loaded, without samples.
    if (!frames.HasOutput()) return;
    // The job holds its own copies and never touches the clip.
    m_job = std::make_shared<ClipJob>([score = m_score, wav = m_wav](const std::atomic<bool>& cancelled) {
        return score ? RenderScoreOnce(*score, &cancelled) : ReadWav(wav);
    });
}

// True means that nothing is pending, also for a clip that failed or was never loaded.
bool AudioClip::FinishLoading(bool wait) {
    if (m_state != LoadState::Loading) return true;
    if (m_job && !wait && !m_job->IsDone()) return false;
    m_state = LoadState::Loaded;
    try {
        // The job is let go before its result is asked for, so none stays behind if that throws.
        if (m_job) m_samples = std::exchange(m_job, nullptr)->Result();
    } catch (const std::exception& error) {
        Fail(error.what());
        Log(LogLevel::Warning, "the clip " + Name() + " can't be loaded: " + m_fault);
    }
    return true;
}

void AudioClip::UnloadAudioData() {
    if (m_state == LoadState::Unloaded || m_state == LoadState::Failed) return;
    // Sources stop first, while the samples are still there.
    AudioFrames::Get().StopSourcesOf(*this);
    m_job = nullptr;
    m_samples = nullptr;
    m_state = LoadState::Unloaded;
}

}  // namespace engine
