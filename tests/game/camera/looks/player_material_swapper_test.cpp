/*
 * Checks which side's units change into the opponent's materials, in an ordinary match and in one
 * that two devices share around a table. The local Table answers the questions about the match,
 * and Setup is called again for each case so that the swapper follows the changed answers.
 */
#include "game/camera/looks/player_material_swapper.h"

#include "game/sim/host/match_host.h"
#include "tests/game/camera/camera_content.h"

namespace {

using PlayerMaterials = CameraContentTest;

TEST_F(PlayerMaterials, OneSideWearsTheOpponentsSetAndTwoDevicesAroundATableAgreeOnIt) {
    struct Table : MatchHost {
        bool IsBluetoothArMatch() const override { return isShared; }
        bool IsArHost() const override { return isHost; }
        bool isShared = false;
        bool isHost = false;
    } match;
    MatchHost::Set(&match);
    const auto named = [](const char* name) {
        engine::Material& material = engine::Material::New("Lit");
        material.SetName(name);
        return engine::Ref(material);
    };
    const auto cloth = named("Cloth"), skin = named("Skin"), redCloth = named("RedCloth"), redSkin = named("RedSkin");
    // The first is a separate material whose name merely contains that of a listed one, and it is
    // still swapped; a name without a match comes back unchanged.
    const auto worn = named("Skin of a giant"), sword = named("Sword");
    auto& swapper = engine::SceneObject::New().AddComponent<PlayerMaterialSwapper>();
    swapper.OverrideMaterials({cloth, skin}, {redCloth, redSkin});
    EXPECT_EQ(swapper.OpponentMaterials().at(0), redCloth);

    // In an ordinary match the local player's units keep their materials. At a shared table they
    // keep them when ofLocalPlayer equals isHost, so both devices show the host's side in the same
    // set.
    const struct {
        bool isShared, isHost, ofLocalPlayer, keeps;
    } cases[] = {{false, false, true, true}, {false, false, false, false}, {true, true, true, true},
                 {true, true, false, false}, {true, false, true, false},   {true, false, false, true}};
    for (const auto& [isShared, isHost, ofLocalPlayer, keeps] : cases) {
        match.isShared = isShared;
        match.isHost = isHost;
        swapper.Setup(ofLocalPlayer);
        EXPECT_EQ(swapper.Swap(worn), keeps ? worn : redSkin) << isShared << isHost << ofLocalPlayer;
        EXPECT_EQ(swapper.Swap(sword), sword);
    }
    // The host is a local object, so it must not stay registered after the test.
    MatchHost::Set(nullptr);
}

}  // namespace
