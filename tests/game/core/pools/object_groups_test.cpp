/*
 * Checks which children of a button are visible when its groups are switched by start state, name,
 * index or bound value. A test describes the button's settings; the fixture writes them into a
 * JSON asset, opens the data folder as content and instantiates the asset. Visibility is read back
 * as the initials of the active children in child order, so "bs" means that b and shared are on.
 * The child called shared belongs to two groups, which shows how overlapping groups behave.
 */
#include "game/core/pools/object_groups.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/canvas/graphic.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "game/core/core_types.h"

namespace {

class ObjectGroupsTest : public testing::Test {
protected:
    // The asset names its component by class, so the types have to be registered before it is
    // loaded.
    ObjectGroupsTest() { QM::RegisterCoreTypes(); }
    ~ObjectGroupsTest() override { engine::ResetProcess(); }

    // Groups "G0" with a and shared, "G1" with b and shared, "G2" with c.
    QM::ObjectGroups& Button(const std::string& settings) {
        // The settings are pasted in as raw JSON in front of m_groups and must end with a comma.
        // Another call overwrites the file and lets m_button refer to a new copy.
        engine::WriteFileSafely(engine::DataFolder::Path() / "button.json", R"({
            "components": [{
                "class": "ObjectGroups", )" + settings + R"(
                "m_groups": [{"Name": "G0", "Objects": ["./a", "./shared"]},
                             {"Name": "G1", "Objects": ["./b", "./shared"]},
                             {"Name": "G2", "Objects": ["./c"]}]
            }],
            "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}, {"name": "shared"}]
        })");
        engine::Content::Open(engine::DataFolder::Path());
        EXPECT_EQ(engine::Content::Check(), std::vector<std::string>());
        // The cast to a reference throws std::bad_cast if the asset is not a scene object.
        m_button = engine::Instantiate(dynamic_cast<const engine::SceneObject&>(*engine::Content::Load("button")));
        return *m_button->GetComponent<QM::ObjectGroups>();
    }

    std::string Shown() const {
        std::string shown;
        for (const auto& child : m_button->Children()) {
            // Needs names that are not empty and differ in their first letter.
            if (child->IsActive()) shown += child->Name().front();
        }
        return shown;
    }

    engine::Ref<engine::SceneObject> m_button;
};

TEST_F(ObjectGroupsTest, TheStartStateDecidesWhatIsShownAtFirst) {
    // Index 1 shows G1, that is b and shared. Both -1 and 7 lie outside the three groups and show
    // nothing, while AllOn and AllOff set the four children alike.
    const struct {
        const char* settings;
        const char* shown;
    } cases[] = {
        {R"("m_selected": 1,)", "bs"},           {R"("m_selected": -1,)", ""},         {R"("m_selected": 7,)", ""},
        {R"("m_startState": "AllOn",)", "abcs"}, {R"("m_startState": "AllOff",)", ""},
    };
    for (const auto& test : cases) {
        Button(test.settings);
        EXPECT_EQ(Shown(), test.shown) << test.settings;
    }
}

TEST_F(ObjectGroupsTest, AGroupIsSelectedByNameIndexOrBoundValue) {
    QM::ObjectGroups& groups = Button(R"("m_selected": 1,)");
    // Enabling by name adds to what is shown: c joins b and shared.
    groups.EnableGroup("G2");
    EXPECT_EQ(Shown(), "bcs");
    groups.DisableGroup("G1");
    // No group has this name, so the call changes nothing.
    groups.DisableGroup("G9");
    EXPECT_EQ(Shown(), "c");
    // Selecting G0 shows a and shared but leaves c on, which had been enabled by name: "acs".
    groups.SetSelectedIndex(0);
    EXPECT_EQ(Shown(), "acs");
    groups.DisableAllGroups();
    EXPECT_EQ(Shown(), "");
    // As an argument, -1 selects the first group, whereas the same number as a stored setting
    // shows nothing.
    groups.SetSelectedIndex(-1);
    EXPECT_EQ(groups.CurrentGroupName(), "G0");
    EXPECT_EQ(Shown(), "as");

    // The number 5 is no group index, so a bound enum value can reach G1 through its name alone.
    static constexpr engine::EnumMember members[] = {{"G1", 5}};
    static constexpr engine::EnumTable table{"Look", members};
    const struct {
        engine::Value value;
        int selected;
    } bound[] = {{true, 1},
                 {false, 0},
                 {2, 2},
                 {engine::EnumValue{&table, 5}, 1},
                 {std::string("G2"), 2},
                 {1.0f, 2},
                 {{}, 2},
                 {std::string("G9"), 2}};
    // The rows run in order on one object. The last three, a float, an empty value and an unknown
    // name, are ignored, so the index stays at the 2 set by "G2".
    for (const auto& test : bound) {
        groups.BindValue(test.value);
        EXPECT_EQ(groups.SelectedIndex(), test.selected);
    }
}

TEST_F(ObjectGroupsTest, WhatIsShownIsDrawnAnew) {
    QM::ObjectGroups& groups = Button(R"("m_selected": 0,)");
    engine::Graphic& graphic = m_button->FindChild("b")->AddComponent<engine::Graphic>();
    // Clears earlier marks, so that those found below come from the selection, which switches b
    // on.
    graphic.ClearMarks();
    groups.SetSelectedIndex(1);
    EXPECT_TRUE(graphic.IsLayoutMarked() && graphic.AreVerticesMarked() && graphic.IsMaterialMarked());
}

}  // namespace
