/*
 * Checks when a provider's work methods are called from frame to frame, and which provider classes
 * get an instance when the game has loaded. The test provider adds a letter per call to a string,
 * and the switch open decides whether it wants to run. The second test registers a small set of
 * types itself and looks at the objects made from them.
 */
#include "game/core/services/provider.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/core/utilities/reflection_helper.h"

namespace {

class Store : public QM::Provider<Store> {
public:
    static void Describe(engine::TypeBuilder<Store>& type) { type.Class<Provider<Store>>("Shop.Store"); }

    bool ShouldRun() const override { return open; }
    void BeginPerformOperation() override { calls += 'B'; }
    void PerformOperation() override { calls += 'P'; }
    void EndPerformOperation() override { calls += 'E'; }

    bool open = false;
    std::string calls;
};

// Opts out of being made at the start; the class derived from it inherits this.
class Dialogs : public Store {
public:
    static void Describe(engine::TypeBuilder<Dialogs>& type) { type.Class<Store>("Dialogs"); }
    bool AutoInstantiate() const override { return false; }
};
class MoreDialogs : public Dialogs {
public:
    static void Describe(engine::TypeBuilder<MoreDialogs>& type) { type.Class<Dialogs>("MoreDialogs"); }
};

TEST(Provider, WorksWhileItWantsTo) {
    Store& store = engine::SceneObject::New().AddComponent<Store>();
    // A digit stands for a frame. The first 1 after a 0 gives BP, a further 1 gives P, the first 0
    // after a 1 gives E, and another 0 nothing.
    const std::string openInFrame = "011100101";
    for (const char open : openInFrame) {
        store.open = open == '1';
        engine::Loop::RunFrame(0.02);
        store.calls += '|';
    }
    EXPECT_EQ(store.calls, "|BP|P|P|E||BP|E|BP|");
    engine::ResetProcess();
}

TEST(Provider, OneOfEachClassIsMadeAtTheStart) {
    // Comes before the types are added, so that they are filed under the game's module.
    engine::TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    engine::TypeRegistry::Add<QM::Provider<>>();
    engine::TypeRegistry::Add<Store>();
    engine::TypeRegistry::Add<Dialogs>();
    engine::TypeRegistry::Add<MoreDialogs>();
    EXPECT_FALSE(Store::HasInstance());

    QM::Provider<>::OnGameLoaded();
    const engine::SceneObject* const root = engine::Scenes::FindObject("[Providers]");
    ASSERT_TRUE(root);
    EXPECT_TRUE(root->GetComponent<QM::ProviderRoot>());
    // Two of the three classes opt out, so Store is the one child. Its object is named by the part
    // of "Shop.Store" after the dot.
    ASSERT_EQ(root->ChildCount(), 1);
    EXPECT_EQ(root->Child(0).Name(), "Store");
    EXPECT_EQ(Store::Instance(), root->Child(0).GetComponent<Store>());
    engine::ResetProcess();
}

}  // namespace
