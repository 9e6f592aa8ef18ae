#include <gmock/gmock.h>

#include <set>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/objects/scene.h"
#include "game/battleview/bars/bar.h"
#include "game/battleview/bars/combat_text.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/hud/player_panel.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"
#include "game/match/flow/match_configuration.h"
#include "game/player/catalogue/deck_data.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity.h"
#include "game/units/health/lockstep_attackable.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

TEST_F(BattleHUD, ANumberIsOverItsUnitFromTheFirstFrame) {
    BeginQuiet();
    LockstepEntity& general = *Match().GetLocalPlayer()->GetGeneralUnit();
    Hurt(general, 0.9f);
    EXPECT_NEAR(PixelOf(The<HUDCombatText>().sceneObject()).x,
                BattleCamera()->WorldToScreen(general.transform().Position()).x, TestScreen().width / 20.0);
}

TEST_F(BattleHUD, DamageNeverCoversTheHealthOfTowersAndGenerals) {
    const auto areaOf = [](const engine::SceneObject& root, std::string_view name) {
        const auto labels = root.GetComponentsBelow<engine::TextLabel>();
        const engine::TextLabel& label = **std::ranges::find(labels, name, &engine::TextLabel::Name);
        const engine::Vec2 half{label.PreferredSize(1000).x / 2, label.FontSize() * 0.36f};  // of digits
        const engine::Vec3 low = label.transform().TransformPoint({-half.x, -half.y, 0});
        const engine::Vec3 high = label.transform().TransformPoint({half.x, half.y, 0});
        return engine::Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    };
    BeginQuiet();
    for (const engine::Ref<HUDBarBase>& bar : Bars().Bars()) {
        LockstepEntity& hit = *bar->TrackedEntities().front().Get();
        for (const auto& [before, after] : {std::pair(1.0f, 0.97f), std::pair(0.49f, 0.46f)}) {
            Hurt(hit, before);
            RunFor(2);
            Hurt(hit, after);
            for (int frame = 0; frame < 40; ++frame) {
                const engine::Rect health = areaOf(bar->sceneObject(), "Points");
                const engine::Rect damage = areaOf(The<HUDCombatText>().sceneObject(), "Amount");
                EXPECT_FALSE(damage.x < health.XMax() && health.x < damage.XMax() && damage.y < health.YMax() &&
                             health.y < damage.YMax())
                    << hit.Name() << " at " << after << ", frame " << frame;
                RunFrame();
            }
        }
    }
}

TEST_F(BattleHUD, AReusedBarShowsNothingOfItsLastUnit) {
    BeginQuiet();
    std::set<const HUDHealthBar*> used;
    bool reused = false;
    while (!reused) {
        LockstepEntity& unit = Spawn("uFootman", true, 9, -12);
        HUDHealthBar& bar = *engine::Ref<HUDHealthBar>(Bars().HealthBarOf(&unit));
        reused = !used.insert(&bar).second;
        EXPECT_FALSE(bar.ColorOverridden());
        EXPECT_EQ(bar.CurrentScenario(), HUDBarBase::Scenarios::Spawn);
        RunFor(4);
        EXPECT_EQ(bar.CurrentVisibilityState(), HUDBarBase::FadeState::Hidden) << "until it is hurt";
        Hurt(unit, 0.5f);
        RunFor(0.5f);
        EXPECT_EQ(bar.CurrentVisibilityState(), HUDBarBase::FadeState::Active);
        EXPECT_TRUE(Bars().IsBarActive(unit, bar.BarType()));
        bar.SetBarTintOverride({}, {});
        bar.ForceShowBar();
        LockstepAttackable::Of(unit)->Kill();
        RunFor(2);
    }
    EXPECT_EQ(Bars().Bars().size(), 4u) << "generals and towers";
}

TEST_F(BattleHUD, ALevelBarStaysBehindWhenItsUnitGoesAndAFlashFades) {
    BeginQuiet();
    LockstepEntity& unit = Spawn("uFootman", true, 9, -12);
    const engine::Ref<HUDBarBase> level = Bars().ShowBar(unit, HUDBarType::LevelQualityBar);
    RunFor(0.3f);
    const engine::Vec3 place = level->GetTrackedWorldPosition();
    unit.Destroy();
    RunFrame();
    for (int i = 0; i < 8; ++i) Spawn("uFootman", true, 9, -2 - i);  // one of them is the same object
    RunFrame();
    EXPECT_LT(Length(level->GetTrackedWorldPosition() - place), 0.5f);

    HUDHealthBar& bar = *Bars().HealthBarOf(Match().GetLocalPlayer()->GetGeneralUnit());
    const auto& flash =
        *bar.sceneObject().FindChild("Bar/FirstGround/FirstRoom/FirstFill/FirstFlash")->GetComponent<engine::Image>();
    Hurt(*Match().GetLocalPlayer()->GetGeneralUnit(), 0.9f);
    RunFrame();
    EXPECT_FALSE(flash.Enabled()) << "no hit starts it";
    bar.StartWhiteFlash();
    RunFrame();
    EXPECT_TRUE(flash.Enabled());
    RunFor(0.15f);
    EXPECT_FALSE(flash.Enabled());
}

