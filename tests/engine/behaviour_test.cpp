#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/behaviour/behaviour_tree.h"
#include "engine/behaviour/behaviour_types.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// "+walk" when it starts, "-walk" when it ends, "|" between two ticks.
std::string trace;

// Takes a number of ticks and then succeeds or fails.
class Act : public BehaviourTask {
public:
    static void Describe(TypeBuilder<Act>& type) {
        type.Class<BehaviourTask>("Act");
        ENGINE_FIELDS(m_name, m_ticks, m_fails);
    }
    void OnStarted() override {
        trace += "+" + m_name + " ";
        m_left = m_ticks.In(Tree());
    }
    BehaviourStatus OnUpdated() override {
        if (onUpdate) onUpdate();
        if (--m_left > 0) return BehaviourStatus::Running;
        return m_fails ? BehaviourStatus::Failure : BehaviourStatus::Success;
    }
    void OnEnded() override { trace += "-" + m_name + " "; }

    std::function<void()> onUpdate;

private:
    std::string m_name;
    Shared<int> m_ticks = 1;
    bool m_fails = false;
    int m_left = 0;
};

class Rest : public Act {
public:
    static void Describe(TypeBuilder<Rest>& type) { type.Class<Act>("Rest"); }
};

class Legs : public Component {
public:
    static void Describe(TypeBuilder<Legs>& type) {
        type.Class<Component>("Legs");
        type.Member("IsTired", &Legs::isTired);
    }
    bool isTired = false;
};

class Arms : public Component {
public:
    static void Describe(TypeBuilder<Arms>& type) {
        type.Class<Component>("Arms");
        type.Member("IsTired", &Arms::isTired);
        type.Member("IsStrong", &Arms::isStrong);
    }
    bool isTired = false;
    bool isStrong = true;
};

class BehaviourTest : public testing::Test {
protected:
    BehaviourTest() {
        RegisterBehaviourTypes();
        TypeRegistry::Add<Act>();
        TypeRegistry::Add<Rest>();
        TypeRegistry::Add<Arms>();
        trace.clear();
    }
    ~BehaviourTest() override { ResetProcess(); }

    void WriteContent(const std::string& root) {
        std::ofstream(DataFolder::Path() / "walker.json")
            << R"({"asset": "BehaviourTreeAsset", "root": )" << root << "}";
        Content::Open(DataFolder::Path());
    }

    // A new object with that tree, started.
    BehaviourTree& Walker(const std::string& root) {
        WriteContent(root);
        SceneObject& object = SceneObject::New("walker");
        m_legs = object.AddComponent<Legs>();
        m_arms = object.AddComponent<Arms>();
        BehaviourTree& tree = object.AddComponent<BehaviourTree>();
        tree.SetAsset(dynamic_cast<BehaviourTreeAsset&>(*Content::Load("walker")));
        tree.Start();
        return tree;
    }

    static std::string Ticks(BehaviourTree& tree, int count) {
        trace.clear();
        for (int i = 0; i < count; ++i) {
            if (i > 0) trace += "| ";
            tree.Tick();
        }
        return trace;
    }

    Ref<Legs> m_legs;
    Ref<Arms> m_arms;
};

std::string Do(const std::string& name, int ticks = 1) {
    return R"({"task": "Act", "m_name": ")" + name + R"(", "m_ticks": )" + std::to_string(ticks) + "}";
}
std::string Fail(const std::string& name, int ticks = 1) {
    return R"({"m_fails": true, )" + Do(name, ticks).substr(1);
}

TEST_F(BehaviourTest, NodesRunTheirTasksInOrder) {
    const struct {
        std::string root;
        std::string threeTicks;
    } cases[] = {
        {R"({"sequence": [)" + Do("a") + "," + Do("b", 2) + "," + Do("c") + "]}", "+a -a +b | -b +c -c | "},
        {R"({"sequence": [)" + Fail("a") + "," + Do("b") + "]}", "+a -a | | "},
        {R"({"selector": [)" + Fail("a") + "," + Do("b", 2) + "," + Do("c") + "]}", "+a -a +b | -b | "},
        {R"({"selector": [{"invert": )" + Do("a") + "}," + Do("b") + "]}", "+a -a +b -b | | "},
        {R"({"repeat": )" + Do("a") + "}", "+a -a | +a -a | +a -a "},
        {R"({"repeat": {"sequence": [)" + Do("a", 2) + "," + Do("b") + "]}}", "+a | -a +b -b | +a "},
        {R"({"untilSuccess": )" + Fail("a") + "}", "+a -a | +a -a | +a -a "},
        {R"({"untilSuccess": )" + Do("a", 2) + "}", "+a | -a | "},
        {R"({"parallel": [)" + Do("a", 2) + "," + Do("b") + "," + Do("c", 3) + "]}", "+a +b -b +c | -a | -c "},
        {R"({"parallel": [)" + Do("a", 3) + "," + Fail("b", 2) + "," + Do("c") + "]}", "+a +b +c -c | -b -a | "},
    };
    for (const auto& [root, threeTicks] : cases) EXPECT_EQ(Ticks(Walker(root), 3), threeTicks) << root;
}

