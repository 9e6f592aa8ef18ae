#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/canvas/late_atlases.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/content/text_asset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/device/stored_settings.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/time/routine.h"
#include "game/appflow/appflow_checks.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_checks.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_metadata.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/appflow/bundles/rules/packing.h"
#include "game/appflow/bundles/rules/sources.h"
#include "game/appflow/bundles/scene_loader.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/deck_bundles.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/appflow/downloads/shown/bundled_image.h"
#include "game/appflow/downloads/shown/loading_bar.h"
#include "game/appflow/downloads/shown/sprite_atlas_loader.h"
#include "game/appflow/downloads/shown/storage_overlay.h"
#include "game/appflow/downloads/shown/unused_assets_unloader.h"
#include "game/appflow/offline/offline_match.h"
#include "game/appflow/root/content_on_device.h"
#include "game/appflow/root/preloader.h"
#include "game/appflow/screens/indicators.h"
#include "game/appflow/units/bundles_check.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/client/game_types.h"
#include "game/core/services/asset_resource.h"
#include "game/core/settings/settings.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_services.h"
#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/sim/replay/replay.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/units/stats/unit_container.h"
#include "services/analytics.h"
#include "services/bundles/cache.h"
#include "services/disk_space.h"
#include "services/web_request.h"

namespace {

namespace fs = std::filesystem;
using Bundles = AssetBundles::AssetBundleManager;
using ManagerState = BundledContentManager::InternalState;
using testing::ElementsAre;
using testing::HasSubstr;

// A small content: "units/knight" extends a file of "units/common". It is played in place, or packed and served.
class Delivery : public testing::Test {
protected:
    Delivery() {
        RegisterGameTypes();
        Write("settings/BundleSource.json", R"({"asset": "AssetBundleSource_PackagedAssets"})");
        Write("resources/BundleMetadata.json", R"({"asset": "BundleMetadata"})");
        Write("resources/BundleContents.json",
              R"({"asset": "BundleContents", "m_manifestSource": "settings/BundleSource",
            "m_rules": [{"bundle": "units/{id}", "group": "Units", "for": "units/{id}/*"},
                        {"bundle": "ui/art.{id}", "group": "Art", "for": "art/{id}/*"},
                        {"bundle": "units/frontend/f_{id}", "group": "Art", "holds": "UnitFrontEnd", "for": "front/{id}_FrontEnd"},
                        {"bundle": "arena/field", "group": "Art", "files": ["scenes/Field"]}],
            "m_downloadPhases": [{"m_phaseId": "init", "m_bundleGroupsRequired": ["Units"]},
                                 {"m_phaseId": "All", "m_bundleGroupsRequired": ["*"]}]})");
        Write("units/common/body.json", "{}");
        Write("units/knight/Knight.json", R"({"extends": "units/common/body"})");
        Write("art/hd/note.txt", "sharp");
        Write("art/sd/note.txt", "blurred");
        Write("art/hd/dot.svg", R"(<svg width="2" height="2"><rect width="2" height="2"/></svg>)");
        Write("art/hd/sa_dots.json", R"({"asset": "SpriteAtlas", "sprites": ["art/hd/dot"]})");
        Write("front/knight_FrontEnd.json", R"({"asset": "UnitContainerFrontEnd"})");
        Write("front/ghost_FrontEnd.json", "{}");
        Write("scenes/Field.json", R"({"objects": [{"name": "Grass"}]})");
    }
    ~Delivery() override {
        engine::ResetProcess();
        fs::remove_all(folder);
    }

