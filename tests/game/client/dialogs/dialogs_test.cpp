/*
 * Drives the project's dialog queue, panels and buttons through a staged UI, and checks what each
 * kind of dialog answers and when it comes up. A test enqueues definitions, lets the UI settle,
 * taps parts of the tracked panel by name and then reads the journal, where answers, openings and
 * closings stand in the order in which they happened. The fixture also gathers logged errors and
 * expects none at the end, so a test that provokes one has to take it out of m_errors itself.
 * Services replaced by a local object are set by address and must be cleared before that object
 * goes out of scope.
 */
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/dialogs/dialog_object_tracker.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/ftue.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/ui_surroundings.h"
#include "services/address_opener.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// With the project's own dialogs. The journal has each answer, and each dialog that opens or closes.
class Dialogs : public testing::Test, public QM::MessageTarget {
public:
    Dialogs() {
        // The former sink is kept so that the destructor can put it back.
        m_sink = engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) m_errors.emplace_back(line);
        });
        StartClientProcess();
        Begin();
    }
    ~Dialogs() override {
        // Judged before the reset, so what is logged while the process is torn down does not
        // count.
        EXPECT_THAT(m_errors, IsEmpty());
        engine::ResetProcess();
        engine::SetLogSink(m_sink);
    }

    // Separate from the constructor because the match of the last test starts the client process
    // anew, and then needs the stage and the listeners again.
    void Begin() {
        UIStage::Open(QM::Language::en_GB, 1920, 1080);
        Messaging::AddListener(Messages::OnDialogOpened, this, &Dialogs::OnOpened);
        Messaging::AddListener(Messages::OnDialogClosed, this, &Dialogs::OnClosed);
    }

    static UIDialogManager& Manager() { return *UIDialogManager::Instance(); }
    // Null when nothing is up. Part and TextOf follow it without a check, so they need a panel.
    static UIDialog* Panel() { return DialogObjectTracker::Instance()->TrackedDialog(); }
    static DialogDefinition_Info Notice(const std::string& text) { return {true, "Notice", text, "OK"}; }

    DialogResultCallback Noted() {
        // No choice is noted as "answer none", an empty choice as "answer " with nothing behind
        // it. The guidance dialog relies on the difference.
        return [this](const DialogChoice& choice) { m_journal.push_back("answer " + choice.value_or("none")); };
    }

    // Of the panel, and active.
    static engine::SceneObject* Part(const std::string& name) {
        for (auto* place : Panel()->sceneObject().GetComponentsBelow<engine::RectTransform>()) {
            if (place->Name() == name) return &place->sceneObject();
        }
        return nullptr;
    }
    static std::string TextOf(const std::string& name) {
        // A part that is missing or inactive reads as "hidden", so callers need no null check of
        // their own.
        return Part(name) ? Part(name)->GetComponentBelow<UIText>()->Text() : "hidden";
    }

    // Without a name: the background, in a corner of the screen.
    static void Tap(const std::string& name) {
        // Lies within the 1920 by 1080 stage that Begin opens, so the two sizes have to change
        // together.
        engine::Vec2 position{10, 1070};
        if (!name.empty()) {
            const auto corners = engine::RectTransform::Of(*engine::Ref(Part(name)))->WorldCorners();
            // Corners 0 and 2 are opposite each other, so half their sum is the middle of the
            // part.
            const engine::Vec3 middle = UICamera::GetMainUICamera()->WorldToScreen((corners[0] + corners[2]) / 2);
            position = {middle.x, middle.y};
        }
        // Press and release each get a frame of their own, so that the UI sees them one after the
        // other.
        for (const engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            engine::InputSource::Finger({.phase = phase, .position = position});
            engine::Loop::RunFrame(0.02);
        }
    }

    void OnOpened(const DialogInstancePtr& dialog) {
        m_journal.push_back("opened " + TextOf("Body"));
        // The flag is cleared before closing, so only one dialog is closed from within its own
        // opening and the next one stays up.
        if (std::exchange(m_closeWhenOpened, false)) dialog->CloseNow("early");
    }
    void OnClosed(const DialogInstancePtr&) { m_journal.emplace_back("closed"); }
    void CloseCurrent() { Manager().CompleteCurrentDialog("early"); }
    // Drops the string that OnFEPanelShown carries, so that CloseCurrent can serve as its
    // listener.
    void CloseCurrentPanel(const std::string&) { CloseCurrent(); }

    std::vector<std::string> m_journal;
    std::vector<std::string> m_errors;
    bool m_closeWhenOpened = false;

