/*
 * Checks components that find or switch off parts of the object tree around them, and a tween
 * driven by the loop's time. Panel and ChestPanel declare wired fields in Describe;
 * AutoComponent::Setup fills these on request, and the tests count or compare what it found. The
 * cached parts need no such call, as their getters search when asked. The fixture resets the
 * process after each test, so objects and opened content do not reach the next one.
 */
#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/rigid_body.h"
#include "engine/shown/models/renderer.h"
#include "engine/time/loop.h"
#include "game/core/components/auto_component.h"
#include "game/core/components/cached_component.h"
#include "game/core/components/value_tweener.h"
#include "game/core/core_types.h"

namespace {

using engine::SceneObject;
using engine::SearchDirection;

// An empty component that is there to be searched for.
class Gem : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Gem>& type) { type.Class<engine::Component>("Gem"); }
};

// Wires one component type in several ways. The field's type decides between one match and a list
// of all, the direction says where to look, and a last argument of true lets a list take in
// inactive objects.
class Panel : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<Panel>& type) {
        type.Class<CachedComponent>("Panel");
        type.Wire("m_below", &Panel::m_below, SearchDirection::Down);
        type.Wire("m_allBelow", &Panel::m_allBelow, SearchDirection::Down, true);
        type.Wire("m_above", &Panel::m_above, SearchDirection::Up, true);
        type.Wire("m_allAbove", &Panel::m_allAbove, SearchDirection::Up, true);
    }
    std::size_t CountBelow() const { return m_below.size(); }
    std::size_t CountAllBelow() const { return m_allBelow.size(); }
    std::size_t CountAllAbove() const { return m_allAbove.size(); }
    engine::Ref<Gem> m_above;

private:
    std::vector<engine::Ref<Gem>> m_below;
    std::vector<engine::Ref<Gem>> m_allBelow;
    std::vector<engine::Ref<Gem>> m_allAbove;
};

// Names Panel as its base in Describe, so one Setup call fills the inherited fields as well as
// m_own.
class ChestPanel : public Panel {
public:
    static void Describe(engine::TypeBuilder<ChestPanel>& type) {
        type.Class<Panel>("ChestPanel");
        // Without a direction only the component's own object is searched; gems on the parent and
        // the children do not count.
        type.Wire("m_own", &ChestPanel::m_own);
    }
    engine::Ref<Gem> m_own;
};

class ComponentPartsTest : public testing::Test {
protected:
    ~ComponentPartsTest() override { engine::ResetProcess(); }
};

TEST_F(ComponentPartsTest, WiredFieldsAreFilledFromAroundTheComponent) {
    SceneObject& above = SceneObject::New("above");
    Gem& gemAbove = above.AddComponent<Gem>();
    SceneObject& object = SceneObject::New("object", &above);
    ChestPanel& panel = object.AddComponent<ChestPanel>();
    // The middle child is inactive, so the plain list finds 2 gems and the list that takes in
    // inactive objects finds 3.
    for (const bool active : {true, false, true}) {
        SceneObject& child = SceneObject::New("child", &object);
        child.AddComponent<Gem>();
        child.SetActive(active);
    }
    panel.m_own = gemAbove;  // replaced, although there is none on the object

    QM::AutoComponent::Setup(panel);
    EXPECT_FALSE(panel.m_own);
    EXPECT_EQ(panel.CountBelow(), 2u);
    EXPECT_EQ(panel.CountAllBelow(), 3u);
    EXPECT_EQ(panel.m_above, &gemAbove);

    above.SetActive(false);
    // The second run starts the fields afresh: the single one is emptied, and the list holds the
    // gem once, not twice.
    QM::AutoComponent::Setup(panel);
    EXPECT_FALSE(panel.m_above);  // a single field never looks at inactive ancestors
    EXPECT_EQ(panel.CountAllAbove(), 1u);
}

TEST_F(ComponentPartsTest, APartThatWasReplacedIsFoundAgain) {
    SceneObject& object = SceneObject::New();
    const Panel& panel = object.AddComponent<Panel>();
    // These misses must not be remembered, or the body added below would never be found.
    EXPECT_EQ(panel.cachedRigidbody(), nullptr);
    EXPECT_EQ(panel.cachedRectTrans(), nullptr);
    engine::RigidBody& body = object.AddComponent<engine::RigidBody>();
    EXPECT_EQ(panel.cachedRigidbody(), &body);

    engine::MeshRenderer& old = object.AddComponent<engine::MeshRenderer>();
    EXPECT_EQ(panel.cachedRenderer(), &old);
    // The getter has already handed out this renderer. Once it is destroyed, the getter has to
    // search again instead of answering with the dead one.
    engine::DestroyNow(&old);
    const engine::MeshRenderer& present = object.AddComponent<engine::MeshRenderer>();
    EXPECT_EQ(panel.cachedRenderer(), &present);
}

TEST_F(ComponentPartsTest, WhatIsOnlyForTheDesignersEyeIsOffOnceItIsMade) {
    // The grid is switched off through a path in its parent's component, the ruler by a component
    // of its own, and the label shows that the rest stays on.
    engine::WriteFileSafely(engine::DataFolder::Path() / "panel.json", R"({
        "components": [{"class": "QM.DisableOnCreate", "m_objectsToDisable": ["./grid", ""]}],
        "children": [{"name": "grid"}, {"name": "label"},
                     {"name": "ruler", "components": [{"class": "QM.DisableThisOnCreate"}]}]})");
    // The file names its component classes as text, so their types have to be registered before it
    // is loaded.
    QM::RegisterCoreTypes();
    engine::Content::Open(engine::DataFolder::Path());
    const SceneObject& panel = engine::Instantiate(dynamic_cast<SceneObject&>(*engine::Content::Load("panel")));
    for (const auto& [name, isSeen] : {std::pair("grid", false), std::pair("ruler", false), std::pair("label", true)})
        EXPECT_EQ(panel.FindChild(name)->IsActive(), isSeen) << name;
}

TEST_F(ComponentPartsTest, ATweenTurnsBackWhereItStands) {
    // The tween takes 2 seconds for the way from 0 to 1.
    QM::ValueTweener tween(2);
    // The frame comes first, because Update moves the tween by the time that the loop has passed.
    const auto after = [&](double seconds) {
        engine::Loop::RunFrame(seconds);
        tween.Update(false);
        return tween.GetValue();
    };
    tween.Forward();
    // 1.5 of 2 seconds make 0.75.
    EXPECT_FLOAT_EQ(after(1.5), 0.75f);
    tween.Forward();  // it does already
    // Turning round starts from 0.75, and 0.5 seconds take off 0.25, which leaves 0.5. The
    // repeated calls change nothing, and the 9 seconds after that stop at 0 and end the tween.
    tween.Backward();
    tween.Backward();
    EXPECT_FLOAT_EQ(after(0.5), 0.5f);
    EXPECT_FLOAT_EQ(after(9), 0);
    EXPECT_FALSE(tween.IsActive());
}

}  // namespace