    void Write(const std::string& file, const std::string& text) {
        engine::WriteFileSafely(folder / "source" / file, text);
    }
    void Restart(const char* content) {
        engine::ResetProcess();
        engine::DataFolder::Open(folder / "data");
        engine::Content::Open(folder / content);
        engine::Device::Current().reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
        engine::Device::Current().systemMemory = 1500;
        services::DiskSpace::SetFreeMegabytes(1000);
    }
    void Begin() {
        downloads = engine::SceneObject::New("downloads").AddComponent<BundledContentManager>();
        downloads->Begin();
        Await([&] { return downloads->IsIdle(); });
    }
    void StartPackaged() {
        Restart("source");
        Begin();
    }
    void StartPacked() {
        Restart("source");
        PackBundles(folder / "pack", std::string(services::c_localFileAddress));
        Restart("pack/content");
        asked.clear();
        services::WebRequest::ServeLocally([this](std::string_view target) {
            services::WebResponse answer{200, engine::ReadFile(folder / "pack/bundles" / target.substr(1)).value(), {}};
            asked.emplace_back(target.substr(target.rfind('/') + 1));
            if (asked.back() == "common" && spoil) spoil(answer);
            return answer;
        });
        Begin();
    }
    static void Await(const std::function<bool()>& isOver) {
        for (int frame = 0; !isOver(); ++frame) {
            ASSERT_LT(frame, 50'000);
            engine::Loop::RunFrame(0.1);
            std::this_thread::sleep_for(std::chrono::microseconds(100));  // archives are read by other threads
        }
    }
    static void Settle() {
        Await([] { return !Bundles::IsBusy(); });
        engine::Loop::RunFrame(0.1);
    }
    void Download(const std::string& phase) {
        downloads->RequestToDownloadPhase(phase);
        Await([&] { return downloads->IsQueueFinished(); });
    }
    static AssetBundles::AssetLoadPtr LoadKnight() {
        return Bundles::LoadAssetAsync<engine::SceneObject>("units/knight", "a/KNIGHT.json");
    }

    const fs::path folder = fs::temp_directory_path() / ("corvane-delivery-" + std::to_string(getpid()));
    engine::Ref<BundledContentManager> downloads;
    std::vector<std::string> asked;
    std::function<void(services::WebResponse&)> spoil;  // the answer for "units/common"
};

TEST_F(Delivery, AnAssetLivesAsLongAsItsLastUserAndComesAgain) {
    for (const bool packed : {false, true}) {
        packed ? StartPacked() : StartPackaged();
        for (int round = 0; round < 2; ++round) {
            EXPECT_FALSE(engine::Content::Load("units/knight/Knight"));
            const auto first = LoadKnight(), second = LoadKnight();
            Settle();
            const engine::Ref<engine::Object> knight = first->GetAsset();
            first->GetAssetBundleReference()->Release();
            first->GetAssetBundleReference()->Release();
            Bundles::LoadAssetBundle("arena/field");
            second->GetAssetBundleReference()->Release();
            EXPECT_TRUE(knight) << "releases wait while anything loads";
            Settle();
            EXPECT_FALSE(knight);
            EXPECT_FALSE(Bundles::IsAssetBundleLoaded("units/common"));
            Bundles::UnloadAssetBundle("arena/field", true);
        }
    }
}

TEST_F(Delivery, AnAssetThatIsWrittenInPlaceEndsWithItsFile) {
    Write("units/knight/mind.json", R"({"asset": "UnitContainer", "m_aiData": {"asset": "UnitAIData"}})");
    StartPackaged();
    const auto load = Bundles::LoadAssetAsync<UnitContainer>("units/knight", "mind");
    Settle();
    const auto mind = load->GetAsset<UnitContainer>()->m_aiData;
    EXPECT_TRUE(mind);
    load->GetAssetBundleReference()->Release();
    EXPECT_FALSE(mind);
}

TEST_F(Delivery, AnArchiveWithABuiltInFileIsNeverCached) {
    StartPacked();
    engine::AssetBundle::Open("squatter", {{"units/common/body.json", "{}"}});
    const auto knight = LoadKnight();
    Await([&] { return knight->IsDone(); });
    EXPECT_THAT(knight->GetErrorString(), HasSubstr("is built in, or belongs to another bundle"));
    EXPECT_TRUE(fs::is_empty(services::BundleCache::Path() / "common"));
}

TEST_F(Delivery, AfterAFailureAndItsRetryEveryUserKeepsItsAssets) {
    StartPacked();
    spoil = [](services::WebResponse& answer) { answer.code = 404; };
    const auto first = LoadKnight(), second = LoadKnight();
    Await([&] { return first->IsDone(); });
    EXPECT_NE(first->GetErrorString(), "");
    spoil = {};
    Settle();  // the idle manager tries again
    first->GetAssetBundleReference()->Release();
    EXPECT_TRUE(second->GetAsset());
    EXPECT_EQ(Bundles::HasBundleDownloaded("units/common")->m_refCountIndirect, 1);
    second->GetAssetBundleReference()->Release();
    EXPECT_EQ(Bundles::LoadedAssetBundles().size(), 1u) << "the manifest";
}

TEST_F(Delivery, APhaseEndsWellOnceTheCauseOfItsFailureIsGone) {
    const std::function<void(services::WebResponse&)> causes[] = {
        [](auto& answer) { answer.code = 404; }, [](auto& answer) { answer.networkError = "cut"; },
        [](auto& answer) { answer.body[40] ^= 1; }, [](auto&) { services::DiskSpace::SetFreeMegabytes(0); }};
    for (const auto& cause : causes) {
        fs::remove_all(folder / "data");
        spoil = cause;
        StartPacked();
        bool calledBack = false;
        EXPECT_FALSE(downloads->RequestToDownloadPhase("init", [&](bool, const auto&) { calledBack = true; }));
        Await([&] { return std::ranges::count(asked, "common") == 3; });
        EXPECT_FALSE(Bundles::IsBundleCached("units/common"));
        EXPECT_EQ(downloads->GetState(), &cause == &causes[3] ? ManagerState::Error : ManagerState::DownloadingPhase);
        spoil = {};
        services::DiskSpace::SetFreeMegabytes(1000);
        Await([&] { return calledBack; });
        EXPECT_TRUE(downloads->IsPhaseAvailable("init"));
        EXPECT_FALSE(downloads->IsPhaseAvailable("All"));
        EXPECT_EQ(Bundles::LoadedAssetBundles().size(), 1u);
    }
}

TEST_F(Delivery, AnalyticsFollowAPhaseStepByStepAndHearOfItsErrorOnce) {
    spoil = [](services::WebResponse& answer) { answer.code = 404; };
    StartPacked();
    downloads->RequestToDownloadPhase("init");
    Await([&] { return std::ranges::count(asked, "common") == 3; });
    spoil = {};
    Await([&] { return downloads->IsQueueFinished(); });

    std::vector<std::string> told, steps;
    for (const auto& event : services::Analytics::LastEvents()) {
        const services::Json& values = event.values;
        const std::string state = values["state"].AsString();
        if (state == "inProgress") steps.push_back(values["percentage"].AsString());
        if (state != "inProgress")
            told.push_back(values["name"].AsString() + " " + state + values["context"].AsString());
    }
    EXPECT_THAT(told, ElementsAre("init started", "init errorHTTP: HTTP/1.1 404", "units/common completed",
                                  "units/knight completed", "init completed"));
    ASSERT_EQ(steps.size(), 20u);
    EXPECT_EQ(steps[0] + " " + steps[1] + " " + steps[19], "0 0.05 0.95");
}

TEST_F(Delivery, ALaterStartFetchesOnlyWhatChangedOrWasDamaged) {
    StartPacked();
    std::int64_t percent = 0;
    downloads->OnProgressChanged.Add(
        [&](bool, std::int64_t, std::int64_t now, std::int64_t) { percent = std::max(percent, now); });
    Download("All");
    EXPECT_EQ(percent, 100);
    EXPECT_THAT(asked, testing::AllOf(testing::Contains("art.hd"), testing::Not(testing::Contains("art.sd"))));

    Write("units/knight/Knight.json", R"({"extends": "units/common/body", "layer": "UI"})");
    engine::WriteFileSafely(services::BundleCache::Path() / "i_retired/old", "");
    StartPacked();
    Download("All");
    EXPECT_THAT(asked, ElementsAre("_manifest_", "knight"));
    EXPECT_FALSE(fs::exists(services::BundleCache::Path() / "i_retired"));

    engine::WriteFileSafely(fs::directory_iterator(services::BundleCache::Path() / "common")->path(), "damaged");
    StartPacked();
    const auto knight = LoadKnight();
    Settle();
    EXPECT_TRUE(knight->GetAsset());
    EXPECT_THAT(asked, ElementsAre("_manifest_", "common"));
}

TEST_F(Delivery, ASingleBundleBringsItsDependenciesFirstAndARestartLosesNoJob) {
    StartPacked();
    EXPECT_FALSE(downloads->RequestToDownloadBundle("units/knight"));
    Await([&] { return downloads->IsQueueFinished(); });
    EXPECT_THAT(asked, ElementsAre("_manifest_", "common", "knight"));
    downloads->RequestToDownloadPhase("All");
    downloads->RestartDownload();
    Await([&] { return downloads->IsPhaseAvailable("All"); });
}

TEST_F(Delivery, WithoutRoomAPhaseIsRefusedWithOneDialog) {
    StartPacked();
    services::DiskSpace::SetFreeMegabytes(49);
    EXPECT_TRUE(downloads->RequestToDownloadPhase("init"));
    const auto dialog = UIDialogManager::Instance()->PeekDialog();
    EXPECT_TRUE(downloads->RequestToDownloadPhase("All"));
    EXPECT_TRUE(dialog && dialog == UIDialogManager::Instance()->PeekDialog());
    EXPECT_TRUE(downloads->IsQueueFinished());
}

TEST_F(Delivery, APlaceThatServesSeveralGroupsIsNamedOnce) {
    StartPacked();
    const BundleContents_QM& contents = *BundleContents_QM::Instance();
    EXPECT_THAT(contents.GetAllBundleGroupNames(), ElementsAre("Units", "Art"));
    EXPECT_THAT(contents.GetAllSources(), ElementsAre(contents.GetActiveSourceForBundle("units/common")));
}

TEST_F(Delivery, MegabytesCountAGroupForEachOfItsPhasesAndNeverGoBack) {
    StartPacked();
    constexpr std::int64_t c_megabyte = 1 << 20;
    std::vector<BundleMetadata::MetadataEntry> sizes;
    for (const std::string& bundle : Bundles::AllBundleNamesInManifest()) sizes.push_back({bundle, c_megabyte / 2});
    BundleMetadata::Instance()->SetEntries(sizes);
    downloads->Begin();
    Await([&] { return downloads->IsIdle(); });

    EXPECT_EQ(downloads->GetTotalBytesForAllPhases(), 4 * c_megabyte);
    EXPECT_EQ(downloads->GetMegabytesPhaseMessage("All"), "0.0MB / 3.0MB");
    Download("init");
    EXPECT_EQ(LoadingProgressIndicator::GetContentUpdateMessage(), "2.0MB / 4.0MB");
    EXPECT_EQ(downloads->GetMegabytesPhaseMessage("All"), "2.0MB / 3.0MB");
}

TEST_F(Delivery, ABundleThatIsHeldAsADependencyOutlastsItsOwnUsers) {
    StartPackaged();
    EXPECT_EQ(Bundles::GetDependencyNamesAsDebugString("units/knight"), "units/common");
    EXPECT_FALSE(Bundles::LoadedAssetBundleContainsAsset("body", "units/common"));
    Bundles::LoadBundleAsDependency("units/common");
    Settle();
    Bundles::UnloadAssetBundle("units/common", true);
    EXPECT_TRUE(Bundles::LoadedAssetBundleContainsAsset("body", "units/common"));
    EXPECT_FALSE(Bundles::LoadedAssetBundleContainsAsset("Knight", "units/common"));
}

TEST_F(Delivery, AnUnsupportedAddressEndsItsOperationWithAnError) {
    StartPacked();
    dynamic_cast<AssetBundleSource_GenericHTTP&>(*engine::Content::Load("settings/BundleSource")).m_genericCdnUrl =
        "ODR://a";
    const auto knight = LoadKnight();
    Settle();
    EXPECT_THAT(knight->GetErrorString(), HasSubstr("not supported"));
    EXPECT_THAT(asked, ElementsAre("_manifest_"));
}

TEST_F(Delivery, StorageIsJudgedInWholeMegabytes) {
    using enum BundledContentManager::StorageSpaceState;
    StartPackaged();
    constexpr std::int64_t c_megabyte = 1 << 20;
    const struct {
        int free;
        std::int64_t bytes;
        BundledContentManager::StorageSpaceState state;
    } cases[] = {{49, 0, Full}, {50, 0, OK}, {300, 301 * c_megabyte - 1, OK}, {300, 301 * c_megabyte, Critical}};
    for (const auto& [free, bytes, state] : cases) {
        services::DiskSpace::SetFreeMegabytes(free);
        EXPECT_EQ(downloads->GetStorageState(bytes, false), state) << free << " " << bytes;
    }
}

TEST_F(Delivery, EachKindOfWatchCallsBackOnceWhenItsThingIsThere) {
    using enum BundledContentManager::Watch::Type;
    StartPacked();
    std::vector<std::string> seen;
    for (const auto& [type, name] : {std::pair(Phase, "All"), {BundleGroup, "Units"}, {Bundle, "arena/field"}}) {
        downloads->AddWatch(type, name, [&seen, called = std::string(name)] { seen.push_back(called); });
    }
    EXPECT_EQ(downloads->GetNextDependant("units/knight"), "units/common");
    Download("All");
    EXPECT_THAT(seen, ElementsAre("Units", "All")) << "a bundle's waits until it is loaded";
    Bundles::LoadAssetBundle("arena/field");
    Settle();
    EXPECT_THAT(seen, ElementsAre("Units", "All", "arena/field"));
    EXPECT_EQ(downloads->GetNextDependant("units/knight"), "");
}

TEST_F(Delivery, TheDevicesMemoryChoosesTheVariantAndTheOnlyOneServesAll) {
    for (const auto& [megabytes, text] : {std::pair(1499, "blurred"), {1500, "sharp"}, {0, "sharp"}}) {
        if (megabytes == 0) fs::remove_all(folder / "source/art/sd");
        Restart("source");
        engine::Device::Current().systemMemory = megabytes;
        Begin();
        const auto note = Bundles::LoadAssetAsync<engine::TextAsset>("ui/art", "note");
        Settle();
        EXPECT_EQ(note->GetAsset<engine::TextAsset>()->text, text) << megabytes;
    }
}

TEST_F(Delivery, TheFirstPreferredVariantIsTakenAndAnotherOnlyWithAWarning) {
    StartPackaged();
    std::string logged;
    const engine::LogSink before =
        engine::SetLogSink([&](engine::LogLevel, std::string_view line) { logged.append(line) += '\n'; });
    const auto chosen = [](std::vector<std::string> preferred) {
        Bundles::SetActiveVariants(std::move(preferred));
        return Bundles::RemapVariantName("ui/art");
    };
    EXPECT_EQ(chosen({"sd", "hd"}), "ui/art.sd");
    EXPECT_EQ(chosen({"ultra", "hd", "sd"}), "ui/art.hd");
    EXPECT_EQ(logged, "");
    const std::string first = chosen({"ultra"});
    EXPECT_THAT(logged, HasSubstr("no matching active variant: " + first));
    logged.clear();
    EXPECT_EQ(Bundles::GetLogMode(), Bundles::LogMode::All);
    Bundles::SetLogMode(Bundles::LogMode::JustErrors);
    EXPECT_EQ(chosen({"ultra"}), first);
    EXPECT_EQ(logged, "");
    engine::SetLogSink(before);
}

TEST_F(Delivery, ANewReleaseEmptiesTheCacheOnceIfTheContentSaysSo) {
    StartPacked();
    Download("init");
    BundleContents::Instance()->ClearAllCachedBundlesOnUpdate = true;
    for (const bool isNew : {true, false}) {
        Bundles::Initialize();
        EXPECT_EQ(Bundles::IsBundleCached("units/common"), !isNew);
        Bundles::LoadAssetBundle("units/common");
        Settle();
    }
}

TEST_F(Delivery, ADamagedFileOfRequestsGivesAnEmptyList) {
    const std::string sound =
        R"({"ID": "Current Session | 1", "Status": 4, "ShowPopup": true, "BundleSet": ["UnitsKnight"]})";
    for (const std::string& text :
         {"[" + sound + "]", "[" + sound, "[" + sound + R"(, {"Status": 9}])", std::string("7")}) {
        StartPackaged();
        engine::WriteFileSafely(BundledContentManagerRuntime::SaveFile(), text);
        const auto& requests = BundledContentManagerRuntime::Instance()->DownloadRequests();
        ASSERT_EQ(requests.size(), text == "[" + sound + "]" ? 1u : 0u) << text;
        if (requests.empty()) continue;
        EXPECT_EQ(requests[0]->ID, "Past Session | 1");
        EXPECT_EQ(requests[0]->Status, BundledContentDownloadStatus::CompleteNotShown);
    }
}

TEST_F(Delivery, NamesBecomeVariablesAndPositionsIgnoreTheirCase) {
    for (const auto& [name, variable] : {std::pair("ui/generic_ui.hd", "UIGenericUI"),
                                         {"ar_mode", "ARMode"},
                                         {"units/ingame/i_uarcher", "UnitsIngameIUarcher"},
                                         {"/one__two.sd", "OneTwo"}}) {
        EXPECT_EQ(BundleNameUtilities::BundleNameToVaraibleName(name), variable);
    }
    EXPECT_EQ(BundleNameUtilities::BundleNameToVaraibleName("shop/tier2"),
              BundleNameUtilities::GetShopBundleNameByPlayerTier(2));
    EXPECT_EQ(SpriteAtlasUtilities::AtlasNameToVaraibleName(SpriteAtlasNames::DeeplinkIcons), "DeeplinkIcons");

    Write("units/knightb/note.txt", "sharp");
    Write("units/knight_c/c.txt", "");
    Write("units/knight2/d.txt", "");
    const fs::path source = folder / "source";
    EXPECT_TRUE(BundleNameUtilities::FilesAreEqual_Hash(source / "art/hd/note.txt", source / "units/knightb/note.txt"));
    EXPECT_FALSE(BundleNameUtilities::FilesAreEqual_Hash(source / "art/hd/note.txt", source / "art/sd/note.txt"));
    StartPackaged();
    const std::vector<std::string> names = BundlesSet_QM::Empty().BundleNamesFromPosition;
    EXPECT_THAT(std::vector(names.end() - 4, names.end()),
                ElementsAre("UnitsKnight", "UnitsKnight2", "UnitsKnightb", "UnitsKnightC"));
}

TEST_F(Delivery, ADeckWithAnUnknownCardIsNotPlayed) {
    engine::Content::Open();
    OfflineMatch::Setup setup{7, {*OfflineMatch::LoadDeck("A"), DeckData("generalBrugnarr", {"uFootman", "uNobody"})}};
    OfflineMatch match(setup);
    EXPECT_TRUE(GameManager::Instance()->IsInIdleState());
    EXPECT_THROW(match.Run(), engine::Error);
    EXPECT_THAT(Bundles::AssetBundleReferences(), testing::IsEmpty());
}

TEST_F(Delivery, AScenesLoadCanBeHeldOrAbandonedAndAnUnlistedBundleBlocksNothing) {
    StartPackaged();
    const auto lost = Bundles::LoadAssetAsync<engine::TextAsset>("units/nobody", "note");
    for (const bool abandons : {true, false}) {
        const auto load = QM::SceneLoader::LoadSceneAsync("Field", engine::LoadSceneMode::Additive, false);
        Await([&] { return !load->KeepWaiting(); });
        EXPECT_FALSE(engine::Scenes::FindObject("Grass"));
        EXPECT_EQ(load->NormalizedProgress(), 1) << "as far as it goes by itself";
        EXPECT_EQ(load->GetAssetBundleReference(), QM::SceneLoader::HeldBundles().back());
        if (abandons) load->Abandon();
        load->ActivateScene();
        Settle();
        EXPECT_EQ(engine::Scenes::FindObject("Grass") == nullptr, abandons);
    }
    EXPECT_THAT(lost->GetErrorString(), HasSubstr("not listed"));
    QM::SceneLoader::ReleaseBundledScenes();
    EXPECT_FALSE(engine::Scenes::Exists("Field"));
}

TEST_F(Delivery, ASetThatWasPausedGoesOnInTheNextRunByItsNames) {
    struct InMatch : DownloadSurroundings {
        bool IsInFrontEnd() const override { return false; }
    } inMatch;
    StartPacked();
    DownloadSurroundings::Set(&inMatch);
    BundlesSet_QM set = BundlesSet_QM::Empty();
    EXPECT_THAT(set.BundleNamesFromPosition, testing::SizeIs(6));
    set.Set("units/knight", true);
    ContentOnDevice::HandIn();
    MatchContent::Get().RequestToDownloadBundleSet(set.GetIntArray(), true);

    Write("units/archer/Archer.json", "{}");  // moves the knight's position
    spoil = [](services::WebResponse& answer) { answer.code = 404; };
    StartPacked();
    const auto& requests = BundledContentManagerRuntime::Instance()->DownloadRequests();
    Await([&] { return std::ranges::count(asked, "common") == 2; });
    EXPECT_EQ(requests.at(0)->Status, BundledContentDownloadStatus::InProgress);
    spoil = {};
    Await([&] { return requests.at(0)->Status == BundledContentDownloadStatus::CompletedQueued; });
    BundlesSet_QM here;
    here.Init();
    EXPECT_TRUE(here.Get("units/knight") && here.Get("UnitsCommon") && !here.Get("units/archer"));

    BundledContentManagerRuntime::Instance()->ClearHistory();
    StartPacked();
    EXPECT_THAT(BundledContentManagerRuntime::Instance()->DownloadRequests(), testing::IsEmpty());
}

TEST_F(Delivery, PicturesAndAtlasesComeLate) {
    Write("picture.json",
          R"({"components": [{"class": "RectTransform"}, {"class": "Image"}, {"class": "UIImageAssetBundleLoader",
        "m_image": "./", "m_assetBundleName": "ui/art", "m_assetName": "dot", "m_unloadTexture": true}]})");
    Write("lost.json",
          R"({"components": [{"class": "RectTransform"}, {"class": "Image"}, {"class": "UIImageAssetBundleLoader",
        "m_image": "./", "m_assetBundleName": "ui/art", "m_assetName": "nothing", "m_unloadTexture": true}]})");
    StartPacked();
    auto& picture = engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("picture")));
    const engine::Image& image = *picture.GetComponent<engine::Image>();
    EXPECT_EQ(image.GetColor().a, 0);
    Await([&] { return image.GetColor().a == 1; });
    picture.GetComponent<UIImageAssetBundleLoader>()->Populate();
    Settle();
    engine::DestroyNow(&picture);
    EXPECT_FALSE(Bundles::IsAssetBundleLoaded("ui/art.hd"));

    auto& lost = engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("lost")));
    EXPECT_EQ(Bundles::AssetBundleReferences().size(), 1u);
    Settle();
    Settle();
    EXPECT_EQ(lost.GetComponent<engine::Image>()->GetColor().a, 0) << "or it would be a white box";
    EXPECT_THAT(Bundles::AssetBundleReferences(), testing::IsEmpty());

    SpriteAtlasLoaderManager::Instance()->Setup();
    EXPECT_FALSE(engine::LateAtlases::Find("sa_dots"));
    Await([] { return engine::LateAtlases::Find("sa_dots") != nullptr; });
    EXPECT_EQ(Bundles::AssetBundleReferences().size(), 1u);
    EXPECT_TRUE(BundleContents::Instance()->GetSpriteFromAtlasInBundle("sa_dots", "dot"));
}

