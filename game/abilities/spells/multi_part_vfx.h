#pragma once

#include "engine/objects/component.h"

// A visual effect in stages: intro, centre, outro and cooldown, in seconds. The battle view derives the one that is
// seen; this one shows nothing, so that spells run the same where nothing is drawn.
class MultiPartVFX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MultiPartVFX>& type) { type.Class<engine::Component>("MultiPartVFX"); }

    virtual void Init(float /*intro*/, float /*centre*/, float /*outro*/, float /*cooldown*/) {}
    virtual void Sample() {}                  // the first pose
    virtual void Play(float /*duration*/) {}  // of the centre; -1: as it was initialised
    virtual void SkipToOutro() {}
};
