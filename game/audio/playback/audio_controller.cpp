/*
 * Keeps one table of sound ids for the whole process and starts sounds from it. A controller adds
 * its items when it is created and takes them out when it is destroyed. The Play calls end in one
 * request: the id is looked up, an object of the category's kind is taken from the pool, placed,
 * and then begun. Items without clips stay out of the table, and the code that draws a clip relies
 * on that. Pausing walks the objects in use, while the sound switch is a flag that those objects
 * read themselves.
 */
#include "game/audio/playback/audio_controller.h"

#include <algorithm>
#include <map>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/sound/audio_clock.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/playback/audio_reference.h"

namespace {

constexpr float c_ambienceCrossFade = 1;

// Holds indices, not pointers, so the vectors may move in memory. They go wrong if categories or
// items are inserted or removed after OnCreated, which alone fills the table.
struct ItemPlace {
    engine::Ref<AudioController> controller;
    std::size_t category;
    std::size_t item;
};

struct KnownSounds {
    std::multimap<std::string, ItemPlace, std::less<>> items;  // equal ids in the order of their coming
    // An id stays here even if a controller that defines it comes later.
    std::set<std::string, std::less<>> undefined;
    AudioReference ambience{c_ambienceCrossFade};
    bool on = true;
};

KnownSounds& Known() {
    return engine::ProcessState<KnownSounds>();
}

// One clip needs no list around it.
void LoadSubItems(const engine::ContentNode& node, std::vector<AudioSubItem>& clips, engine::Loading& loading) {
    if (!node.IsText()) return engine::FieldKind<std::vector<AudioSubItem>>::Load(node, clips, loading);
    // A lone text replaces whatever the list held by exactly one entry.
    clips.assign(1, {});
    engine::FieldKind<AudioSubItem>::Load(node, clips[0], loading);
}

}  // namespace

void engine::FieldKind<AudioSubItem>::Load(const ContentNode& node, AudioSubItem& value, Loading& loading) {
    // A space is what tells a score from a path: "Marimba: c5 e5" is a score. A clip whose path
    // has a space in it can't be named here.
    const bool isScore = node.IsText() && node.Text().find(' ') != std::string::npos;
    if (!isScore) return FieldKind<Ref<AudioClip>>::Load(node, value.clip, loading);
    // The shared pointer keeps the clip alive, and copies of the sub-item share it.
    value.own = AudioClip::FromScore(loading.Where(), node.Text());
    value.clip = value.own.get();
    // Makes OnCreated load it with the other preloaded clips.
    value.clip->preloadAudioData = true;
    if (!value.clip->Fault().empty()) loading.Fault(value.clip->Fault());
}

void AudioItem::Describe(engine::TypeBuilder<AudioItem>& type) {
    type.Record("AudioItem");
    ENGINE_FIELDS(id, volume, loop, fadeOut);
    type.Field<LoadSubItems>("clips", &AudioItem::clips);
}

void AudioCategory::Describe(engine::TypeBuilder<AudioCategory>& type) {
    type.Record("AudioCategory");
    ENGINE_FIELDS(name, group, soundObject, items);
}

void AudioController::Describe(engine::TypeBuilder<AudioController>& type) {
    type.Class<engine::Component>("AudioController");
    type.Field("categories", &AudioController::m_categories);
}

void AudioController::OnCreated() {
    for (std::size_t category = 0; category < m_categories.size(); ++category) {
        const std::vector<AudioItem>& items = m_categories[category].items;
        for (std::size_t item = 0; item < items.size(); ++item) {
            if (!items[item].clips.empty()) Known().items.emplace(items[item].id, ItemPlace{this, category, item});
        }
    }
    for (const auto& clip : Clips()) {
        if (clip->preloadAudioData) clip->LoadAudioData();
    }
}

void AudioController::OnDestroyed() {
    // The entries go first, so nothing new can start from this controller while its sounds are cut
    // off. An earlier controller with the same id answers again from here on.
    std::erase_if(Known().items, [this](const auto& entry) { return entry.second.controller == this; });
    for (const auto& object : AudioObjectPool::InUse()) {
        if (object->Controller() == this) object->Stop(0);
    }
}

std::vector<engine::Ref<engine::AudioClip>> AudioController::Clips() const {
    std::vector<engine::Ref<engine::AudioClip>> clips;
    for (const AudioCategory& category : m_categories) {
        for (const AudioItem& item : category.items) {
            for (const AudioSubItem& subItem : item.clips) {
                if (subItem.clip) clips.push_back(subItem.clip);
            }
        }
    }
    return clips;
}

void AudioController::UnloadAllAudioClips() {
    for (const auto& clip : Clips()) clip->UnloadAudioData();
}

