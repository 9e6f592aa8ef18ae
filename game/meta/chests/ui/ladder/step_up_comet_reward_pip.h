/*
 * Declares the component that shows one ladder reward as a currency image or a unit card, with its
 * amount, comet count and claim state. The ladder sets it up once when it is made; LadderClaims
 * then drives UpdateState and SpewReward, and polls IsAnimating before it gives the reward.
 */
#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/frontend/cards/card_view.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/currency/animation_source.h"
#include "game/widgets/currency/cost.h"

// A reward on the ladder, with the number of chests after which it comes.
class StepUpCometRewardPip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StepUpCometRewardPip>& type);
    // A text key, which ShowNumbers looks up and puts after the count.
    static constexpr const char* c_cometsString = "STR_COMETS";

    void SetupCurrency(const std::string& currencyCode, int amountToGive, int cometsRequired, bool claimed,
                       bool nextToClaim);
    void SetupUnit(const std::string& unitId, int amount, int cometsRequired, bool claimed, bool nextToClaim);
    void UpdateState(bool claimed, bool nextToClaim);
    bool IsClaimed() const { return m_isClaimed; }
    // False without a tweener, so whoever waits for the end goes on at once.
    bool IsAnimating() const { return m_progressTweener && m_progressTweener->IsTweening(); }
    void SpewReward();  // gains of its currency fly from here, until they have arrived

private:
    void ShowNumbers(int amount, int cometsRequired) const;
    void OnSpewComplete(CurrencyType currency);

    engine::Ref<UIText> m_amountLabel, m_cometCountLabel;
    engine::Ref<engine::Image> m_currencyImage;
    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<engine::SceneObject> m_claimedTickbox, m_claimParticles, m_claimBorder;
    engine::Ref<CurrencyAnimationSource> m_currencyAnimationSource;
    engine::Ref<Tweener> m_progressTweener;

    bool m_isClaimed = false;
    // Empty unless SetupCurrency ran, and SpewReward tests it.
    UICostPtr m_currencyReward;
    QM::Listening m_listening;
};