private:
    engine::LogSink m_sink;
};

TEST_F(Dialogs, EachKindClosesOnlyByItsOwnWaysOut) {
    const DialogDefinition_General general(true, "Leave?", "", "Sure?", "Yes", "No", true);
    const DialogDefinition_Info info = Notice("News");
    // Unlike the plain notice above, this one must stay when the background is tapped.
    const DialogDefinition_Info sticky(true, "", "News", "OK", "", {}, {}, true, false);
    const DialogDefinition_Guidance guidance(true, "Hint", "Drag");
    const DialogDefinition_AuthConflict twoGames(false, 0.5f, std::make_shared<QM::QMDataObject>());
    const DialogDefinition_AuthConflict oneGame(false, 0, nullptr, false);
    const DialogDefinition_Server wait(true, "", "", "Wait", "", "Cancel", 0, 1, 0);
    const DialogDefinition_ServerMaintenance repairs(false, "STR_ERROR", "STR_ERROR", "STR_OK");
    const DialogDefinition_UpdateRequired update(true, "Old", "Update");
    const struct {
        // A reference, so that the table does not cut the derived definitions down to their base.
        // The definitions above have to outlive it.
        const DialogDefinition_Base<>& definition;
        const char* tapped;
        const char* answer;  // null: it stays
    } cases[] = {
        {general, "First", "button0"},
        {general, "Second", "button1"},
        {general, "Close", "none"},
        {general, "", "none"},
        {general, "Body", nullptr},
        {info, "Button", "button0"},
        {info, "", "none"},
        {sticky, "", nullptr},
        {guidance, "Body", ""},
        {guidance, "", ""},
        {twoGames, "Mine", "UseMine"},
        {twoGames, "Theirs", "UseTheirs"},
        {twoGames, "Cancel", "Cancel"},
        {oneGame, "LogOut", "LogOut"},
        {oneGame, "", nullptr},
        {wait, "Second", "button1"},
        {wait, "", nullptr},
        {repairs, "Button", "button0"},
        {repairs, "Website", nullptr},
        {repairs, "", nullptr},
        {update, "Store", nullptr},
        {update, "", nullptr},
    };
    // Buttons are barred and the screen is faded out before the first dialog comes, so every case
    // also shows that a dialog can be answered in that state.
    ButtonHandler::DisallowAllButtons();  // as a lesson does
    ScreenFade::Instance()->FadeOutImmediate();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.definition.GetDialogObjectName() + " " + c.tapped);
        const DialogInstancePtr dialog = Manager().EnqueueDialog_FromDef(c.definition, Noted());
        UIStage::Settle();
        Tap(c.tapped);
        EXPECT_EQ(dialog->IsCompleted(), c.answer != nullptr);
        if (c.answer) {
            EXPECT_EQ(m_journal.back(), std::string("answer ") + c.answer);
        }
        // Closes the cases whose tap left them up; otherwise the next case would have to share the
        // queue with them.
        dialog->CloseNow();
    }
    UIStage::Settle();
    EXPECT_FALSE(engine::Scenes::FindObject("Background"));
    const QM::Settings& settings = QM::Settings::Instance();
    // The two taps that open an address, Website and Store, leave their dialogs up. The addresses
    // stand in the order of the table.
    EXPECT_THAT(services::AddressOpener::Opened(), ElementsAre(settings.HomepageURL, settings.GooglePlayStoreURL));
}