TEST_F(Delivery, TheFrontEndSharesAUnitAndGivesUpOneWithoutAContainer) {
    StartPackaged();
    FrontEndUnitLoader& units = *FrontEndUnitLoader::Instance();
    EXPECT_FALSE(units.Request("nobody"));
    const auto first = units.Request("knight"), second = units.Request("knight"), ghost = units.Request("ghost");
    Await([&] { return first->UnitAsset().IsLoaded() && units.Units().size() == 1; });
    first->Release();
    Settle();
    EXPECT_TRUE(second->UnitAsset().FrontEndUnitContainer());
    EXPECT_FALSE(ghost->UnitAsset().IsLoaded());
    units.UnloadAll();
    EXPECT_THAT(Bundles::AssetBundleReferences(), testing::IsEmpty());
}

TEST_F(Delivery, TheRealContentFillsTheBarOutlastsAFullDiskAndPlaysTheSameMatchAsPackaged) {
    engine::Content::Open();
    OfflineMatch::Setup setup{7, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}};
    PackBundles(folder / "pack", std::string(services::c_localFileAddress));
    const std::int32_t packaged = OfflineMatch(setup).Run().stateHash;

    setup.startProcess = [this] {
        Restart("pack/content");
        services::WebRequest::ServeLocally([this](std::string_view target) {
            return services::WebResponse{200, engine::ReadFile(folder / "pack/bundles" / target.substr(1)).value(), {}};
        });
        Begin();
        const auto make = [](const char* path) -> engine::SceneObject& {
            return engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)));
        };
        const auto* const fill = make("ui/download_bar").GetComponentsBelow<engine::Image>().back();
        const auto* const overlay = make("ui/storage_overlay").GetComponent<AssetBundlePopupErrorOverlay>();
        AssetBundleLoadingBar::CanShowLoadingBar() = true;
        downloads->RequestToDownloadPhase("Core");
        Await([&] { return fill->FillAmount() > 0.5f; });
        services::DiskSpace::SetFreeMegabytes(0);
        Await([&] { return overlay->IsShown(); });
        services::DiskSpace::SetFreeMegabytes(1000);
        Await([&] { return !overlay->IsShown() && downloads->IsQueueFinished(); });
    };
    std::optional<OfflineMatch> match(setup);
    Await([&] { return GameManager::Instance()->AreUnitsLoaded(); });
    while (match->RunFrame(OfflineMatch::c_frameSeconds)) continue;
    const OfflineMatch::Result downloaded = match->GetResult();
    EXPECT_EQ(downloaded.stateHash, packaged);

    match.reset();
    engine::Content::Open();
    const OfflineMatch::Result& replayed = match.emplace(std::make_shared<GameReplay>(downloaded.recording)).Run();
    EXPECT_EQ(replayed.divergence, "");
    EXPECT_EQ(replayed.stateHash, packaged);
}

