/*
 * Shows four strikes: an axe carried along a moving strip, a head that flies to the target and
 * bursts, a stomp sized to a circle, and an impact with a mirrored model. Three are phase views,
 * which start single events in OnPhase; the axe and the head are then moved in ShowSpell, later in
 * the same frame. The foot is a pooled component instead: it polls the spell in its own update,
 * plays once and switches itself off until it is next taken from the pool.
 */
#include "game/battleview/views/spells/strikes.h"

#include "engine/shown/models/renderer.h"
#include "game/abilities/zones/box_travelling_rectangle.h"
#include "game/abilities/zones/circle.h"
#include "game/audio/playback/audio_controller.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/spawning/gameplay_space.h"

// --- The pendulum

void StarhollowPendulum_View::Describe(engine::TypeBuilder<StarhollowPendulum_View>& type) {
    type.Class<SpellPhaseView>("StarhollowPendulum_View");
    ENGINE_FIELDS(m_movementDistance, m_offset, m_axeRootTransform, m_swingAnimation);
}

void StarhollowPendulum_View::Rewind() {
    m_axeRootTransform->sceneObject().SetActive(false);
}

void StarhollowPendulum_View::OnPhase(Phase phase) {
    if (phase != Phase::TransitionIn) return;
    m_axeRootTransform->sceneObject().SetActive(true);
    const float seconds = (Spell().TransitionInDuration() + Spell().TransitionOutDuration()).FloatValue();
    engine::ClipPlayer::ClipState* const swing = m_swingAnimation->FindState("summonStarhollowPendulum_axe_swinging");
    // The clip is stretched to last as long as both transitions together: a clip of 2 seconds over
    // 4 seconds plays at speed 0.5. Without a clip state or a duration the speed stays as it was.
    if (swing && seconds > 0) swing->speed = swing->clip->Length() / seconds;
    m_swingAnimation->Play();
}

void StarhollowPendulum_View::ShowSpell() {
    if (Spell().GetSpellState() != Phase::TransitionIn) return;
    const auto& zone = Zone<TargetZone_Box_TravellingRectangle>();
    // The progress goes through the zone's own curve, so the axe keeps pace with the strip that
    // strikes.
    const float progress = zone.TravellingRectCurve().EvaluateFixed(zone.GetTransitionPercent()).FloatValue();
    // Over a distance of 10, a progress of 0.25 puts the axe at 2.5, or at 7.5 when the strip
    // travels backwards. The offset marks the same end in both cases.
    const float way = (zone.TravelsBackwards() ? 1 - progress : progress) * m_movementDistance;
    Place(*m_axeRootTransform, m_entity->Position.Current().ToVector3() + m_offset + engine::Vec3{0, 0, way});
}

// --- The skull

void BlazingSkull_View::Describe(engine::TypeBuilder<BlazingSkull_View>& type) {
    type.Class<SpellPhaseView>("BlazingSkull_View");
    ENGINE_FIELDS(m_impactVFX, m_impactSFX, m_headTransform, m_blazingSkullRenderer, m_startingOffset,
                  m_fliesDuringIntro);
}

void BlazingSkull_View::Rewind() {
    m_blazingSkullRenderer->SetEnabled(true);
    // This holds only until the first update, when Begin places the head from the target and the
    // caster's facing.
    m_headTransform->SetLocalPosition({0, m_startingOffset.y, -m_startingOffset.x});
}

// The burst belongs to the phase right after the flight. Skipped phases are reported too, so the
// head bursts even if a long frame passes over the whole flight; PlaceHead(1) then brings it to
// the target first.
void BlazingSkull_View::OnPhase(Phase phase) {
    if (phase != (m_fliesDuringIntro ? Phase::TransitionIn : Phase::Active)) return;
    PlaceHead(1);
    AudioController::Play(m_impactSFX, GameplaySpaceToWorldSpace(m_targetPos.ToVector3()));
    PlayEffect(m_impactVFX, m_targetPos.ToVector3(), engine::Quat::LookRotation(Facing()));
    BattleShots::Get().ShakeCamera(CameraShake::Medium);
    m_blazingSkullRenderer->SetEnabled(false);
}