TEST_F(BehaviourTest, ConditionsAreAskedBetweenTasksOnly) {
    BehaviourTree& tree = Walker(R"({"repeat": {"selector": [
        {"if": "Arms.IsTired", "task": "Act", "m_name": "drop"},
        {"if": ["IsTired", "IsStrong"], "task": "Act", "m_name": "rest"},
        {"if": "tree.mayRun", "task": "Act", "m_name": "run"},
        {"task": "Act", "m_name": "walk", "m_ticks": 2}]}})");

    EXPECT_EQ(Ticks(tree, 1), "+walk ");
    m_legs->isTired = true;
    EXPECT_EQ(Ticks(tree, 2), "-walk | +rest -rest ");
    m_arms->isTired = true;
    EXPECT_EQ(Ticks(tree, 1), "+drop -drop ");
    m_arms->isTired = m_legs->isTired = false;
    tree.SetVariable("mayRun", true);
    EXPECT_EQ(Ticks(tree, 1), "+run -run ");
}

TEST_F(BehaviourTest, ARestartForgetsActiveTasksWithoutTheirEnd) {
    BehaviourTree& tree =
        Walker(R"({"sequence": [)" + Do("a") + R"(, {"parallel": [)" + Do("b", 9) + "," + Do("c") + "]}]}");
    EXPECT_EQ(Ticks(tree, 1), "+a -a +b +c -c ");
    tree.Start();
    EXPECT_FALSE(tree.Tasks()[1]->IsActive());
    EXPECT_EQ(Ticks(tree, 1), "+a -a +b +c -c ");

    trace.clear();
    tree.Stop();
    EXPECT_EQ(trace, "-b ");
    EXPECT_EQ(Ticks(tree, 1), "");
}

TEST_F(BehaviourTest, ATaskMayStopItsOwnTree) {
    BehaviourTree& tree = Walker(R"({"sequence": [)" + Do("a") + "," + Do("b") + "]}");
    tree.FindTasks<Act>().front()->onUpdate = [&] { tree.Stop(); };
    EXPECT_EQ(Ticks(tree, 2), "+a -a | ");
    EXPECT_FALSE(tree.IsRunning());
}

TEST_F(BehaviourTest, TasksAreListedInTheOrderOfTheAsset) {
    BehaviourTree& tree = Walker(R"({"parallel": ["Rest", {"selector": [)" + Do("a", 2) + R"(, "Rest"]}, "Act"]})");
    tree.Tick();
    std::vector<std::string> classes;
    for (const auto& task : tree.Tasks()) {
        classes.push_back(std::string(task->Type().ShortName()) + (task->IsActive() ? " active" : ""));
    }
    EXPECT_THAT(classes, ElementsAre("Rest", "Act active", "Rest", "Act"));
    EXPECT_EQ(tree.FindTasks<Rest>().size(), 2u);
}

TEST_F(BehaviourTest, ASharedSettingFollowsTheTreesVariable) {
    BehaviourTree& tree =
        Walker(R"({"repeat": {"task": "Act", "m_name": "a", "m_ticks": {"variable": "patience", "value": 2}}})");
    EXPECT_EQ(Ticks(tree, 2), "+a | -a ");
    tree.SetVariable("patience", 1);
    EXPECT_EQ(Ticks(tree, 2), "+a -a | +a -a ");
}

TEST_F(BehaviourTest, BrokenTreesAreReportedByPlace) {
    WriteContent(R"({"selector": ["Acct", {"if": "IsTired"}, {"task": "Act", "m_tics": 1}, {"repeat": "Legs"}]})");
    EXPECT_THAT(Content::Check(),
                ElementsAre(HasSubstr("/root/selector/0: no class \"Acct\""), HasSubstr("/root/selector/1: not a node"),
                            HasSubstr("/root/selector/2"), HasSubstr("/root/selector/3/repeat: ")));
}

}  // namespace
}  // namespace engine