TEST_F(Delivery, ASourceOfTheCloudOrOfADeveloperGivesItsAddresses) {
    Write("developer.json",
          R"({"asset": "AssetBundleSource_LocalDevServer", "m_devServerAddress": "http://desk:7888"})");
    Write("cloud.json", R"({"asset": "AssetBundleSource_AmazonS3",
        "m_devSourceSettings": {"m_S3BucketName": "dev", "m_S3Region": "north"},
        "m_liveSourceSettings": {"m_S3BucketName": "live", "m_useCloudfront": true, "m_cloudFrontDomain": "near"}})");
    Restart("source");
    QM::Settings::Instance().AssetBundlePathPrefix = "v1/";
    const auto& developer = dynamic_cast<AssetBundleSource&>(*engine::Content::Load("developer"));
    EXPECT_EQ(developer.GetSourceName(), "GenericHTTP");
    EXPECT_EQ(developer.GetBundleURL("ui/art.hd"), "http://desk:7888/Linux/ui/art.hd");

    auto& cloud = dynamic_cast<AssetBundleSource_AmazonS3&>(*engine::Content::Load("cloud"));
    EXPECT_EQ(cloud.GetBundleURL("ui/art.hd"), "https://s3.north.amazonaws.com/dev/v1/Linux/ui/art.hd");
    EXPECT_EQ(cloud.GetBundleListURL(), "https://s3.north.amazonaws.com/dev/?list-type=2&prefix=v1/");

    cloud.m_devSourceSettings.m_S3AccessKeyId = "id";
    setenv("CORVANE_STORAGE_SECRET", "secret", 1);
    engine::Clock::SetUtcNow(std::chrono::system_clock::from_time_t(1'000'000'000));
    // The signature was worked out with another implementation of the hashes.
    EXPECT_EQ(cloud.BuildS3PreSignedURL("https://dev.s3.north.amazonaws.com/", {{"prefix", "v1/"}}),
              "https://dev.s3.north.amazonaws.com/?X-Amz-Algorithm=AWS4-HMAC-SHA256"
              "&X-Amz-Credential=id%2F20010909%2Fnorth%2Fs3%2Faws4_request&X-Amz-Date=20010909T014640Z"
              "&X-Amz-Expires=86400&X-Amz-SignedHeaders=host&prefix=v1/"
              "&X-Amz-Signature=cc890972bbc461f571612a9ee082b2fe1121a8df267762cff2488773a3949318");
    unsetenv("CORVANE_STORAGE_SECRET");
    EXPECT_THROW(cloud.BuildS3PreSignedURL("http://desk/"), engine::Error);

    QM::BuildConfig submission;
    submission.QM_SUBMISSION = true;
    QM::Settings::Instance().BuildConfig = &submission;
    EXPECT_EQ(cloud.GetBundleURL("ui/art.hd"), "https://near.cloudfront.net/v1/Linux/ui/art.hd");
}

TEST_F(Delivery, WhatIsCachedIsLoadedWithoutARequestAndAllCanBeUnloaded) {
    for (const auto unloadAll : {Bundles::UnloadAllAssetBundles, Bundles::ForceUnloadAllAssetBundles}) {
        StartPacked();
        Download("init");
        asked.clear();
        Bundles::LoadCachedBundles();
        EXPECT_TRUE(Bundles::GetAssetBundleLoadOp("units/knight"));
        EXPECT_FALSE(Bundles::HasBundleDownloaded("units/knight"));
        Settle();
        EXPECT_FALSE(Bundles::GetAssetBundleLoadOp("units/knight"));
        EXPECT_TRUE(Bundles::HasBundleDownloaded("units/knight") && Bundles::HasBundleDownloaded("units/common"));
        EXPECT_FALSE(Bundles::HasBundleDownloaded("arena/field"));
        EXPECT_THAT(asked, testing::IsEmpty());

        const auto load =
            Bundles::LoadAssetAsync<engine::SceneObject>("units/knight", "Knight", false);  // counts twice
        Settle();
        const engine::Ref<engine::Object> knight = load->GetAsset();
        EXPECT_TRUE(knight);
        unloadAll();
        EXPECT_FALSE(knight);
        EXPECT_EQ(Bundles::LoadedAssetBundles().size(), 0u);
        EXPECT_FALSE(Bundles::IsManifestDownloaded());

        downloads->Begin();
        Await([&] { return downloads->IsIdle(); });
        const auto again = LoadKnight();
        Settle();
        EXPECT_TRUE(again->GetAsset());
    }
}

TEST_F(Delivery, ABundlesProgressAndWhereaboutsAreKnown) {
    StartPackaged();
    Bundles::LoadAssetBundle("units/common");
    ASSERT_TRUE(Bundles::GetAssetBundleLoadOp("units/common"));
    EXPECT_EQ(Bundles::GetDownloadProgress("units/common"), 1) << "it only has to be opened";
    for (const bool isThere : {false, true}) {
        isThere ? Download("init") : StartPacked();
        EXPECT_EQ(Bundles::GetDownloadProgress("units/common"), isThere ? 1 : 0);
        EXPECT_EQ(Bundles::BundleCacheChecks().at("units/common"), isThere);
        EXPECT_EQ(BundledContentManager::IsBundleDownloaded("units/common"), isThere);
    }
}

TEST_F(Delivery, ASoundControllerIsFoundInTheBundleToWhichItHasMoved) {
    Write("units/knight/Knight_audioController.json", "{}");
    StartPackaged();
    auto controller = QM::AssetResource::InBundle("audio/retired", "units/knight/Knight_audioController");
    engine::Routines::Start(controller.LoadASync());
    Await([&] { return controller.LoadAsyncComplete(); });
    EXPECT_TRUE(controller.Asset());
    EXPECT_EQ(controller.AssetBundleName(), "units/knight");
    controller.UnLoad();
}

TEST_F(Delivery, WhoWaitsForDownloadsSeesOnlyTheLargeBar) {
    Write("waiting.json", R"({"components": [{"class": "BundleLoadingScreen", "m_bigBar": "./Large"}], "children": [
        {"name": "Small", "components": [{"class": "AssetBundleLoadingBar"}]},
        {"name": "Large", "active": false, "components": [{"class": "AssetBundleLoadingBar"}]}]})");
    Restart("source");
    auto& screen = engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("waiting")));
    engine::Loop::RunFrame(0.1);
    EXPECT_TRUE(screen.FindChild("Large")->IsActive() && !screen.FindChild("Small")->IsActive());
    EXPECT_TRUE(BundleLoadingScreen::IsVisible() && AssetBundleLoadingBar::CanShowLoadingBar());
    engine::DestroyNow(&screen);
    EXPECT_FALSE(BundleLoadingScreen::IsVisible() || AssetBundleLoadingBar::CanShowLoadingBar());
}

