#include "engine/canvas/text_input.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/playback/sound_random.h"
#include "game/audio/reactions/audio_director.h"
#include "game/audio/reactions/input_field_audio.h"
#include "game/client/game_types.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player.h"
#include "game/player/catalogue/card_catalogue.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/input/input_field.h"
#include "game/ui/screens/base_screen.h"
#include "game/units/kinds/hero_unit.h"
#include "tests/engine/sound/hearing.h"

namespace {

// Content delivery that lacks one store or controller, or takes for ever to bring it.
class LackingDelivery : public QM::BundleDelivery {
public:
    std::optional<QM::AssetResource> FindBundledAudioController(const std::string& prefix) const override {
        return Listed(prefix, BundleDelivery::FindBundledAudioController(prefix));
    }
    std::optional<QM::AssetResource> FindBundledMusicStore(const std::string& prefix) const override {
        return Listed(prefix, BundleDelivery::FindBundledMusicStore(prefix));
    }
    std::vector<std::string> AllBundleNamesInManifest() const override { return {"far"}; }
    std::shared_ptr<AssetBundles::AssetBundleLoadAssetOperation> LoadAssetAsync(const std::string&, const std::string&,
                                                                                bool) override {
        return download;
    }

    std::optional<QM::AssetResource> Listed(const std::string& prefix, std::optional<QM::AssetResource> found) const {
        if (prefix != missing) return found;
        if (!stalls) return std::nullopt;
        return QM::AssetResource::InBundle("far", found->AssetName());
    }

    struct Download : AssetBundles::AssetBundleLoadAssetOperation {
        engine::Object* GetAsset() const override { return asset; }
        bool Update() override { return !IsDone(); }
        void Arrive(const char* path) {
            asset = engine::Content::Load(path);
            Finish();
        }
        engine::Object* asset = nullptr;
    };

    std::string missing;
    bool stalls = false;
    std::shared_ptr<Download> download = std::make_shared<Download>();
};

// Does with the director what the application's flow does.
class Director : public testing::Test, public Hearing {
protected:
    Director() {
        RegisterGameTypes();
        engine::Content::Open();
        QM::BundleDelivery::Set(&delivery);
        frame = 1.0 / 20;
        director = AudioDirector::Instance();
        parameters = dynamic_cast<AudioParameters*>(engine::Content::Load("audio/parameters"));
    }

    void Await(const std::function<bool()>& isOver) {
        for (const double limit = engine::AudioClock::Now() + 10.5; !isOver(); Pass(frame)) {
            ASSERT_LT(engine::AudioClock::Now(), limit);
        }
    }
    void Boot() {
        Messaging::Dispatch(Messages::OnBootStart);
        Pass(3);
    }
    void EnterFrontEnd(bool firstTime) {
        int told = 0;
        director->UnloadGameplayAudio();
        director->TransitionToLoadingSnapshot();
        director->LoadFrontendAudio([&] { ++told; });
        Messaging::Dispatch(Messages::OnFEStart, firstTime);
        Await([&] { return told > 0 && director->IsFrontendAudioReady(); });
        director->StageFrontendMusicSequence();
        Await([&] { return director->HasFrontendMusicPlayed(); });
        Pass(6);
        EXPECT_EQ(told, 1);
        EXPECT_EQ(Snapshot(), "Default");
    }
    void LoadArena() {
        Messaging::Dispatch(Messages::OnArenaLoadingStart);
        Await([&] { return director->IsLoadingMusicLoaded(); });
        director->LoadGameplayAudio("arena_meadow", "Arena");
        director->LoadGameplayMusicStore("arena_meadow");
        Await([&] { return director->IsGameplayAudioReady(); });
        Pass(1.5);
        Messaging::Dispatch(Messages::OnArenaLoadingComplete);
    }
    void Fight() {
        Messaging::Dispatch(Messages::OnMatchStart);
        Pass(2);
        Messaging::Dispatch(Messages::OnAbilityStart, nullptr);
        Messaging::Dispatch(Messages::OnOvertimeReached);
        Pass(1.5);
    }
    void Win() {
        auto& player = engine::SceneObject::New().AddComponent<Player>();
        player.Init(0, 1, EntityFaction::Team1, nullptr, true);
        Messaging::Dispatch(Messages::OnMatchEnded, &player);
        Pass(1.5);
    }
    void Reload() {
        director->UnloadAllMusicStores();
        director->UnloadFrontEndAudio();
        Boot();
    }
    // The phases, one line each.
    std::vector<std::string> Walk() {
        std::vector<std::string> phases;
        const std::function<void()> steps[] = {[&] { Boot(); },
                                               [&] { EnterFrontEnd(true); },
                                               [&] { LoadArena(); },
                                               [&] { Fight(); },
                                               [&] { Win(); },
                                               [&] { EnterFrontEnd(false); },
                                               [&] { LoadArena(); },
                                               [&] { Fight(); },
                                               [&] { EnterFrontEnd(false); },
                                               [&] { Reload(); }};
        for (const auto& step : steps) {
            step();
            phases.push_back(Held());
        }
        return phases;
    }

