/*
 * Shows the effects and the currency objects that go with an opening, led by the messages of the
 * sequence. The start shows the explosion and loop effects, a step with a reward plays one of two
 * reveal effects and switches to the stage of its currency, and the explosion message puts the end
 * effect in the place of the others. Finish waits, hides that effect and announces the end.
 * m_currentStage remembers the stage shown last, so that a skipped hiding can still reach it.
 */
#include "game/meta/chests/ui/opening/stage/comet_open_3d.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_secondsUntilFinished = 2;
constexpr std::size_t c_stagesHiddenAtFirst = 6;  // the last is as the scene has it

}  // namespace

void CometOpen3D::Describe(engine::TypeBuilder<CometOpen3D>& type) {
    type.Class<engine::Component>("CometOpen3D");
    ENGINE_FIELDS(m_highImportanceRevealVfx, m_lowImportanceRevealVfx, m_cometExplodeVfx, m_cometLoopVfx, m_cometEndVfx,
                  m_softCurrencyObject, m_hardCurrencyObject, m_shopShardOneObject, m_shopShardTwoObject,
                  m_shopShardThreeObject, m_shopShardFourObject, m_shopShardFiveObject);
    type.Operation("Finish", &CometOpen3D::StartFinish);
}

void CometOpen3D::OnCreated() {
    for (const engine::Ref<SpawnedPoolableVFX>& effect :
         {m_highImportanceRevealVfx, m_lowImportanceRevealVfx, m_cometExplodeVfx, m_cometLoopVfx, m_cometEndVfx}) {
        if (effect) effect->Init();
        ShowPart(effect, false);
    }
    const auto stages = Stages();
    // Indices 0 to 5, which leaves out m_shopShardFiveObject at 6.
    for (std::size_t i = 0; i < c_stagesHiddenAtFirst; ++i) ShowPart(stages[i], false);

    m_listening.To(Messages::OnGachaSequenceStarted, this, &CometOpen3D::OnGachaSequenceStarted);
    m_listening.To(Messages::OnGachaSequenceStep, this, &CometOpen3D::OnGachaSequenceStep);
    m_listening.To(Messages::OnGachaSequenceCometExplode, this, &CometOpen3D::OnGachaSequenceCometExplode);
    m_listening.To(Messages::OnGachaSequenceIntroSkipped, this, &CometOpen3D::OnGachaSequenceIntroSkipped);
    m_listening.To(Messages::OnGachaSequenceHideSkipped, this, &CometOpen3D::OnGachaSequenceHideSkipped);
}

// In the order of GachaTapSequenceStage::IndexOf: softCurrency gives 0 and so
// m_softCurrencyObject. The two lists must change together.
std::array<engine::Ref<GachaTapSequenceStage>, 7> CometOpen3D::Stages() const {
    return {m_softCurrencyObject,   m_hardCurrencyObject,  m_shopShardOneObject, m_shopShardTwoObject,
            m_shopShardThreeObject, m_shopShardFourObject, m_shopShardFiveObject};
}

GachaTapSequenceStage* CometOpen3D::StageOf(std::optional<CurrencyType> currencyType) const {
    const std::optional<std::size_t> index = GachaTapSequenceStage::IndexOf(currencyType);
    return index ? Stages()[*index].Get() : nullptr;
}

void CometOpen3D::OnGachaSequenceStarted(const Gacha3DOpeningSetup* /*setup*/) {
    ShowPart(m_cometExplodeVfx, true);
    ShowPart(m_cometLoopVfx, true);
}

void CometOpen3D::OnGachaSequenceStep(GachaRewardStepType rewardType, std::optional<CurrencyType> currencyType) {
    using enum GachaRewardStepType;
    if (rewardType != None) PlayReveal(rewardType == Unit || rewardType == NewUnit);
    // Cards and None leave this null, and then the loop sends every stage away.
    const GachaTapSequenceStage* const shown = rewardType == Currency ? StageOf(currencyType) : nullptr;
    for (const engine::Ref<GachaTapSequenceStage>& stage : Stages()) {
        // SetStageActive answers what it was asked for, so m_currentStage changes only for the
        // stage that comes; those that go leave it as it is. With a delay of 0 they are inactive
        // at once.
        if (stage && stage->SetStageActive(stage.Get() == shown, 0)) m_currentStage = stage;
    }
}

void CometOpen3D::PlayReveal(bool isHighlyImportant) {
    // Both are set, since the last reward may have left the other one showing.
    ShowPart(m_highImportanceRevealVfx, isHighlyImportant);
    ShowPart(m_lowImportanceRevealVfx, !isHighlyImportant);
    const auto& effect = isHighlyImportant ? m_highImportanceRevealVfx : m_lowImportanceRevealVfx;
    if (effect) effect->Play(&transform());
}

void CometOpen3D::OnGachaSequenceCometExplode() {
    ShowPart(m_cometEndVfx, true);
    for (const engine::Ref<SpawnedPoolableVFX>& effect :
         {m_cometLoopVfx, m_cometExplodeVfx, m_lowImportanceRevealVfx, m_highImportanceRevealVfx}) {
        ShowPart(effect, false);
    }
    for (const engine::Ref<GachaTapSequenceStage>& stage : {m_softCurrencyObject, m_hardCurrencyObject}) {
        if (stage) stage->SetStageActive(false, 0);
    }
}

void CometOpen3D::OnGachaSequenceIntroSkipped() {
    ShowPart(m_cometLoopVfx, false);
}

void CometOpen3D::OnGachaSequenceHideSkipped() {
    if (m_currentStage) m_currentStage->StopAnimation();
    StopAllRoutines();
    // Backwards and at once: the tweeners are told to be immediate and a timeline is set to 0,
    // with no Reverse to wait for.
    if (m_currentStage) m_currentStage->PlayAnimation(false, true, 0);
}

engine::Routine CometOpen3D::Finish() {
    // The frame in which it starts counts too: with frames of 0.5 seconds the sum goes 0.5, 1,
    // 1.5, 2, and so it ends after three waits.
    for (float passed = engine::Clock::DeltaTime(); passed < c_secondsUntilFinished;
         passed += engine::Clock::DeltaTime()) {
        co_await engine::NextFrame{};
    }
    ShowPart(m_cometEndVfx, false);
    // Comes last, so that whoever hears it finds the end effect hidden already.
    Messaging::Dispatch(Messages::OnCometAnimationFinished);
}
