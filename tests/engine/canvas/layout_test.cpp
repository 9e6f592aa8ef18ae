/*
 * Builds small scenes of rectangles and compares where they end up with numbers worked out by
 * hand. NewRect makes the elements, and InParent turns a rectangle counted from pivots into
 * distances from its parent's upper left corner. Setters of a RectTransform show their effect at
 * once, whereas layout groups place their children during a frame, so the group tests change
 * something, call RunFrame and look afterwards. Small components such as FakeText and Follower
 * count the calls they get, which shows when and how often a layout runs. The last tests deal with
 * canvases: their scale, their drawing order and the groups that fade them.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/layout_group.h"
#include "engine/device/device.h"
#include "tests/engine/witness.h"

namespace engine {

// What the tests print when a rectangle is not where it should be.
void PrintTo(const Vec2& v, std::ostream* out) {
    *out << "(" << v.x << ", " << v.y << ")";
}
// GoogleTest finds PrintTo by the type of its argument, so these overloads stand in namespace
// engine and not in the unnamed one below, where the lookup would miss them.
void PrintTo(const Vec3& v, std::ostream* out) {
    *out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}
// The y is the lower edge for a rectangle from GetRect but the distance from the top for one from
// InParent, so read a failure with its source in mind.
void PrintTo(const Rect& r, std::ostream* out) {
    *out << "(" << r.x << ", " << r.y << ", " << r.width << " x " << r.height << ")";
}

namespace {

class CanvasLayoutTest : public ObjectsTest {
protected:
    // Without a parent the object becomes a root, and its size delta is then its size. Under a
    // parent that holds only while both anchors are the same point, as they are until a test moves
    // them.
    static RectTransform& NewRect(RectTransform* parent, Vec2 size = {100, 100}) {
        SceneObject& object = SceneObject::New("element", parent ? &parent->sceneObject() : nullptr);
        RectTransform& rect = object.AddComponent<RectTransform>();
        rect.SetSizeDelta(size);
        return rect;
    }

    // Seen from the upper left of its parent, y downwards.
    static Rect InParent(const RectTransform& rect) {
        // GetRect counts from the element's own pivot and LocalPosition leads from the parent's
        // pivot to it. The element needs a parent rectangle, as ParentRect is dereferenced
        // unchecked.
        const Rect parent = rect.ParentRect()->GetRect(), own = rect.GetRect();
        const Vec3 pivot = rect.LocalPosition();
        // For a centred 40 x 20 element in a 200 x 100 parent, x is 0 - 20 + 100 = 80 and y is 50
        // - (0 + 10) = 40. The y is turned over by measuring from the parent's upper edge to the
        // element's.
        return {pivot.x + own.x - parent.x, parent.YMax() - (pivot.y + own.YMax()), own.width, own.height};
    }
};

// --- Rectangles

TEST_F(CanvasLayoutTest, ARectangleHangsOnItsParentsByItsAnchors) {
    // The size is the span between the anchors plus the size delta: the stretched case gets 200 -
    // 20 = 180 by 100 - 10 = 90. Offsets lead from each anchor to the corner next to it. In the
    // upper left case the anchor is 100 up, so the lower edge lies at 100 - 5 - 20 = 75 and the
    // offsets are (10, -25) and (50, -5).
    const struct {
        const char* what;
        Vec2 anchorMin, anchorMax, pivot, position, sizeDelta;
        Rect inParent;  // from the parent's lower left
        Vec2 offsetMin, offsetMax;
    } cases[] = {
        {"centred", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {40, 20}, {80, 40, 40, 20}, {-20, -10}, {20, 10}},
        {"upper left", {0, 1}, {0, 1}, {0, 1}, {10, -5}, {40, 20}, {10, 75, 40, 20}, {10, -25}, {50, -5}},
        {"stretched, with a margin",
         {0, 0},
         {1, 1},
         {0.5f, 0.5f},
         {0, 0},
         {-20, -10},
         {10, 5, 180, 90},
         {10, 5},
         {-10, -5}},
        {"along the left half", {0, 0}, {0.5f, 1}, {0, 0}, {0, 0}, {0, 0}, {0, 0, 100, 100}, {0, 0}, {0, 0}},
    };
    RectTransform& parent = NewRect(nullptr, {200, 100});
    // Where a child lies inside its parent must not depend on the parent's pivot. With pivot (0,
    // 1) the parent's rectangle begins at (0, -100) instead of (-100, -50), and the child's local
    // position shifts to make up for it.
    for (const Vec2 parentPivot : {Vec2{0.5f, 0.5f}, Vec2{0, 1}}) {
        parent.SetPivot(parentPivot);
        for (const auto& test : cases) {
            SCOPED_TRACE(test.what);
            RectTransform& rect = NewRect(&parent);
            rect.SetAnchorMin(test.anchorMin);
            rect.SetAnchorMax(test.anchorMax);
            rect.SetPivot(test.pivot);
            rect.SetAnchoredPosition(test.position);
            rect.SetSizeDelta(test.sizeDelta);

            const Rect own = rect.GetRect();
            const Vec3 pivot = rect.LocalPosition();
            // Measured from the lower left with y upwards, unlike InParent, so that the table can
            // be checked directly against anchors and offsets.
            const Rect seen{pivot.x + own.x - parent.GetRect().x, pivot.y + own.y - parent.GetRect().y, own.width,
                            own.height};
            EXPECT_EQ(seen, test.inParent);
            EXPECT_EQ(rect.OffsetMin(), test.offsetMin);
            EXPECT_EQ(rect.OffsetMax(), test.offsetMax);
            // The parent is an unscaled root at the origin, so world and local coordinates agree
            // here. Corner 0 is the lower left one.
            EXPECT_EQ(rect.WorldCorners()[0], (Vec3{pivot.x + own.x, pivot.y + own.y, 0}));
        }
    }
}

TEST_F(CanvasLayoutTest, WritesMoveWhatTheyShould) {
    RectTransform& parent = NewRect(nullptr, {200, 100});
    RectTransform& rect = NewRect(&parent, {40, 20});
    rect.SetAnchoredPosition({7, 3});

    rect.SetAnchorMin({1, 1});
    rect.SetAnchorMax({1, 1});
    rect.SetPivot({1, 1});
    EXPECT_EQ(rect.AnchoredPosition(), (Vec2{7, 3})) << "anchors and pivot leave the values, so the element moves";
    EXPECT_EQ(rect.SizeDelta(), (Vec2{40, 20}));
    // The anchor (1, 1) lies at (100, 50) from the parent's centre, and the kept anchored position
    // (7, 3) is added to that.
    EXPECT_EQ(rect.LocalPosition(), (Vec3{107, 53, 0}));

    // Here the place is given and the anchored position has to follow: the pivot goes to the
    // parent's centre, which is (-100, -50) from the anchor. The depth of 5 is kept in the local
    // position alone.
    rect.SetPosition({0, 0, 5});
    EXPECT_EQ(rect.AnchoredPosition(), (Vec2{-100, -50}));
    EXPECT_EQ(rect.LocalPosition(), (Vec3{0, 0, 5}));

    // The upper anchor stays at (1, 1), so the element is now stretched over its whole parent and
    // the offsets act as margins.
    rect.SetAnchorMin({0, 0});
    rect.SetOffsetMin({0, 0});
    rect.SetOffsetMax({0, 0});
    EXPECT_EQ(InParent(rect), (Rect{0, 0, 200, 100})) << "without offsets it fills its anchors";
    rect.SetOffsetMin({10, 20});
    rect.SetOffsetMax({-30, -40});
    // The margins are 10 left, 20 below, 30 right and 40 above: 200 - 10 - 30 = 160 wide and 100 -
    // 20 - 40 = 40 high. The y is 40, as InParent counts from the top.
    EXPECT_EQ(InParent(rect), (Rect{10, 40, 160, 40}));
}

TEST_F(CanvasLayoutTest, CornersAreThoseOfTheTurnedAndScaledRectangle) {
    RectTransform& parent = NewRect(nullptr, {200, 100});
    parent.SetLocalScale({2, 2, 2});
    RectTransform& rect = NewRect(&parent, {40, 20});
    rect.SetPivot({0, 0});
    rect.SetLocalRotation(Quat::Euler({0, 0, 90}));
    // Corners run from the lower left to the upper left, upper right and lower right of the
    // unturned rectangle. The upper right one, (40, 20), becomes (-20, 40) by the quarter turn and
    // (-40, 80) by the parent's scale of 2.
    const Vec3 corners[] = {{0, 0, 0}, {-40, 0, 0}, {-40, 80, 0}, {0, 80, 0}};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(Length(rect.WorldCorners()[i] - corners[i]), 0, 1e-4) << i;
    // The width of 40 is scaled to 80. Had the turn counted, the width would be that of the
    // standing rectangle, 20 x 2 = 40.
    EXPECT_FLOAT_EQ(rect.WorldRect().width, 80) << "the rectangle in the world knows no rotation";

    parent.SetSizeDelta({400, 100});
    rect.SetAnchorMin({1, 0.5f});
    rect.SetAnchorMax({1, 0.5f});
    // The right edge is now 200 from the parent's centre, and the parent's scale doubles that to
    // 400. No frame runs in between, so the position is up to date as soon as the parent has its
    // new size.
    EXPECT_EQ(rect.Position(), (Vec3{400, 0, 0})) << "moves along when its parent grows";
}

// Counts how often it hears of a size, and asks for what a text would.
class FakeText : public CanvasComponent, public LayoutSource {
public:
    static void Describe(TypeBuilder<FakeText>& type) { type.Class<CanvasComponent>("FakeText"); }

    // The number of letters changes what the element asks for but not its rectangle, so the layout
    // has to be told explicitly.
    void SetLetters(int letters) {
        m_letters = letters;
        CanvasUpdate::MarkLayout(sceneObject());
    }
    float MinWidth() const override { return 0; }
    float PreferredWidth() const override { return 10.0f * m_letters; }
    float MinHeight() const override { return 0; }
    // Depends on the current width, so the answer is right only after the horizontal pass has
    // placed the element. At 100 wide, 25 letters ask for 250, which makes ceil(2.5) = 3 lines and
    // a height of 60.
    float PreferredHeight() const override {
        return 20 * std::ceil(PreferredWidth() / rectTransform().GetRect().width);
    }
    // A layout pass asks for the horizontal inputs first, so counting these calls counts the
    // passes that reach this element.
    void CalculateHorizontalInputs() override { ++layouts; }
    void OnRectSizeChanged() override { ++sizes; }

    int layouts = 0;
    int sizes = 0;

private:
    int m_letters = 1;
};

TEST_F(CanvasLayoutTest, AChangeOfSizeIsToldToWhomItConcerns) {
    RectTransform& parent = NewRect(nullptr);
    RectTransform& stretched = NewRect(&parent);
    RectTransform& fixed = NewRect(&parent);
    stretched.SetAnchorMin({0, 0});
    stretched.SetAnchorMax({1, 1});
    // Added after the anchors are set, so that the counter sees only what the parent's changes
    // cause.
    FakeText& hears = stretched.sceneObject().AddComponent<FakeText>();
    FakeText& doesNot = fixed.sceneObject().AddComponent<FakeText>();
    parent.SetSizeDelta({300, 100});
    // Moves the parent without resizing it. The count of 1 below therefore comes from the new size
    // alone, and the child with both anchors in one point keeps its size and hears nothing.
    parent.SetAnchoredPosition({5, 5});
    EXPECT_EQ(hears.sizes, 1);
    EXPECT_EQ(doesNot.sizes, 0);
}

// --- Groups

TEST_F(CanvasLayoutTest, ARowSharesItsWidth) {
    struct Child {
        float min, preferred, flexible;
    };
    using Widths = std::vector<float>;
    // Padding of 10 and 20 and one gap of 10 take 40 off the width. At 230 that leaves 190, which
    // is 60 more than the preferred 50 + 80, and shares of 1 and 2 make it 70 and 120. At 105 the
    // 65 left lie 15 above the least widths, out of 80 up to the preferred ones, so both children
    // get 0.1875 of their own range: 10 + 7.5 and 40 + 7.5. At 40 nothing is left, yet both keep
    // their least width and run over on the right, whatever the alignment.
    const struct {
        const char* what;
        float width;
        std::vector<Child> children;
        bool expand;
        Alignment alignment;
        Widths lefts, widths;
    } cases[] = {
        {"as they like", 170, {{0, 50, 0}, {0, 80, 0}}, false, Alignment::UpperLeft, {10, 70}, {50, 80}},
        {"the rest by flexible shares",
         230,
         {{0, 50, 1}, {0, 80, 2}},
         false,
         Alignment::UpperLeft,
         {10, 90},
         {70, 120}},
        {"the rest to all", 210, {{0, 50, 0}, {0, 80, 0}}, true, Alignment::UpperLeft, {10, 90}, {70, 100}},
        {"the rest by the alignment", 210, {{0, 50, 0}, {0, 80, 0}}, false, Alignment::UpperRight, {50, 110}, {50, 80}},
        {"too narrow: alike between least and preferred",
         105,
         {{10, 50, 0}, {40, 80, 0}},
         false,
         Alignment::UpperLeft,
         {10, 37.5f},
         {17.5f, 47.5f}},
        {"narrower than the least", 40, {{30, 50, 0}, {30, 80, 0}}, false, Alignment::UpperRight, {10, 50}, {30, 30}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        RectTransform& row = NewRect(nullptr, {test.width, 50});
        auto& group = row.sceneObject().AddComponent<HorizontalLayoutGroup>();
        // Left and right come first in the padding: the first child of the cases aligned to the
        // left starts at 10.
        group.SetPadding({10, 20, 0, 0});
        group.SetSpacing(10);
        group.SetForceExpandWidth(test.expand);
        group.SetChildAlignment(test.alignment);
        std::vector<RectTransform*> children;
        for (const Child& child : test.children) {
            children.push_back(&NewRect(&row));
            auto& element = children.back()->sceneObject().AddComponent<LayoutElement>();
            element.SetMinWidth(child.min);
            element.SetPreferredWidth(child.preferred);
            element.SetFlexibleWidth(child.flexible);
        }
        RunFrame();
        Widths lefts, widths;
        for (const RectTransform* child : children) {
            lefts.push_back(InParent(*child).x);
            // The group sets both anchors of a child to the same point, so the size delta is the
            // width itself.
            widths.push_back(child->SizeDelta().x);
        }
        EXPECT_EQ(lefts, test.lefts);
        EXPECT_EQ(widths, test.widths);
    }
}

// A group that does not control sizes still sets anchors and positions. It uses the sizes the
// children already have to line them up.
TEST_F(CanvasLayoutTest, ARowThatLeavesSizesAlonePlacesFromTheUpperLeft) {
    RectTransform& row = NewRect(nullptr, {300, 100});
    auto& group = row.sceneObject().AddComponent<HorizontalLayoutGroup>();
    group.SetControlChildWidth(false);
    group.SetControlChildHeight(false);
    group.SetForceExpandWidth(false);
    group.SetForceExpandHeight(false);
    group.SetChildAlignment(Alignment::MiddleLeft);
    NewRect(&row, {40, 20});
    RectTransform& ignored = NewRect(&row, {40, 20});
    // Takes up no room in the row: the next child starts at 40, right behind the first, and this
    // one keeps its anchored position.
    ignored.sceneObject().AddComponent<LayoutElement>().SetIgnoreLayout(true);
    RectTransform& second = NewRect(&row, {60, 30});
    RunFrame();
    // Centred vertically, the child of height 30 has (100 - 30) / 2 = 35 above it.
    EXPECT_EQ(InParent(second), (Rect{40, 35, 60, 30}));
    EXPECT_EQ(second.AnchorMin(), (Vec2{0, 1}));
    EXPECT_EQ(second.AnchorMax(), (Vec2{0, 1}));
    EXPECT_EQ(second.SizeDelta(), (Vec2{60, 30}));
    // The position is that of the pivot, here the centre: 40 + 60 / 2 = 70 from the left and 35 +
    // 30 / 2 = 50 down from the upper anchor.
    EXPECT_EQ(second.AnchoredPosition(), (Vec2{70, -50})) << "y goes down from the top";
    EXPECT_EQ(ignored.AnchoredPosition(), Vec2{});
}

TEST_F(CanvasLayoutTest, ATextWrapsInAColumnWhichGrowsWithIt) {
    RectTransform& column = NewRect(nullptr, {100, 10});
    auto& group = column.sceneObject().AddComponent<VerticalLayoutGroup>();
    // Without expansion the children get no more than they prefer, so a short text can be narrower
    // than the column.
    group.SetForceExpandWidth(false);
    group.SetForceExpandHeight(false);
    // Only the height follows the content. The width stays at 100 and gives the limit at which the
    // text wraps.
    column.sceneObject().AddComponent<ContentFitter>().SetVerticalFit(Fit::PreferredSize);
    RectTransform& text = NewRect(&column);
    FakeText& letters = text.sceneObject().AddComponent<FakeText>();
    RectTransform& below = NewRect(&column);
    below.sceneObject().AddComponent<LayoutElement>().SetMinHeight(15);

    // The 250 that the text prefers are cut to the 100 of the column before its height is asked
    // for. Three lines make 60, and the element below adds its 15, so the column grows from 10 to
    // 75 within this one frame.
    letters.SetLetters(25);
    RunFrame();
    EXPECT_EQ(text.SizeDelta(), (Vec2{100, 60})) << "as wide as the column, on three lines";
    EXPECT_EQ(InParent(below).y, 60);
    EXPECT_EQ(column.SizeDelta(), (Vec2{100, 75}));

    letters.SetLetters(4);
    RunFrame();
    EXPECT_EQ(text.SizeDelta(), (Vec2{40, 20}));
    EXPECT_EQ(column.SizeDelta(), (Vec2{100, 35}));
}

TEST_F(CanvasLayoutTest, AGridFillsRowsOfEqualCells) {
    // With five children the last has index 4. Three columns put it in the second column of the
    // second row, at 50 + 5 and 40 + 5. Two columns put it at the start of the third row, at 2 x
    // 45 = 90. A width of 159 misses the 160 that three columns need, so two are used, though the
    // preferred width stays at 160. Two fixed rows make three columns even when 500 would hold
    // more.
    const struct {
        GridConstraint constraint;
        int count;
        float width;
        Vec2 lastCell, preferred;
    } cases[] = {
        {GridConstraint::Flexible,
         0,
         160,
         {55, 45},
         {160, 85}},  // three beside each other: a hair less than 3 x 50 + 10
        {GridConstraint::Flexible, 0, 159, {0, 90}, {160, 130}},
        {GridConstraint::FixedColumnCount, 2, 500, {0, 90}, {105, 130}},
        {GridConstraint::FixedRowCount, 2, 500, {55, 45}, {160, 85}},
    };
    for (const auto& test : cases) {
        RectTransform& grid = NewRect(nullptr, {test.width, 300});
        auto& group = grid.sceneObject().AddComponent<GridLayoutGroup>();
        group.SetCellSize({50, 40});
        group.SetSpacing({5, 5});
        group.SetConstraint(test.constraint);
        group.SetConstraintCount(test.count);
        for (int i = 0; i < 4; ++i) NewRect(&grid);
        RectTransform& last = NewRect(&grid);
        RunFrame();
        EXPECT_EQ(InParent(last), (Rect{test.lastCell.x, test.lastCell.y, 50, 40}));
        EXPECT_EQ((Vec2{group.PreferredWidth(), group.PreferredHeight()}), test.preferred);
    }
}

// --- When it happens

TEST_F(CanvasLayoutTest, ManyChangesMakeOneRebuildAFrame) {
    // A column holds a row, which holds the text, so a change of the text has to travel up through
    // two groups. The other text has a parent without any group.
    RectTransform& list = NewRect(nullptr, {100, 300});
    list.sceneObject().AddComponent<VerticalLayoutGroup>();
    RectTransform& inner = NewRect(&list);
    inner.sceneObject().AddComponent<HorizontalLayoutGroup>();
    FakeText& text = NewRect(&inner).sceneObject().AddComponent<FakeText>();
    FakeText& elsewhere = NewRect(&NewRect(nullptr)).sceneObject().AddComponent<FakeText>();
    RunFrame();
    // The first frame laid everything out once. Starting again from zero lets the next frame prove
    // that an unchanged screen costs the text no layout.
    text.layouts = 0;

    RunFrame();
    EXPECT_EQ(text.layouts, 0) << "nothing changed";
    // Seven changes and a new child before the next frame must end in a single pass over the text.
    for (int letters = 2; letters < 9; ++letters) text.SetLetters(letters);
    SceneObject& added = NewRect(&list).sceneObject();
    EXPECT_EQ(text.layouts, 0) << "not before the end of the updates";
    RunFrame();
    EXPECT_EQ(text.layouts, 1);
    // The row prefers the 20 of its one line of text, the added element nothing. The remaining 280
    // are shared equally, which gives the row 20 + 140 = 160.
    EXPECT_EQ(inner.SizeDelta(), (Vec2{100, 160}));

    added.SetActive(false);
    RunFrame();
    EXPECT_EQ(inner.SizeDelta(), (Vec2{100, 300})) << "what is switched off leaves its room to others";
    // Switched on again with a frame of its own, so that the element takes up room before it is
    // destroyed and the 300 below can only come from a new layout.
    added.SetActive(true);
    RunFrame();
    Destroy(&added);
    RunFrame();
    EXPECT_EQ(inner.SizeDelta(), (Vec2{100, 300}));
    EXPECT_EQ(elsewhere.layouts, 0) << "no group, no layout";
}

TEST_F(CanvasLayoutTest, ALayoutInsideAPanelFollowsThePanelInTheSameFrame) {
    RectTransform& row = NewRect(nullptr, {200, 50});
    row.sceneObject().AddComponent<HorizontalLayoutGroup>();
    RectTransform& panel = NewRect(&row);
    RectTransform& inside = NewRect(&panel);
    // The panel has no group, so the chain of groups is broken here: this inner row gets its size
    // through its anchors. It must be laid out after the outer row has sized the panel, or the
    // leaf would lag one frame behind.
    inside.SetAnchorMin({0, 0});
    inside.SetAnchorMax({1, 1});
    inside.SetSizeDelta({0, 0});
    inside.sceneObject().AddComponent<HorizontalLayoutGroup>();
    RectTransform& leaf = NewRect(&inside);
    RunFrame();
    EXPECT_EQ(leaf.SizeDelta(), (Vec2{200, 50}));
    row.SetSizeDelta({300, 50});
    RunFrame();
    // The new width passes from the row to the panel, by the anchors to the inner row and from
    // there to the leaf, all in one frame.
    EXPECT_EQ(leaf.SizeDelta(), (Vec2{300, 50}));
}

// A row that can stop to place its children sideways.
class FreezingRow : public HorizontalLayoutGroup {
public:
    static void Describe(TypeBuilder<FreezingRow>& type) { type.Class<HorizontalLayoutGroup>("FreezingRow"); }
    // Leaves out both horizontal steps while frozen. The vertical ones are inherited unchanged and
    // still run.
    void CalculateHorizontalInputs() override {
        if (!frozen) HorizontalLayoutGroup::CalculateHorizontalInputs();
    }
    void PlaceHorizontally() override {
        if (!frozen) HorizontalLayoutGroup::PlaceHorizontally();
    }
    bool frozen = false;
};

TEST_F(CanvasLayoutTest, AFrozenRowStillSizesItsChildrenUpAndDown) {
    RectTransform& row = NewRect(nullptr, {200, 50});
    auto& group = row.sceneObject().AddComponent<FreezingRow>();
    SceneObject& first = NewRect(&row).sceneObject();
    RectTransform& second = NewRect(&row);
    RunFrame();
    group.frozen = true;
    Destroy(&first);
    row.SetSizeDelta({400, 80});
    RunFrame();
    // The horizontal place is still that of two children sharing 200, so x and width stay 100
    // although the first is gone and the row is 400 wide. The height follows the row to 80.
    EXPECT_EQ(InParent(second), (Rect{100, 0, 100, 80}));
    group.frozen = false;
    // Clearing the flag is a plain write that the layout does not notice, so the rebuild has to be
    // asked for.
    group.MarkForRebuild();
    RunFrame();
    EXPECT_EQ(InParent(second), (Rect{0, 0, 400, 80}));
}

class Follower : public Component, public LayoutFollower {
public:
    static void Describe(TypeBuilder<Follower>& type) { type.Class<Component>("Follower"); }
    void OnLayoutRebuilt() override { ++rebuilds; }
    int rebuilds = 0;
};

TEST_F(CanvasLayoutTest, WhoJoinsARebuildHearsOfItOnce) {
    Follower& follower = SceneObject::New().AddComponent<Follower>();
    // Joining holds for one rebuild. UpdateNow delivers the call, and the frame after it must not
    // deliver it again.
    CanvasUpdate::JoinLayout(follower);
    CanvasUpdate::UpdateNow();
    RunFrame();
    EXPECT_EQ(follower.rebuilds, 1);
}

// --- Canvases

TEST_F(CanvasLayoutTest, ACanvasFillsTheScreenInUnitsOfItsReference) {
    Device::Current().screenWidth = 2400;
    Device::Current().screenHeight = 1080;
    RectTransform& place = NewRect(nullptr);
    auto& canvas = place.sceneObject().AddComponent<Canvas>();
    auto& scaler = place.sceneObject().AddComponent<CanvasScaler>();
    scaler.SetReferenceResolution({960, 540});
    // The screen is 2400 / 960 = 2.5 times the reference in width and 1080 / 540 = 2 times in
    // height, and the factor is 2. In units of the canvas that makes 1200 x 540, while the world
    // corners are in pixels.
    EXPECT_EQ(canvas.ScaleFactor(), 2);
    EXPECT_EQ(place.GetRect(), (Rect{-600, -270, 1200, 540}));
    EXPECT_EQ(place.WorldCorners()[0], Vec3{});
    EXPECT_EQ(place.WorldCorners()[2], (Vec3{2400, 1080, 0}));

    // At a height of 540 the factor falls to 1, so the canvas becomes 2400 units wide once a frame
    // has run.
    Device::Current().screenHeight = 540;
    RunFrame();
    EXPECT_EQ(place.GetRect().width, 2400);

    Camera& camera = SceneObject::New().AddComponent<Camera>();
    camera.orthographic = true;
    // Away from the origin, so that the test fails if the canvas does not lie in front of its
    // camera.
    camera.transform().SetPosition({3, 4, 5});
    canvas.SetMode(CanvasMode::Camera);
    canvas.SetWorldCamera(camera);
    RectTransform& element = NewRect(&place, {10, 10});
    const Vec3 onScreen = camera.WorldToScreen(element.WorldCorners()[0]);
    // The element is centred on a screen of 2400 x 540, so its lower left corner is at 1200 - 5
    // and 270 - 5. Its right edge at 1205 separates the two points tested below.
    EXPECT_NEAR(onScreen.x, 1195, 1e-2);
    EXPECT_NEAR(onScreen.y, 265, 1e-2);
    EXPECT_TRUE(element.ContainsScreenPoint({1204, 274}, canvas.EventCamera()));
    EXPECT_FALSE(element.ContainsScreenPoint({1206, 274}, canvas.EventCamera()));
}

TEST_F(CanvasLayoutTest, CanvasesAreDrawnInTheirOrder) {
    // Without an order the canvas does not sort on its own and is drawn with its parent. Each gets
    // one Graphic under the same object name, so the names collected later show the order of the
    // canvases.
    const auto newCanvas = [](const char* name, RectTransform* parent, std::optional<int> order) -> RectTransform& {
        RectTransform& place = NewRect(parent);
        place.sceneObject().SetName(name);
        place.sceneObject().SetActive(false);  // an order that is set on an inactive object holds
        auto& canvas = place.sceneObject().AddComponent<Canvas>();
        canvas.SetOverrideSorting(order.has_value());
        canvas.SetSortingOrder(order.value_or(0));
        place.sceneObject().SetActive(true);
        place.sceneObject().AddComponent<Graphic>();
        return place;
    };
    RectTransform& root = newCanvas("screen", nullptr, std::nullopt);
    newCanvas("tooltip", &root, 70);
    newCanvas("panel", &root, std::nullopt);
    newCanvas("background", &root, 69);
    // Far below the 0 of the root, so it is drawn even before its own parent.
    newCanvas("hidden", &root, -6000);

    std::string order;
    for (const Ref<Canvas>& canvas : Canvas::InDrawingOrder()) {
        for (const Ref<Graphic>& graphic : canvas->Graphics()) order += graphic->Name() + " ";
    }
    // The panel follows the root directly, as it has no order of its own. The background with 69
    // comes before the tooltip with 70, although it was created later.
    EXPECT_EQ(order, "hidden screen panel background tooltip ");

    SceneObject& panel = *root.sceneObject().FindChild("panel");
    SceneObject& icon = NewRect(&root).sceneObject();
    icon.SetName("icon");
    icon.AddComponent<Graphic>();
    // The icon has no canvas and belongs to the root's. Even as the first child it comes after the
    // root's own graphic, because a parent is drawn before its children.
    icon.SetSiblingIndex(0);
    panel.SetActive(false);
    EXPECT_EQ(root.GetComponent<Canvas>()->Graphics().size(), 2u);
    EXPECT_EQ(root.GetComponent<Canvas>()->Graphics()[1]->Name(), "icon");
}

class GroupListener : public CanvasComponent {
public:
    static void Describe(TypeBuilder<GroupListener>& type) { type.Class<CanvasComponent>("GroupListener"); }
    void OnCanvasGroupsChanged() override { alpha = CanvasGroup::Over(sceneObject()).alpha; }
    // Starts at a value that no group yields, so a listener that was never told is noticed.
    float alpha = -1;
};

TEST_F(CanvasLayoutTest, GroupsFadeWhatIsBelowThem) {
    RectTransform& outer = NewRect(nullptr);
    RectTransform& inner = NewRect(&outer);
    auto& outerGroup = outer.sceneObject().AddComponent<CanvasGroup>();
    auto& innerGroup = inner.sceneObject().AddComponent<CanvasGroup>();
    auto& listener = NewRect(&inner).sceneObject().AddComponent<GroupListener>();
    outerGroup.SetAlpha(0.5f);
    innerGroup.SetAlpha(0.5f);
    // The alphas of both groups are multiplied: 0.5 x 0.5. The listener learns of it while the
    // setter runs, without a frame.
    EXPECT_EQ(listener.alpha, 0.25f);
    innerGroup.SetIgnoreParentGroups(true);
    EXPECT_EQ(listener.alpha, 0.5f);
    outerGroup.SetInteractable(false);
    // The inner group still ignores its parents, so the switch on the outer one does not get
    // through to the listener.
    EXPECT_TRUE(CanvasGroup::Over(listener.sceneObject()).interactable);
}

}  // namespace
}  // namespace engine