void BlazingSkull_View::ShowSpell() {
    if (Spell().GetSpellState() != FlightPhase()) return;
    const float intro = std::clamp(Spell().GetIntroPercentage(false).FloatValue(), 0.0f, 1.0f);
    // Squaring makes the head start slowly: halfway through the intro it has covered a quarter of
    // its way.
    PlaceHead(m_fliesDuringIntro ? intro * intro : Transition());  // it has time to gather speed
}

void BlazingSkull_View::PlaceHead(float progress) const {
    // The way leads forwards and down. With an offset of 6 and 10, the head starts 6 behind and 10
    // above the target, and at half progress is 3 behind and 5 above, looking along that line
    // throughout.
    const engine::Vec3 way = Facing() * m_startingOffset.x - engine::Vec3{0, m_startingOffset.y, 0};
    Place(*m_headTransform, m_targetPos.ToVector3() - way * (1 - progress));
    Turn(*m_headTransform, engine::Quat::LookRotation(way));
}

// --- The foot

void FootOfThudd_View::Describe(engine::TypeBuilder<FootOfThudd_View>& type) {
    type.Class<QM::Poolable>("FootOfThudd_View");
    ENGINE_FIELDS(m_scaleTransform, m_unscaledRadius, m_vfxRoot, m_vfxAnimator);
}

void FootOfThudd_View::OnAllocFromPool() {
    // OnUpdate disables the component after each cast, so it has to be enabled again here.
    SetEnabled(IsBattleWatched());
    Present([this] { m_vfxRoot->sceneObject().SetActive(false); });
}

void FootOfThudd_View::OnUpdate() {
    const auto* const spell = GetComponent<SpellWithTransitions>();
    const auto* const zone = GetComponent<TargetZone_Circle>();
    // The component can update before the spell has started, so it keeps polling until the state
    // leaves None.
    if (!spell || !zone || spell->GetSpellState() == SpellWithTransitions::SpellState::None) return;
    SetEnabled(false);  // until the next cast
    // A circle of radius 4 on a model made for 10 gives a scale of 0.4, in height as well. An
    // unscaled radius of 0 leaves the size at 1.
    const float size = m_unscaledRadius > 0 ? zone->Radius().FloatValue() / m_unscaledRadius : 1;
    m_scaleTransform->SetLocalScale({size, size, size});
    m_vfxRoot->sceneObject().SetActive(true);
    m_vfxAnimator->Play();
}

// --- The mushroom

void GruddsMightyMushroom_View::Describe(engine::TypeBuilder<GruddsMightyMushroom_View>& type) {
    type.Class<SpellPhaseView>("GruddsMightyMushroom_View");
    ENGINE_FIELDS(m_impactVFX, m_audioID, m_mirrorTransform);
}

void GruddsMightyMushroom_View::Begin() {
    if (!m_mirrorTransform) return;
    const GameManager& match = *GameManager::Instance();
    const bool isLocal = m_player == match.GetLocalPlayer();
    engine::Vec3 scale = m_mirrorTransform->LocalScale();
    // The sign is -1 when the local player casts in a mirrored arena or the other player in an
    // unmirrored one, and 1 otherwise. It is assigned rather than multiplied, so repeated casts do
    // not flip it back and forth.
    scale.x = isLocal == (match.MirrorScale().z < 0) ? -1 : 1;
    m_mirrorTransform->SetLocalScale(scale);
}

void GruddsMightyMushroom_View::OnPhase(Phase phase) {
    const engine::Vec3 target = m_targetPos.ToVector3();
    if (phase == Phase::TransitionIn) AudioController::Play(m_audioID, GameplaySpaceToWorldSpace(target));
    if (phase != Phase::Active) return;
    PlayEffect(m_impactVFX, target);
    BattleShots::Get().ShakeCamera(CameraShake::Medium);
}