TEST_F(Dialogs, TheyComeInTheOrderOfTheQueueAndAreAnsweredOnce) {
    // With the displayer stopped, the queue can be built up unseen. It grows from A to B, A, then
    // B, A, Last, then B, Second, A, Last, and at the end Never. The default position is the
    // front, which is why B overtakes A, and why Follow-up later comes up before Second.
    DialogDisplayer::Instance()->SetStopOperations(true);
    Notice("A").EnqueueNow({}, DialogQueuePosition::BehindNext);
    const DialogInstancePtr b = Notice("B").EnqueueNow([&](const DialogChoice& choice) {
        Noted()(choice);
        // Closing once more from inside the answer must not produce a second one: the journal
        // below has no "answer again".
        DialogDisplayer::CurrentDialogInstance()->CloseNow("again");
        Notice("Follow-up").EnqueueNow();
    });
    Notice("Last").EnqueueNow({}, DialogQueuePosition::BackOfQueue);
    Notice("Second").EnqueueNow({}, DialogQueuePosition::BehindNext);
    const DialogInstancePtr dropped = Notice("Never").EnqueueNow(Noted(), DialogQueuePosition::BackOfQueue);
    UIStage::Settle();
    EXPECT_TRUE(Manager().IsDialogActiveOrQueued<DialogInstance_Info>() && !Manager().IsDialogActive());

    DialogDisplayer::Instance()->SetStopOperations(false);
    UIStage::Settle();
    // A dialog that still waits can be closed too. It answers at once without ever opening, so
    // "answer unseen" stands between the opening and the closing of B.
    dropped->CloseNow("unseen");
    EXPECT_TRUE(Manager().IsDialogActive() && b->IsVisible());
    // One tap for each dialog that gets shown: B, Follow-up, Second, A and Last.
    for (int i = 0; i < 5; ++i) {
        Tap("Button");
        UIStage::Settle();
    }
    EXPECT_THAT(m_journal,
                ElementsAre("opened B", "answer unseen", "closed", "answer button0", "opened Follow-up", "closed",
                            "opened Second", "closed", "opened A", "closed", "opened Last", "closed"));
    EXPECT_FALSE(Panel());
}

TEST_F(Dialogs, ADoubleTapPressesAButtonOnce) {
    int clicks = 0;
    const DialogInstancePtr dialog = Notice("Buy").EnqueueNow();
    UIStage::Settle();
    // Counted at the button itself, because a dialog is answered only once and its answers would
    // not reveal a second click.
    Part("Button")->GetComponent<StyledButton>()->onClick_Any().Add([&] { ++clicks; });
    Tap("Button");
    ASSERT_TRUE(dialog->IsCompleted() && Panel());  // it leaves, and is still seen
    Tap("Button");
    EXPECT_EQ(clicks, 1);
}

TEST_F(Dialogs, AReloadAnswersTheOneThatIsUpAndDropsTheRest) {
    Notice("Waiting").EnqueueNow(Noted());
    // Enqueued later but at the front, so this is the one that is up when the reload comes.
    Notice("Up").EnqueueNow([this](const DialogChoice& choice) {
        Noted()(choice);
        Notice("Asked in answer").EnqueueNow();
    });
    UIStage::Settle();
    // The dialog that is up gets an answer without a choice. Waiting is dropped without its
    // callback being run, and the notice asked for inside the answer never opens.
    Messaging::Dispatch("OnReloadGame");
    UIStage::Settle();
    EXPECT_THAT(m_journal, ElementsAre("opened Up", "closed", "answer none"));
}

TEST_F(Dialogs, OneThatCantBeShownOrIsAnsweredTooEarlyMakesWayForTheNext) {
    const auto expectTheNext = [&](const DialogDefinition_Base<>& definition, const std::string& answer) {
        m_journal.clear();
        // Next is enqueued first and then overtaken, so it can only come up once the dialog under
        // test has made way.
        Notice("Next").EnqueueNow();
        Manager().EnqueueDialog_FromDef(definition, Noted());
        engine::Loop::RunFrame(0.02);
        // The dialog under test has had its frame by now. A listener left in place would go on to
        // close Next as well.
        Messaging::RemoveListener(Messages::OnFEPanelShown, this, &Dialogs::CloseCurrentPanel);
        UIStage::Settle();
        EXPECT_THAT(m_journal, testing::Contains("answer " + answer).Times(1));
        EXPECT_EQ(m_journal.back(), "opened Next");
        // Exactly one panel may exist, so the dialog that failed must not have left its own
        // behind.
        EXPECT_EQ(engine::Scenes::FindAll<UIDialog>().size(), 1u);
        Tap("Button");
        UIStage::Settle();
    };

    DialogDefinition_Info frosty = Notice("Cold");
    // A copy is renamed below, so the style that other dialogs use keeps its name.
    frosty.Skin = engine::Instantiate(*Manager().StyleFromName("Default"));
    EXPECT_EQ(frosty.GetDialogObjectName(), "DLG_Info");
    frosty.Skin->SetName("Frost");
    expectTheNext(frosty, "none");
    // The name of the skin becomes part of the object's name, so DLG_Info turns into
    // DLG_Info_Frost, for which there is no dialog. The error is expected, and taking it out keeps
    // the destructor content.
    EXPECT_THAT(std::exchange(m_errors, {}), ElementsAre(HasSubstr("DLG_Info_Frost")));

    // From here on the dialogs can be made but are answered during their own opening, at three
    // different points: by a message out of Setup, when the panel is shown, and by the message
    // that it has opened.
    Messaging::AddListener("OnInterruptFTUE", this, &Dialogs::CloseCurrent);  // sent by its Setup
    expectTheNext(DialogDefinition_ServerMaintenance(false, "", "STR_ERROR", ""), "early");
    Messaging::AddListener(Messages::OnFEPanelShown, this, &Dialogs::CloseCurrentPanel);
    expectTheNext(Notice("Brief"), "early");
    m_closeWhenOpened = true;
    expectTheNext(Notice("Brief"), "early");
}

