#include <set>
#include <string>

#include "engine/canvas/image.h"
#include "engine/shown/materials/material.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"
#include "game/widgets/widget_types.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class Emblems : public WidgetsTest {
protected:
    Emblems() {
        RegisterWidgetTypes();
        std::string patterns = "{}";
        for (int i = 1; i < 11; ++i) patterns += ", {}";
        Write("resources/GuildEmblemData.json", R"({"asset": "GuildEmblemData",
            "m_shields": [{}, {"m_sigilScale": 0.5, "m_sigilYOfs": 64, "m_patternScale": 2}, {}], "m_patterns": [)" +
                                                    patterns + R"(],
            "m_sigils": [{}, {}], "m_specialFXEmblems": [{"m_specialShieldMaterial": "mossy"}]})");
        Write("plain.json", R"({"asset": "Material", "shader": "Canvas"})");
        Write("mossy.json", R"({"asset": "Material", "shader": "Unlit"})");
    }

    GuildEmblemDisplay& MakeDisplay(const std::string& fields = {}) {
        Make(R"({"place": "fill", "components": [{"class": "Canvas"}], "children": [
                 {"name": "Emblem", "place": {"size": [100, 200]}, "children": [
                    {"name": "Shield", "place": "fill", "components": [{"class": "RawImage"}]},
                    {"name": "Sigil", "place": {"at": "Center"}, "components": [{"class": "Image"}]},
                    {"name": "Guildless", "place": "fill", "components": [{"class": "RawImage"}]}],
                  "components": [{"class": "GuildEmblemDisplay", "m_shield": "*/Shield", "m_sigil": "*/Sigil",
                    "m_guildlessShield": "*/Guildless", "m_shieldMaterial": "plain", "m_sigilMaterial": "plain")" +
             fields + "}]}]}");
        engine::Loop::RunFrame(0.01);
        return The<GuildEmblemDisplay>("Emblem");
    }
    bool IsShown(const std::string& part) const { return m_made->FindChild("Emblem/" + part)->IsActive(); }
    engine::Material& ShieldMaterial() const { return *The<engine::RawImage>("Emblem/Shield").GetMaterial(); }
};

TEST_F(Emblems, ACodeIsReadAsFarAsItMakesSense) {
    Make("{}");
    constexpr struct {
        const char *code, *read;
        bool isEmpty = false;
    } c_cases[] = {
        {"V1:020A00101F00", "V1:020A00101F00"},       {"V1:020a00101f02", "V1:020A00101F02"},
        {"V1:030B02202000", "V1:000000000000"},  // just beyond what there is
        {"V1:FFFFFFFFFFFF", "V1:000000000000"},       {"V1:02G100-1 1x3", "V1:020000000000"},  // no numbers
        {"V1:020A00101F0", "V1:000000000000", true},  {"V1:020A00101F000", "V1:000000000000", true},
        {"v1:020A00101F00", "V1:000000000000", true}, {"", "V1:000000000000", true},
    };
    for (const auto& [code, read, isEmpty] : c_cases) {
        const GuildEmblemInstance emblem{std::string(code)};
        EXPECT_EQ(emblem.EncodeToString(), read) << code;
        EXPECT_EQ(emblem.IsEmpty(), isEmpty) << code;
    }
    EXPECT_FLOAT_EQ(GuildEmblemInstance("V1:020A00101F00").ShieldHue(), 16 / 31.0f);
    EXPECT_FLOAT_EQ(GuildEmblemInstance("V1:020A00101F00").TrimHue(), 1);
}

TEST_F(Emblems, ARandomOneKeepsItsPartsAndNearlyItsHues) {
    Make("{}");
    for (int i = 0; i < 100; ++i) {
        const GuildEmblemInstance made;
        const GuildEmblemInstance read(made.EncodeToString());
        EXPECT_FALSE(read.IsEmpty());
        EXPECT_EQ(read.EncodeToString(), made.EncodeToString());
        EXPECT_NEAR(read.ShieldHue(), made.ShieldHue(), 0.5 / 31 + 0.0001);
        EXPECT_NEAR(read.TrimHue(), made.TrimHue(), 0.5 / 31 + 0.0001);
    }
}

TEST_F(Emblems, TheDisplayDrawsAnEmblemOrTheGuildlessShield) {
    GuildEmblemDisplay& display = MakeDisplay();
    EXPECT_EQ(display.EmblemConfig(), "");

    display.SetEmblemConfig("V1:010000001F00");
    EXPECT_EQ(display.EmblemConfig(), "V1:010000001F00");
    EXPECT_TRUE(IsShown("Shield") && IsShown("Sigil") && !IsShown("Guildless"));
    const engine::Vec4 mask = ShieldMaterial().GetVector("_MaskOfsScale");
    EXPECT_EQ(mask.y, 0.25f);
    EXPECT_EQ(mask.z, 0.5f);
    EXPECT_EQ(ShieldMaterial().GetFloat("_TrimHue"), 1);
    const auto& sigil = The<engine::Image>("Emblem/Sigil");
    EXPECT_EQ(sigil.transform().LocalScale().x, 0.5f);
    EXPECT_EQ(sigil.rectTransform().AnchoredPosition().y, 64);

    display.SetEmblemConfig("V1:000000001F01");
    EXPECT_EQ(ShieldMaterial().Shader(), "Unlit");
    display.SetEmblemConfig("V1:000000001F00");
    EXPECT_EQ(ShieldMaterial().Shader(), "Canvas");

    display.SetEmblemConfig("");
    EXPECT_TRUE(!IsShown("Shield") && !IsShown("Sigil") && IsShown("Guildless"));
}

TEST_F(Emblems, TheSheenCrossesEachThreeSecondsAndFollowsTheShield) {
    MakeDisplay(R"(, "m_enableSheen": true)").SetEmblemConfig("V1:000000000000");
    const auto timerAfter = [this](double seconds) {
        for (double passed = 0; passed < seconds - 0.01; passed += 0.125) engine::Loop::RunFrame(0.125);
        return ShieldMaterial().GetFloat("_SheenTimer");
    };
    EXPECT_NEAR(timerAfter(1.75), -1.75, 0.01);
    EXPECT_NEAR(timerAfter(0.375), 1, 0.01);  // 2 s the first time, then 3
    EXPECT_NEAR(timerAfter(3), -2, 0.01);
    EXPECT_NEAR(timerAfter(0.125), 1, 0.01);
    const auto corners = The<engine::RawImage>("Emblem/Shield").rectTransform().WorldCorners();
    const engine::Vec4 place = ShieldMaterial().GetVector("_SheenOfsScale");
    EXPECT_FLOAT_EQ(place.x, corners[0].x);
    EXPECT_FLOAT_EQ(place.z * (corners[2].x - corners[0].x), 1);
}

TEST_F(Emblems, InTestModeItShowsAnotherEachSecond) {
    const GuildEmblemDisplay& display = MakeDisplay(R"(, "m_testMode": true)");
    std::set<std::string> seen;
    for (int second = 0; second < 8; ++second) {
        seen.insert(display.EmblemConfig());
        engine::Loop::RunFrame(0.9);
        engine::Loop::RunFrame(0.2);
    }
    EXPECT_GT(seen.size(), 4u);
}

TEST_F(Emblems, WithoutAnyPartsEachGuildHasTheGuildlessShield) {
    Write("resources/GuildEmblemData.json", R"({"asset": "GuildEmblemData"})");
    MakeDisplay().Refresh(GuildEmblemInstance());
    EXPECT_TRUE(!IsShown("Shield") && IsShown("Guildless"));
}

}  // namespace
