#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "engine/shown/bodies/collider.h"
#include "engine/time/loop.h"
#include "game/client/game_types.h"
#include "game/core/messages/listening.h"
#include "game/core/services/time_manager.h"
#include "game/core/services/tutorial_progress.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/looks/battle_progress_widget.h"
#include "game/tutorial/ui/looks/gesture_manager.h"
#include "game/tutorial/ui/looks/popups.h"
#include "game/tutorial/ui/looks/spotlighter.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/text/tag.h"

namespace {

using testing::ElementsAre;

class LessonLooks : public testing::Test, public QM::MessageTarget {
protected:
    struct Progress : TutorialProgress {
        bool IsRunning() const override { return true; }
        bool IsSetComplete(const std::string& set) const override { return std::ranges::count(complete, set) != 0; }
        bool IsLastSetComplete() const override { return isOver; }
        std::vector<std::string> complete;
        bool isOver = false;
    };

    LessonLooks() {
        RegisterGameTypes();
        engine::Content::Open();
        TutorialProgress::Set(&m_progress);
    }
    ~LessonLooks() override {
        m_listening.Stop();
        engine::ResetProcess();
    }

    engine::SceneObject& Make(const std::string& json) { return engine::Instantiate(*Load<engine::SceneObject>(json)); }
    TutorialStep& Step() {
        TutorialSet& set = Load<TutorialSetData>(R"({"asset": "TutorialSetData", "Set": {"m_steps": [{}, {}]}})")->Set;
        set.Init(m_data);
        set.Steps().front().MarkInProgress();
        return set.Steps().front();
    }
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05) engine::Loop::RunFrame(0.05);
    }

    Progress m_progress;
    QM::Listening m_listening;

private:
    template <class T>
    T* Load(const std::string& json) {
        const std::string name = "made" + std::to_string(++m_made);
        engine::AssetBundle::Open(name, {{"resources/" + name + ".json", json}});
        return engine::Resources::Load<T>(name);
    }

    TutorialData m_data;
    int m_made = 0;
};

TEST_F(LessonLooks, APipStandsForEachBattleAndTheLastOneWonIsTold) {
    engine::SceneObject& object = Make(R"({"components": [{"class": "FTUE_BattleProgressWidget",
        "m_widgetRoot": "./Root", "m_progressStateTween": "./State", "m_backgroundBlocker": "./Blocker",
        "m_progressElements": ["./One", "./Two"], "m_progressPipImages": ["./One", "./Two"],
        "m_completedPipSprite": "ui/icons/check", "m_incompletePipSprite": "ui/icons/battle",
        "m_delayBeforeAnimation": 0.1}],
        "children": [
            {"name": "Root", "components": [{"class": "CanvasGroup"}, {"class": "TweenAlpha", "m_duration": 0.1}]},
            {"name": "State", "components": [{"class": "CanvasGroup"}, {"class": "TweenAlpha", "m_duration": 0.1}]},
            {"name": "Blocker"},
            {"name": "One", "components": [{"class": "RectTransform"}, {"class": "CanvasGroup"}, {"class": "Image"}, {"class": "TweenAlpha", "m_duration": 0.1}]},
            {"name": "Two", "components": [{"class": "RectTransform"}, {"class": "CanvasGroup"}, {"class": "Image"}, {"class": "TweenAlpha", "m_duration": 0.1}]}]})");
    const auto look = [&](const char* pip) {
        const engine::SceneObject& shown = *object.FindChild(pip);
        return std::pair(shown.GetComponent<Tweener>()->GetTweenValue(),
                         shown.GetComponent<engine::Image>()->GetSprite()->Name());
    };
    TutorialStep& unseen = Step();
    FTUE_BattleProgressWidget::ShowProgress(unseen);
    EXPECT_TRUE(unseen.IsStepComplete());  // nobody waits for a widget that isn't there

    m_progress.complete = {"battle_1", "battle_2", "frontend_1"};
    object.SetActive(true);
    EXPECT_EQ(look("One"), std::pair(1.0f, std::string("check")));
    EXPECT_EQ(look("Two"), std::pair(1.0f, std::string("battle")));

    TutorialStep& told = Step();
    FTUE_BattleProgressWidget::ShowProgress(told);
    EXPECT_TRUE(object.FindChild("Blocker")->IsActive());
    Pass(2);
    EXPECT_TRUE(told.IsStepComplete());
    EXPECT_FALSE(object.FindChild("Blocker")->IsActive());
    EXPECT_EQ(look("Two"), std::pair(1.0f, std::string("check")));

    TutorialStep& gone = Step();
    FTUE_BattleProgressWidget::ShowCompletion(gone);
    Pass(0.5);
    EXPECT_TRUE(gone.IsStepComplete());
    EXPECT_EQ(object.FindChild("Root")->GetComponent<Tweener>()->GetTweenValue(), 0);
}

