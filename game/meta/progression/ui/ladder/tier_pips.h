/*
 * Declares the plain pip, a labelled number of rank points, and the reward pip built on it. The
 * owner hands a reward pip its item, tier, claimed flag and callback, then calls SetupUI. From
 * there the pip derives its lock and unit itself and handles taps. Claimed is told from outside at
 * first, and later set by the pip when it claims by itself or the provider confirms.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/animation_source.h"

// A mark on the ladder's bar, at so many rank points.
class TierPip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierPip>& type);

    void SetRankPoints(int rankPoints);
    // Virtual because a reward pip takes the number from its item, so code that holds a TierPip
    // gets the right one for either kind.
    virtual int RankPointsRequired() const { return m_rankPointsRequired; }
    bool HasLabel() const { return m_battlePointsLabel != nullptr; }  // a lesson's has none

    void OnCreated() override;

protected:
    engine::Ref<UIText> m_battlePointsLabel;

private:
    int m_rankPointsRequired = 0;
};

// A reward that stands on the bar: locked, claimable or claimed. A tap claims it, or tells what it is and what it
// takes.
class TierRewardPip : public TierPip {
public:
    static void Describe(engine::TypeBuilder<TierRewardPip>& type);

    enum class PipUnlockType { BattlePoints, TutorialSetComplete };
    // A friend declared here is found through its argument's type, which lets the engine's
    // description look up the table for this nested enum.
    friend const engine::EnumTable& EnumTableOf(PipUnlockType);

    // --- Told by its entry, before it is set up
    void SetRovorodRewardItem(::RovorodRewardItem item) { m_rovorodRewardItem = std::move(item); }
    // Like the other setters, this only stores the value; nothing is redrawn before SetupUI.
    void SetTier(int tier) { m_tier = tier; }
    void SetClaimed(bool claimed) { m_claimed = claimed; }
    void SetTierCardListContainer(engine::SceneObject* container) { m_tierCardListContainer = container; }
    void SetClaimAnimationCallback(std::function<void()> action) { m_claimAnimationCallback = std::move(action); }
    void SetupUI();

    const std::optional<::RovorodRewardItem>& RovorodRewardItem() const { return m_rovorodRewardItem; }
    int Tier() const { return m_tier; }
    bool Claimed() const { return m_claimed; }
    bool Locked() const { return m_locked; }
    PipUnlockType UnlockType() const { return m_unlockType; }
    // Meaningful only after SetupUI with an item, which looks the unit up; before that it is false
    // for cards as well.
    bool IsOfUnit() const { return m_unitDefinition != nullptr; }
    int RankPointsRequired() const override;

    void OnClicked();
    void RemoveDesaturation();
    void ForceEnableAnimatedCardFrame();
    void EnableBattlePointsIcon();

    void OnEnabled() override;

private:
    // Drives the claim button, the raised panel and the card frame. A pip with m_autoClaim doesn't
    // get here through SetupUI, which marks it claimed once it is open.
    bool IsClaimable() const { return !m_locked && !m_claimed; }
    bool IsGreyedOut() const;
    void ShowState();
    void ShowReward();
    void RaisePanel(bool raised);
    void SetSaturation(float saturation);
    void ExplainLock() const;
    void ShowTooltip();
    void OnServerRewardClaimOrFail(bool claimSuccess);
    void ShowClaimedCurrency();
    void ShowRewardDialog() const;
    void OnSpewComplete(CurrencyType currency);

    engine::Ref<engine::SceneObject> m_battlePointsIcon;
    engine::Ref<engine::Image> m_currencyRewardImage, m_unitRewardImage;
    engine::Ref<engine::SceneObject> m_claimedTick, m_claimedOverlay, m_claimButton;
    engine::Ref<UIText> m_rewardCountLabel;
    engine::Ref<engine::RectTransform> m_rootRewardPanel;
    engine::Ref<engine::Image> m_rewardPanelBorder;
    engine::Color m_rewardPanelDefaultColor{0.317f, 0.643f, 1, 1};
    float m_rewardClaimStateOffset = 24;  // canvas units
    engine::Ref<CurrencyAnimationSource> m_currencySpewAnimationSource;
    engine::Ref<engine::RectTransform> m_tooltipSafezoneRect;
    // Decides which method sets m_locked: SetupUI for BattlePoints, OnEnabled for
    // TutorialSetComplete.
    PipUnlockType m_unlockType = PipUnlockType::BattlePoints;
    std::string m_requiredTutorialSet;
    bool m_autoClaim = false;
    engine::Vec2 m_unitCardAnimationEndOffset;
    engine::Color m_highlightColour{1, 1, 1, 1};
    engine::Ref<engine::Image> m_cardFrameImage;
    engine::Ref<engine::Material> m_cardFrameGeneral, m_cardFrameLegendary, m_cardFrameEpic, m_cardFrameRare,
        m_cardFrameCommon;
    std::string m_audioOnClaimCurrency, m_audioOnClaimCard;

    std::optional<::RovorodRewardItem> m_rovorodRewardItem;
    // -1 until SetTier is called.
    int m_tier = -1;
    // Starts locked, so nothing can be claimed before the lock has been worked out.
    bool m_locked = true;
    bool m_claimed = false;
    std::function<void()> m_claimAnimationCallback;
    // Borrowed from the definitions provider, not owned; null for a currency.
    const UnitDefinition* m_unitDefinition = nullptr;
    engine::Ref<engine::SceneObject> m_tierCardListContainer;
    // Empty until the panel is first placed; afterwards the fixed base for raising and lowering.
    std::optional<engine::Vec2> m_panelAtRest;
    // In use only while a claimed currency's animation runs.
    QM::Listening m_listening;
};
