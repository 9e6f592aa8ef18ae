/*
 * Declares a scene component whose handlers follow a chest's tap sequence: its start, its steps,
 * the explosion of the comet and two kinds of skip. It holds references to pooled effects and to
 * one stage for each currency it can show, plus the current stage, and a routine that closes the
 * animation.
 */
#pragma once

#include <array>
#include <optional>

#include "game/battleview/effects/pooled_vfx.h"
#include "game/core/messages/listening.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence_stage.h"

// Answers the reveal with effects, and shows the currencies that burst out.
class CometOpen3D : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometOpen3D>& type);

    // For an opening's animation that ends the whole: two seconds later it tells "OnCometAnimationFinished".
    void StartFinish() { StartRoutine(Finish()); }

    void OnCreated() override;

private:
    engine::Routine Finish();

    void OnGachaSequenceStarted(const Gacha3DOpeningSetup* setup);
    // The currency is optional, and StageOf, which takes the same optional, may return null.
    void OnGachaSequenceStep(GachaRewardStepType rewardType, std::optional<CurrencyType> currencyType);
    void OnGachaSequenceCometExplode();
    void OnGachaSequenceIntroSkipped();
    void OnGachaSequenceHideSkipped();

    void PlayReveal(bool isHighlyImportant);
    GachaTapSequenceStage* StageOf(std::optional<CurrencyType> currencyType) const;  // or none
    // The length has to match the stage fields below: soft, hard and five shop shards make seven.
    std::array<engine::Ref<GachaTapSequenceStage>, 7> Stages() const;

    engine::Ref<SpawnedPoolableVFX> m_highImportanceRevealVfx, m_lowImportanceRevealVfx, m_cometExplodeVfx,
        m_cometLoopVfx, m_cometEndVfx;
    engine::Ref<GachaTapSequenceStage> m_softCurrencyObject, m_hardCurrencyObject, m_shopShardOneObject,
        m_shopShardTwoObject, m_shopShardThreeObject, m_shopShardFourObject, m_shopShardFiveObject;
    engine::Ref<GachaTapSequenceStage> m_currentStage;
    QM::Listening m_listening;
};
