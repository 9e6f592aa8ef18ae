#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/motion/curve.h"
#include "engine/types/event.h"
#include "engine/types/gradient.h"

namespace engine {

// A number drawn anew for each particle, evenly between both.
struct ParticleRange {
    float from = 0;
    float to = 0;
    static void Describe(TypeBuilder<ParticleRange>& type);
    void LoadShort(const ContentNode& node, Loading& loading);  // a number, or [from, to]
};

struct ParticleBurst {
    float time = 0;  // seconds after the start of each pass
    int count = 30;
    static void Describe(TypeBuilder<ParticleBurst>& type);
};

// Where particles begin: around the object, or on a mesh of another one.
enum class EmitterShape { Point, Sphere, Hemisphere, Cone, Circle, Box, MeshRenderer, SkinnedMeshRenderer };
const EnumTable& EnumTableOf(EmitterShape);

struct ParticleShape {
    EmitterShape kind = EmitterShape::Cone;
    float radius = 1;
    float angle = 25;  // degrees to which a cone opens on each side
    Vec3 position;
    Vec3 scale{1, 1, 1};
    Ref<MeshRenderer> meshRenderer;
    Ref<SkinnedMeshRenderer> skinnedMeshRenderer;
    static void Describe(TypeBuilder<ParticleShape>& type);
};

struct Particle {
    Vec3 position;  // in the world, or from the object
    Vec3 velocity;
    float age = 0;
    float lifetime = 0;
    float startSize = 1;
    float rotation = 0;  // degrees
    Color startColor;
};

// Emits particles while it plays, ages them, and ends when the last one is gone. Its random numbers are its own: what
// an effect looks like never touches the match.
class ParticleSystem : public Component {
public:
    static void Describe(TypeBuilder<ParticleSystem>& type);

    // On the systems of the active objects below, too. Play goes on after a pause, and begins again after the end.
    void Play(bool withChildren = true);
    void Pause(bool withChildren = true);
    void Resume();                         // only those that are paused
    void Restart();                        // from the start, without the live ones
    void Stop(bool withChildren = true);   // no new particles; live ones live on
    void Clear(bool withChildren = true);  // the live ones go
    // By hand: from here on the clock no longer advances it, until the next Play.
    void Simulate(float seconds, bool withChildren = true);

    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsEmitting() const { return m_emits; }    // before the end of its duration
    bool IsAlive(bool withChildren = true) const;  // emits, or has live particles
    int ParticleCount() const { return static_cast<int>(m_particles.size()); }
    std::vector<Particle>& Particles() { return m_particles; }  // oldest first; may be changed
    float Time() const { return m_time; }                       // within its duration, after the delay
    void SetTime(float time) { m_time = time; }

    Material& OwnMaterial();  // a copy that nobody else sees, made on first request; it is drawn with that from then on
    const Material* DrawnMaterial() const { return m_ownMaterial ? m_ownMaterial.get() : material.Get(); }

    void OnEnabled() override;
    void OnAnimate() override;
    void OnDisabled() override;

    float duration = 5;
    bool loops = true;
    bool playsWhenEnabled = true;
    float startDelay = 0;
    ParticleRange startLifetime{5, 5};
    ParticleRange startSpeed{5, 5};
    ParticleRange startSize{1, 1};
    ParticleRange startRotation;
    float startRotationX = 0;  // degrees by which their pictures lean back
    bool liesFlat = false;     // on the ground, in place of facing the camera
    Color startColor;
    Gradient colorOverLifetime;
    Curve sizeOverLifetime = Curve::Constant(1);
    float gravity = 0;  // as a part of the earth's
    float drag = 0;     // how fast they lose their speed, a second
    float speed = 1;    // of everything
    int maximumParticles = 1000;
    bool inWorldSpace = false;
    Ref<Material> material;  // none: soft dots

    bool emissionEnabled = true;
    float rateOverTime = 10;  // particles a second
    std::vector<ParticleBurst> bursts;
    ParticleShape shape;

    bool autoRandomSeed = true;  // another one for each start
    std::uint32_t randomSeed = 0;

    Event<> ended;  // emission is over and the last particle gone

private:
    enum class State { Stopped, Playing, Paused };

    template <class Do>
    void ForEach(bool withChildren, const Do& act);
    void Start();
    void Advance(float seconds);
    void AgeParticles(float seconds);
    void EmitDuring(float seconds);
    void EmitBetween(float from, float to, float ageAtEnd);
    void Emit(float age);
    void PlaceOnShape(Particle& particle);
    Vec3 PlaceOnMesh();
    void Move(Particle& particle, float seconds) const;
    Vec3 Down() const;
    float Random();  // 0 to 1
    float Draw(const ParticleRange& range) { return range.from + (range.to - range.from) * Random(); }
    Vec3 RandomDirection();

    std::vector<Particle> m_particles;
    std::unique_ptr<Material> m_ownMaterial;
    State m_state = State::Stopped;
    bool m_emits = false;
    float m_delayLeft = 0;
    float m_time = 0;
    float m_due = 0;  // part of the next particle that the rate has brought
    std::uint32_t m_random = 1;
    Vec3 m_down;  // the world's, as the particles' places are counted
};

}  // namespace engine