std::optional<AudioController::Definition> AudioController::Find(std::string_view audioID) {
    const auto [first, last] = Known().items.equal_range(audioID);
    if (first == last || audioID.empty()) return std::nullopt;
    // Equal ids keep the order in which they were added, so the last of the range belongs to the
    // latest controller.
    const ItemPlace& place = std::prev(last)->second;
    const AudioCategory& category = place.controller->m_categories[place.category];
    return Definition{place.controller.Get(), &category, &category.items[place.item]};
}

std::optional<AudioController::Definition> AudioController::FindToPlay(std::string_view audioID) {
    const std::optional<Definition> found = Find(audioID);
    // Noted even while the sound is off, and looked up first so that a repeated miss builds no new
    // string.
    if (!found && !audioID.empty() && !Known().undefined.contains(audioID)) Known().undefined.emplace(audioID);
    // With the sound off, a click is dropped, but a loop starts at volume 0 and can be heard as
    // soon as the sound is on again.
    if (!found || !(IsSoundOn() || found->item->loop)) return std::nullopt;
    return found;
}

const std::set<std::string, std::less<>>& AudioController::UndefinedIDs() {
    return Known().undefined;
}

// Only views the id, so it must not outlive the call that made it.
struct AudioController::Request {
    std::string_view audioID;
    std::optional<engine::Vec3> position;
    engine::Transform* parent;
    float volume;
    float delay;
    float startTime;
};

AudioObject* AudioController::Start(const Request& request) {
    const std::optional<Definition> sound = FindToPlay(request.audioID);
    // Checked before the pool is asked, because asking can already end an older sound to make
    // room.
    if (!sound || (request.parent && !request.parent->sceneObject().IsActiveInHierarchy())) return nullptr;
    AudioObject* const object = AudioObjectPool::Take(sound->category->soundObject.Get());
    if (!object) return nullptr;
    // Comes before Begin, so that the sound doesn't start at the place of the object's last one.
    object->Place(request.position, request.parent);
    object->Begin(*sound, request.volume, request.delay, request.startTime);
    // If no source runs after Begin, the object goes straight back to the pool and the caller gets
    // none.
    if (object->IsPlaying()) return object;
    object->Stop(0);
    return nullptr;
}

AudioObject* AudioController::Play(std::string_view audioID, float volume, float delay, float startTime) {
    return Start({audioID, std::nullopt, nullptr, volume, delay, startTime});
}

AudioObject* AudioController::Play(std::string_view audioID, engine::Transform& parent, float volume, float delay,
                                   float startTime) {
    return Start({audioID, parent.Position(), &parent, volume, delay, startTime});
}

AudioObject* AudioController::Play(std::string_view audioID, engine::Vec3 worldPosition, engine::Transform* parent,
                                   float volume, float delay, float startTime) {
    return Start({audioID, worldPosition, parent, volume, delay, startTime});
}

AudioObject* AudioController::PlayAfter(std::string_view audioID, AudioObject* playing) {
    if (!playing) return Play(audioID);
    // A sound without a place passes on none, so its successor is heard without one too.
    const auto position = playing->IsSpatial() ? std::optional(playing->transform().Position()) : std::nullopt;
    // The seconds left become the delay: with 1.5 s to go, a loop is told to end in 1.5 s and the
    // new sound is scheduled for then.
    return Start({audioID, position, playing->Parent(), 1, playing->EndWithThisRound(), 0});
}

AudioObject* AudioController::PlayAmbienceSound(std::string_view audioID, float volume, float delay) {
    AudioReference& ambience = Known().ambience;
    // The old sound must be stopped while the reference still holds it, before the new one takes
    // its place.
    ambience.StopAudio();
    ambience.SetAudioObject(Play(audioID, volume, delay));
    ambience.FadeIn(c_ambienceCrossFade);
    return ambience.AudioObject();
}

void AudioController::StopAmbienceSound() {
    Known().ambience.StopAudio();
}

void AudioController::PauseAll(float fadeOutLength) {
    for (const auto& object : AudioObjectPool::InUse()) object->Pause(fadeOutLength);
}

void AudioController::UnpauseAll(float fadeInLength) {
    for (const auto& object : AudioObjectPool::InUse()) object->Unpause(fadeInLength);
}

void AudioController::PauseCategory(std::string_view categoryName, float fadeOutLength) {
    for (const auto& object : AudioObjectPool::InUse()) {
        // An object has the category of the sound begun last on it. A secondary sound that is
        // still fading out is paused along with it, whatever its own category was.
        if (object->CategoryName() == categoryName) object->Pause(fadeOutLength);
    }
}

void AudioController::UnpauseCategory(std::string_view categoryName, float fadeInLength) {
    for (const auto& object : AudioObjectPool::InUse()) {
        if (object->CategoryName() == categoryName) object->Unpause(fadeInLength);
    }
}

void AudioController::SetSoundOn(bool on) {
    // Stops nothing: what plays runs on at volume 0 from its next step, and is heard again if the
    // switch comes back before its end.
    Known().on = on;
}

bool AudioController::IsSoundOn() {
    return Known().on;
}