TEST_F(Delivery, UnloadingAllPassesOverABundleThatMissesADependency) {
    StartPackaged();
    LoadKnight();
    Settle();
    Bundles::ForceUnloadAnAssetBundle("units/common");
    Bundles::UnloadAllAssetBundles();
    EXPECT_TRUE(Bundles::IsAssetBundleLoaded("units/knight"));
}

TEST_F(Delivery, WhatAnEventLacksIsDownloadedSilentlyOnceEventsAreUnlocked) {
    struct Events : DownloadSurroundings {
        bool IsScreenUnlocked(const std::string& screen) const override { return screen == unlocked; }
        std::vector<BundlesSet_QM> DataRequiredForRunningEvents() const override { return {required}; }
        std::string unlocked;
        BundlesSet_QM required;
    } events;
    StartPacked();
    DownloadSurroundings::Set(&events);
    events.required = BundlesSet_QM::Empty();
    events.required.AddArena("Field");
    BundledContentManagerRuntime& runtime = *BundledContentManagerRuntime::Instance();
    runtime.PreDownloadEventData();
    EXPECT_EQ(runtime.DownloadRequests().size(), 0u);
    EXPECT_FALSE(runtime.CheckEventDataDownloaded(events.required));

    events.unlocked = "EventsScreen";
    runtime.PreDownloadEventData();
    runtime.PreDownloadEventData();
    EXPECT_EQ(runtime.DownloadRequests().size(), 1u);
    Await([&] { return runtime.DownloadRequests().empty(); });
    EXPECT_TRUE(runtime.CheckEventDataDownloaded(events.required));
    EXPECT_THAT(asked, ElementsAre("_manifest_", "field"));
    EXPECT_FALSE(UIDialogManager::Instance()->PeekDialog());
    runtime.PreDownloadEventData();
    EXPECT_EQ(runtime.DownloadRequests().size(), 0u);
}