    // Stores | controllers | what the layers play.
    static std::string Held() {
        std::string text;
        for (const std::string& store : MusicController::Instance()->KnownStores())
            text += store.substr(0, store.rfind('_')) + " ";
        text += "|";
        for (const std::string& name : AudioControllerAssistant::Instance()->KnownControllers())
            text += " " + name.substr(0, name.rfind('_'));
        text += " |";
        for (const char* id : {"Base", "Action", "Overtime", "Gacha"}) {
            const MusicLayer* const layer = MusicController::Instance()->GetMusicLayer(id);
            if (layer && layer->IsPlaying()) text += " " + layer->LastQueuedClipID();
        }
        return text;
    }
    static std::string Newest() { return AudioObjectPool::InUse().back()->AudioID(); }
    static std::string Snapshot() { return AudioMixerManager::Instance()->CurrentSnapshot(); }
    static float Exposed(const char* name) {
        return *AudioMixerManager::Instance()->GetAudioMixer("SFX")->GetFloat(name);
    }

    LackingDelivery delivery;
    AudioDirector* director;
    AudioParameters* parameters;
};

TEST_F(Director, EachPhaseHoldsItsOwnAudioAndTheThemesTakeTurns) {
    director->SetMusicEnabled(false);  // what isn't heard keeps time all the same
    const std::vector<std::string> phases = Walk();
    const auto theme = [&](int phase, int turn) {
        return std::to_string((phases[phase][phases[phase].find('_') + 1] - '0' + turn) % 2);
    };
    const auto frontEnd = [&](int turn) {
        return "Frontend_" + theme(1, turn) + " | frontend | Loop_Frontend_" + theme(1, turn) + "_Theme";
    };
    const auto arena = [&](int turn, const std::string& more, const std::string& layers) {
        return "Battle_" + theme(2, turn) + " Gameplay arena_meadow " + more + "| arena_meadow gameplay |" + layers;
    };
    const auto fight = [&](int turn) {
        const std::string loop = " Loop_Battle_" + theme(2, turn);
        return arena(turn, "", loop + "_Base" + loop + "_Action" + loop + "_Overtime");
    };
    EXPECT_THAT(phases,
                testing::ElementsAre("boot | | Loop_Boot", frontEnd(0), arena(0, "loading ", " Loading"), fight(0),
                                     arena(0, "", " Loop_Results"), frontEnd(1), arena(1, "loading ", " Loading"),
                                     fight(1), frontEnd(2), "boot | | Loop_Boot"));
    EXPECT_THAT(complaints, testing::IsEmpty());
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty());
}

class DirectorWithout : public Director, public testing::WithParamInterface<std::tuple<std::string, bool>> {};

TEST_P(DirectorWithout, ItTheWalkStillEnds) {
    std::tie(delivery.missing, delivery.stalls) = GetParam();
    for (auto [name, store] :
         {std::pair{"boot", &parameters->BootMusicStore}, {"loading", &parameters->LoadingMusicStore}}) {
        *store = delivery.Listed(name, *store).value_or(QM::AssetResource());
    }
    Boot();
    Pass(c_longestAudioWait);
    Walk();
    EXPECT_THAT(complaints, testing::Contains(testing::HasSubstr("goes on without")));
}

INSTANTIATE_TEST_SUITE_P(UnlistedOrNeverComing, DirectorWithout,
                         testing::Combine(testing::Values("boot", "loading", "Frontend_0", "Frontend_1", "Battle_0",
                                                          "Gameplay", "arena_meadow", "frontend", "gameplay"),
                                          testing::Bool()));

