#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/sound/audio_clip.h"
#include "engine/sound/audio_mixer.h"

class AudioObject;

// One of the clips of an item. In content: the path of a clip, or a short score itself ("Marimba: c5 e5").
struct AudioSubItem {
    engine::Ref<engine::AudioClip> clip;
    std::shared_ptr<engine::AudioClip> own;  // one written in place ends with the last controller that has it
};

template <>
struct engine::FieldKind<AudioSubItem> : engine::PlainField<AudioSubItem> {
    static void Load(const ContentNode& node, AudioSubItem& value, Loading& loading);
};

// What a sound id stands for.
struct AudioItem {
    static void Describe(engine::TypeBuilder<AudioItem>& type);

    std::string id;
    float volume = 1;
    bool loop = false;
    float fadeOut = 0;                // seconds, when it is stopped without a length
    std::vector<AudioSubItem> clips;  // one is drawn; without any the id is not defined
};

// Items that go to the same mixer group, take the same kind of sound object, and are paused together by its name.
struct AudioCategory {
    static void Describe(engine::TypeBuilder<AudioCategory>& type);

    std::string name;
    engine::AudioMixerGroup group;
    engine::Ref<AudioObject> soundObject;  // a template; none: the plain kind
    std::vector<AudioItem> items;
};

// Defines sounds for as long as it lives. Its static side plays them by id, whichever controller has them:
//
//     AudioController::Play("UI_Click");
//
// An empty or unknown id plays nothing and is no error. Of two controllers with one id the later answers.
class AudioController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioController>& type);

    // Each answers the object that plays, or none. It is recycled: to keep it, use an AudioReference.
    static AudioObject* Play(std::string_view audioID, float volume = 1, float delay = 0, float startTime = 0);
    static AudioObject* Play(std::string_view audioID, engine::Transform& parent, float volume = 1, float delay = 0,
                             float startTime = 0);
    static AudioObject* Play(std::string_view audioID, engine::Vec3 worldPosition, engine::Transform* parent = nullptr,
                             float volume = 1, float delay = 0, float startTime = 0);
    static AudioObject* PlayAfter(std::string_view audioID, AudioObject* playing);  // in its place, without a gap

    // The one channel of ambience: the old sound fades into the new.
    static AudioObject* PlayAmbienceSound(std::string_view audioID, float volume = 1, float delay = 0);
    static void StopAmbienceSound();

    // These hold what plays now; later sounds start as usual.
    static void PauseAll(float fadeOutLength = 0);
    static void UnpauseAll(float fadeInLength = 0);
    static void PauseCategory(std::string_view categoryName, float fadeOutLength = 0);
    static void UnpauseCategory(std::string_view categoryName, float fadeInLength = 0);

    // While it is off all is silent, and only loops start.
    static void SetSoundOn(bool on);
    static bool IsSoundOn();

    struct Definition {
        AudioController* controller;
        const AudioCategory* category;
        const AudioItem* item;
    };
    static std::optional<Definition> Find(std::string_view audioID);  // for this call only
    static bool IsValidAudioID(std::string_view audioID) { return Find(audioID).has_value(); }
    static const std::set<std::string, std::less<>>& UndefinedIDs();  // those that were asked for in vain

    std::vector<AudioCategory>& Categories() { return m_categories; }
    const std::vector<AudioCategory>& Categories() const { return m_categories; }
    std::vector<engine::Ref<engine::AudioClip>> Clips() const;
    void UnloadAllAudioClips();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    friend class AudioObject;
    struct Request;
    static AudioObject* Start(const Request& request);
    static std::optional<Definition> FindToPlay(std::string_view audioID);

    std::vector<AudioCategory> m_categories;
};
