#include "game/audio/reactions/card_audio_resolver.h"

#include "game/audio/playback/audio_controller.h"
#include "game/sim/entities/entity.h"

void CardAudioResolver::Describe(engine::TypeBuilder<CardAudioResolver>& type) {
    type.Class<AnimAudioArrayResolver>("CardAudioResolver");
    ENGINE_FIELDS(m_entryOnAppearing);
}

// Not as it is enabled: a pool does that before the entity has its card and its place.
void CardAudioResolver::OnUpdate() {
    if (std::exchange(m_appears, false)) PlayAnimAudio(m_entryOnAppearing);
    AnimAudioArrayResolver::OnUpdate();
}

std::string CardAudioResolver::SoundOf(const AnimAudioArrayEntry& entry) const {
    const auto* const entity = sceneObject().GetComponentAbove<LockstepEntity>();
    if (!entity || !entity->GetUnitDefinition()) return entry.AudioID;
    const std::string own = entity->UnitId() + "_" + entry.EntryID;
    return AudioController::IsValidAudioID(own) ? own : entry.AudioID;
}