TEST_F(Delivery, SetsTellWhoseDeviceLacksTheFirstRequiredBundle) {
    using enum WhoHasBundlesMissing_Receiver;
    StartPackaged();
    const struct {
        std::vector<int> mine, theirs;
        WhoHasBundlesMissing_Receiver who;
    } cases[] = {{{1, 0, 1}, {1, 1, 1}, NoBundlesMissing},
                 {{1, 1, 0}, {1, 0, 1}, MyDevice},
                 {{1, 0, 1}, {1}, TheirDevice},
                 {{1, 0, 0}, {2, 0, 1}, TheirDevice},
                 {{}, {}, MyDevice}};
    const BundlesSet_QM required(std::vector{1, 0, 1});
    for (const auto& [mine, theirs, who] : cases) {
        EXPECT_EQ(BundlesSet_QM::AreCompatible(BundlesSet_QM(mine), BundlesSet_QM(theirs), required), who);
        EXPECT_EQ(BundlesSetExtesnion::Compatible(BundlesSet_QM(mine), BundlesSet_QM(theirs), required),
                  who == NoBundlesMissing);
    }
    const BundlesSet_QM left(std::vector{0, 1});
    EXPECT_FALSE(left.HasRequirement(required));
    EXPECT_THAT((left + required).GetIntArray(), ElementsAre(1, 1, 1, 0, 0, 0));
    EXPECT_TRUE(left.HasRequirement(required)) << "the left one is the union, too";
}