TEST_F(Director, LoadingMusicThatComesTooLateLeavesTheBattlesAlone) {
    delivery.missing = "loading";
    delivery.stalls = true;
    parameters->LoadingMusicStore = *delivery.Listed("loading", parameters->LoadingMusicStore);
    Boot();
    LoadArena();
    Messaging::Dispatch(Messages::OnMatchStart);
    delivery.download->Arrive("audio/music/loading/loading_musicStore");
    Pass(3);
    EXPECT_THAT(Held(), testing::EndsWith("_Base"));
}

TEST_F(Director, WhatIsAlreadyLoadingCallsBackAllTheSame) {
    Messaging::Dispatch(Messages::OnBootStart);
    AudioControllerAssistant::Instance()->LoadBundledAudioController("frontend", "Frontend");
    Pass(frame);
    Boot();
    EXPECT_THAT(Held(), testing::EndsWith("Loop_Boot"));
    EnterFrontEnd(true);
    EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(Director, APairsEntranceComesFirstAndAgainAfterSomeMatches) {
    parameters->GeneralContextualEntranceVOCountRange = {2, 3};
    const auto loaded = [&](const std::vector<std::string>& generals) {
        std::string names;
        for (const auto& loader : director->LoadGeneralEntranceVO(generals, "EntranceVO")) {
            names += AudioControllerNameFormatter::Format(loader->AudioControllerResource.AssetName()) + " ";
        }
        return names;
    };
    const std::string own = "generalBrugnarr", other = "generalVesperine";
    EXPECT_EQ(loaded({own, other}), own + "/EntranceVO/" + other + " ");
    EXPECT_EQ(loaded({own, other}), own + "/EntranceVO " + other + "/EntranceVO ");
    EXPECT_EQ(loaded({own, own}), own + "/EntranceVO ");
    EXPECT_EQ(loaded({own, "generalNobody"}), "");
    EXPECT_EQ(loaded({}), "");
}

TEST_F(Director, AReplaysSpeedRaisesThePitchAndAFreezeHoldsTheBattleOnly) {
    Boot();
    LoadArena();
    director->RefreshReplayPitch(2);
    Pass(5);
    EXPECT_NEAR(Exposed("GameplayPitch"), 1 + 2.0 / 31, 1e-4);
    EXPECT_EQ(Exposed("VOPitch"), Exposed("GameplayPitch"));

    const AudioObject* const blow = AudioController::Play("Troop_Attack");
    const AudioObject* const call = AudioController::Play("Countdown_1");
    BattleSound::Get().PauseAudioOnFreezeGame(true);
    EXPECT_TRUE(blow->IsPaused());
    EXPECT_FALSE(call->IsPaused());
    Win();
    const auto sounds = AudioObjectPool::InUse();  // birds may join in
    const auto cheer = std::ranges::find(sounds, "Gameplay_VictoryCheer", &AudioObject::AudioID);
    ASSERT_NE(cheer, sounds.end());
    director->DestroyVictoryCheerObject();
    Pass(frame);
    EXPECT_TRUE((*cheer)->IsFadingOut());
}

TEST_F(Director, AChestHasItsOwnMusicUntilItIsEmpty) {
    using enum GachaRewardStepType;
    struct OneGeneral : CardCatalogue {
        const UnitDefinition* FindDefinition(const std::string& id) const override {
            return id == "general" ? &general : nullptr;
        }
        UnitDefinition general{
            std::make_shared<QM::QMDataObject>(std::string_view(R"({"unitId": "general", "category": "general"})"))};
    } catalogue;
    ASSERT_TRUE(catalogue.general.IsGeneral());
    CardCatalogue::Set(&catalogue);
    Boot();
    EnterFrontEnd(true);

    Gacha3DOpeningSetup chest;
    chest.OpeningWait = 1.5f;
    Messaging::Dispatch(Messages::OnGachaSequenceStarted, &chest);
    Pass(2);
    EXPECT_THAT(Held(), testing::EndsWith("_Theme Loop_Gacha_Seq1"));
    director->PlayGachaSequenceStepAudio(Currency, "", CurrencyType::hardCurrency);
    director->PlayGachaSequenceStepAudio(Unit, "unknown", std::nullopt);
    EXPECT_EQ(Newest(), "Meta_Reveal_Gems");
    director->PlayGachaSequenceStepAudio(Unit, "general", std::nullopt);
    EXPECT_EQ(Newest(), "Meta_Reveal_Legendary");
    AudioControllerAssistant::Instance()->LoadBundledAudioController("uFootman", "Units");
    Pass(2);
    EXPECT_THAT(Held(), testing::EndsWith("Loop_Gacha_Seq2"));
    director->PlayGachaSequenceStepAudio(NewUnit, "uFootman", std::nullopt);
    Messaging::Dispatch(Messages::OnCharacterStageLoaded, nullptr);
    EXPECT_EQ(Newest(), "uFootman_GachaReveal");
    Messaging::Dispatch(Messages::OnGachaSequenceEnded);
    Pass(2);
    EXPECT_THAT(Held(), testing::EndsWith("_Theme"));

    parameters->StoreIDPrefix = "Meta_";
    const std::pair<std::function<void()>, const char*> others[] = {
        {[&] { director->PlayPurchaseCompleteAudio("Reveal_Coins", true); }, "Meta_Reveal_Coins"},
        {[&] { director->PlayPurchaseCompleteAudio("bundle", true); }, "Purchase_Default"},
        {[&] { director->PlayPurchaseCompleteAudio("Reveal_Coins", false); }, "Purchase_Unsuccessful"},
        {[&] { Messaging::Dispatch(Messages::OnPlayUpgradeAnimation, UpgradeMethod::Level); }, "UI_Upgrade_Level"},
        {[&] { director->PlayMatchmakingResultAudio(true); }, "UI_BattleStart"}};
    for (const auto& [event, sound] : others) {
        event();
        EXPECT_EQ(Newest(), sound);
    }
}

class StandInChestScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<StandInChestScreen>& type) { type.Class<BaseScreen>("CometScreen"); }
};
class FestiveChestScreen : public StandInChestScreen {
public:
    static void Describe(engine::TypeBuilder<FestiveChestScreen>& type) { type.Class<StandInChestScreen>("Festive"); }
};
class DialogDefinition_WhatsNew : public DialogDefinition_Base<DialogInstance<UIDialog, DialogDefinition_WhatsNew>> {};

