/*
 * Checks that switches and objects meant for developers have no effect for players. Begin plays
 * the start of a new process of either kind of build, so one test can go through several runs.
 * Whatever should last from one run to the next, such as the stored file, is carried over by the
 * test itself.
 */
#include "game/core/settings/debug_values.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/core/components/build_conditional.h"
#include "game/core/core_types.h"

namespace {

class BuildsFor : public testing::Test {
protected:
    BuildsFor() { QM::RegisterCoreTypes(); }
    ~BuildsFor() override { Begin(false); }

    static void Begin(bool developers) {  // the next process on this device
        // The reset comes first so that it can't undo the kind of build chosen after it.
        engine::ResetProcess();
        engine::Device::Current().developmentBuild = developers;
    }
    template <class T>
    static bool Stays() {
        // The Ref turns empty when its object is destroyed. It is taken before the component is
        // added, since that may already be the end of the object.
        const engine::Ref<engine::SceneObject> object(&engine::SceneObject::New("Tool"));
        object->AddComponent<T>();
        engine::Loop::RunFrame(0.1);
        return static_cast<bool>(object);
    }
};

TEST_F(BuildsFor, DevelopersKeepTheirSwitchesAndPlayersReadNone) {
    Begin(true);
    DebugValues::Set(&DebugValues::ShowEverythingInStore, true);
    const std::string stored = engine::ReadFile(DebugValues::FilePath()).value_or("");
    Begin(true);
    engine::WriteFileSafely(DebugValues::FilePath(), stored);
    EXPECT_TRUE(DebugValues::Get().ShowEverythingInStore);
    EXPECT_TRUE(DebugValues::Get().EnableDamageNumbers);
    Begin(true);
    // Without its first character the file can't be read, and the default takes over without an
    // error.
    engine::WriteFileSafely(DebugValues::FilePath(), stored.substr(1));
    EXPECT_FALSE(DebugValues::Get().ShowEverythingInStore) << "a damaged file counts as none";
    Begin(false);
    engine::WriteFileSafely(DebugValues::FilePath(), stored);
    EXPECT_FALSE(DebugValues::Get().ShowEverythingInStore);
}

TEST_F(BuildsFor, PlayersLoseTheObjectsOfDevelopers) {
    for (const bool developers : {true, false}) {
        Begin(developers);
        EXPECT_EQ(Stays<DestroyIfNotDebugBuild>(), developers);
        EXPECT_EQ(Stays<DestroyOnAwakeIfNotDebugBuild>(), developers);
        EXPECT_EQ(Stays<DestroyIfSubmissionBuild>(), developers);
        EXPECT_FALSE(Stays<DestroyOnAwake>());
    }
}

}  // namespace
