/*
 * Builds the names of a chest's drop and open sounds from its type, and plays them when called by
 * name. Setup has to run before the sounds of a given chest can play.
 */
#include "game/meta/chests/ui/opening/stage/gacha_chest_audio.h"

#include "game/audio/playback/audio_controller.h"

void GachaChestAudio::Describe(engine::TypeBuilder<GachaChestAudio>& type) {
    type.Class<engine::Component>("GachaChestAudio");
    ENGINE_FIELDS(m_dropAudioSuffix, m_openAudioSuffix, m_dropAudio, m_openAudio);
    type.Operation("PlayDropAudio", &GachaChestAudio::PlayDropAudio);
    type.Operation("PlayOpenAudio", &GachaChestAudio::PlayOpenAudio);
}

void GachaChestAudio::Setup(const std::string& gachaBoxType) {
    // An empty type keeps the names that were set before.
    if (gachaBoxType.empty()) return;
    // The type comes first: "GuildChestLvl3" with a suffix "_Drop" would give
    // "GuildChestLvl3_Drop".
    m_dropAudio = gachaBoxType + m_dropAudioSuffix;
    m_openAudio = gachaBoxType + m_openAudioSuffix;
}

void GachaChestAudio::PlayDropAudio() {
    AudioController::Play(m_dropAudio);
}

void GachaChestAudio::PlayOpenAudio() {
    AudioController::Play(m_openAudio);
}

void GachaChestAudioParent::Describe(engine::TypeBuilder<GachaChestAudioParent>& type) {
    type.Class<engine::Component>("GachaChestAudioParent");
    ENGINE_FIELDS(m_guildChestAudio);
}