TEST_F(Dialogs, WhatHasNoTextIsHiddenButThereIsAlwaysAWayOut) {
    // The first argument tells whether texts are taken as they stand. With false, STR_ERROR is
    // looked up; with true, as in the notice further down, the very letters "STR_ERROR" are shown.
    Manager().EnqueueGeneralDialog(false, "", "STR_ERROR", "STR_CANCEL", "", false);
    UIStage::Settle();
    EXPECT_EQ(TextOf("Subtitle"), QM::Text::Get("STR_ERROR"));
    // No text was given for this button either, but it gets a fallback label instead of being
    // hidden like the other empty parts, since the dialog would have no button left.
    EXPECT_EQ(TextOf("First"), "#OK#");
    EXPECT_FALSE(Part("Title") || Part("Second") || Part("Close") || Part("Top"));
    Tap("First");
    Manager().EnqueueInfoDialog(true, "STR_ERROR", "Text");
    UIStage::Settle();
    EXPECT_EQ(TextOf("Title"), "STR_ERROR");
    EXPECT_EQ(TextOf("Button"), "OK");
    Tap("Button");
    Manager().EnqueueGuidanceDialog(true, "", "Drag");
    UIStage::Settle();
    EXPECT_EQ(TextOf("Body"), "Drag");
    EXPECT_FALSE(Part("Title"));
}

TEST_F(Dialogs, AQuickAnswerOfTheServerIsNeverSeen) {
    const DialogInstancePtr wait = DialogDefinition_Server(true, "Wait").EnqueueNow();
    // Nine frames of 0.1 make 0.9 seconds. The panel exists all that time, but its window is still
    // fully transparent.
    for (int frame = 0; frame < 9; ++frame) engine::Loop::RunFrame(0.1);
    EXPECT_EQ(Part("Window")->GetComponent<engine::CanvasGroup>()->Alpha(), 0);
    wait->CloseNow();
    // No frame runs after CloseNow, so a window that nobody saw goes at once, without the leaving
    // time that a tapped notice takes.
    EXPECT_FALSE(Panel());
}

TEST_F(Dialogs, ASpeakerIsTappedThroughParagraphByParagraph) {
    struct Popup : UIConnectionLostPopup {
        bool IsShown() const override { return true; }
    } popup;
    // STR_ERROR is the first paragraph, and the list holds those that follow, here a single one.
    DialogDefinition_FTUE(false, "STR_OK", "STR_ERROR", {"STR_DIALOG_DISCONNECTED_BODY"}, true, "Nobody")
        .EnqueueNow(Noted());
    UIStage::Settle();
    UIConnectionLostPopup::Set(&popup);
    // While the connection popup counts as shown, the tap must not reach the speaker, so the first
    // paragraph is still there afterwards.
    Tap("");
    UIConnectionLostPopup::Set(nullptr);
    const UIText& body = *Part("Body")->GetComponent<UIText>();
    EXPECT_EQ(body.Text(), QM::Text::Get("STR_ERROR"));
    Tap("");
    EXPECT_EQ(body.Text(), QM::Text::Get("STR_DIALOG_DISCONNECTED_BODY"));
    // The second paragraph has only begun to be written out. The next tap therefore completes it
    // instead of moving on, and only the tap after that answers the dialog.
    EXPECT_LT(body.MaxVisibleCharacters(), 10);
    Tap("");
    EXPECT_EQ(body.MaxVisibleCharacters(), body.CharacterCount());
    EXPECT_TRUE(Manager().IsDialogActive());
    Tap("");
    EXPECT_EQ(m_journal.back(), "answer none");
}

