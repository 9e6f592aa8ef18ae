#pragma once

#include "engine/objects/scene_object.h"
#include "game/audio/audio_types.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/playback/audio_reference.h"
#include "tests/engine/sound/hearing.h"

// One controller: "shot" and "other" last a second, "hum" and "drone" loop, "blow" has a small pool that makes room.
class TestSounds : public testing::Test, public Hearing {
protected:
    TestSounds() {
        RegisterAudioTypes();
        WriteWav("ten", 10, 1);
        WriteWav("forty", 40, 1);
        Write(
            "small.json",
            R"({"components": [{"class": "AudioObject", "m_maxPoolSize": 4}, {"class": "AudioObjectPoolRestrict"}]})");
        Write("sounds.json", R"({"components": [{"class": "AudioController", "categories": [
            {"name": "Effects", "items": [{"id": "shot", "clips": "ten"}, {"id": "other", "clips": "forty"},
                                          {"id": "UI_Click", "clips": "ten"}, {"id": "UI_Back", "clips": "ten"}]},
            {"name": "Loops", "items": [{"id": "hum", "loop": true, "clips": "ten"},
                                        {"id": "drone", "loop": true, "fadeOut": 0.5, "clips": "forty"}]},
            {"name": "Blows", "soundObject": "small", "items": [{"id": "blow", "clips": "ten"}]}]}]})");
    }

    // Once all files are written.
    void Begin() {
        engine::Content::Open(folder);
        EXPECT_THAT(engine::Content::Check(), testing::IsEmpty());
        Listen();
        controller = Make("sounds").GetComponent<AudioController>();
        for (const auto& clip : controller->Clips()) clip->LoadAudioData();
        engine::Loop::RunFrame(0);
    }
    static engine::SceneObject& Make(const char* path) {
        return engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)));
    }
    engine::SceneObject& BeginWith(const std::string& json) {
        Write("thing.json", json);
        Begin();
        return Make("thing");
    }

    // The ids, the oldest first; with "~" those that fade out.
    static std::string Playing() {
        std::string ids;
        for (const auto& sound : AudioObjectPool::InUse()) {
            ids += (ids.empty() ? "" : " ") + sound->AudioID() + (sound->IsFadingOut() ? "~" : "");
        }
        return ids;
    }
    static AudioObject& Newest() { return *AudioObjectPool::InUse().at(AudioObjectPool::InUse().size() - 1); }

    engine::Ref<AudioController> controller;
};
