/*
 * Declares the reward cards that the results screen shows, two small holders for animated values,
 * and the message that tells others to show the rank points. The cards are scene components: their
 * references and timings are set up through Describe, while the fields after them are state from
 * the latest Show. Clicking a card uses that state, so a card has to be shown before its tooltip
 * can be right.
 */
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/messages/messaging.h"
#include "game/match/flow/match_result.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/meta/chests/records/gacha_reward_data.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/model/rewards/reward_item.h"

namespace Messages {
// Carries no amount: a listener must get the change of rank points elsewhere.
// GameResultsRankPointsReward sends it after its delay.
inline constexpr QM::Message<> OnShowRankPointsChange{"OnShowRankPointsChange"};
}

// What a match paid, below a coin that spins.
class GameResultsCurrencyReward : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GameResultsCurrencyReward>& type);

    // Ties a currency to the model and the sound that stand for it. Only the entries whose type
    // matches are shown.
    struct CurrencyModelMapping {
        static void Describe(engine::TypeBuilder<CurrencyModelMapping>& type);

        CurrencyType m_currencyType = CurrencyType::softCurrency;
        engine::Ref<engine::SceneObject> m_modelObject;
        AudioID m_audioID;
    };

    void Show(const RewardItem& currencyItem);
    // Shows the coin with a notice in place of an amount, for a match that could pay nothing more
    // of this currency.
    void ShowAsCapReached(CurrencyType currencyType);
    void OnClicked();

    void OnUpdate() override;

private:
    // Shared by both ways of showing. It sets m_currencyType and starts the spin anew, so callers
    // read the type only afterwards.
    void ShowCoin(CurrencyType type, bool sounds);

    engine::Ref<engine::TextLabel> m_currencyLabel;
    std::vector<CurrencyModelMapping> m_currencyModels;
    engine::Ref<engine::Transform> m_coinSpinTransform;
    engine::Curve m_spinRate;  // degrees a second
    // In seconds. It stretches the spin curve, whose input is the elapsed time divided by this.
    float m_spinRateCurveDuration = 3;

    // The currency shown last, which OnClicked needs for its texts.
    CurrencyType m_currencyType = CurrencyType::UNKNOWN;
    float m_spinTimer = 0;
};

// The chest that a match won.
class GameResultsGachaReward : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GameResultsGachaReward>& type);

    void Show(const MatchWinGachaBox* box);  // none: it hides
    void OnClicked();
    // Gives nothing until a box with a known look has been shown.
    engine::Sprite* CometIcon() const { return m_cometIcon.Get(); }

private:
    engine::Ref<GachaRewardData> m_rewardData;
    engine::Ref<engine::SceneObject> m_cometAttachTransform;
    engine::Ref<engine::TextLabel> m_cometName;

    engine::Ref<engine::Sprite> m_cometIcon;
};

// A card with the change of the player's rank points.
class GameResultsRankPointsReward : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GameResultsRankPointsReward>& type);

    bool Show(const MatchResult& matchResult);  // false: not for this kind of match

private:
    engine::Ref<engine::TextLabel> m_rankPointTitle;
    engine::Ref<engine::TextLabel> m_rankPointChange;
    engine::Ref<engine::Image> m_panelImageIfPositive;
    engine::Ref<engine::Image> m_panelImageIfNegative;
    engine::Color m_textColorIfPositive;
    engine::Color m_textColorIfNegative;
    engine::Ref<engine::Animator> m_animator;
    // Seconds between showing the card and sending OnShowRankPointsChange.
    float m_rankPointChangeDelay = 1;
    AudioID m_audioIfWin;
    AudioID m_audioIfLoss;
    AudioID m_audioIfTie;
};

// These two only hold what animations write.
class ResultsScreenAnimatedValues : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ResultsScreenAnimatedValues>& type);

    // A float, so an animation can move it smoothly; a reader that shows whole points has to round
    // it.
    float m_victoryPointTotal = 0;
};

class ResultsScreenGachaImpactTrigger : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ResultsScreenGachaImpactTrigger>& type);

    float m_gachaImpactTiming = 0;
};
