#pragma once

#include <string>

#include "game/audio/emitters/anim_audio_array_resolver.h"

// The resolver of all cards of a kind. For the entry "Attack" it plays the card's own "uFootman_Attack" where a
// controller defines that, and else the kind's sound, which the entry names.
class CardAudioResolver : public AnimAudioArrayResolver {
public:
    static void Describe(engine::TypeBuilder<CardAudioResolver>& type);

    void OnEnabled() override { m_appears = !m_entryOnAppearing.empty(); }
    void OnUpdate() override;

protected:
    std::string SoundOf(const AnimAudioArrayEntry& entry) const override;

private:
    std::string m_entryOnAppearing;  // for what has no animator to name one: spells, shots

    bool m_appears = false;
};
