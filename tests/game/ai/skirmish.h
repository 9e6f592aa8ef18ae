#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/base/reset.h"
#include "engine/behaviour/behaviour_tree.h"
#include "engine/engine.h"
#include "engine/time/loop.h"
#include "game/ai/ai_types.h"
#include "game/ai/opponent/artificial_intelligence_behaviour_tree.h"
#include "game/appflow/units/unit_loading_types.h"
#include "game/core/data/data_file.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/offline/offline_application.h"
#include "game/match/players/player_deck.h"
#include "game/sim/commands/command_manager.h"

// Ends a test's tree that has got so far.
class Noted : public engine::BehaviourTask {
public:
    static void Describe(engine::TypeBuilder<Noted>& type) { type.Class<engine::BehaviourTask>("Noted"); }
    engine::BehaviourStatus OnUpdated() override {
        Tree().SetVariable("succeeded", true);
        return engine::BehaviourStatus::Success;
    }
};

// A match in the project's first arena between a person, who does nothing, and an opponent on the far side. The test
// replaces or adds content files; hands follow the order of the decks, and no clock runs.
class Skirmish : public QM::MessageTarget, private LocalProfile {
public:
    struct File {
        std::string path;  // below the content folder
        std::string json;
    };

    explicit Skirmish(const std::vector<File>& files) {
        std::filesystem::remove_all(m_folder);
        std::filesystem::copy(engine::Content::DefaultFolder(), m_folder, std::filesystem::copy_options::recursive);
        ForgetWhatTheOpponentKnows();
        Write({"resources/decks/A", R"({ "asset": "DataFile", "data": {
            "general": { "unitId": "generalBrugnarr" },
            "units": [{ "unitId": "uFootman" }, { "unitId": "uSquad" }] } })"});
        for (const File& file : files) Write(file);
        // The content's list of files is made once, but each is read when it is asked for.
        for (int i = 1; i <= c_mostLaterFiles; ++i) Write({LaterFile(i), "{}"});