TEST_F(LessonLooks, AGestureEndsItsStepWithTheFirstCardThatLands) {
    FTUEGestureManager& gestures = *FTUEGestureManager::Instance();
    TutorialStep& step = Step();
    gestures.TriggerGesture("TapAndDrag", step);
    Messaging::Dispatch(Messages::OnDeckScreenCardDragged, "uSquad");
    Pass(0.1);
    Messaging::Dispatch(Messages::OnDeckScreenCardCancelled);
    Pass(0.1);
    EXPECT_FALSE(step.IsStepComplete());
    Messaging::Dispatch(Messages::OnDeckScreenCardAdded, "uSquad");
    EXPECT_TRUE(step.IsStepComplete());
    TutorialStep& next = Step();
    gestures.TriggerGesture("Juggle", next);
    Messaging::Dispatch(Messages::OnDeckScreenCardAdded, "uSquad");
    EXPECT_FALSE(next.IsStepComplete());
}

TEST_F(LessonLooks, ASpotlightDimsAllButItsTarget) {
    engine::SceneObject& screen =
        Make(R"({"components": [{"class": "RectTransform", "sizeDelta": [400, 300]}, {"class": "Canvas"}],
        "children": [
            {"name": "Target", "components": [{"class": "RectTransform", "sizeDelta": [100, 40]}]},
            {"name": "Light", "components": [{"class": "RectTransform", "sizeDelta": [400, 300]},
                {"class": "UISpotlighter", "m_sprite": "ui/icons/check", "m_padding": 10}]}]})");
    auto& light = *screen.FindChild("Light")->GetComponent<UISpotlighter>();
    engine::RectTransform& target = *engine::RectTransform::Of(*screen.FindChild("Target"));
    Pass(0.1);
    constexpr int c_perQuad = 4;
    EXPECT_EQ(light.Mesh().VertexCount(), c_perQuad);  // a plain rectangle, without a target
    light.SetTargetRect(&target);
    Pass(0.1);
    ASSERT_EQ(light.Mesh().VertexCount(), 5 * c_perQuad);  // the frame, and what lies around it
    const float left = light.Mesh().Vertex(0).position.x;
    EXPECT_FLOAT_EQ(light.Mesh().Vertex(2).position.x - left, 120);
    target.SetAnchoredPosition({30, 0});
    Pass(0.1);
    EXPECT_FLOAT_EQ(light.Mesh().Vertex(0).position.x, left + 30);

    // The borders of a picture frame the window: eight cells, and what lies around them.
    light.SetSprite(engine::Sprite::New(light.MainTexture(), {0, 0, 16, 16}, {4, 4, 4, 4}));
    Pass(0.1);
    EXPECT_EQ(light.Mesh().VertexCount(), 12 * c_perQuad);
}

TEST_F(LessonLooks, ASpeechInSlowMotionGivesTimeBack) {
    engine::SceneObject& object = Make(R"({"components": [{"class": "UISlowMoTutorial_Simple", "m_tutorialID": "Roar",
        "m_definition": "resources/Dialogs/FTUE_Roar", "m_slowdown": {"RampDownTime": 0.1, "TimeScale": 0.2, "RampToNormalTime": 0.1}}]})");
    const auto& speech = *object.GetComponent<UISlowMoTutorial>();
    QM::TimeManager::CreateInstance();
    const auto scale = [] { return QM::TimeManager::Instance()->GetTimeScale(); };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"hidden", [] { Messaging::Dispatch(Messages::OnRequestHideBattleTutorialDialog, "Roar"); }},
        {"reloaded", [] { Messaging::Dispatch("OnReloadGame"); }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Messaging::Dispatch(Messages::OnRequestShowBattleTutorialDialog, "Another");
        EXPECT_FALSE(speech.IsActive());
        Messaging::Dispatch(Messages::OnRequestShowBattleTutorialDialog, "Roar");
        Pass(0.3);
        EXPECT_FLOAT_EQ(scale(), 0.2f);
        end();
        Pass(0.3);
        EXPECT_FLOAT_EQ(scale(), 1);
        EXPECT_FALSE(speech.IsActive());
    }
    UIDialogManager& dialogs = *UIDialogManager::Instance();
    const DialogInstancePtr question = dialogs.EnqueueDialog_ByName("FTUE_Tower");
    dialogs.NextDialog();
    Messaging::Dispatch(Messages::OnRequestShowBattleTutorialDialog, "Roar");
    Messaging::Dispatch(Messages::OnRequestHideBattleTutorialDialog, "Roar");
    EXPECT_FALSE(question->IsCompleted()) << "somebody else's, and open";
    EXPECT_FALSE(dialogs.PeekDialog());

    Messaging::Dispatch(Messages::OnRequestShowBattleTutorialDialog, "Roar");
    Pass(0.3);
    engine::DestroyNow(&object);
    EXPECT_FLOAT_EQ(scale(), 1) << "it went with the battle";
}

