/*
 * Keeps the sound objects in two lists, in use and free, each entry with the template it was made
 * from. Take reuses a free object of the kind or makes a new one up to the kind's limit, and
 * Return moves it back. The first Take also has all objects in use stepped in each late update. A
 * template may carry a component that is told before each Take and can end an old sound in time
 * for its place to be reused.
 */
#include "game/audio/playback/audio_object_pool.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/services/persist_across_scenes_manager.h"

namespace {

struct PooledSound {
    // Tested before use, as an object may be destroyed while its entry is still listed.
    engine::Ref<AudioObject> object;
    engine::Ref<AudioObject> kind;
};

struct SoundPools {
    engine::Ref<engine::SceneObject> root;
    std::vector<PooledSound> inUse;  // the oldest first
    std::vector<PooledSound> free;
    bool joined = false;
};

SoundPools& Pools() {
    return engine::ProcessState<SoundPools>();
}

AudioObject& NewSoundObject(AudioObject* kind) {
    engine::Ref<engine::SceneObject>& root = Pools().root;
    // Made on first need, and again if it has gone.
    if (!root) {
        root = engine::SceneObject::New("[Sounds]");
        QM::PersistAcrossScenesManager::PersistAcrossScenes(*root, true);
    }
    if (kind) return engine::Instantiate(*kind, root.Get());
    return engine::SceneObject::New("Sound", root.Get()).AddComponent<AudioObject>();
}

}  // namespace

AudioObject* AudioObjectPool::Take(AudioObject* kind) {
    SoundPools& pools = Pools();
    if (!std::exchange(pools.joined, true)) engine::Loop::Join(engine::FrameStep::LateUpdate, StepAll);
    const auto isOfKind = [kind](const PooledSound& sound) { return sound.object && sound.kind == kind; };
    const auto count = [&] { return static_cast<int>(std::ranges::count_if(pools.inUse, isOfKind)); };
    if (auto* const dependant = kind ? kind->GetComponent<IPoolableDependant>() : nullptr) {
        // Must come before the search below: a sound that is stopped here without a fade is
        // already in the free list when that runs.
        dependant->OnPoolableUnavailable(count());
    }

    if (const auto free = std::ranges::find_if(pools.free, isOfKind); free != pools.free.end()) {
        pools.inUse.push_back(*free);
        pools.free.erase(free);
    } else {
        // The limit is read from an object in use, because the plain kind has no template to ask.
        // With a limit of 32 and 32 in use, the caller gets none.
        const auto sibling = std::ranges::find_if(pools.inUse, isOfKind);
        if (sibling != pools.inUse.end() && count() >= sibling->object->MaxPoolSize()) return nullptr;
        pools.inUse.push_back({NewSoundObject(kind), kind});
    }
    return pools.inUse.back().object.Get();
}

void AudioObjectPool::Return(AudioObject& object) {
    SoundPools& pools = Pools();
    const auto used = std::ranges::find_if(pools.inUse, [&](const auto& sound) { return sound.object == &object; });
    // An object that is recycled twice is not in use the second time, so it can't get into the
    // free list twice.
    if (used == pools.inUse.end()) return;
    pools.free.push_back(*used);
    pools.inUse.erase(used);
}

std::vector<engine::Ref<AudioObject>> AudioObjectPool::InUse() {
    std::vector<engine::Ref<AudioObject>> objects;
    for (const PooledSound& sound : Pools().inUse) {
        if (sound.object) objects.push_back(sound.object);
    }
    return objects;
}

std::vector<engine::Ref<AudioObject>> AudioObjectPool::InUse(const AudioObject* kind) {
    std::vector<engine::Ref<AudioObject>> objects;
    for (const PooledSound& sound : Pools().inUse) {
        if (sound.object && sound.kind == kind) objects.push_back(sound.object);
    }
    return objects;
}

void AudioObjectPool::StepAll() {
    // Step may return an object to the pool, which changes the list, so this walks a copy.
    for (const auto& object : InUse()) object->Step();
}

void AudioObjectPoolRestrict::Describe(engine::TypeBuilder<AudioObjectPoolRestrict>& type) {
    type.Class<engine::Component>("AudioObjectPoolRestrict");
    ENGINE_FIELDS(m_almostFullBuffer, m_fadeOutOnPoolAlmostFull, m_fadeOutOnPoolFull);
}

void AudioObjectPoolRestrict::OnPoolableUnavailable(int unavailableCount) {
    const AudioObject* const kind = GetComponent<AudioObject>();
    // With a limit of 32 and a buffer of 1 this is 31. At 30 in use nothing happens, at 31 the
    // oldest sound fades out, and at 32 the sound is treated as full and the oldest is stopped
    // with the other length.
    const int threshold = std::max(kind->MaxPoolSize() - m_almostFullBuffer, 1);
    if (unavailableCount < threshold) return;

    const bool full = unavailableCount > threshold;
    AudioObject* oldest = nullptr;
    for (const auto& object : AudioObjectPool::InUse(kind)) {
        // One that is fading already makes room, so the next oldest is chosen. In a full pool it
        // counts as well.
        if (!full && object->IsFadingOut()) continue;
        // Compares the times, since PlayNow gives an object a new start without moving it in the
        // list.
        if (!oldest || object->StartedPlayingAt() < oldest->StartedPlayingAt()) oldest = object.Get();
    }
    if (oldest) oldest->Stop(full ? m_fadeOutOnPoolFull : m_fadeOutOnPoolAlmostFull);
}
