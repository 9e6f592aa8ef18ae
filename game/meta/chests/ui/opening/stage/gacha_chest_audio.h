#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"

// The sounds of a chest that opens by a timeline, which plays them by name: "GuildChestLvl3" and a suffix.
class GachaChestAudio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaChestAudio>& type);

    void Setup(const std::string& gachaBoxType);  // nothing for an empty one
    void PlayDropAudio();
    void PlayOpenAudio();

private:
    std::string m_dropAudioSuffix, m_openAudioSuffix;
    std::string m_dropAudio, m_openAudio;
};

// On the model itself.
class GachaChestAudioParent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaChestAudioParent>& type);

    void Setup(const std::string& gachaBoxType) {
        if (m_guildChestAudio) m_guildChestAudio->Setup(gachaBoxType);
    }

private:
    engine::Ref<GachaChestAudio> m_guildChestAudio;
};
