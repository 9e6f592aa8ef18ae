#pragma once

#include <string>

#include "game/player/model/player_data.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/tweens/kinds/text.h"
#include "game/ui/tweens/tweener_group.h"
#include "services/backend/messages.h"

// The button on a reward that gives more of it for an advert, and the count that then goes up.
class CometSummaryAdvertHandler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryAdvertHandler>& type);

    enum class SelectedRewardType { Units, Currencies };
    friend const engine::EnumTable& EnumTableOf(SelectedRewardType) {
        static constexpr engine::EnumMember members[] = {{"Units", 0}, {"Currencies", 1}};
        static constexpr engine::EnumTable table{"CometSummaryAdvertHandler.SelectedRewardType", members};
        return table;
    }

    void SetRewardData(SelectedRewardType type, const std::string& rewardId, int currentAmount);
    void SetAdvertButton(bool hasAdvert, bool interactable);
    void OnAdvertButtonClicked();

private:
    // What the advert was watched for. The player gets it, also when the summary is gone by then.
    struct Bonus {
        int Held(const PlayerData& player) const;  // of that reward
        void Ask() const;
        void OnAnswer(const PlayerDataPtr& asker, const services::BackendAnswer& answer, int heldBefore) const;
        void OnGiven(int amount) const;

        SelectedRewardType type;
        std::string rewardId;
        engine::Ref<CometSummaryAdvertHandler> handler;
    };
    void CountUp(int amountGiven);

    engine::Ref<UIButton_Cor> m_advertButton;
    engine::Ref<Tweener> m_advertButtonCTATweener;
    engine::Ref<TweenNumberValue> m_rewardNumberTween;
    engine::Ref<TweenerGroup> m_rewardGroupTween;

    int m_currentCountValue = 0;
    std::string m_rewardId;  // a card, or a currency
    SelectedRewardType m_rewardType = SelectedRewardType::Units;
};
