#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/shown/motion/timeline.h"
#include "game/core/messages/listening.h"
#include "game/frontend/rewards/content_info.h"
#include "game/meta/chests/records/gacha_reward_data.h"
#include "game/player/model/rewards/reward_item.h"

// What a player will get, an entry for each card, currency and comet. They exist at once, and are seen a frame later.
class UIRewardsList : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIRewardsList>& type);

    void ShowGenericRewards(std::vector<RewardItem> items);  // also while it is inactive
    void RefreshGenericRewards();
    void Init();
    void ResetView();

    const std::vector<RewardItem>& GenericRewards() const { return m_rewardsArray; }
    const std::vector<engine::Ref<engine::SceneObject>>& InstantiatedRewards() const { return m_instantiatedRewards; }
    const std::vector<engine::Ref<engine::TimelinePlayer>>& AvailablePlayableDirectors() const {
        return m_availablePlayableDirectors;
    }
    const ::GachaRewardData* GachaRewardData() const { return m_gachaRewardData.Get(); }

    // None without a template, a parent, or a chest of that kind.
    engine::SceneObject* CreateCurrencyUIEntry(CurrencyType currencyType, int amount);
    engine::SceneObject* CreateUnitUIEntry(const std::string& unitId, int count);
    engine::SceneObject* CreateImmediateGachaUIEntry(const std::string& instantGachaId);

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    void ForgetRewards();  // those shown so far, and a build that still runs
    void ShowParents(bool shown) const;

    engine::Ref<engine::RectTransform> m_contentsParent_Units, m_contentsParent_Currencies, m_contentsParent_Comets;

private:
    static engine::Routine Build(engine::Ref<UIRewardsList> list);
    engine::SceneObject* CreateEntry(const RewardItem& item);

    engine::Ref<engine::RectTransform> m_contentsParent_All;
    engine::Ref<ContentInfoCurrency> m_contentTemplateCurrency;
    engine::Ref<ContentInfoUnit> m_contentTemplateUnit;
    engine::Ref<::GachaRewardData> m_gachaRewardData;
    bool m_thousandSeparators = true;

    bool m_initialised = false;
    std::vector<RewardItem> m_rewardsArray;
    std::vector<engine::Ref<engine::SceneObject>> m_instantiatedRewards;
    std::vector<engine::Ref<engine::TimelinePlayer>> m_availablePlayableDirectors;
    engine::RoutineHandle m_build;
    QM::Listening m_listening;
};

// Explains the reward of the list beside it, when that holds exactly one.
class UIRewardsTooltipDisplayer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIRewardsTooltipDisplayer>& type);

    bool TryDisplayFirstAvailableRewardTooltip(std::function<void()> onDismissed = {});

private:
    void OnClicked() { TryDisplayFirstAvailableRewardTooltip(); }
    bool TryDisplayCometTooltip(const UIRewardsList& list, std::function<void()> onDismissed);
};
