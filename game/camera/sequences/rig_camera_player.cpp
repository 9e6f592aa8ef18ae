/*
 * Picks a camera timeline for a sequence type and a side of the arena, then plays it on its own
 * object, which is active only while needed. Choose has to come first in Play: it sets m_camData
 * and m_mirrored, which the binding, the mirroring and the entrance all read. RigCamera holds the
 * timeline player that Play returns and watches it for the end.
 */
#include "game/camera/sequences/rig_camera_player.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/ar/session/ar_view.h"
#include "game/camera/battle/camera_manager.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/units/kinds/general_unit.h"

namespace {

RigCameraSet::SequenceTarget SideOfGeneral(const GeneralUnit* general) {
    if (!general || !general->Player()) return RigCameraSet::SequenceTarget::Player;
    const Arena* const arena = GameManager::Instance()->GetArena();
    // Two swaps cancel out: player 1 is across in a normal arena but on the near side in a flipped
    // one, and player 0 the other way round.
    const bool isAcross = (general->Player()->PlayerIdx() != 0) != (arena && arena->IsFlipped());
    return isAcross ? RigCameraSet::SequenceTarget::Opponent : RigCameraSet::SequenceTarget::Player;
}

}  // namespace

void RigCameraPlayer::Describe(engine::TypeBuilder<RigCameraPlayer>& type) {
    type.Class<engine::Component>("RigCameraPlayer");
    ENGINE_FIELDS(m_cameraSet);
}

RigCameraPlayer* RigCameraPlayer::AttachedTo(const engine::Component& general) {
    // Inactive ones are included because a player's object is switched off while it has nothing to
    // show.
    return general.sceneObject().GetComponentBelow<RigCameraPlayer>(engine::Inactive::Include);
}

void RigCameraPlayer::OnCreated() {
    if (!m_playing) sceneObject().SetActive(false);
}

void RigCameraPlayer::OnUpdate() {
    // Zero or less means that no switch-off is pending.
    if (m_deactivateDelay <= 0) return;
    m_deactivateDelay -= engine::Clock::DeltaTime();
    if (m_deactivateDelay <= 0) sceneObject().SetActive(false);
}

engine::TimelinePlayer* RigCameraPlayer::Play(RigCameraSet::SequenceType sequenceType, bool disableCamera) {
    auto* const director = GetComponent<engine::TimelinePlayer>();
    GeneralUnit* const general = sceneObject().GetComponentAbove<GeneralUnit>(engine::Inactive::Include);
    // A switch-off still pending from an earlier sequence would cut this one short.
    m_deactivateDelay = 0;
    Choose(sequenceType, SideOfGeneral(general));
    // RigCamera takes the null as finished. This also covers a set with no entry for the type and
    // side, as Choose then leaves the timeline empty.
    if (!director || !m_camData.m_timeline) {
        sceneObject().SetActive(false);
        return nullptr;
    }

    for (engine::TimelineTrack* track : m_camData.m_timeline->OutputTracks()) {
        if (track->Name().find("EditorOnly") != std::string::npos) track->SetMuted(true);
    }
    // The old timeline is stopped before its asset is replaced, and the brain is bound to the new
    // one before it plays.
    director->Stop();
    director->SetAsset(m_camData.m_timeline);
    if (!disableCamera) BindBrain(*director);
    if (general) MirrorForSide();
    // Set before the activation: should OnCreated run only then, it would otherwise switch the
    // object off again.
    m_playing = true;
    sceneObject().SetActive(true);
    director->Play();
    // Applies the first pose now instead of at the next update.
    director->Evaluate();
    if (general && sequenceType == RigCameraSet::SequenceType::GeneralIntro) BeginEntrance(*general);
    return director;
}

