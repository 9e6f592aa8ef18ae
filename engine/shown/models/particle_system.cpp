#include "engine/shown/models/particle_system.h"

#include <algorithm>
#include <numbers>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

namespace engine {

namespace {

constexpr float c_earthGravity = 9.81f;

// Counts the starts of the process: every one looks different, and a second run of the same frames looks the same.
std::uint32_t NextSeed() {
    static std::uint32_t starts = 0;
    static const bool resets = (OnReset([] { starts = 0; }), true);
    (void)resets;
    return ++starts * 0x9E3779B9u;
}

}  // namespace

const EnumTable& EnumTableOf(EmitterShape) {
    static constexpr EnumMember members[] = {
        {"Point", 0},  {"Sphere", 1}, {"Hemisphere", 2},   {"Cone", 3},
        {"Circle", 4}, {"Box", 5},    {"MeshRenderer", 6}, {"SkinnedMeshRenderer", 7}};
    static constexpr EnumTable table{"EmitterShape", members};
    return table;
}

void ParticleRange::Describe(TypeBuilder<ParticleRange>& type) {
    type.Record("ParticleRange");
    ENGINE_FIELDS(from, to);
}

void ParticleRange::LoadShort(const ContentNode& node, Loading& loading) {
    if (node.IsNumber()) {
        FieldKind<float>::Load(node, from, loading);
        to = from;
        return;
    }
    Vec2 both;
    FieldKind<Vec2>::Load(node, both, loading);
    *this = {both.x, both.y};
}

void ParticleBurst::Describe(TypeBuilder<ParticleBurst>& type) {
    type.Record("ParticleBurst");
    ENGINE_FIELDS(time, count);
}

void ParticleShape::Describe(TypeBuilder<ParticleShape>& type) {
    type.Record("ParticleShape");
    ENGINE_FIELDS(kind, radius, angle, position, scale, meshRenderer, skinnedMeshRenderer);
}

void ParticleSystem::Describe(TypeBuilder<ParticleSystem>& type) {
    type.Class<Component>("ParticleSystem");
    ENGINE_FIELDS(duration, loops, playsWhenEnabled, startDelay, startLifetime, startSpeed, startSize, startRotation,
                  startRotationX, liesFlat, startColor, colorOverLifetime, sizeOverLifetime, gravity, drag, speed,
                  maximumParticles, inWorldSpace, material, emissionEnabled, rateOverTime, bursts, shape,
                  autoRandomSeed, randomSeed, ended);
    type.Operation(
        "Play", +[](ParticleSystem& system) { system.Play(); });
    type.Operation(
        "Stop", +[](ParticleSystem& system) { system.Stop(); });
    type.Operation(
        "Clear", +[](ParticleSystem& system) { system.Clear(); });
}

template <class Do>
void ParticleSystem::ForEach(bool withChildren, const Do& act) {
    act(*this);
    if (!withChildren) return;
    for (ParticleSystem* const system : sceneObject().GetComponentsBelow<ParticleSystem>()) {
        if (system != this) act(*system);
    }
}

void ParticleSystem::Play(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) {
        if (!system.IsActiveAndEnabled()) return;
        if (!system.m_emits) system.Start();
        system.m_state = State::Playing;
    });
}

void ParticleSystem::Pause(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) {
        if (system.m_state == State::Playing) system.m_state = State::Paused;
    });
}

void ParticleSystem::Resume() {
    ForEach(true, [](ParticleSystem& system) {
        if (system.m_state == State::Paused) system.m_state = State::Playing;
    });
}

void ParticleSystem::Restart() {
    Stop();
    Clear();
    Play();
}

void ParticleSystem::Stop(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) { system.m_emits = false; });
}

void ParticleSystem::Clear(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) { system.m_particles.clear(); });
}

void ParticleSystem::Simulate(float seconds, bool withChildren) {
    ForEach(withChildren, [&](ParticleSystem& system) {
        if (system.m_state == State::Stopped) system.Start();
        system.m_state = State::Paused;
        system.Advance(seconds);
    });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    if (m_emits || !m_particles.empty()) return true;
    if (!withChildren) return false;
    const std::vector<ParticleSystem*> below = sceneObject().GetComponentsBelow<ParticleSystem>();
    return std::any_of(below.begin(), below.end(), [](const ParticleSystem* system) { return system->IsAlive(false); });
}

Material& ParticleSystem::OwnMaterial() {
    if (!m_ownMaterial) m_ownMaterial = material ? material->Copy() : Material::Make("Transparent");
    return *m_ownMaterial;
}

void ParticleSystem::OnEnabled() {
    if (playsWhenEnabled) Play(false);
}

void ParticleSystem::OnAnimate() {
    if (m_state == State::Playing) Advance(Clock::DeltaTime());
}

void ParticleSystem::OnDisabled() {
    m_particles.clear();
    m_emits = false;
    m_state = State::Stopped;
}

void ParticleSystem::Start() {
    m_emits = true;
    m_delayLeft = startDelay;
    m_time = 0;
    m_due = 0;
    if (autoRandomSeed) randomSeed = NextSeed();
    m_random = randomSeed ? randomSeed : 1;
}

Vec3 ParticleSystem::Down() const {
    if (inWorldSpace || gravity == 0) return {0, -1, 0};
    const Matrix4 toWorld = transform().LocalToWorld();
    return Normalized({-toWorld.m[1][0], -toWorld.m[1][1], -toWorld.m[1][2]});
}

