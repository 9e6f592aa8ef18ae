/*
 * Takes trees of scene objects through their life frame by frame and checks which notices their
 * components hear, in what order, and what searches, copies and placement give along the way. A
 * Witness writes the notices it hears as "name notice" into a journal shared by all witnesses, and
 * TakeJournal hands that over and empties it. Code meant to run inside a notice is put into
 * Witness::reactions beforehand, under the same text. RunFrame then brings starts, updates and
 * late updates, and at its end carries out what Destroy has only marked. Entries left from a setup
 * would spoil the next comparison, so the journal is often taken without a look at it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "tests/engine/witness.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// --- The order of notices

TEST_F(ObjectsTest, NoticesFollowTheLifeOfATree) {
    SceneObject& parent = SceneObject::New("parent");
    parent.SetActive(false);
    parent.AddComponent<Witness>();
    NewWitness("child", &parent);
    // Switched off in its own right, so activating the parent doesn't reach it. That is why "off"
    // appears in none of the lists below, not even when the tree is destroyed.
    NewWitness("off", &parent).sceneObject().SetActive(false);
    EXPECT_THAT(Witness::TakeJournal(), IsEmpty()) << "nothing is created while inactive";

    parent.SetActive(true);
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"parent created", "parent enabled", "child created", "child enabled"}));

    // The steps go through the whole tree one by one: every start comes before the first update,
    // and every update before the first late one.
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"parent started", "child started", "parent update", "child update",
                                               "parent late", "child late"}));

    // A second activation brings only "enabled": "created" is heard once in a life, however often
    // the object is switched.
    parent.SetActive(false);
    parent.SetActive(true);
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"parent disabled", "child disabled", "parent enabled", "child enabled"}));

    Destroy(&parent);
    EXPECT_THAT(Witness::TakeJournal(), IsEmpty()) << "the last notices come at the end of the frame";
    // At the end of the frame the whole tree is disabled before the first of it is destroyed, so
    // in "disabled" a component still finds the others undestroyed.
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"parent disabled", "child disabled", "parent destroyed", "child destroyed"}))
        << "no update after Destroy, and no notice for what was never created";
}

TEST_F(ObjectsTest, WholeSubtreeCountsAsActiveBeforeTheFirstNotice) {
    SceneObject& parent = SceneObject::New("parent");
    parent.SetActive(false);
    parent.AddComponent<Witness>();
    Witness& child = NewWitness("child", &parent);
    bool childWasActive = false;
    // "parent created" is the very first notice of the activation, so the child has heard nothing
    // yet when it is asked. It must count as active all the same, because notices go out only
    // after the state of the whole subtree has changed.
    Witness::reactions["parent created"] = [&](Witness&) { childWasActive = child.IsActiveAndEnabled(); };
    parent.SetActive(true);
    EXPECT_TRUE(childWasActive);
}

TEST_F(ObjectsTest, WhoeverIsEnabledDuringAFrameBeginsInTheNext) {
    NewWitness("old");
    RunFrame();
    Witness::TakeJournal();

    // A reaction serves only once: "old update" comes again in the next frame, but no second "new"
    // is created. The new witness is created and enabled at once, inside the update, while its
    // start and first update wait for the next frame; even its late update is left out of this
    // one.
    Witness::reactions["old update"] = [](Witness&) { NewWitness("new"); };
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"old update", "new created", "new enabled", "old late"}));
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"new started", "old update", "new update", "old late", "new late"}));

    // Off and on again before its turn came: it has missed this frame.
    Witness* const added = Scenes::FindAll<Witness>().back();
    Witness::reactions["old update"] = [&](Witness&) {
        added->SetEnabled(false);
        added->SetEnabled(true);
    };
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"old update", "new disabled", "new enabled", "old late"}));
    // No second "new started", since the start was already heard two frames ago and switching the
    // component doesn't repeat it.
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"old update", "new update", "old late", "new late"}));
}

// A Witness that differs only in its turn. The priority belongs to the described class, and the
// lower number goes first.
class Early : public Witness {
public:
    static void Describe(TypeBuilder<Early>& type) {
        type.Class<Witness>("Early");
        type.UpdatePriority(-5);
    }
};

// The Early component is created last but comes first in start, update and late update alike.
// Among equals the age decides, so "first" stays ahead of "second".
TEST_F(ObjectsTest, TurnsGoByPriorityOfTheClassThenByCreation) {
    Witness& first = NewWitness("first");
    NewWitness("second");
    SceneObject::New("early").AddComponent<Early>();
    first.SetEnabled(false);
    first.SetEnabled(true);  // keeps its place
    Witness::TakeJournal();
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"early started", "first started", "second started", "early update", "first update",
                       "second update", "early late", "first late", "second late"}));
}

// --- Changes from within a notice: each row does something in the notice of "b", the middle one of three that are
// activated together.

struct Reentry {
    const char* what;
    // Text of the journal entry in whose notice the row acts. It has to match the entry exactly,
    // or the action never runs.
    const char* during;
    // Gets the root of the tree to reach all of it, and the witness that is hearing the notice,
    // which is "b" in these rows.
    std::function<void(SceneObject& root, Witness& self)> act;
    Journal heard;  // until the end of the frame
};

class ReentryTest : public ObjectsTest, public testing::WithParamInterface<Reentry> {};

// Runs one row: the action interrupts the activation or the frame, and the journal must show that
// the interrupted walk over the tree goes on from the new state, not from the one it began with.
TEST_P(ReentryTest, LeavesTheLayerConsistent) {
    SceneObject& root = SceneObject::New("root");
    root.SetActive(false);
    // The tree is a chain of root, "a", "b" and "c", each under the one before. The variable b
    // holds the object of "a", under which the witness "b" is then hung.
    SceneObject& b = NewWitness("a", &root).sceneObject();
    NewWitness("c", &NewWitness("b", &b).sceneObject());
    Witness::reactions[GetParam().during] = [&](Witness& self) { GetParam().act(root, self); };
    root.SetActive(true);
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), GetParam().heard);
}

// What is heard depends on how far "b" had come. Switching its object off in "created" also keeps
// "c" below it from being created, whereas switching off just the component leaves the object
// active, so "c" goes on as usual. Destroyed in "created", "b" was never enabled and so hears
// "destroyed" without "disabled"; "c" hears nothing. DestroyNow brings both last notices at once,
// before "a" has started. An error in an update costs nobody a turn: "c" is still updated, and "b"
// gets its late update.
INSTANTIATE_TEST_SUITE_P(
    Notices, ReentryTest,
    testing::Values(Reentry{"switches itself off when created",
                            "b created",
                            [](SceneObject&, Witness& self) { self.sceneObject().SetActive(false); },
                            {"a created", "a enabled", "b created", "a started", "a update", "a late"}},
                    Reentry{"switches its component off when created",
                            "b created",
                            [](SceneObject&, Witness& self) { self.SetEnabled(false); },
                            {"a created", "a enabled", "b created", "c created", "c enabled", "a started", "c started",
                             "a update", "c update", "a late", "c late"}},
                    Reentry{"destroys itself when created",
                            "b created",
                            [](SceneObject&, Witness& self) { Destroy(&self.sceneObject()); },
                            {"a created", "a enabled", "b created", "a started", "a update", "a late", "b destroyed"}},
                    Reentry{"destroys itself at once when enabled",
                            "b enabled",
                            [](SceneObject&, Witness& self) { DestroyNow(&self.sceneObject()); },
                            {"a created", "a enabled", "b created", "b enabled", "b disabled", "b destroyed",
                             "a started", "a update", "a late"}},
                    Reentry{"switches everything off and on when enabled",
                            "b enabled",
                            [](SceneObject& root, Witness&) {
                                // Runs inside the first "b enabled", before the activation has
                                // reached "c". So only "a" and "b" are disabled, and switching on
                                // again creates "c" from within. When the outer activation goes
                                // on, it must not create "c" a second time. The reaction is used
                                // up by then, or the second "b enabled" would start it all over.
                                root.SetActive(false);
                                root.SetActive(true);
                            },
                            {"a created", "a enabled", "b created", "b enabled", "a disabled", "b disabled",
                             "a enabled", "b enabled", "c created", "c enabled", "a started", "b started", "c started",
                             "a update", "b update", "c update", "a late", "b late", "c late"}},
                    Reentry{"destroys the tree during its update",
                            "b update",
                            [](SceneObject& root, Witness&) { Destroy(&root); },
                            {"a created", "a enabled", "b created", "b enabled", "c created", "c enabled", "a started",
                             "b started", "c started", "a update", "b update", "a disabled", "b disabled", "c disabled",
                             "a destroyed", "b destroyed", "c destroyed"}},
                    Reentry{
                        "raises an error during its update",
                        "b update",
                        [](SceneObject&, Witness&) { throw Error("oh"); },
                        {"a created", "a enabled", "b created", "b enabled", "c created", "c enabled", "a started",
                         "b started", "c started", "a update", "b update", "c update", "a late", "b late", "c late"}}),
    [](const auto& info) {
        // GoogleTest takes only letters, digits and underscores in the name of a parameterized
        // test, and no name twice. A row's description must therefore be unique and do without
        // commas or hyphens.
        std::string name = info.param.what;
        std::ranges::replace(name, ' ', '_');
        return name;
    });

// --- Destruction

TEST_F(ObjectsTest, DestroyedObjectLeavesSearchesAtOnceAndWorksUntilTheFrameEnds) {
    SceneObject& parent = SceneObject::New("parent");
    const Ref<Witness> child = NewWitness("child", &parent);
    const Ref<SceneObject> object = child->sceneObject();
    Destroy(object.Get());

    // The parent no longer counts or finds the child, not even when inactive ones are included,
    // but the child still knows its parent and its components. Its own code can thus finish the
    // frame undisturbed.
    EXPECT_EQ(parent.ChildCount(), 0);
    EXPECT_EQ(parent.GetComponentBelow<Witness>(Inactive::Include), nullptr);
    EXPECT_EQ(Scenes::FindFirst<Witness>(), nullptr);
    EXPECT_EQ(Scenes::FindObject("child"), nullptr);
    EXPECT_EQ(object->Parent(), &parent);
    EXPECT_EQ(child->GetComponent<Witness>(), child.Get());

    RunFrame();
    // From here on a Ref counts as empty and equals nullptr, and reaching through it throws
    // AbsentReference instead of touching what is gone.
    EXPECT_FALSE(object);
    EXPECT_EQ(child, nullptr);
    EXPECT_THROW(child->m_updates, AbsentReference);
}

TEST_F(ObjectsTest, WhatIsMovedOutOfADestroyedObjectLivesOn) {
    SceneObject& doomed = SceneObject::New("doomed");
    Witness& early = NewWitness("early", &doomed);
    Witness& late = NewWitness("late", &doomed);
    RunFrame();
    Witness::TakeJournal();

    Destroy(&doomed);
    // Taken out before the frame ends, "early" was never disabled, so it hears only "moved" and
    // gets its updates without a gap.
    early.sceneObject().SetParent(nullptr);
    // The last moment for a rescue: the end of the frame has already begun to take the tree apart.
    // Since "late" now hangs elsewhere, it is enabled again and never hears "destroyed".
    Witness::reactions["late disabled"] = [](Witness& self) { self.sceneObject().SetParent(nullptr); };
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"early moved", "early update", "early late", "late disabled", "late enabled", "late moved"}));
    RunFrame();
    // "early" was updated in each of the three frames. "late" missed the second, in which it still
    // belonged to the doomed tree, and so has one update less.
    EXPECT_EQ(early.m_updates, 3);
    EXPECT_EQ(late.m_updates, 2);
}

TEST_F(ObjectsTest, CodeOfAnEndedObjectMayRunOnButBringsNothingBack) {
    // The component ends its own object in the middle of its update and then goes on using both,
    // so their memory has to outlast the notice. Moving and switching the ended object is quietly
    // without effect, while adding a component or a child to it throws Error.
    Witness::reactions["ended update"] = [](Witness& self) {
        SceneObject& object = self.sceneObject();
        DestroyNow(&object);
        // Drops the start, the update and the last notices, so whatever the journal holds at the
        // end was caused by the calls that follow.
        Witness::TakeJournal();
        object.SetParent(nullptr);
        object.SetActive(false);
        object.SetActive(true);
        // With a delay of 0 the call would be due at the first chance; the three frames below give
        // it several.
        self.CallLater(0, [] { FAIL() << "its owner is gone"; });
        EXPECT_THROW(object.AddComponent<Witness>(), Error);
        EXPECT_THROW(SceneObject::New("child", &object), Error);
    };
    NewWitness("ended", &SceneObject::New("parent"));
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    EXPECT_THAT(Witness::TakeJournal(), IsEmpty());
    EXPECT_EQ(Scenes::FindObject("ended"), nullptr);
}

TEST_F(ObjectsTest, OneComponentCanBeDestroyedAlone) {
    // Both witnesses sit on the same object and write the same name. The journal below therefore
    // mixes them: start, update and late update come from the one that stays, the last two notices
    // from the one that goes.
    Witness& goes = NewWitness("object");
    const Ref<Witness> stays = goes.sceneObject().AddComponent<Witness>();
    const Ref<Witness> gone = goes;
    Witness::TakeJournal();
    Destroy(&goes);
    // The component being destroyed was added first and would be the one found, had it not left
    // the searches at once.
    EXPECT_EQ(stays->GetComponent<Witness>(), stays.Get());
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(),
              (Journal{"object started", "object update", "object late", "object disabled", "object destroyed"}));
    EXPECT_FALSE(gone);
    EXPECT_TRUE(stays);
    // An object can't be without its transform, so destroying that alone is refused.
    EXPECT_THROW(Destroy(&stays->transform()), Error);
}

// --- Copies

TEST_F(ObjectsTest, TemplateWithInnerReferencesIsCopiedTwice) {
    SceneObject& unit = ObjectLife::NewTemplateObject("unit");
    SceneObject& weapon = ObjectLife::NewTemplateObject("weapon");
    ObjectLife::SetTemplateParent(weapon, unit);
    auto& body = static_cast<Witness&>(ObjectLife::AddTemplateComponent(unit, TypeInfo::Of<Witness>()));
    auto& blade = static_cast<Witness&>(ObjectLife::AddTemplateComponent(weapon, TypeInfo::Of<Witness>()));
    Witness& outsider = NewWitness("outsider");
    // One reference leads to another part of the template, the next to an object outside it. A
    // copy must turn the first to its own weapon and keep the second as it is; otherwise both
    // copies would share the weapon of the template.
    body.m_partner = blade;
    blade.m_partner = outsider;
    body.m_updates = 7;
    Witness::TakeJournal();

    SceneObject& army = SceneObject::New("army");
    // Given a component, Instantiate copies the whole object with its children and returns the
    // matching component of the copy.
    Witness& first = Instantiate(body, &army);
    Witness& second = Instantiate(body, Vec3{1, 2, 3}, Quat{}, &army);
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"unit created", "unit enabled", "weapon created", "weapon enabled",
                                               "unit created", "unit enabled", "weapon created", "weapon enabled"}));
    for (Witness* copy : {&first, &second}) {
        EXPECT_EQ(copy->m_partner.Get(), copy->sceneObject().Child(0).GetComponent<Witness>());
        EXPECT_EQ(copy->m_partner->m_partner, &outsider);
        EXPECT_EQ(copy->m_updates, 0) << "run-time fields are as constructed";
    }
    EXPECT_NE(first.m_partner, second.m_partner);
    EXPECT_EQ(second.transform().Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(army.ChildCount(), 2);
    DestroyNow(&unit);
    EXPECT_TRUE(Witness::TakeJournal().empty()) << "templates get no notices";
}

// An asset with a single described field, which lets a copy be told from a freshly constructed
// one: 3 against 0.
class Plan : public Asset {
public:
    static void Describe(TypeBuilder<Plan>& type) {
        type.Class<Asset>("Plan");
        ENGINE_FIELDS(m_aggression);
    }
    int m_aggression = 0;
};

// What Instantiate made may be destroyed, and lasts until the end of the frame. An asset that
// somebody else holds, here the unique_ptr, is refused with Error.
TEST_F(ObjectsTest, DataAssetsAreCopiedButNeverDestroyedForOthers) {
    const std::unique_ptr<Object> shared = TypeInfo::Of<Plan>().Create();
    auto& plan = static_cast<Plan&>(*shared);
    plan.m_aggression = 3;
    const Ref<Plan> own = Instantiate(plan);
    EXPECT_EQ(own->m_aggression, 3);
    Destroy(own.Get());
    EXPECT_TRUE(own);
    RunFrame();
    EXPECT_FALSE(own);
    EXPECT_THROW(Destroy(&plan), Error);
}

// --- Searches and the hierarchy

class Audible {
public:
    virtual ~Audible() = default;
};
// Describe names only Component as its base, yet searches for Audible must find it too.
class Horn : public Component, public Audible {
public:
    static void Describe(TypeBuilder<Horn>& type) { type.Class<Component>("Horn"); }
};
class LoudHorn : public Horn {
public:
    static void Describe(TypeBuilder<LoudHorn>& type) { type.Class<Horn>("LoudHorn"); }
};

// The components are added in the order deep, last, root, but the results follow the hierarchy,
// each parent before its children and siblings by their index. A search for the base Horn also
// finds a LoudHorn, but not the other way round.
TEST_F(ObjectsTest, SearchesFindDerivedClassesAndInterfaces) {
    SceneObject& root = SceneObject::New("root");
    SceneObject& off = SceneObject::New("off", &root);
    SceneObject& deep = SceneObject::New("deep", &off);
    SceneObject& last = SceneObject::New("last", &root);
    Horn& onDeep = deep.AddComponent<Horn>();
    LoudHorn& onLast = last.AddComponent<LoudHorn>();
    Horn& onRoot = root.AddComponent<Horn>();
    off.SetActive(false);

    EXPECT_THAT(root.GetComponentsBelow<Audible>(), ElementsAre(&onRoot, &onLast));
    EXPECT_THAT(root.GetComponentsBelow<Audible>(Inactive::Include), ElementsAre(&onRoot, &onDeep, &onLast));
    // The way up begins with the object itself. As "deep" is inactive through its parent, its own
    // Horn is missing here and comes first when inactive ones are included.
    EXPECT_THAT(deep.GetComponentsAbove<Horn>(), ElementsAre(&onRoot));
    EXPECT_THAT(deep.GetComponentsAbove<Horn>(Inactive::Include), ElementsAre(&onDeep, &onRoot));
    EXPECT_THAT(Scenes::FindAll<Audible>(), ElementsAre(&onRoot, &onLast));
    last.SetSiblingIndex(0);
    EXPECT_THAT(root.GetComponentsBelow<Horn>(Inactive::Include), ElementsAre(&onRoot, &onLast, &onDeep));
    EXPECT_EQ(root.GetComponent<LoudHorn>(), nullptr);
    EXPECT_EQ(last.GetComponent<Horn>(), &onLast);
    // A path finds inactive children as well, whereas Scenes::FindObject passes over them.
    EXPECT_EQ(root.FindChild("off/deep"), &deep);
    EXPECT_EQ(Scenes::FindObject("deep"), nullptr);
}

TEST_F(ObjectsTest, MovingUnderAnInactiveParentDisables) {
    SceneObject& off = SceneObject::New("off");
    off.SetActive(false);
    SceneObject& unit = SceneObject::New("unit");
    NewWitness("weapon", &unit);
    Witness::TakeJournal();
    // The change of activity is heard before "moved", in both directions, and by the child too,
    // although only its parent was moved.
    unit.SetParent(&off);
    unit.SetParent(nullptr);
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"weapon disabled", "weapon moved", "weapon enabled", "weapon moved"}));
    // An object can't hang below its own child, as that would close the hierarchy into a ring.
    EXPECT_THROW(unit.SetParent(unit.FindChild("weapon")), Error);
}

// --- Placement

void ExpectClose(Vec3 a, Vec3 b) {
    EXPECT_LT(Length(a - b), 1e-4f) << a.x << ", " << a.y << ", " << a.z << " is not " << b.x << ", " << b.y << ", "
                                    << b.z;
}

TEST_F(ObjectsTest, PlacementFollowsTheParentsAlsoWhenMirrored) {
    SceneObject& side = SceneObject::New("side");
    SceneObject& unit = SceneObject::New("unit", &side);
    SceneObject& hand = SceneObject::New("hand", &unit);
    hand.transform().SetLocalPosition({1, 0, 0});
    unit.transform().SetLocalRotation(Quat::Euler({0, 90, 0}));
    // A quarter turn about y takes the local x axis to -z, so (1, 0, 0) ends at (0, 0, -1).
    ExpectClose(hand.transform().Position(), {0, 0, -1});

    side.transform().SetLocalScale({-2, 1, 1});
    side.transform().SetLocalPosition({5, 0, 0});
    // The mirrored scale acts on x only, which is 0 here, so the hand just moves by 5. The unit's
    // z axis points along x of the side: there its length doubles and its direction flips, hence a
    // forward of (-1, 0, 0).
    ExpectClose(hand.transform().Position(), {5, 0, -1});
    ExpectClose(unit.transform().LossyScale(), {-1, 1, 2});
    ExpectClose(unit.transform().Forward(), {-1, 0, 0});

    // Without Keep::LocalValues a change of parent keeps the place in the world. Comparing a point
    // off all axes also catches a lost rotation or mirroring, which the position alone would not
    // show.
    const Vec3 tip = hand.transform().TransformPoint({1, 2, 3});
    hand.SetParent(nullptr);
    ExpectClose(hand.transform().TransformPoint({1, 2, 3}), tip);
    hand.SetParent(&unit);
    ExpectClose(hand.transform().LocalPosition(), {1, 0, 0});
    hand.SetParent(&side, Keep::LocalValues);
    // The local (1, 0, 0) now counts directly from the side: 5 + 1 * -2 = 3.
    ExpectClose(hand.transform().Position(), {3, 0, 0});

    hand.transform().SetPosition({1, 2, 3});
    ExpectClose(hand.transform().Position(), {1, 2, 3});
    hand.transform().LookAt({1, 2, 9});
    ExpectClose(hand.transform().Forward(), {0, 0, 1});
}

}  // namespace