TEST_F(BattleHUD, ArgentorsHammersShowHisLevelForAMoment) {
    BeginQuiet(
        DeckData("generalLordArgentor", {"uFootman", "uArcher", "uLancer", "uDrake"}),
        [](MatchConfiguration& config) { config.m_localGeneralAbilityCooldownOverride = Fixed::CreateFromInt(10); });
    const auto fakeBar = []() -> HUDBarBase* {
        for (const engine::Ref<HUDBarBase>& bar : Bars().Bars()) {
            if (bar->BarType() == HUDBarType::LevelQualityBar && bar->TrackedEntities().empty()) return bar.Get();
        }
        return nullptr;
    };
    HUDGeneralAbilityButton& button = The<HUDGeneralAbilityButton>();
    for (const char* use : {"fake_bar_first", "fake_bar_again"}) {  // with the cinematic, and without
        RunUntil([&] { return button.IsReady(); });
        ASSERT_EQ(fakeBar(), nullptr) << use;
        Tap(button.sceneObject());
        int framesSeen = 0;
        for (int frame = 0; frame < 7 * LockstepManager::c_fps; ++frame) {
            RunFrame();
            const HUDBarBase* const bar = fakeBar();
            if (!bar || !bar->sceneObject().IsActiveInHierarchy() ||
                bar->CurrentVisibilityState() != HUDBarBase::FadeState::Active)
                continue;
            if (++framesSeen == 10) LeavePicture(use);
        }
        EXPECT_GE(framesSeen, 10) << use;
        EXPECT_EQ(fakeBar(), nullptr) << use;
    }
}

TEST_F(BattleHUD, AGroupFindsItsBarAndKeepsASharedOneWhileItLasts) {
    BeginQuiet(DeckData("generalBrugnarr", {"hCrusher", "uFootman", "uArcher", "uDrake"}));
    LockstepEntity& first = Spawn("uGrunt", true, 9, -12);
    LockstepEntity& second = Spawn("uGrunt", true, 8, -12);
    LockstepEntity& stranger = Spawn("uGrunt", true, 7, -12);
    LockstepEntity& hero = Spawn("hCrusher", true, 6, -12);
    for (LockstepEntity* member : {&first, &second, &hero}) member->SetGroupIdx(70);
    stranger.SetGroupIdx(71);
    ASSERT_NE(Bars().HealthBarOf(&first), nullptr);
    EXPECT_EQ(Bars().FindExistingBarForEntity(second), Bars().HealthBarOf(&first));
    EXPECT_EQ(Bars().FindExistingBarForEntity(stranger), Bars().HealthBarOf(&stranger));
    EXPECT_EQ(Bars().FindExistingBarForEntity(hero), nullptr) << "no minion";

    constexpr HUDBarType shared = HUDBarType::HealthBar_Basic_Long;
    const std::size_t before = Bars().Bars().size();
    for (LockstepEntity* partner : {&second, &second, &stranger}) {
        Bars().RefreshBarAggregation({{{first, *partner}, shared}});
        EXPECT_EQ(Bars().Bars().size(), before + 1);
        EXPECT_EQ(Bars().IsBarActive(second, shared), partner == &second);
        EXPECT_EQ(Bars().IsBarActive(stranger, shared), partner == &stranger);
    }
    Bars().RefreshBarAggregation({});
    EXPECT_EQ(Bars().Bars().size(), before);

    HUDBarBase& bar = *Bars().HealthBarOf(&first);
    const float between =
        (bar.GetTrackedWorldPosition().x + Bars().HealthBarOf(&stranger)->GetTrackedWorldPosition().x) / 2;
    for (int time = 0; time < 2; ++time) bar.RegisterSpawnedEntity(stranger);
    EXPECT_EQ(bar.TrackedEntities().size(), 2u);
    EXPECT_NEAR(bar.GetTrackedWorldPosition().x, between, 0.01f);
}

TEST_F(BattleHUD, MarkersAndVerdictsFindTheirPlaces) {
    BeginQuiet();
    engine::RectTransform& layer = *engine::RectTransform::Of(Named("Numbers"));
    const auto newPiece = [&]() -> engine::SceneObject& {
        return engine::SceneObject::New("Piece", &layer.sceneObject())
            .AddComponent<engine::RectTransform>()
            .sceneObject();
    };
    LockstepEntity& general = *Match().GetLocalPlayer()->GetGeneralUnit();

    auto& verdict = newPiece().AddComponent<HUDDebugTargettingInfo>();
    verdict.Init({.entity = general, .score = 2, .distanceRatio = 0.5f, .subTypeMultiplier = 3}, layer, {});
    const engine::Ref<HUDResource> marker = newPiece().AddComponent<HUDResource>();
    marker->Init(general.transform().Position(), {500, 0}, layer);
    RunFor(0.9f);
    EXPECT_EQ(verdict.GetComponent<engine::TextLabel>()->Text(), "S = 2.0\nDR = 0.5 ST: x3.0");
    EXPECT_LT(verdict.cachedRectTrans()->AnchoredPosition().x, -400);
    EXPECT_GT(marker->cachedRectTrans()->AnchoredPosition().x, 300);
    RunFor(0.2f);
    EXPECT_FALSE(marker->sceneObject().IsActive());
}

}  // namespace
