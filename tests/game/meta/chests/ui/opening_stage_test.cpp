#include "engine/objects/layers.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/chests/ui/opening/comet_overview_panel.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence_stage.h"
#include "game/meta/chests/ui/opening/stage/comet_3d_touch_controller.h"
#include "game/meta/chests/ui/opening/stage/comet_open_3d.h"
#include "game/meta/chests/ui/opening/stage/comet_vfx.h"
#include "game/meta/chests/ui/opening/stage/gacha_3d_item_display.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/watched_adverts.h"

namespace {

// The stage of the chest screen by itself.
class OpeningStage : public FrontEndClient {
protected:
    void SetUp() override {
        EnterFrontEnd();
        AssetBundles::AssetBundleManager::LoadAssetBundle("comet_screen");
        Await("the stage", [] { return AssetBundles::AssetBundleManager::IsAssetBundleLoaded("comet_screen"); });
        engine::Instantiate(
            *AssetBundles::AssetBundleManager::LoadAssetSync<engine::SceneObject>("comet_screen", "set"));
        Frame();
    }
    static void Open(GachaVisualType look) {
        const Gacha3DOpeningSetup setup = The<Comet3DSceneController>().LookupGachaOpeningSetup(look);
        The<Comet3DTouchController>().OpenGachaOpenInstant({"Any", look, {}, false, setup}, {});
    }
    static void Tell(GachaRewardStepType step, std::optional<CurrencyType> currency = std::nullopt) {
        Messaging::Dispatch(Messages::OnGachaSequenceStep, step, currency);
    }
};

TEST_F(OpeningStage, EachLookOpensInItsWay) {
    using enum GachaVisualType;
    for (const auto& [look, model] : {std::pair{MatchWinGold, "comet_gold"},
                                      {PeriodicFree, "comet_free"},
                                      {GuildChestLvl3, "guild_comet"},
                                      {Unknown, "comet_bronze"}}) {
        EXPECT_EQ(The<Comet3DSceneController>().LookupGachaOpeningSetup(look).AssetName, model);
    }
    EXPECT_EQ(The<Comet3DSceneController>().LookupGachaOpeningSetup("MatchWinSilver").AssetName, "comet_silver");
}

TEST_F(OpeningStage, ACometIsSeenAtOnceAndTheFirstChestMovesTheCamera) {
    Open(GachaVisualType::MatchWinGold);
    EXPECT_TRUE(The<Comet3DTouchController>().CurrentComet());
    EXPECT_EQ(CometCameraController::Instance()->Range(), 1);
    EXPECT_TRUE(Find("CometScene") && !Find("ChestScene"));

    Open(GachaVisualType::GuildChestLvl3);
    EXPECT_FALSE(The<Comet3DTouchController>().CurrentComet());
    EXPECT_TRUE(Find("ChestScene") && !Find("CometScene"));
    Frame();
    EXPECT_LT(CometCameraController::Instance()->Range(), 0.2f);
    EXPECT_GT(CometCameraController::Instance()->Camera()->transform().Position().y, 3);
    Wait(4);
    EXPECT_GT(CometCameraController::Instance()->Range(), 0.99f);

    Open(GachaVisualType::GuildChestLvl4);
    auto& timeline = *At("ChestLocator").GetComponentBelow<engine::TimelinePlayer>();
    Wait(0.2);
    EXPECT_LT(timeline.Time(), 1);
    Messaging::Dispatch(Messages::OnGachaSequenceIntroSkipped);
    EXPECT_EQ(timeline.Time(), timeline.Duration());
    EXPECT_TRUE(Find("Body/Shine"));
    EXPECT_GT(CometCameraController::Instance()->Range(), 0.99f);
}

TEST_F(OpeningStage, EachRewardHasItsFlashAndACurrencyItsHeap) {
    using enum GachaRewardStepType;
    Tell(Currency, CurrencyType::shopShard5);
    EXPECT_TRUE(Find("Rewards/Shard5") && Find("Rewards/Reveal") && !Find("Rewards/GreatReveal"));
    Messaging::Dispatch(Messages::OnGachaSequenceCometExplode);
    EXPECT_TRUE(Find("Rewards/Shard5") && Find("Rewards/Afterglow") && !Find("Rewards/Reveal"));
    Tell(Currency, CurrencyType::runes);
    EXPECT_FALSE(Find("Rewards/Shard5")) << "runes have no heap";
    Tell(Currency, CurrencyType::softCurrency);
    Messaging::Dispatch(Messages::OnGachaSequenceHideSkipped);
    Wait(0.1);
    EXPECT_FALSE(Find("Rewards/Gold"));
    Tell(NewUnit);
    EXPECT_TRUE(Find("Rewards/GreatReveal") && !Find("Rewards/Reveal"));
}

TEST_F(OpeningStage, AnOpeningThatEndsByItselfTellsSoAfterTwoSeconds) {
    struct Heard : QM::MessageTarget {
        Heard() { listening.To(Messages::OnCometAnimationFinished, this, &Heard::Hear); }
        void Hear() { ++times; }
        int times = 0;
        QM::Listening listening;
    } heard;
    The<CometOpen3D>().StartFinish();
    Wait(1.9);
    EXPECT_EQ(heard.times, 0);
    Wait(0.2);
    EXPECT_EQ(heard.times, 1);
}

// Nothing in the game asks for the following yet.

TEST_F(OpeningStage, AnOverviewTellsHowFarAChestIsAndHurriesIt) {
    auto& panel = *CopyOf("frontend/chests/opening/overview", &At("HomeScreen")).GetComponent<CometOverviewPanel>();
    panel.Set(0);
    EXPECT_EQ(panel.StatusStringID() + panel.GetNowLabel(), "STR_COMET_SCREEN_EMPTY");
    GachaManager::Dev_AwardNextMatchWinBox();
    Await("a chest", [&] { return panel.StatusStringID() == "STR_COMET_SCREEN_STORED"; });
    panel.OnGetNowClicked();
    StartMatchWinBoxUnlock(0, [](SlotAnswer) {});
    Await("its start", [&] { return panel.StatusStringID() == "STR_COMET_SCREEN_UNLOCKING"; });
    panel.Set(0);
    EXPECT_TRUE(panel.sceneObject().GetComponent<engine::CanvasGroup>()->IsInteractable() && Find("Time/Countdown"));
    EXPECT_FALSE(panel.AttemptShowAdvertDialog()) << "no advert is ready";
    WatchedAdverts::OfferAt("cometTimer");
    EXPECT_TRUE(panel.AttemptShowAdvertDialog());
    AwaitInReach("DLG_WatchAdvert/Yes");
    Tap("DLG_WatchAdvert/Yes");
    Await("what it took off", [] { return Find("TakenOff/Difference") != nullptr; });
    Step("overview_hurried");
    EXPECT_EQ(TextAt("TakenOff/Difference"), "-0h 15m 0s");
    EXPECT_FALSE(panel.AttemptShowAdvertDialog()) << "once for each chest";
    Wait(1.5);
    EXPECT_FALSE(Find("TakenOff/Difference") || Find("TakenOff/OldTime"));

    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    const int price = GetNowHardCurrencyCost(*Me().Inventory()->GetCometForMatchWinSlot(0));
    panel.OnGetNowClicked();
    panel.OnGetNowClicked();
    Await("its end", [&] { return panel.StatusStringID() == "STR_COMET_SCREEN_UNLOCKED"; });
    Wait(1);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems - price);
    EXPECT_FALSE(panel.sceneObject().GetComponent<engine::CanvasGroup>()->IsInteractable() || Find("Time/Countdown"));
}

