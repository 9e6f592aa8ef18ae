/*
 * Loads small scene files through Content and checks when their objects appear, which ones survive
 * a change of scene, and in what order witnesses hear of it. The fixture writes the files into a
 * folder of its own and opens it before each test. A load is only requested by the call and
 * completed in the next frame, so the tests run a frame, or finish the loads directly, before they
 * look.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "tests/engine/witness.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class ScenesTest : public ObjectsTest {
protected:
    ScenesTest() {
        // The files name their component classes, so these have to be registered before a scene is
        // loaded.
        RegisterEngineTypes();
        TypeRegistry::Add<Witness>();
        std::filesystem::create_directories(m_folder / "scenes");
        // The gate refers to the flag, which comes after it in the file, so references can only be
        // resolved once all objects of the scene exist.
        Write("arena", R"({"objects": [
            {"name": "gate", "components": [{"class": "Witness", "m_partner": "./flag"}]},
            {"name": "flag", "components": [{"class": "Witness"}]}]})");
        Write("menu", R"({"objects": [{"name": "button", "components": [{"class": "Witness"}]}]})");
        Content::Open(m_folder);
    }
    ~ScenesTest() override { std::filesystem::remove_all(m_folder); }

    void Write(const std::string& scene, std::string_view text) {
        std::ofstream(m_folder / "scenes" / (scene + ".json")) << text;
    }

    // The process number keeps test runs at the same time from removing each other's files.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("scenes_test_" + std::to_string(getpid()));
};

TEST_F(ScenesTest, SingleLoadReplacesAllButWhatPersists) {
    Witness& keeper = NewWitness("keeper");
    Scenes::Persist(keeper.sceneObject());
    Witness& child = NewWitness("child", &NewWitness("old").sceneObject());
    Scenes::Persist(child.sceneObject());  // no root: ignored
    EXPECT_EQ(keeper.sceneObject().GetScene()->Name(), "PersistAcrossScenes");

    Scenes::Load("arena");
    RunFrame();
    Witness::TakeJournal();
    // The arena and the scene of the persisting objects; "old" and its child went with the scene
    // they were in.
    EXPECT_EQ(Scenes::All().size(), 2u);
    EXPECT_EQ(SceneObject::New().GetScene(), Scenes::Find("arena"));

    Scenes::Load("arena");
    EXPECT_THAT(Witness::TakeJournal(), ElementsAre()) << "complete in the next frame";
    // Completes the load without running a frame, so no start or update gets into the journal.
    ObjectLife::FinishSceneLoads();
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"gate disabled", "gate destroyed", "flag disabled", "flag destroyed", "keeper unloaded arena",
                       "gate created", "gate enabled", "flag created", "flag enabled", "keeper loaded arena",
                       "gate loaded arena", "flag loaded arena"}))
        << "all are created before the first is started";
    const auto found = Scenes::FindAll<Witness>();
    ASSERT_EQ(found.size(), 3u);
    // The keeper comes first among the found, then gate and flag in the order of the file.
    EXPECT_EQ(found[1]->m_partner, found[2]) << "references lead from one root to another";
}

TEST_F(ScenesTest, AdditiveScenesComeAndGoAlone) {
    Scenes::Load("arena");
    Scenes::Load("menu", LoadSceneMode::Additive);
    RunFrame();
    EXPECT_EQ(Scenes::FindObject("button")->GetScene(), Scenes::Find("menu"));
    // An additive scene doesn't become the one that receives new objects.
    EXPECT_EQ(&Scenes::ForNewObjects(), Scenes::Find("arena"));

    Scenes::UnloadAsync("menu");
    RunFrame();
    EXPECT_EQ(Scenes::Find("menu"), nullptr);
    EXPECT_EQ(Scenes::FindObject("button"), nullptr);
    EXPECT_NE(Scenes::FindObject("gate"), nullptr);
    EXPECT_THROW(Scenes::UnloadAsync("menu"), Error);
    EXPECT_THROW(Scenes::Load("nowhere"), Error);
}

TEST_F(ScenesTest, HeldLoadWaitsUntilItMayActivate) {
    const auto load = Scenes::LoadAsync("arena");
    load->SetAllowActivation(false);
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    // A held load stops at 0.9; the rest is left for the activation.
    EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
    EXPECT_EQ(Scenes::FindObject("gate"), nullptr);

    load->SetAllowActivation(true);
    RunFrame();
    EXPECT_TRUE(load->IsDone());
    EXPECT_NE(Scenes::FindObject("gate"), nullptr);
}

TEST_F(ScenesTest, HookRunsOnceBeforeTheFirstScene) {
    Scenes::BeforeFirstScene([] { Scenes::Persist(NewWitness("service").sceneObject()); });
    for (const char* scene : {"arena", "menu"}) {
        Scenes::Load(scene);
        RunFrame();
    }
    // The journal is never taken here, so it still holds everything since the test began,
    // including a possible second run of the hook.
    EXPECT_EQ(Witness::journal.front(), "service created");
    EXPECT_EQ(std::ranges::count(Witness::journal, "service created"), 1);
    EXPECT_NE(Scenes::FindObject("service"), nullptr);
}

}  // namespace