TEST_F(Director, TheFrontEndsAirIsHeardOnThreeDimensionalScreensOnly) {
    Boot();
    EnterFrontEnd(true);
    const auto settled = [&] {
        Pass(3);
        return std::lround(Exposed("FrontendSFXVol"));
    };
    engine::SceneObject& hidden = engine::SceneObject::New();
    hidden.SetActive(false);
    BaseScreen* const screen = &hidden.AddComponent<FestiveChestScreen>();
    const DialogInstancePtr dialog = DialogDefinition_WhatsNew().GetNewInstance();

    EXPECT_EQ(settled(), -80);
    Messaging::Dispatch(Messages::OnScrnShowStart, screen);
    EXPECT_EQ(std::pair(settled(), Snapshot()), std::pair(0L, std::string("CometScreen")));
    Messaging::Dispatch(Messages::OnDialogOpened, dialog);
    EXPECT_EQ(settled(), -80);
    Messaging::Dispatch(Messages::OnDialogClosed, dialog);
    EXPECT_EQ(settled(), 0);
    Messaging::Dispatch(Messages::OnScrnHideCompl, screen);
    EXPECT_EQ(std::pair(settled(), Snapshot()), std::pair(-80L, std::string("Default")));
}

TEST_F(Director, ATextFieldSoundsByItsFocusOrItsKeyboard) {
    engine::SceneObject& object = engine::SceneObject::New();
    auto& field = object.AddComponent<engine::TextInput>();
    auto& wrapper = object.AddComponent<InputFieldEventWrapper>();
    object.AddComponent<UIInputFieldAudio>();
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { field.Activate(); }, "UI_Dialog_Show"},
        {[&] { field.Deactivate(); }, "UI_Dialog_Dismiss"},
        {[&] { engine::OnScreenKeyboard::SetSupported(true), wrapper.BeginEditing(); }, "UI_Dialog_Show"},
        {[&] { wrapper.Keyboard()->Close(engine::OnScreenKeyboard::Status::Done); }, "UI_Select"}};
    for (const auto& [step, sound] : steps) {
        step();
        Pass(2 * frame);
        EXPECT_EQ(Newest(), sound);
    }
}

}  // namespace