TEST_F(LessonLooks, ATutorialTooltipComesAndGoesByMessages) {
    Make(R"({"components": [{"class": "RectTransform", "sizeDelta": [400, 300]}, {"class": "Canvas"}],
        "children": [{"components": [{"class": "RectTransform", "sizeDelta": [100, 40]}, {"class": "TutorialTooltipReference",
            "m_tutorialDefinition": {"asset": "TutorialPopupDefinition", "TutorialID": "Rank", "String": "STR_LESSON_REALMS",
                                     "NameOfSpotlightTargetOrEmpty": "Badge"}}],
            "children": [{"components": [{"class": "RectTransform"}],
                          "children": [{"name": "Badge", "components": [{"class": "RectTransform"}]}]}]}]})");
    Pass(0.1);
    Messaging::Dispatch(Messages::OnRequestShowTutorialPopup, "Name");
    EXPECT_FALSE(UIToolTip_Tutorial::TooltipShowing());
    Messaging::Dispatch(Messages::OnRequestShowTutorialPopup, "Rank");
    EXPECT_TRUE(UIToolTip_Tutorial::TooltipShowing());
    Pass(0.5);
    Messaging::Dispatch(Messages::OnRequestHideTutorialPopup, "<hideall>");
    EXPECT_FALSE(UIToolTip_Tutorial::TooltipShowing());
    Pass(0.5);
}

TEST_F(LessonLooks, ALineMakesRoomForACometsPanelAndComesBack) {
    engine::SceneObject& line =
        engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("tutorial/line")));
    const auto isSeen = [&] { return Pass(0.5), line.FindChild("Bubble")->IsActiveInHierarchy(); };
    engine::SceneObject& panel = engine::SceneObject::New("panel");
    panel.AddComponent<UITag>().SetTagName("CometStart");
    panel.SetActive(false);
    Messaging::Dispatch(Messages::OnFTUE_ShowTooltip_Large, "STR_LESSON_START_COMET");
    EXPECT_TRUE(isSeen());
    panel.SetActive(true);
    EXPECT_FALSE(isSeen());
    Messaging::Dispatch(Messages::OnFTUE_ShowTooltip_Large, "STR_LESSON_RUSH_COMET");
    EXPECT_FALSE(isSeen());
    panel.SetActive(false);
    EXPECT_TRUE(isSeen());
    Messaging::Dispatch(Messages::OnFTUE_HideTooltip_Large);
    EXPECT_FALSE(isSeen());
    panel.SetActive(true);
    panel.SetActive(false);
    EXPECT_FALSE(isSeen()) << "it has been said";
}

TEST_F(LessonLooks, APlaceTellsWhoEntersAndALearnerDoesNotSeeWhatIsHidden) {
    struct : QM::MessageTarget {
        void OnHit(const std::string& id) { hits.push_back(id); }
        std::vector<std::string> hits;
    } heard;
    m_listening.To(Messages::OnTutorial_TriggerVolumeHit, &heard, &decltype(heard)::OnHit);
    Make(
        R"({"components": [{"class": "BoxCollider", "isTrigger": true}, {"class": "TutorialGameplayTriggerExample", "m_triggerVolumeID": "gate"}]})");
    engine::SceneObject& walker = Make(R"({"components": [{"class": "SphereCollider"}]})");
    walker.transform().SetPosition({5, 0, 0});
    Pass(0.2);
    EXPECT_THAT(heard.hits, ElementsAre());
    walker.transform().SetPosition({0.5f, 0, 0});
    Pass(0.2);
    EXPECT_THAT(heard.hits, ElementsAre("gate"));
    m_listening.Stop();

    engine::SceneObject& news = Make(R"({"components": [{"class": "DisableDuringTutorial"}]})");
    EXPECT_FALSE(news.IsActive());
    m_progress.isOver = true;
    news.SetActive(true);
    EXPECT_TRUE(news.IsActive());
}

}  // namespace