TEST_F(Delivery, TheSetOfADeckHoldsTheBundlesOfItsCardsAndItsGeneral) {
    struct Profile : LocalProfile {
        const DeckData* EquippedDeck() const override { return &deck; }
        DeckData deck;
    } profile;
    engine::Content::Open();
    profile.deck = *OfflineMatch::LoadDeck("A");
    Bundles::OpenPackagedManifest();
    const auto sizeOf = [](const BundlesSet_QM& set) { return std::ranges::count(set.GetIntArray(), 1); };
    EXPECT_EQ(sizeOf(BundlesSet::FromEquippedDeck()), 0);

    const BundlesSet_QM footman = BundlesSet::FromDeck({"uFootman", "nobody", ""});
    EXPECT_EQ(sizeOf(footman), 1);
    EXPECT_TRUE(footman.Get("units/ingame/i_ufootman"));

    LocalProfile::Set(&profile);
    const BundlesSet_QM equipped = BundlesSet::FromEquippedDeck();
    EXPECT_EQ(sizeOf(equipped), DeckData::c_maxUnits + 1);
    EXPECT_TRUE(equipped.HasRequirement(BundlesSet::FromDeck({profile.deck.GeneralUnitId()})));
}

TEST_F(Delivery, UnusedPixelsAreFreedAtTheEndOfTheFrameAndMadeAgain) {
    Write("dot.svg", R"(<svg width="2" height="2" data-readable="true"><rect width="2" height="2"/></svg>)");
    Restart("source");
    const engine::Ref<engine::Sprite> sprite = dynamic_cast<engine::Sprite&>(*engine::Content::Load("dot"));
    const std::vector<engine::Color32>& held = sprite->GetTexture()->Pixels();
    UnusedAssetsUnloader::RequestUnloadUnusedAssets();
    EXPECT_TRUE(UnusedAssetsUnloader::IsUnloading());
    EXPECT_EQ(held.size(), 4u);

    engine::Loop::RunFrame(0.1);
    EXPECT_FALSE(UnusedAssetsUnloader::IsUnloading());
    EXPECT_EQ(held.size(), 0u);
    EXPECT_EQ(sprite->GetTexture()->Pixels().size(), 4u);
}

