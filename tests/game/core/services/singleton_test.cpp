/*
 * Checks when the QM singletons come into being, which object counts as the instance and when it
 * stops being handed out. Three small classes stand for the kinds in use: ChestService leaves
 * everything to its base, while Quests and Tooltips call OnAwake from OnCreated and so make
 * themselves known when a test adds them by hand. Instances and the state of quitting belong to
 * the whole process, so the fixture resets it after each test.
 */
#include "game/core/services/singleton.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/core/services/persist_across_scenes_manager.h"

namespace {

class ChestService : public QM::Singleton<ChestService> {
public:
    static void Describe(engine::TypeBuilder<ChestService>& type) {
        type.Class<Singleton<ChestService>>("QM.ChestService");
    }
    // Asks for the instance in the middle of its own creation. The answer must be this very
    // object, or a service whose set-up reaches back to itself would start a second one.
    void OnCreated() override {
        ++s_made;
        EXPECT_EQ(Instance(), this);  // asked for while it is being made
    }
    static inline int s_made = 0;
};

class Quests : public QM::Singleton<Quests> {
public:
    static void Describe(engine::TypeBuilder<Quests>& type) { type.Class<Singleton<Quests>>("Quests"); }
    void OnCreated() override { OnAwake(this); }
};

class Tooltips : public QM::SceneSingleton<Tooltips> {
public:
    static void Describe(engine::TypeBuilder<Tooltips>& type) { type.Class<SceneSingleton<Tooltips>>("Tooltips"); }
    void OnCreated() override { OnAwake(this); }
};

class SingletonTest : public testing::Test {
protected:
    ~SingletonTest() override {
        engine::ResetProcess();
        // The counter is a plain static of this test, so it is put back by hand. Otherwise the
        // exact counts of 1 and 2 would depend on which tests ran before.
        ChestService::s_made = 0;
    }
};

TEST_F(SingletonTest, OneIsMadeAtTheFirstQuestionAndPutAway) {
    EXPECT_FALSE(ChestService::IsInstanceCreated());
    const engine::Ref<ChestService> chests = ChestService::Instance();
    EXPECT_EQ(ChestService::Instance(), chests);
    EXPECT_EQ(ChestService::s_made, 1);
    EXPECT_EQ(chests->Name(), "[QM.ChestService]");
    EXPECT_EQ(chests->sceneObject().Parent()->Name(), "[QM.Singletons (Framework)]");
    EXPECT_EQ(Quests::Instance()->sceneObject().Parent()->Name(), "[QM.Singletons (Game)]");

    // The object goes at once, so the next question finds no instance and makes another: s_made
    // goes from 1 to 2.
    engine::DestroyNow(&chests->sceneObject());
    EXPECT_FALSE(ChestService::IsInstanceCreated());
    EXPECT_TRUE(ChestService::Instance());
    EXPECT_EQ(ChestService::s_made, 2);
}

TEST_F(SingletonTest, TheFirstOneOfASceneIsTaken) {
    Quests& first = engine::SceneObject::New("first").AddComponent<Quests>();
    Quests& second = engine::SceneObject::New("second").AddComponent<Quests>();
    // Both objects announced themselves through OnAwake. The second finds the place taken and
    // stays where it was made, without a parent.
    EXPECT_EQ(Quests::Instance(), &first);
    EXPECT_EQ(first.Name(), "first");
    EXPECT_TRUE(first.sceneObject().Parent());  // it was put away, because it made itself known
    EXPECT_FALSE(second.sceneObject().Parent());
}

TEST_F(SingletonTest, NoneIsMadeWhileTheApplicationQuits) {
    ChestService::CreateInstance();
    engine::Loop::Quit();
    engine::Loop::RunFrame(0.02);
    // After the quit Instance() gives null although the object still exists, so IsInstanceCreated
    // and IsInstanceValid answer different questions.
    EXPECT_FALSE(ChestService::Instance());
    EXPECT_FALSE(ChestService::IsInstanceValid());
    EXPECT_TRUE(ChestService::IsInstanceCreated());
    EXPECT_TRUE(Quests::Instance());  // each class hears of it by itself

    engine::ResetProcess();
    EXPECT_TRUE(ChestService::Instance());
}

TEST_F(SingletonTest, AtASceneSingletonTheLastOneCounts) {
    // Unlike Singleton, a SceneSingleton is not made on demand: without one in the scene the
    // answer is null.
    EXPECT_FALSE(Tooltips::Instance());
    Tooltips& old = engine::SceneObject::New().AddComponent<Tooltips>();
    Tooltips& present = engine::SceneObject::New().AddComponent<Tooltips>();
    // The end of the replaced one must not clear the entry that now belongs to its successor.
    engine::DestroyNow(&old.sceneObject());
    EXPECT_EQ(Tooltips::Instance(), &present);
    engine::DestroyNow(&present.sceneObject());
    EXPECT_FALSE(Tooltips::Instance());
}

TEST_F(SingletonTest, KeptObjectsAreRememberedAndDestroyedTogether) {
    using QM::PersistAcrossScenesManager;
    engine::SceneObject& root = engine::SceneObject::New("root");
    engine::SceneObject& child = engine::SceneObject::New("child", &root);
    PersistAcrossScenesManager::PersistAcrossScenes(child, true);
    EXPECT_TRUE(PersistAcrossScenesManager::PersistedObjects().empty());

    const engine::Ref<engine::SceneObject> kept = root;
    PersistAcrossScenesManager::PersistAcrossScenes(root);
    PersistAcrossScenesManager::PersistAcrossScenes(engine::SceneObject::New("gone"));
    // Destroyed without telling the manager, so DestroyAll meets an entry whose object is already
    // gone and has to pass over it.
    engine::DestroyNow(PersistAcrossScenesManager::PersistedObjects().back().Get());
    PersistAcrossScenesManager::DestroyAll();
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(kept);
    EXPECT_TRUE(PersistAcrossScenesManager::PersistedObjects().empty());
}

}  // namespace