void ParticleSystem::Advance(float seconds) {
    seconds *= speed;
    m_down = Down();
    AgeParticles(seconds);
    const float waited = std::min(seconds, m_delayLeft);
    m_delayLeft -= waited;
    if (m_emits) EmitDuring(seconds - waited);
    if (m_emits || !m_particles.empty()) return;
    m_state = State::Stopped;
    ended.Raise();
}

void ParticleSystem::AgeParticles(float seconds) {
    for (Particle& particle : m_particles) Move(particle, seconds);
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

// A long step passes the end of the duration several times, as short ones would.
void ParticleSystem::EmitDuring(float seconds) {
    const float length = std::max(duration, 0.01f);
    while (seconds > 0) {
        const float step = std::min(seconds, std::max(length - m_time, 0.0f));
        seconds -= step;
        EmitBetween(m_time, m_time + step, seconds);
        m_time += step;
        if (m_time < length) return;
        if (!loops) {
            m_emits = false;
            return;
        }
        m_time = 0;
    }
}

void ParticleSystem::EmitBetween(float from, float to, float ageAtEnd) {
    if (!emissionEnabled) return;
    for (const ParticleBurst& burst : bursts) {
        if (burst.time < from || burst.time >= to) continue;
        for (int i = 0; i < burst.count; ++i) Emit(ageAtEnd + to - burst.time);
    }
    if (rateOverTime <= 0) return;
    m_due += (to - from) * rateOverTime;
    for (; m_due >= 1; --m_due) Emit(ageAtEnd + (m_due - 1) / rateOverTime);
}

void ParticleSystem::Emit(float age) {
    Particle particle;
    particle.lifetime = Draw(startLifetime);
    particle.startSize = Draw(startSize);
    particle.rotation = Draw(startRotation);
    particle.startColor = startColor;
    PlaceOnShape(particle);
    Move(particle, age);
    if (particle.age < particle.lifetime && ParticleCount() < maximumParticles) m_particles.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    particle.age += seconds;
    particle.velocity += m_down * (c_earthGravity * gravity * seconds);
    particle.velocity *= 1 / (1 + drag * seconds);
    particle.position += particle.velocity * seconds;
}

void ParticleSystem::PlaceOnShape(Particle& particle) {
    const float startingSpeed = Draw(startSpeed);
    const Vec3 around = RandomDirection();
    const float out = Random();
    Vec3 direction = around;
    switch (shape.kind) {
        case EmitterShape::Point:
            break;
        case EmitterShape::Sphere:
            particle.position = around * (shape.radius * out);
            break;
        case EmitterShape::Hemisphere:
            direction.z = std::abs(direction.z);
            particle.position = direction * (shape.radius * out);
            break;
        case EmitterShape::Cone: {
            const Vec3 flat = Normalized({around.x, around.y, 0});
            const float opening = std::tan(shape.angle * std::numbers::pi_v<float> / 180);
            particle.position = flat * (shape.radius * out);
            direction = Normalized(flat * (out * opening) + Vec3{0, 0, 1});
            break;
        }
        case EmitterShape::Circle:
            direction = Normalized({around.x, around.y, 0});
            particle.position = direction * (shape.radius * out);
            break;
        case EmitterShape::Box:
            particle.position = {Random() - 0.5f, Random() - 0.5f, Random() - 0.5f};
            direction = {0, 0, 1};
            break;
        case EmitterShape::MeshRenderer:
        case EmitterShape::SkinnedMeshRenderer:
            particle.position = PlaceOnMesh();
            break;
    }
    particle.position = shape.position + Scale(particle.position, shape.scale);
    particle.velocity = direction * startingSpeed;
    if (!inWorldSpace) return;
    const Matrix4 toWorld = transform().LocalToWorld();  // it may mirror, which no rotation tells
    particle.position = toWorld.Point(particle.position);
    particle.velocity = Normalized(toWorld.Direction(particle.velocity)) * Length(particle.velocity);
}

// A vertex of the mesh, seen from this object; the object itself without one.
Vec3 ParticleSystem::PlaceOnMesh() {
    const bool skinned = shape.kind == EmitterShape::SkinnedMeshRenderer;
    const Renderer* const source =
        skinned ? static_cast<const Renderer*>(shape.skinnedMeshRenderer.Get()) : shape.meshRenderer.Get();
    if (!source) return {};
    const MeshFilter* const filter = skinned ? nullptr : source->GetComponent<MeshFilter>();
    const Mesh* const mesh = skinned  ? shape.skinnedMeshRenderer->SharedMesh()
                             : filter ? filter->SharedMesh()
                                      : nullptr;
    if (!mesh || mesh->vertices.empty()) return {};
    const auto vertex = static_cast<std::size_t>(Random() * static_cast<float>(mesh->vertices.size()));
    return transform().InverseTransformPoint(source->transform().TransformPoint(mesh->vertices[vertex]));
}

float ParticleSystem::Random() {
    m_random ^= m_random << 13;
    m_random ^= m_random >> 17;
    m_random ^= m_random << 5;
    return static_cast<float>(m_random >> 8) / static_cast<float>(1 << 24);
}

Vec3 ParticleSystem::RandomDirection() {
    const float height = Random() * 2 - 1, turn = Random() * 2 * std::numbers::pi_v<float>;
    const float flat = std::sqrt(1 - height * height);
    return {flat * std::cos(turn), flat * std::sin(turn), height};
}

}  // namespace engine