        RegisterAITypes();
        RegisterUnitLoadingTypes();
        engine::TypeRegistry::Add<Noted>();
        engine::Content::Open(m_folder);
        QM::PresentationRandom().Seed(1);
        m_application.emplace();
        config = MatchConfigurationLibrary::Instance()->Lookup(MatchConfigurationLibrary::MatchEntryPoint::LocalPvp);
        config.m_isFtueMatch = true;
        config.m_botInitData.aiDef = "standard";
        config.m_botInitData.botDeck = DeckData("generalBrugnarr", {"uFootman", "uArcher", "uLancer", "uGunner"});
    }
    ~Skirmish() {
        m_application.reset();
        engine::ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    // --- The match
    void Start() {
        Match().SetAiEnabled(false);
        QM::QMDataObject cards(*engine::Resources::Load<QM::DataFile>("decks/A")->data.Map());
        m_personsDeck.OnDeckUpdateReceived(cards);
        LocalProfile::Set(this);
        QM::QMDataObject settings;
        Match().ApplyGameSettingsFromServer(settings, false);
        Match().PrepareGame(LockstepManager::Mode::Singleplayer, config);
        QM::Messaging::AddListener(Messages::OnAttemptPlayCard, this, &Skirmish::OnAttemptPlayCard);
        m_application->StartMatch();
        for (int i = 0; i < 100 && !Match().IsInGameplayState(); ++i) RunFrames(1);
        if (!Match().IsInGameplayState()) throw engine::Error("the match doesn't start");
    }
    static constexpr double c_usualFrame = LockstepManager::c_frameTime + 1e-6;  // seconds
    static constexpr double c_slowFrame = 0.5;  // longer than what the battle makes up for in one frame
    void RunFrames(int count, double seconds = c_usualFrame) {
        for (int i = 0; i < count; ++i) {
            m_application->Poll();
            engine::Loop::RunFrame(seconds);
        }
    }
    // From then on resources grow and generals charge their abilities.
    void FinishIntro() {
        while (!Match().HasIntroFinished()) RunFrames(1);
    }
    static GameManager& Match() { return *GameManager::Instance(); }
    static Player& Bot() { return *Match().GetRemotePlayer(); }
    static Player& Human() { return *Match().GetLocalPlayer(); }

    static FixedVec3 At(int x, int z) { return {Fixed(x), Fixed(), Fixed(z)}; }
    static UnitBase& Place(Player& owner, const std::string& unitId, int x, int z) {
        return *UnitSource::Get()
                    .SpawnUnit(unitId, owner.Deck(), At(x, z), EntitySpawnType::Default, -1, nullptr, nullptr)
                    ->AsUnit();
    }

    // --- The opponent, whose own tree stands still
    static PlayerDeck::CardSlot& Slot(int index) { return *Bot().Deck()->Hand().at(static_cast<std::size_t>(index)); }
    static ArtificialIntelligence_BehaviourTree::BTAIData& Decision() {
        return Bot().GetComponent<ArtificialIntelligence_BehaviourTree>()->SharedBTData();
    }
    static std::vector<std::string> ChosenCards() {
        std::vector<std::string> units;
        for (const auto& entry : Decision().m_chosenCards) units.push_back(entry.card->SpawnAction()->UnitId());
        return units;
    }

    // An asset that the test writes.
    template <class Asset>
    Asset& Load(const std::string& json) {
        const std::string name = LaterFile(++m_laterFiles);
        Write({name, json});
        return dynamic_cast<Asset&>(*engine::Content::Load(name));
    }

    // Begins what a tree of its own would do, and runs its first step.
    engine::BehaviourTree& Begin(const std::string& tasks) {
        auto& tree = Bot().sceneObject().AddComponent<engine::BehaviourTree>();
        tree.SetAsset(Load<engine::BehaviourTreeAsset>(R"({ "asset": "BehaviourTreeAsset", "root": { "sequence": [)" +
                                                       tasks + R"(, "Noted"] } })"));
        tree.Start();
        tree.Tick();
        return tree;
    }
    static bool Succeeded(const engine::BehaviourTree& tree) { return tree.FindVariable<bool>("succeeded") != nullptr; }
    bool Do(const std::string& tasks, int mostFrames = 300) {
        engine::BehaviourTree& tree = Begin(tasks);
        for (int i = 0; i < mostFrames && tree.IsRunning(); ++i) {
            RunFrames(1);
            tree.Tick();
        }
        return Succeeded(tree);
    }

    MatchConfiguration config;
    std::vector<std::string> played;  // units, in the order in which they were asked for

private:
    const DeckData* EquippedDeck() const override { return &m_personsDeck; }
    DeckData m_personsDeck;

    // Nobody spreads any appeal but those whom the test lets do it, by a file below ai/units.
    void ForgetWhatTheOpponentKnows() {
        std::filesystem::create_directories(m_folder / "ai/units");
        engine::Content::Open(m_folder);
        for (const std::string& path : engine::Content::Paths("")) {
            const std::filesystem::path file = m_folder / (path + ".json");
            std::stringstream text;
            text << std::ifstream(file).rdbuf();
            if (text.view().find("\"m_aiData\"") == std::string_view::npos) continue;
            const std::string unitId = file.stem();
            const std::string known = "ai/units/" + (unitId.starts_with("general") ? "general" : unitId);
            Write({known, R"({ "asset": "UnitAIData" })"});
            Write({"ai/units/container of " + unitId, text.str()});
            Write({path, R"({ "asset": "UnitContainer", "extends": "ai/units/container of )" + unitId +
                             R"(", "m_aiData": ")" + known + "\" }"});
        }
    }

    static constexpr int c_mostLaterFiles = 50;
    static std::string LaterFile(int number) { return "ai/later" + std::to_string(number); }
    void Write(const File& file) const { std::ofstream(m_folder / (file.path + ".json")) << file.json; }
    void OnAttemptPlayCard(PlayerDeck::CardSlot* slot) { played.push_back(slot->SpawnAction()->UnitId()); }

    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("skirmish_" + std::to_string(getpid()));
    std::optional<OfflineApplication> m_application;
    int m_laterFiles = 0;
};

// A definition whose every range is a single number.
inline Skirmish::File Definition(float singleCardBias, float comboTrim = 0, const std::string& more = "") {
    const auto range = [](float number) {
        const std::string text = std::to_string(number);
        return R"({ "rangeStart": )" + text + R"(, "rangeEnd": )" + text + " }";
    };
    return {"resources/ai/standard", R"({ "asset": "AIDefinition", "m_singleCardAppealBias": )" +
                                         range(singleCardBias) + R"(, "m_comboListTrimProportion": )" +
                                         range(comboTrim) + R"(, "m_reassessInterval": )" + range(1) +
                                         R"(, "m_deployCardInterval": )" + range(0.5f) + more + " }"};
}

// What the opponent knows of a unit.
inline Skirmish::File Knows(const std::string& unitId, const std::string& members) {
    return {"ai/units/" + unitId, R"({ "asset": "UnitAIData", )" + members + " }"};
}
