/*
 * Plays a client with few built-in files against a server that holds the remaining bundles, and
 * checks what it waits for, what it asks for again and what it tells the player. The tests hide a
 * served file, clear a cached one or shrink the free disk space, wait until the client is stuck or
 * has reported it, then undo this and see that it carries on. Later fixtures do the same for a
 * unit lost just before a match, and follow the data warning and the news dialog, which depends on
 * what was saved at earlier starts.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/image.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/packing.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/client/game_types.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/online/session/game_server_backend.h"
#include "game/sim/replay/replay.h"
#include "game/social/presence/presence.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/dialogs/feed_dialogs.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/bundles/cache.h"
#include "services/disk_space.h"
#include "services/web_request.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/journeys/event_evening.h"

namespace {

using testing::IsEmpty;

// A client that has only the built-in files, and a server that has the rest.
class Downloading : public testing::Test, public RealClient {
protected:
    // Types and content are set up here only for the packing, and ResetProcess() clears them so
    // that the client starts as a new process. The folders are handed over last; they have to be
    // known before Start(), or the client would not run on the packed files.
    Downloading() {
        RegisterGameTypes();
        engine::Content::Open();
        const PackedContent pack = PackBundles(folder / "pack", std::string(services::c_localFileAddress));
        engine::ResetProcess();
        servedFolders = {pack.served};
        contentFolder = pack.content;
    }

    static bool Has(const std::string& phase) { return BundledContentManager::Instance()->IsPhaseAvailable(phase); }
    // Waits until the client has begun to load the bundle, tapping on through dialogs at each
    // poll, then gives it five seconds in which its tries can fail.
    void AwaitTriesFor(const std::string& bundle) {
        Await(bundle,
              [&] { return GoOn(), AssetBundles::AssetBundleManager::GetAssetBundleLoadOp(bundle) != nullptr; });
        Wait(5);
    }
    void AwaitTheLargeBar() {
        Await("the downloads", [] { return GoOn(), engine::Scenes::Find("BundleLoading") != nullptr; });
    }
};

TEST_F(Downloading, TheBarFillsOnceAMissingBundleIsThereAndTheGamePlays) {
    Start();
    // Hidden right after the start, before the client gets as far as asking for it.
    Own().GetFiles().Hide("Linux/arena/meadow");
    AwaitTheLargeBar();
    AwaitTriesFor("arena/meadow");
    EXPECT_EQ(State(), GameStates::BundlesCheckProgress);
    const engine::Ref<engine::Image> fill = Find("BundleLoading/Fill")->GetComponent<engine::Image>();
    const float stuck = fill->FillAmount();
    EXPECT_LT(stuck, 1);

    Own().GetFiles().Restore("Linux/arena/meadow");
    // The image may be destroyed along with its scene, so the reference is tested before it is
    // read.
    Await("the bar", [&] { return fill && fill->FillAmount() > stuck; });
    EnterFrontEnd();
    EXPECT_TRUE(Has("Core"));
    // The missing bundle may have left errors, which are expected; from here on only those of the
    // match count.
    errors.clear();
    EnterBattle();
    Wait(5);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Downloading, TheBootAsksForAMissingManifestAgainAndOutlastsAReloadMeanwhile) {
    Start();
    Own().GetFiles().Hide("Linux/_manifest_");
    Await(GameStates::BundlePreload);
    Wait(15);
    EXPECT_EQ(BundledContentManager::Instance()->DebugText(), "FAILED: Downloading Manifest");
    // A reload asked for while the manifest is still missing must not throw the client out of this
    // state; the boot simply carries on once the file is back.
    QM::Messaging::Dispatch(Messages::OnRequestReloadGame, "dev_menu_triggered");
    Wait(2);
    EXPECT_EQ(State(), GameStates::BundlePreload);

    Own().GetFiles().Restore("Linux/_manifest_");
    EnterFrontEnd();
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Downloading, APhaseThatFoundNoRoomIsAskedForAgain) {
    Start();
    Await(GameStates::WaitForAuth);
    Await("the first downloads", [] { return BundledContentManager::Instance()->IsQueueFinished(); });
    // The room shrinks only after the first downloads are done, so it is the next phase that finds
    // none.
    services::DiskSpace::SetFreeMegabytes(10);
    // The last of these buttons closes the message about the missing room. Fifteen seconds later
    // no dialog may be open, although the phase is still incomplete.
    for (const char* button : {"Accept", "NewPlayer", "DLG_Info/Button"}) Tap(button);
    Wait(15);
    EXPECT_FALSE(Has("Core"));
    EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActive());  // it is said once

    services::DiskSpace::SetFreeMegabytes(std::nullopt);
    EnterFrontEnd();
    EXPECT_TRUE(Has("Core"));
}

TEST_F(Downloading, WithoutProgressiveBundlesAllIsWaitedFor) {
    Start();
    // The switch is turned off before the client has read its properties. The hidden shop bundle
    // isn't part of "Core", so that phase completes, and yet the client keeps waiting because
    // everything is now required.
    Levers().ChangeData("properties",
                        [](services::Json& all) { all["KillSwitches"]["progressiveBundlesEnabled"] = false; });
    Own().GetFiles().Hide("Linux/shop/tier8");
    AwaitTriesFor("shop/tier8");
    EXPECT_TRUE(Has("Core"));
    EXPECT_EQ(State(), GameStates::BundlesCheckProgress);
    Own().GetFiles().Restore("Linux/shop/tier8");
    EnterFrontEnd();
    EXPECT_TRUE(Has("All"));
}

TEST_F(Downloading, AReloadInTheMiddleLeavesNoWatchBehind) {
    Start();
    Own().GetFiles().Hide("Linux/arena/meadow");
    AwaitTheLargeBar();
    QM::Messaging::Dispatch(Messages::OnRequestReloadGame, "dev_menu_triggered");
    Await(GameStates::CleanUp);
    Own().GetFiles().Restore("Linux/arena/meadow");
    EnterFrontEnd();
    // Leaves time for a watch from before the reload to act; if one had survived, it could pull
    // the client out of the front end or cover it.
    Wait(5);
    EXPECT_EQ(State(), GameStates::FrontEnd);
    EXPECT_TRUE(IsUncovered());
}

TEST_F(Downloading, AnEventWhoseCardsAreMissingOffersToFetchThem) {
    Start();
    UnlockEventsPage();
    EnterFrontEnd();
    Await("the events", [] { return TimedEventsDataStore::Instance()->HasGoodData(); });
    const auto& running = TimedEventsDataStore::Instance()->RunningEvents();
    // Only an event with a preset deck needs certain cards, so that is the kind to look for.
    const auto found = std::ranges::find_if(running, [](const auto& event) { return event->PresetDeck.has_value(); });
    ASSERT_NE(found, running.end());
    const TimedEventInstancePtr event = *found;
    const auto isPlayable = [&] {
        return BundledContentManagerRuntime::CheckEventDataDownloaded(event->DataRequiredForEvent());
    };
    // Looks the text up by its key, so the test doesn't depend on the wording or language.
    const auto isSaid = [](const char* text) { return DialogText().find(QM::Text::Get(text)) != std::string::npos; };
    Await("its cards", isPlayable);
    // Only the cache is cleared, while the server keeps the files, so they can be fetched again.
    // The assertion after the loop proves that something the event needs was really among them.
    for (const std::string& folder : services::BundleCache::FolderNames()) {
        if (folder.starts_with("i_")) services::BundleCache::ClearAllCachedVersions(folder);  // what fights
    }
    ASSERT_FALSE(isPlayable());

    const std::string panel = "EventsScreen/Event_" + event->EventInstanceID;
    Tap("EventsNavButton");
    Wait(2);
    Tap(panel);
    Await("the question", [&] { return isSaid("STR_USER_ERROR_MISSING_CONTENT_EVENT_BODY"); });
    Tap("DLG_General/Second");
    Await("its cards again", isPlayable);
    Await("the news", [&] { return isSaid("STR_DOWNLOADED_CONTENT_BODY"); });
    Tap("DLG_Info/Button");
    // The same tap that led to the question before now opens the event's details, since nothing is
    // missing any more.
    Tap(panel);
    Await("the details", [] { return Find("EventDetailsScreen/Enter") != nullptr; });
}

TEST_F(Downloading, TheTutorialWaitsOnlyForThePhaseOfItsStep) {
    // Puts the player at a tutorial step in the front end, which decides the phase the client has
    // to wait for.
    struct SecondFrontEnd : TutorialProgress {
        bool IsLastSetComplete() const override { return false; }
        std::string EarliestIncompleteSet() const override { return "frontend_2-7_enterbattle"; }
    } step;
    Start();
    TutorialProgress::Set(&step);
    Own().GetFiles().Hide("Linux/shop/generic");
    // This file stays hidden to the end, so the later phase can't complete. Reaching the front end
    // all the same shows that it isn't waited for.
    Own().GetFiles().Hide("Linux/arena/frost");  // of a later phase
    AwaitTheLargeBar();
    AwaitTriesFor("shop/generic");
    EXPECT_FALSE(Has("SecondFTUEFrontend"));

    Own().GetFiles().Restore("Linux/shop/generic");
    Await(GameStates::FrontEnd);
    EXPECT_TRUE(Has("SecondFTUEFrontend"));
    EXPECT_FALSE(Has("ThirdFTUE"));
    EXPECT_FALSE(BundledContentManager::Instance()->IsQueueFinished());  // it is on its way
    TutorialProgress::Set(nullptr);
}

TEST_F(Downloading, TheTutorialGoesOnWhenARefusedPhaseComesByAnotherWay) {
    struct FirstFrontEnd : TutorialProgress {
        bool IsLastSetComplete() const override { return false; }
        std::string EarliestIncompleteSet() const override { return "frontend_1"; }
    } step;
    Start();
    TutorialProgress::Set(&step);
    Await(GameStates::WaitForAuth);
    Await("the first downloads", [] { return BundledContentManager::Instance()->IsQueueFinished(); });
    services::DiskSpace::SetFreeMegabytes(10);
    for (const char* button : {"Accept", "NewPlayer", "DLG_Info/Button"}) Tap(button);

    // Loads the bundles of the phase directly and not through the queue that refused them. The
    // disk limit is never lifted, so the client can go on only by noticing that the bundles have
    // arrived.
    for (const BundlePlan& plan : BundleContents::Instance()->Plans()) {
        if (plan.group == "FrontEnd") AssetBundles::AssetBundleManager::LoadAssetBundle(plan.name);
    }
    Await(GameStates::FrontEnd);
    TutorialProgress::Set(nullptr);
}

TEST_F(Downloading, AClientThatEndsInTheMiddleGoesOnWithWhatItHas) {
    using AssetBundles::AssetBundleManager;
    Start();
    AwaitTheLargeBar();
    Await("a download", [] {
        // Waits for a moment with more than 40 folders in the cache and a download still running,
        // so that the restart falls in the middle.
        return services::BundleCache::FolderNames().size() > 40 && !AssetBundleManager::DownloadingBundles().empty();
    });
    EXPECT_FALSE(Has("Core"));
    std::vector<std::string> here = AssetBundleManager::AllBundleNamesInManifest();
    // Keeps only the bundles that are completely cached; those still on their way are dropped from
    // the list.
    std::erase_if(here, std::not_fn(AssetBundleManager::IsBundleCached));
    EXPECT_GE(here.size(), 40u);

    Restart();
    // The server no longer has what the client already holds. If the client asked for any of it
    // again, it would never complete "Core".
    for (const std::string& bundle : here) Own().GetFiles().Hide("Linux/" + bundle);
    EnterFrontEnd();
    EXPECT_TRUE(Has("Core"));
    EnterBattle();
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(Downloading, WhatAReplayLacksIsOfferedFetchedAndAnnounced) {
    EnterFrontEnd();
    const ReplayContentCheck::Needed needed{2, {"uFootman", "hMiner"}};
    ReplayContentCheck& check = ReplayContentCheck::Get();
    EXPECT_TRUE(check.IsOnDevice(needed));
    // Each round loses one bundle and gets it back by another way: first through the usual
    // dialogs, then through a question inside the player's feed.
    for (const auto& [lost, insideFeed] : {std::pair("i_hminer", false), std::pair("dunes", true)}) {
        SCOPED_TRACE(lost);
        services::BundleCache::ClearAllCachedVersions(lost);
        EXPECT_FALSE(check.IsOnDevice(needed));
        if (!insideFeed) {
            check.OfferDownload(needed, false);
            Tap("DLG_General/Second");
            // Outside the feed the finished download is announced by a dialog, which has to be
            // closed.
            Tap("DLG_Info/Button");
        } else {
            // The feed must have its UI before the offer is made, because the question appears
            // inside it.
            const auto askInFeed = [&] {
                DialogInstancePtr feed =
                    DialogDefinition_PlayerFeed(GameServerBackend::Instance()->UserId()).EnqueueNow();
                Await("the feed", [&] { return feed->BoundDialogUI() != nullptr; });
                check.OfferDownload(needed, true);
                Tap("Question/OK");
                return feed;
            };
            services::DiskSpace::SetFreeMegabytes(10);
            askInFeed();
            // The first try in the feed is refused for lack of room and must leave the content
            // missing; the second, with the limit lifted, fetches it.
            Tap("DLG_Info/Button");  // there is no room
            EXPECT_FALSE(check.IsOnDevice(needed));
            services::DiskSpace::SetFreeMegabytes(std::nullopt);
            const DialogInstancePtr feed = askInFeed();
            Await("the download", [&] { return check.IsOnDevice(needed); });
            Wait(1);
            // With the feed closed, an announcement waiting behind it would now come up, and none
            // may.
            feed->CloseNow();
            Wait(1);
            EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActive()) << "nothing announces it";
        }
        EXPECT_TRUE(check.IsOnDevice(needed));
        EnterFrontEnd();
    }
}

class ALostUnit : public Downloading {
protected:
    static constexpr const char* c_bundle = "units/ingame/i_logicbulletmanager";

    // This is done in SetUp() because ASSERT macros return from the function and so can't be used
    // in a constructor.
    void SetUp() override {
        EnterFrontEnd();
        // The queue has to be empty first, or a running download could fetch the bundle again
        // after it is cleared. After that it is missing both in the cache, which goes by the last
        // part of the name, and on the server, which goes by the full path.
        Await("the downloads", [] { return BundledContentManager::Instance()->IsQueueFinished(); });
        ASSERT_FALSE(BundledContentManager::IsBundleAvailable(c_bundle));
        services::BundleCache::ClearAllCachedVersions("i_logicbulletmanager");
        Own().GetFiles().Hide(std::string("Linux/") + c_bundle);
        Tap("Battle");
    }
    void BringItBack() { Own().GetFiles().Restore(std::string("Linux/") + c_bundle); }
    // Works on a copy of the requests. More than one log is a failure too, so a match that reports
    // twice is noticed.
    services::Json OnlyLoadingLog() {
        auto requests = Levers().RequestsSeen();
        std::erase_if(requests, [](const auto& request) { return request.key != "LogLoadingGameplay"; });
        EXPECT_EQ(requests.size(), 1u);
        return requests.at(0).attributes["log"];
    }
};

TEST_F(ALostUnit, ReloadsTheGameAndTheNextMatchPlays) {
    // The file comes back only after loading has been given up, so this match is lost and the next
    // one can succeed.
    Await(GameStates::CleanUp);
    BringItBack();
    EnterFrontEnd();
    EXPECT_EQ(OnlyLoadingLog()["success"], services::Json(false));
    EnterBattle();
}

TEST_F(ALostUnit, ThatComesAtTheSecondTryCostsNoReload) {
    // Waits for the first recorded error and then restores the file, so that a later try of the
    // same match finds it.
    Await("the failure", [] { return AssetBundles::AssetBundleManager::DownloadingErrors().contains(c_bundle); });
    BringItBack();
    // Either end stops the wait, so a reload shows up as a wrong state below and not as a wait
    // that runs out.
    Await("the end of loading", [] { return State() == GameStates::InGame || State() == GameStates::CleanUp; });
    EXPECT_EQ(State(), GameStates::InGame);
    Wait(1);
    EXPECT_EQ(OnlyLoadingLog()["success"], services::Json(true));
}

class DataWarning : public testing::Test, public RealClient {};

TEST_F(DataWarning, IsReadAndClosedByItsButton) {
    EnterFrontEnd();
    BundledContentManager::ShowDataDownloadWarningDialog();
    Await("the warning", [] { return FindInReach("DLG_Info/Button") != nullptr; });
    Wait(1);
    EXPECT_THAT(Find("DLG_Info")->GetComponentsBelow<UIText>(),
                testing::Contains(testing::Property(&UIText::Text, "More to download")));
    EXPECT_THAT(LabelFaults(), testing::IsEmpty());
    // A drag that ends where it began is a tap, here in the corner beside the dialog.
    Drag({5, 5}, {5, 5});
    Wait(1);
    EXPECT_TRUE(UIDialogManager::Instance()->IsDialogActive()) << "a tap beside it is no answer";
    Tap("DLG_Info/Button");
    Wait(1);
    EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued());
}

class WhatIsNew : public testing::Test, public RealClient {
protected:
    static bool IsQueued() { return UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_WhatsNew>(); }
};

TEST_F(WhatIsNew, HoldsTheFrontEndBackAtTheSecondStartUntilItIsRead) {
    EnterFrontEnd();
    EXPECT_EQ(WhatsNewManager::TryGetSavedVersionNumber(), "");  // a new player has no use for it

    Restart();
    Await(GameStates::WaitForAuth);
    // Keeps the dialog in the queue without it being displayed, so the client is held back for as
    // long as the test needs.
    DialogDisplayer::Instance()->SetStopOperations(true);  // only the wait is of interest
    Await("the dialog", IsQueued);
    Await("its ground", [] { return Find("BundleLoading") && ScreenFade::FadeAmount() == 0; });
    // Looks at the fade every tenth of a second for five seconds, since a short flash of black
    // would slip through a single check at the end.
    for (int i = 0; i < 50; ++i) {
        Wait(0.1);
        ASSERT_EQ(ScreenFade::FadeAmount(), 0) << "the news stand on black";
    }
    // The presence already says front end while the state machine is still held at the check and
    // the 3D scene isn't loaded.
    EXPECT_EQ(OwnPresence::Code(), "FE");
    EXPECT_EQ(State(), GameStates::BundlesCheckProgress);
    EXPECT_FALSE(engine::Scenes::Find(CorvaneFSM::c_frontend3DSceneName));

    // The version is saved before the dialog closes, which is why the third start below goes
    // straight to the front end.
    WhatsNewManager::SaveShownVersionNumber();
    UIDialogManager::Instance()->PeekDialog()->CloseNow();
    EnterFrontEnd();
    Wait(2);
    EXPECT_TRUE(IsUncovered());

    Restart();
    Await("the front end", [] { return IsQueued() || State() == GameStates::FrontEnd; });
    EXPECT_FALSE(IsQueued());
}

}  // namespace