void RigCameraPlayer::Choose(RigCameraSet::SequenceType sequenceType, RigCameraSet::SequenceTarget side) {
    // Cleared first, so that a failed search leaves no timeline from the last sequence.
    m_camData = {};
    m_mirrored = false;
    if (!m_cameraSet) return;
    // A copy, since unfit entries are erased from it.
    std::vector<RigCameraSet::CameraData> candidates = m_cameraSet->Cameras();
    std::erase_if(candidates, [&](const RigCameraSet::CameraData& entry) {
        // Entries for the other side join on equal terms if they may be mirrored. With two for
        // this side and one such entry, each has a chance of one in three.
        const bool fitsSide = entry.m_sequenceTarget == side || entry.m_allowMirroredReuse;
        return entry.m_sequenceType != sequenceType || !entry.m_timeline || !fitsSide;
    });
    if (candidates.empty()) return;
    // Drawn from the non-synced generator, so that picking a shot leaves the synced one untouched.
    // The upper bound is the size, so Range has to leave it out.
    const int pick = LockstepManager::Instance()->NonSyncedRNG().Range(0, static_cast<int>(candidates.size()));
    m_camData = candidates[static_cast<std::size_t>(pick)];
    m_mirrored = m_camData.m_sequenceTarget != side;
}

void RigCameraPlayer::BindBrain(engine::TimelinePlayer& director) const {
    const engine::Ref<CameraManager> manager = CameraManager::Instance();
    engine::CameraBrain* const brain = manager ? manager->GetRigBrain() : nullptr;
    if (!brain) return;
    engine::TimelineTrack* shots = nullptr;
    for (const engine::TimelineOutput& output : m_camData.m_timeline->Outputs()) {
        // If several outputs drive a camera brain, the last one is bound.
        if (output.targetType == &engine::TypeInfo::Of<engine::CameraBrain>()) shots = output.source;
    }
    if (shots) director.SetBinding(*shots, brain);
    // Set even without a shots track, and to false as well, or the mirroring of an earlier
    // sequence would stay on.
    brain->mirrorWorld = m_mirrored;
}

void RigCameraPlayer::BeginEntrance(GeneralUnit& general) const {
    // The variant is assigned before the trigger, so that the spawn animation starts with the one
    // that fits the chosen shot. In AR it is not triggered from here.
    general.AssignSpecificAnimationVariant("Spawn", m_camData.m_animVariantIdx, UnitBase::Slot::Spawn);
    if (!ARView::IsOn()) general.TriggerSpawnAnim();
}

// In a mirrored arena the general is mirrored already: that is undone first.
void RigCameraPlayer::MirrorForSide() {
    // Negative when just one of the two mirrorings applies; when both do, they cancel out.
    const float sign = (GameManager::Instance()->MirrorScale().z < 0) != m_mirrored ? -1 : 1;
    // Takes the size of x without its sign, so repeated calls give the same result: 2 and -2 both
    // become -2 for a negative sign.
    const auto onSide = [sign](engine::Vec3 v) { return engine::Vec3{std::abs(v.x) * sign, v.y, v.z}; };
    transform().SetLocalScale(onSide(transform().LocalScale()));
    transform().SetLocalPosition(onSide(transform().LocalPosition()));
}

void RigPlayerMappings::ArenaRigCameraPlayerMapping::Describe(engine::TypeBuilder<ArenaRigCameraPlayerMapping>& type) {
    type.Record("ArenaRigCameraPlayerMapping");
    ENGINE_FIELDS(envId, playerTemplate);
}

void RigPlayerMappings::Describe(engine::TypeBuilder<RigPlayerMappings>& type) {
    type.Class<engine::Asset>("RigPlayerMappings");
    ENGINE_FIELDS(m_arenaRigPlayers);
}

const RigCameraPlayer* RigPlayerMappings::GetCameraPlayerTemplateForArenaEnvironment(
    const std::string& arenaEnvId) const {
    // The first mapping with this id counts. An unknown id gives null.
    const auto mapping = std::ranges::find(m_arenaRigPlayers, arenaEnvId, &ArenaRigCameraPlayerMapping::envId);
    return mapping == m_arenaRigPlayers.end() ? nullptr : mapping->playerTemplate.Get();
}
