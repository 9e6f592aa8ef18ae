/*
 * Connects events of timelines and clips with effects on a model. Two of the components hear a
 * unit's timeline triggers through ListenToTriggers and compare the event's word with their own.
 * The other two offer operations that are called by name: VFXAnimEventHandler restarts particles
 * by index or shakes the camera, and VFXAnimArray looks up such handlers by an id and has each
 * restart all it holds.
 */
#include "game/battleview/views/models/listeners.h"

#include "game/sim/host/battle_presentation.h"

namespace {

// Timelines run inside simulated frames.
template <class Listener, class Hear>
void ListenToTriggers(UnitBase* unit, Listener& listener, Hear hear) {
    if (!unit) return;
    // Nothing here takes the callback off the unit again, so it can outlive the listener. That is
    // why it holds a Ref and tests it at each event.
    unit->TimelineTriggerEvents_AddListener(
        [self = engine::Ref(listener), hear](const AnimationEventTimeLineData& event) {
            // An event that comes while nobody watches is dropped here, not kept for later.
            if (self && IsBattleWatched()) Present([&] { hear(*self, event); });
        });
}

}  // namespace

void AnimVFXTriggerListener::Describe(engine::TypeBuilder<AnimVFXTriggerListener>& type) {
    type.Class<engine::Component>("AnimVFXTriggerListener");
    ENGINE_FIELDS(m_unit, m_particles, m_triggerID_On, m_triggerID_Off, m_useEmission);
}

void AnimVFXTriggerListener::OnStarted() {
    ListenToTriggers(m_unit.Get(), *this, [](auto& self, const auto& event) { self.OnTrigger(event.EventParamS); });
}

void AnimVFXTriggerListener::OnTrigger(const std::string& word) const {
    if (!m_particles) return;
    // The word for on is tested first, so if both ids are the same, the particles are only ever
    // switched on.
    if (word == m_triggerID_On) return m_useEmission ? m_particles->ToggleEmission(true) : m_particles->Play();
    if (word != m_triggerID_Off) return;
    if (m_useEmission) return m_particles->ToggleEmission(false);
    if (m_particles->IsPlaying()) m_particles->Hide();
}

void LockstepTimelineMeshSwapper::Describe(engine::TypeBuilder<LockstepTimelineMeshSwapper>& type) {
    type.Class<engine::Component>("LockstepTimelineMeshSwapper");
    ENGINE_FIELDS(m_objToDisable, m_objToEnable, m_triggerIdToRespondTo);
}

void LockstepTimelineMeshSwapper::OnCreated() {
    // Subscribes at creation, not in OnEnabled, which can run many times and would add a listener
    // each time. The search includes inactive objects, so a unit that isn't active yet is found
    // too.
    ListenToTriggers(sceneObject().GetComponentAbove<UnitBase>(engine::Inactive::Include), *this,
                     [](auto& self, const auto& event) { self.TriggerMeshSwap(event); });
}

void LockstepTimelineMeshSwapper::OnEnabled() {
    // Undoes the swap of the life before. Without a swap both objects are left as the scene has
    // them, and clearing the flag here readies it for the next one.
    if (!std::exchange(m_isSwapped, false)) return;
    if (m_objToDisable) m_objToDisable->SetActive(true);
    if (m_objToEnable) m_objToEnable->SetActive(false);
}

void LockstepTimelineMeshSwapper::TriggerMeshSwap(const AnimationEventTimeLineData& eventData) {
    if (eventData.EventParamS != m_triggerIdToRespondTo) return;
    m_isSwapped = true;
    if (m_objToDisable) m_objToDisable->SetActive(false);
    if (m_objToEnable) m_objToEnable->SetActive(true);
}

void VFXAnimEventHandler::Describe(engine::TypeBuilder<VFXAnimEventHandler>& type) {
    type.Class<engine::Component>("VFXAnimEventHandler");
    ENGINE_FIELDS(m_particleSystems);
    type.Operation("VFXTriggerParticles", &VFXAnimEventHandler::VFXTriggerParticles);
    type.Operation("VFXTriggerCameraShakeBig", &VFXAnimEventHandler::VFXTriggerCameraShakeBig);
    type.Operation("VFXTriggerCameraShakeMedium", &VFXAnimEventHandler::VFXTriggerCameraShakeMedium);
    type.Operation("VFXTriggerCameraShakeSmall", &VFXAnimEventHandler::VFXTriggerCameraShakeSmall);
}

void VFXAnimEventHandler::VFXTriggerParticles(int idx) {
    // With three systems, 0 to 2 restart one, while -1 or 3 restart them all. The signed size
    // keeps a negative index from turning into a huge one in the comparison.
    const bool all = idx < 0 || idx >= std::ssize(m_particleSystems);
    for (int i = 0; i < std::ssize(m_particleSystems); ++i) {
        // An empty slot is skipped but still takes up its index.
        if (m_particleSystems[i] && (all || i == idx)) m_particleSystems[i]->Restart();
    }
}

void VFXAnimEventHandler::VFXTriggerCameraShakeBig() {
    BattleShots::Get().ShakeCamera(CameraShake::Big);
}

void VFXAnimEventHandler::VFXTriggerCameraShakeMedium() {
    BattleShots::Get().ShakeCamera(CameraShake::Medium);
}

void VFXAnimEventHandler::VFXTriggerCameraShakeSmall() {
    BattleShots::Get().ShakeCamera(CameraShake::Small);
}

namespace QM {

void VFXAnimArray::VFXArray::Describe(engine::TypeBuilder<VFXArray>& type) {
    type.Record("VFXArray");
    ENGINE_FIELDS(EntryID, AnimsToPlay);
}

void VFXAnimArray::Describe(engine::TypeBuilder<VFXAnimArray>& type) {
    type.Class<engine::Component>("QM.VFXAnimArray");
    ENGINE_FIELDS(Array);
    type.Operation("PlayAnimVFX", &VFXAnimArray::PlayAnimVFX);
}

void VFXAnimArray::PlayAnimVFX(const std::string& entryID) {
    for (const VFXArray& entry : Array) {
        // The loop goes on after a match, so entries that share an id all play; an unknown id does
        // nothing. The -1 asks the handler for all its particles.
        if (entry.EntryID == entryID && entry.AnimsToPlay) entry.AnimsToPlay->VFXTriggerParticles(-1);
    }
}

}  // namespace QM