TEST_F(OpeningStage, ARewardWithATimelineComesForwardsAndGoesBackwards) {
    Open(GachaVisualType::GuildChestLvl4);  // its timeline serves as well as any
    engine::SceneObject& reward = engine::SceneObject::New("Reward");
    auto& player = reward.AddComponent<engine::TimelinePlayer>();
    player.SetAsset(At("ChestLocator").GetComponentBelow<engine::TimelinePlayer>()->Asset());
    const double end = player.Duration();
    ASSERT_GT(end, 1);
    auto& stage = reward.AddComponent<GachaTapSequenceStage>();
    stage.SetStageActive(true, 0);
    Wait(0.5);
    EXPECT_NEAR(player.Time(), 0.5, 0.1);
    stage.ForceComplete(true);
    EXPECT_EQ(player.Time(), end);
    stage.SetStageActive(false, 1);
    Wait(0.5);
    EXPECT_NEAR(player.Time(), end - 0.5, 0.1);
    stage.SetStageActive(true, 0);
    Wait(0.2);
    EXPECT_GT(player.Time(), end - 0.5) << "it turned round on its way";
    stage.SetStageActive(false, 1);
    Wait(end + 0.1);
    EXPECT_FALSE(reward.IsActive());
    stage.SetStageActive(true, 0);
    Wait(0.2);
    stage.ForceComplete(false);
    EXPECT_EQ(player.Time(), 0);
}

TEST_F(OpeningStage, TheCrucibleItsArmAndItsLabel) {
    engine::SceneObject& crucible = CopyOf("frontend/chests/opening/crucible");
    CometVFX& vfx = *crucible.GetComponentBelow<CometCrucible>()->VFX();
    auto& fire = *vfx.sceneObject().GetComponentBelow<engine::ParticleSystem>();
    vfx.SetEmissionFraction(0.5f);
    EXPECT_FLOAT_EQ(fire.rateOverTime, 20);
    vfx.SetVFXActive(false);
    EXPECT_FALSE(fire.emissionEnabled || fire.sceneObject().IsActive());

    auto& arm = *crucible.GetComponentBelow<CometExtractor>();
    Frame();
    const engine::Quat rest = arm.transform().Rotation();
    for (int i = 0; i < 60; ++i, Frame()) arm.LookAt(&vfx.transform());
    const auto towards = engine::Normalized(vfx.transform().Position() - arm.transform().Position());
    EXPECT_GT(engine::Dot(arm.transform().Rotation() * engine::Vec3{0, 0, 1}, towards), 0.99f);
    for (int i = 0; i < 240; ++i, Frame()) arm.ReturnToStartRotation();
    EXPECT_GT(engine::Dot(arm.transform().Rotation() * engine::Vec3{0, 0, 1}, rest * engine::Vec3{0, 0, 1}), 0.99f);

    auto& label = *crucible.GetComponentBelow<Gacha3DItemDisplay>(engine::Inactive::Include);
    label.Set({}, "x3");
    EXPECT_EQ(TextAt("Item/Amount"), "x3");
    label.Hide();
    EXPECT_FALSE(Find("Item/Amount"));
}

}  // namespace
