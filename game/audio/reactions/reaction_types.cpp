/*
 * Makes the types of the audio reactions known to the engine's type registry, after those that
 * RegisterAudioTypes adds, so that one call covers both sets.
 */
#include "game/audio/reactions/reaction_types.h"

#include "game/audio/audio_types.h"
#include "game/audio/reactions/audio_director.h"
#include "game/audio/reactions/card_audio_resolver.h"
#include "game/audio/reactions/input_field_audio.h"

void RegisterAudioReactionTypes() {
    RegisterAudioTypes();
    engine::TypeRegistry::Add<AudioDirector>();
    engine::TypeRegistry::Add<AudioParameters>();
    engine::TypeRegistry::Add<AudioParameters_DeckScreen>();
    engine::TypeRegistry::Add<AudioControllerParameters>();
    engine::TypeRegistry::Add<CardAudioResolver>();
    engine::TypeRegistry::Add<UIInputFieldAudio>();
}
