/*
 * Declares the component that shows one tier of the ladder, along with the kinds of transition it
 * can play. The owner calls SetWidth, SetTier and SetState in that order, rebuilds the layout, and
 * then calls HoldEndPipOf and FitCards, which need final sizes. After that PlayTransition and the
 * refresh methods change an entry in place. The references up to the timer and buttons are filled
 * from the scene, while the last group of fields is what the entry builds as it runs.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/layout_element.h"
#include "engine/shown/motion/clip_player.h"
#include "game/frontend/cards/card_view.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/progression/ui/ladder/tier_pips.h"
#include "game/ui/input/buttons/button.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/rarity/recursive_saturation.h"

// The key by which an entry finds its clip and timings. UnlockTier and UnlockNewTier both open a
// tier; the second is for one the player had not reached before.
enum class TierTransition { LockTier, UnlockTier, UnlockNewTier };
const engine::EnumTable& EnumTableOf(TierTransition);

// One tier along the ladder: its picture, the cards that it unlocks, and its rewards as pips.
class TierProgressionEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierProgressionEntry>& type);

    // Decides which cards an entry lists, how its pips are spaced and where its claimed rewards
    // are looked up.
    enum class TierType { TUTORIAL, REALM, LEAGUE };
    // A friend, so that a call with a TierType finds it by argument lookup, which includes the
    // class around a nested enum.
    friend const engine::EnumTable& EnumTableOf(TierType);

    struct TransitionSettings {
        static void Describe(engine::TypeBuilder<TransitionSettings>& type);

        TierTransition m_transitionType = TierTransition::LockTier;
        std::string m_animationClip;  // may be empty
        float m_delayBeforeReveal = 0;
        float m_revealDuration = 0;
        float m_revealTarget = 0;  // how much of the darkness is there at the end
        std::string m_revealAudioSuffix;
    };

    // Call it before SetTier, which places the pips by this width.
    void SetWidth(float width);
    void SetTier(int tier, int currentPlayerTier, const std::function<void()>& onRewardClaimAction, bool tierChange);
    // The second flag wins: an entry about to open is posed at the start of its unlocking,
    // whatever isLocked says.
    void SetState(bool isLocked, bool willUnlockNewTier);
    void HoldEndPipOf(TierProgressionEntry& before);  // or this entry, which is drawn later, would hide half of it
    void FitCards();                                  // once its size is known: all of them, in two rows at the most
    void PlayTransition(TierTransition transition);
    void SetCometInfoButton(bool interactable, bool callsToAction);
    void RefreshCards();
    void ShowSeason();  // a league's: its name and how long it lasts

    int Tier() const { return m_tier; }
    bool IsLocked() const { return m_isLocked; }
    // Not checked for null, so it may be called only on an entry that has a card root.
    engine::RectTransform& GetCardRootTransform() const { return *m_cardViewRoot; }

    void ShowTierCometInfo();
    void PlayNewCardAudio();  // called by the clip in which they come

    void OnDestroyed() override;

private:
    std::vector<const UnitDefinition*> CardsOfTier() const;
    void ShowPicture();
    void ShowCards(int currentPlayerTier);
    void ShowRewards(const std::function<void()>& onRewardClaimAction);
    TierRewardPip& AddRewardPip(const RovorodRewardItem& reward, int tier,
                                const std::function<void()>& onRewardClaimAction);
    void PlacePips(int start, int end);
    void SpreadPips();
    void AddEndPip(int rankPoints);
    void Pose(std::string_view clip, double normalizedTime);
    engine::Routine Reveal(TransitionSettings settings);

    TierType m_tierType = TierType::REALM;
    engine::Ref<TierView> m_tierView;
    engine::Ref<engine::RectTransform> m_cardViewRoot;
    engine::Ref<engine::SceneObject> m_newCardsGroup;
    engine::Ref<SimpleFrontEndCardView> m_cardViewTemplate;
    engine::Ref<ImageReveal> m_darken;
    engine::Ref<engine::ClipPlayer> m_animation;
    engine::Ref<engine::SceneObject> m_pulsingVignette, m_lockedTierVignette, m_battlePointsGroup;
    engine::Ref<engine::Image> m_backgroundImage, m_leagueBadgeImage, m_leagueFlairImage;
    engine::Ref<engine::SceneObject> m_rewardsRoot, m_rewardsClaimableAnimationRoot, m_cometsGainedLabel;
    std::vector<TransitionSettings> m_transitionSettings;
    std::vector<engine::Ref<RecursiveSaturation>> m_recursiveSaturationList;
    engine::Ref<engine::LayoutElement> m_layoutElement;
    engine::Color m_borderColour_locked{0.5f, 0.5f, 0.5f, 1};
    engine::Color m_borderColour_unlocked{1, 0.92f, 0.016f, 1};
    std::vector<engine::Ref<engine::Graphic>> m_borderGraphics;
    std::string m_tierUpAudioPrefix = "TierUp_";
    std::string m_newCardsAudioSuffix = "NewCards";
    // A divisor and not a time: a larger factor brings the sounds closer together, and 0 is not
    // allowed.
    float m_newCardAudioDelayFactor = 10;
    engine::Ref<TierRewardPip> m_tierRewardTemplate;
    engine::Ref<TierPip> m_endOfTierPip;
    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<UIButton_Cor> m_cometInfoButton;
    std::string m_cometInfoButtonDefaultStyle = "Secondary", m_cometInfoButtonCTAStyle = "Primary";

    static constexpr const char* c_tutorialRewardTag = "RovorodTutorialReward";
    engine::Vec2 m_tutorialRewardHintOffset{0, 130};
    engine::Vec3 m_tutorialHintScale{2, 2, 2};

    int m_tier = 0;
    bool m_isLocked = false;
    // How many views at the front of m_spawnedCardViews are in use. The views behind them are
    // hidden and hold old cards.
    int m_cardCount = 0;
    std::vector<engine::Ref<SimpleFrontEndCardView>> m_spawnedCardViews;
    // In the order of the tier's rewards; PlacePips and SpreadPips count on it, and ShowRewards
    // rebuilds it at each call.
    std::vector<engine::Ref<TierRewardPip>> m_rewardInstances;
    // Belongs to this entry even while it hangs under the next one.
    engine::Ref<TierPip> m_endPip;
};