TEST_F(Dialogs, TheCountdownFollowsTheServersClock) {
    struct Status : UIServerStatus {
        std::optional<QM::DateTime> ServerTimeNow() const override { return now; }
        // In seconds of Unix time. The loop below places the clock relative to this moment.
        std::int64_t EstTimeUp() const override { return 1'000'000; }
        std::optional<QM::DateTime> now;
    } status;
    UIServerStatus::Set(&status);
    DialogDefinition_ServerMaintenance(false, "", "STR_DIALOG_SERVER_MAINTENANCE_BODY", "").EnqueueNow();
    UIStage::Settle();
    // The clock is still empty here, and without a server time the text falls back to half an
    // hour.
    EXPECT_THAT(TextOf("Body"), HasSubstr("00h 30m"));
    EXPECT_FALSE(Part("Button"));
    // 5400 seconds are 90 minutes. 183,900 are 51 hours and 300 seconds, so hours run on past a
    // day. 59 seconds are cut down to no minutes. With -1 the estimate has passed by a second, and
    // the half hour returns.
    for (const auto& [left, shown] :
         {std::pair{5400, "01h 30m"}, {183'900, "51h 05m"}, {59, "00h 00m"}, {-1, "00h 30m"}}) {
        status.now = QM::DateTimeHelper::FromUnixTime_Seconds(1'000'000 - left);
        engine::Loop::RunFrame(0.02);
        EXPECT_THAT(TextOf("Body"), HasSubstr(shown));
    }
    // Cleared here because status is a local object and the service keeps only its address.
    UIServerStatus::Set(nullptr);
}

TEST_F(Dialogs, ANameWithoutAnAssetKeepsNobodyWaiting) {
    EnqueueDialog::OnDialogClick().Add([this] { m_journal.emplace_back("click"); });
    EnqueueDialog::Enqueue("Nothing");
    // The match's callback runs although no dialog can be made, so a match can't be left waiting.
    // EnqueueDialog tells its listeners nothing in that case: the only "click" comes from the real
    // dialog below.
    MatchDialogs::Get().Enqueue("Nothing", [this](const std::string&) { m_journal.emplace_back("match"); });
    // Two requests failed on the same name, yet just one error is expected. Taking it out leaves
    // m_errors empty for the destructor.
    EXPECT_EQ(std::exchange(m_errors, {}).size(), 1u);
    EnqueueDialog::Enqueue("SimpleDialog_Desynced");
    UIStage::Settle();
    Tap("Button");
    EXPECT_THAT(m_journal,
                ElementsAre("match", "opened " + QM::Text::Get("STR_DIALOG_DESYNCED_BODY"), "closed", "click"));
}

TEST_F(Dialogs, APanelCanBeMadeOverFrames) {
    DialogObjectTracker& tracker = *DialogObjectTracker::Instance();
    const DialogInstancePtr notice = Notice("").GetNewInstance();
    engine::Ref<UIDialog> made;
    tracker.GetDialog_Async(*notice, [&](UIDialog* panel) { made = panel; });
    // While the request over several frames is under way, an immediate one for the same dialog
    // gets nothing instead of a second panel.
    EXPECT_FALSE(tracker.GetDialog_Sync(*notice));
    UIStage::Settle();
    EXPECT_TRUE(dynamic_cast<UIDialog_Info*>(made.Get()) && !tracker.IsBusy());
}

TEST_F(Dialogs, ADisconnectedMatchShowsItsNoticeAndGoesOnWhenItIsAnswered) {
    const auto start = [this] {
        StartClientProcess();
        Begin();
    };
    OfflineMatch match({1, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}, start});
    // True only if the match ran through all the frames asked for. When RunFrame answers false,
    // the loop stops with some left over.
    const auto goesOnFor = [&](int frames) {
        while (frames > 0 && match.RunFrame(OfflineMatch::c_frameSeconds)) --frames;
        return frames == 0;
    };
    // At most 1000 frames, in steps of ten, to get past the intro.
    for (int i = 0; i < 100 && !GameManager::Instance()->IsInGameplayState(); ++i) goesOnFor(10);
    GameManager::Instance()->ExitGame(GameManager::QuitType::Disconnected);
    // The notice holds the match: it is still running 200 frames after the disconnect. Once the
    // notice is answered, the match ends within as many.
    ASSERT_TRUE(goesOnFor(200));
    EXPECT_THAT(m_journal, ElementsAre("opened " + QM::Text::Get("STR_DIALOG_DISCONNECTED_BODY")));
    EXPECT_THAT(LabelFaults(), IsEmpty());
    Tap("Button");
    EXPECT_FALSE(goesOnFor(200));
    EXPECT_TRUE(GameManager::Instance()->IsInIdleState());
}

}  // namespace