TEST_F(Delivery, ALabelOfThePreloaderSpeaksTheDevicesLanguage) {
    Write("resources/PreloaderLocs.json", R"({"asset": "QM.PreloaderLocs", "m_stringIds": ["HELLO", "WAIT"],
        "m_languages": [{"m_lang": "en_GB", "m_strings": ["Hello", "Wait"]},
                        {"m_lang": "de_DE", "m_strings": ["Hallo", "Warte"]}]})");
    Write("label.json", R"({"components": [{"class": "RectTransform"}, {"class": "TextLabel"},
        {"class": "QM.PreloaderLocsTextID", "m_TextID": "WAIT"}]})");
    Restart("source");
    engine::Device::Current().language = engine::DeviceLanguage::German;
    auto& label = engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("label")));
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(label.GetComponent<engine::TextLabel>()->Text(), "Warte");
}

TEST_F(Delivery, TheCheckFindsABuiltInFileThatNeedsABundleAndNamesThatCollide) {
    Write("statue.json", R"({"extends": "units/common/body"})");
    Write("units/field/a.json", "{}");
    Restart("source");
    engine::Content::Check();
    EXPECT_THAT(CheckBundles(),
                ElementsAre(HasSubstr("statue is built in"), HasSubstr("won't find it"), HasSubstr("last name")));
}

TEST_F(Delivery, TheChecksMissWhatTheApplicationAsksForByName) {
    fs::remove_all(folder / "source");
    fs::copy(engine::Content::DefaultFolder(), folder / "source", fs::copy_options::recursive);
    for (const char* file : {"scenes/arena_crossing_dunes", "scenes/BundleLoading",
                             "units/containers/structureTowerMeadow", "resources/Prefabs/FTUELoadingScreen_02"}) {
        fs::remove(folder / "source" / (file + std::string(".json")));
    }
    Write("scenes/PlacementHUD.json", R"({"objects": [{"name": "Unmarked"}]})");
    std::string rules = engine::ReadFile(folder / "source/resources/BundleContents.json").value();
    rules.replace(rules.find("\"Init\""), 6, "\"Cards\"");
    rules.replace(rules.find("\"m_phaseId\": \"Tier2\""), 20, "\"m_phaseId\": \"Other\"");
    Write("resources/BundleContents.json", rules);
    Restart("source");
    using testing::IsSupersetOf;
    EXPECT_THAT(CheckApplicationScenes(),
                ElementsAre(HasSubstr("Unmarked"), HasSubstr("BundleLoading"), HasSubstr("_02")));
    EXPECT_THAT(CheckRequiredBundles(), IsSupersetOf({HasSubstr("ui/generic_ui"), HasSubstr("arena/dunes"),
                                                      HasSubstr("Tier2"), HasSubstr("structureTowerMeadow")}));
}

}  // namespace
