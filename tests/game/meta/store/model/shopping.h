#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/base_screen.h"
#include "tests/game/client/online/test_client.h"

// A player with gems, and a home screen that shows what was left over.
class Shopping : public testing::Test, public TestClient, private RecoveredRewards {
protected:
    Shopping() {
        SignIn();
        Award(CurrencyType::hardCurrency, 2000);
    }
    ~Shopping() override { RecoveredRewards::Set(nullptr); }

    void Award(CurrencyType currency, int amount) {
        GachaManager::Dev_AwardCurrency(currency, amount);
        RunFor(1);
    }
    void GoHome() {
        RecoveredRewards::Set(this);
        Messaging::Dispatch(Messages::OnScrnShowCompl, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
        RunFor(3);
    }
    void ExpectToHoldWhatTheServerSays() {
        const auto details = Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails());
        for (const auto& [currency, amount] : details.body["currencies"].Members())
            EXPECT_EQ(Me().GetCurrencyCount(CurrencyHelper::GetCurrencyTypeFromString(currency)), amount.AsInt())
                << currency;
    }
    std::size_t PendingOnServer() { return Ask("TrackedResponses_GetPending").ScriptData()["trackedResponses"].Size(); }
    static PlayerData& Me() { return PlayerManager::Player(); }
    static std::int64_t Held(CurrencyType currency) { return Me().GetCurrencyCount(currency); }

private:
    bool IsHomeScreen(const BaseScreen& /*screen*/) const override { return true; }
};
