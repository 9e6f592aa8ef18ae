#pragma once

#include <vector>

#include "engine/objects/component.h"

class AudioObject;

// On the template of a sound object: hears when another one of its kind is asked for.
class IPoolableDependant {
public:
    virtual void OnPoolableUnavailable(int unavailableCount) = 0;  // how many of the kind are in use

protected:
    ~IPoolableDependant() = default;
};

// The sound objects of all kinds. A kind is a template; none is the plain kind.
class AudioObjectPool {
public:
    static AudioObject* Take(AudioObject* kind);  // none when the pool is full and frees none
    static void Return(AudioObject& object);

    // Copies, so that sounds may be stopped while walking them.
    static std::vector<engine::Ref<AudioObject>> InUse();
    static std::vector<engine::Ref<AudioObject>> InUse(const AudioObject* kind);

private:
    static void StepAll();
};

// Makes room in a pool that runs full, by ending its oldest sound.
class AudioObjectPoolRestrict : public engine::Component, public IPoolableDependant {
public:
    static void Describe(engine::TypeBuilder<AudioObjectPoolRestrict>& type);
    void OnPoolableUnavailable(int unavailableCount) override;

private:
    int m_almostFullBuffer = 1;
    float m_fadeOutOnPoolAlmostFull = 0.2f;
    float m_fadeOutOnPoolFull = 0;
};
