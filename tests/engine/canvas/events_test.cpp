#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_module.h"
#include "engine/canvas/mask.h"
#include "engine/canvas/paged_view.h"
#include "engine/canvas/raycaster.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text_input.h"
#include "engine/canvas/toggle.h"
#include "engine/device/device.h"
#include "tests/engine/witness.h"

namespace engine {
namespace {

// Writes down what it hears of the event system: "button down".
class Listener : public CanvasComponent,
                 public PointerEnterHandler,
                 public PointerExitHandler,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerClickHandler {
public:
    static void Describe(TypeBuilder<Listener>& type) { type.Class<CanvasComponent>("Listener"); }

    void OnPointerEnter(PointerEvent&) override { Note("enter"); }
    void OnPointerExit(PointerEvent&) override { Note("exit"); }
    void OnPointerDown(PointerEvent&) override { Note("down"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
    void OnPointerClick(PointerEvent&) override { Note("click"); }

protected:
    void Note(const std::string& notice) { Witness::journal.push_back(Name() + " " + notice); }
};

class DragListener : public Listener,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public DropHandler,
                     public SelectHandler,
                     public DeselectHandler,
                     public MoveHandler {
public:
    static void Describe(TypeBuilder<DragListener>& type) { type.Class<Listener>("DragListener"); }

    void OnBeginDrag(PointerEvent&) override { Note("begin drag"); }
    void OnDrag(PointerEvent&) override { Note("drag"); }
    void OnEndDrag(PointerEvent&) override { Note("end drag"); }
    void OnDrop(PointerEvent&) override { Note("drop"); }
    void OnSelect(UiEvent&) override { Note("select"); }
    void OnDeselect(UiEvent&) override { Note("deselect"); }
    void OnMove(MoveEvent&) override { Note("move"); }
};

// A screen of 1000 x 500 pixels under a canvas of 500 x 250 units, with an event system.
class CanvasEventsTest : public ObjectsTest {
protected:
    CanvasEventsTest() {
        Device::Current().screenWidth = 1000;
        Device::Current().screenHeight = 500;
        SceneObject& object = SceneObject::New("canvas");
        m_canvas = &object.AddComponent<RectTransform>();
        object.AddComponent<CanvasScaler>().SetReferenceResolution({500, 250});
        object.AddComponent<Canvas>();
        object.AddComponent<CanvasRaycaster>();

        SceneObject& events = SceneObject::New("events");
        m_events = &events.AddComponent<EventSystem>();
        m_module = &events.AddComponent<InputModule>();
        InputSource::SetTouchSupported(true);
        RunFrame();
    }

    // A drawn rectangle in canvas units, from the lower left of its parent.
    static RectTransform& NewRect(const std::string& name, RectTransform& parent, const Rect& place) {
        SceneObject& object = SceneObject::New(name, &parent.sceneObject());
        RectTransform& rect = object.AddComponent<RectTransform>();
        object.AddComponent<Image>();
        rect.SetAnchorMin({0, 0});
        rect.SetAnchorMax({0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition({place.x, place.y});
        rect.SetSizeDelta({place.width, place.height});
        return rect;
    }

    static std::string HitsAt(Vec2 pixel) {
        std::string names;
        for (const RaycastHit& hit : RaycastAll(pixel)) names += hit.object->Name() + " ";
        return names;
    }

    static void Finger(TouchPhase phase, Vec2 pixel, int finger = 0) {
        InputSource::Finger({.fingerId = finger, .phase = phase, .position = pixel});
        RunFrame();
    }
    static void Tap(Vec2 pixel) {
        Finger(TouchPhase::Began, pixel);
        Finger(TouchPhase::Ended, pixel);
    }
    // In steps of a frame each.
    static void Drag(Vec2 from, Vec2 to, int frames = 10) {
        Finger(TouchPhase::Began, from);
        for (int i = 1; i <= frames; ++i) Finger(TouchPhase::Moved, from + (to - from) * (float(i) / frames));
        Finger(TouchPhase::Ended, to);
    }
    static void RunSeconds(double seconds) {
        for (double run = 0; run < seconds; run += 0.02) RunFrame();
    }

    RectTransform* m_canvas;
    EventSystem* m_events;
    InputModule* m_module;
};

// --- Ray casts

TEST_F(CanvasEventsTest, TheUppermostIsHitFirst) {
    NewRect("below", *m_canvas, {0, 0, 100, 100});
    RectTransform& above = NewRect("above", *m_canvas, {50, 0, 100, 100});
    EXPECT_EQ(HitsAt({150, 50}), "above below ") << "both lie at 75 canvas units";
    EXPECT_EQ(HitsAt({50, 50}), "below ");
    EXPECT_EQ(HitsAt({400, 50}), "");

    above.sceneObject().SetSiblingIndex(0);
    EXPECT_EQ(HitsAt({150, 50}), "below above ");

    Canvas& own = above.sceneObject().AddComponent<Canvas>();
    EXPECT_EQ(HitsAt({150, 50}), "below ") << "a nested canvas takes input only with a raycaster of its own";
    above.sceneObject().AddComponent<CanvasRaycaster>();
    own.SetOverrideSorting(true);
    own.SetSortingOrder(1);
    EXPECT_EQ(HitsAt({150, 50}), "above below ");
    own.SetSortingOrder(-1);
    EXPECT_EQ(HitsAt({150, 50}), "below above ");
}

TEST_F(CanvasEventsTest, WhatIsHiddenOrLetsTouchesThroughIsNotHit) {
    RectTransform& panel = NewRect("panel", *m_canvas, {0, 0, 50, 50});
    RectTransform& item = NewRect("item", panel, {0, 0, 100, 50});
    const Vec2 inside{50, 50}, outside{150, 50};  // the panel
    EXPECT_EQ(HitsAt(outside), "item ");

    RectMask& mask = panel.sceneObject().AddComponent<RectMask>();
    EXPECT_EQ(HitsAt(outside), "");
    EXPECT_EQ(HitsAt(inside), "item panel ");
    item.sceneObject().AddComponent<Canvas>().SetOverrideSorting(true);
    item.sceneObject().AddComponent<CanvasRaycaster>();
    EXPECT_EQ(HitsAt(outside), "item ") << "a canvas with its own order is drawn outside the mask";
    mask.SetEnabled(false);

    CanvasGroup& group = panel.sceneObject().AddComponent<CanvasGroup>();
    group.SetBlocksRaycasts(false);
    EXPECT_EQ(HitsAt(inside), "");
    item.sceneObject().AddComponent<CanvasGroup>().SetIgnoreParentGroups(true);
    EXPECT_EQ(HitsAt(inside), "item ");

    item.GetComponent<Image>()->SetRaycastTarget(false);
    EXPECT_EQ(HitsAt(inside), "");
}

TEST_F(CanvasEventsTest, ACameraTakesTouchesOnItsPartOfTheScreenOnly) {
    Camera& camera = SceneObject::New("camera").AddComponent<Camera>();
    camera.orthographic = true;
    camera.viewport = {0.5f, 0, 0.5f, 1};
    Canvas& canvas = *m_canvas->GetComponent<Canvas>();
    canvas.SetWorldCamera(camera);
    canvas.SetMode(CanvasMode::Camera);
    NewRect("left half", *m_canvas, {-250, 0, 375, 250});
    EXPECT_EQ(HitsAt({510, 250}), "left half ");
    EXPECT_EQ(HitsAt({760, 250}), "");
    EXPECT_EQ(HitsAt({490, 250}), "") << "it reaches there, but the camera does not draw it";
    camera.SetEnabled(false);
    EXPECT_EQ(HitsAt({510, 250}), "");
}

TEST_F(CanvasEventsTest, AFaultyElementLeavesTheOthersAlone) {
    NewRect("button", *m_canvas, {0, 0, 100, 100});
    SceneObject& misfit = SceneObject::New("without a rectangle", &m_canvas->sceneObject());
    misfit.AddComponent<Image>();
    misfit.AddComponent<RectMask>();
    RunFrame();
    RectTransform& late = NewRect("late", *m_canvas, {100, 0, 100, 100});
    RunFrame();
    EXPECT_EQ(late.GetComponent<Image>()->Mesh().VertexCount(), 4);
    EXPECT_EQ(HitsAt({50, 50}), "button ");
}

// --- Pointers

TEST_F(CanvasEventsTest, ATapIsDownUpClick) {
    RectTransform& panel = NewRect("panel", *m_canvas, {0, 0, 200, 100});
    RectTransform& button = NewRect("button", panel, {0, 0, 100, 100});
    panel.sceneObject().AddComponent<Listener>();
    button.sceneObject().AddComponent<Listener>();
    NewRect("label", button, {0, 0, 100, 100});

    Tap({50, 50});
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"button enter", "panel enter", "button down", "button up",
                                               "button click", "button exit", "panel exit"}));

    InputSource::MoveMouse({50, 50});
    RunFrame();
    InputSource::MoveMouse({250, 50});
    InputSource::Press(MouseButton::Right);
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"button enter", "panel enter", "button exit", "panel down"}))
        << "the panel is not left with the button";
}

TEST_F(CanvasEventsTest, APressThatEndsElsewhereClicksNothing) {
    NewRect("one", *m_canvas, {0, 0, 100, 100}).sceneObject().AddComponent<Listener>();
    NewRect("other", *m_canvas, {100, 0, 100, 100}).sceneObject().AddComponent<Listener>();
    const Journal cut{"one enter", "one down", "one up", "one exit"};

    Finger(TouchPhase::Began, {50, 50});
    Finger(TouchPhase::Ended, {250, 50});
    EXPECT_EQ(Witness::TakeJournal(), cut);

    Finger(TouchPhase::Began, {50, 50});
    Finger(TouchPhase::Canceled, {50, 50});
    EXPECT_EQ(Witness::TakeJournal(), cut) << "the device took the touch back";

    Finger(TouchPhase::Began, {50, 50});
    m_module->SetEnabled(false);
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), cut) << "nobody is left believing that it is pressed";

    m_module->SetEnabled(true);
    RunFrame();
    Finger(TouchPhase::Ended, {50, 50});
    Witness::TakeJournal();
    Finger(TouchPhase::Began, {50, 50});
    Destroy(m_events);
    RunFrame();
    EXPECT_EQ(Witness::TakeJournal(), cut);
}

TEST_F(CanvasEventsTest, QuickTapsOnNeighboursCountAlsoInASmallWindow) {
    Device::Current().screenWidth = 500;
    Device::Current().screenHeight = 250;
    RunFrame();
    int clicks = 0;
    for (const float x : {0.0f, 20.0f}) {
        Button& button = NewRect("button", *m_canvas, {x, 0, 20, 20}).sceneObject().AddComponent<Button>();
        button.OnClick().Add([&] { ++clicks; });
    }
    Tap({10, 10});
    Tap({30, 10});
    EXPECT_EQ(clicks, 2);
}

TEST_F(CanvasEventsTest, ADragTakesOverThePressOfAButton) {
    RectTransform& list = NewRect("list", *m_canvas, {0, 0, 200, 100});
    list.sceneObject().AddComponent<DragListener>();
    NewRect("button", list, {0, 0, 100, 100}).sceneObject().AddComponent<Listener>();
    m_events->SetPixelDragThreshold(10);

    Finger(TouchPhase::Began, {50, 50});
    Finger(TouchPhase::Moved, {58, 50});
    Witness::TakeJournal();
    Finger(TouchPhase::Moved, {60, 50});
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"list begin drag", "button up", "list drag"}));
    Finger(TouchPhase::Stationary, {60, 50});
    Finger(TouchPhase::Ended, {60, 50});
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"list drop", "list end drag", "button exit", "list exit"}));

    Finger(TouchPhase::Began, {50, 50});
    Witness::TakeJournal();
    Finger(TouchPhase::Ended, {60, 50});
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"list begin drag", "button up", "list drag", "list drop",
                                               "list end drag", "button exit", "list exit"}))
        << "all its way in one slow frame";
}

TEST_F(CanvasEventsTest, TheLastSelectionAskedForHolds) {
    SceneObject& first = NewRect("first", *m_canvas, {0, 0, 10, 10}).sceneObject();
    SceneObject& second = NewRect("second", *m_canvas, {0, 0, 10, 10}).sceneObject();
    first.AddComponent<DragListener>();
    second.AddComponent<DragListener>();
    m_events->SetSelected(&first);
    m_events->SetSelected(&second);
    m_events->SetSelected(&second);
    EXPECT_EQ(Witness::TakeJournal(), (Journal{"first select", "first deselect", "second select"}));

    Tap({600, 400});
    EXPECT_EQ(m_events->Selected(), nullptr) << "a press on nothing ends the selection";
}

TEST_F(CanvasEventsTest, AHeldDirectionRepeatsAfterADelay) {
    SceneObject& control = NewRect("control", *m_canvas, {100, 0, 10, 10}).sceneObject();
    control.AddComponent<DragListener>();
    m_events->SetSelected(&control);
    Witness::TakeJournal();
    InputSource::Press(Key::Down);
    RunSeconds(0.4);
    EXPECT_EQ(Witness::TakeJournal(), Journal{"control move"});
    RunSeconds(0.5);
    EXPECT_NEAR(Witness::TakeJournal().size(), 4, 1) << "from 0.5 s on, ten a second";
}

// --- Controls

TEST_F(CanvasEventsTest, AButtonInAMaskedListIsTappedAndADragScrollsInstead) {
    RectTransform& view = NewRect("view", *m_canvas, {0, 50, 100, 100});
    view.sceneObject().AddComponent<RectMask>();
    ScrollView& list = view.sceneObject().AddComponent<ScrollView>();
    RectTransform& content = NewRect("content", view, {0, -50, 100, 300});
    list.SetContent(content);
    Button& button = NewRect("button", content, {0, 0, 100, 50}).sceneObject().AddComponent<Button>();
    int clicks = 0;
    button.OnClick().Add([&] { ++clicks; });

    Tap({100, 50});
    EXPECT_EQ(clicks, 0) << "the button is there, but below the view";
    const Vec2 low{100, 120}, high{100, 280};  // within the view, near its edges
    Drag(low, high);
    EXPECT_GT(content.AnchoredPosition().y, 0);
    RunSeconds(1);
    Drag(low, high);  // from the button
    RunSeconds(1);
    EXPECT_NEAR(content.AnchoredPosition().y, 0, 0.01) << "it springs back to its end";
    EXPECT_EQ(clicks, 0);
    Tap(low);
    EXPECT_EQ(clicks, 1);

    view.sceneObject().AddComponent<CanvasGroup>().SetInteractable(false);
    Tap(low);
    EXPECT_EQ(clicks, 1);
}

TEST_F(CanvasEventsTest, OneToggleOfAGroupIsOn) {
    ToggleGroup& group = m_canvas->sceneObject().AddComponent<ToggleGroup>();
    std::vector<Toggle*> toggles;
    Journal changes;
    for (int i = 0; i < 3; ++i) {
        Toggle& toggle = NewRect("toggle", *m_canvas, {i * 100.0f, 0, 100, 100}).sceneObject().AddComponent<Toggle>();
        toggle.SetGroup(group);
        toggle.OnValueChanged().Add([&, i](bool on) {
            changes.push_back(std::to_string(i) + (on ? " on" : " off"));
            EXPECT_TRUE(!on || group.FirstActive() == toggles[i]);
        });
        toggles.push_back(&toggle);
    }
    Tap({50, 50});
    Tap({250, 50});
    EXPECT_EQ(changes, (Journal{"0 on", "0 off", "1 on"}));
    Tap({250, 50});
    EXPECT_TRUE(toggles[1]->IsOn()) << "one has to stay on";
    group.SetAllowSwitchOff(true);
    Tap({250, 50});
    EXPECT_FALSE(group.AnyOn());
    EXPECT_EQ(changes.size(), 4u);
}

class ScrollViewTest : public CanvasEventsTest {
protected:
    // A vertical list of 300 units behind a view of 100, anchored at its top.
    ScrollViewTest()
        : m_view(NewRect("view", *m_canvas, {0, 0, 100, 100})),
          m_content(NewRect("content", m_view, {0, 0, 100, 300})),
          m_list(m_view.sceneObject().AddComponent<ScrollView>()) {
        m_content.SetAnchorMin({0, 1});
        m_content.SetAnchorMax({0, 1});
        m_content.SetPivot({0, 1});
        m_list.SetContent(m_content);
        m_list.SetScrollsHorizontally(false);
        RunFrame();
    }
    float Scrolled() const { return m_content.AnchoredPosition().y; }

    RectTransform& m_view;
    RectTransform& m_content;
    ScrollView& m_list;
};

TEST_F(ScrollViewTest, PositionsGoFromTheTopDown) {
    std::vector<Vec2> told;
    m_list.OnValueChanged().Add([&](Vec2 position) { told.push_back(position); });
    EXPECT_EQ(m_list.NormalizedPosition(), (Vec2{0, 1}));
    m_list.SetNormalizedPosition(Axis::Vertical, 0.25f);
    EXPECT_FLOAT_EQ(Scrolled(), 150);
    RunFrame();
    RunFrame();
    ASSERT_EQ(told.size(), 1u);
    EXPECT_FLOAT_EQ(told[0].y, 0.25f);

    InputSource::MoveMouse({50, 50});
    InputSource::Scroll({0, -10});
    RunFrame();
    EXPECT_FLOAT_EQ(Scrolled(), 200) << "the wheel stops at the end";

    m_content.SetSizeDelta({100, 40});
    RunSeconds(1);
    EXPECT_NEAR(Scrolled(), 0, 0.01) << "what fits stands at the top";
    EXPECT_EQ(m_list.NormalizedPosition(), (Vec2{0, 1}));
}

TEST_F(ScrollViewTest, AFlickWithinOneSlowFrameScrollsIt) {
    for (const bool isSeenBetween : {false, true}) {
        m_list.SetVelocity({});
        m_list.SetNormalizedPosition({0, 1});
        Finger(TouchPhase::Began, {50, 20});
        if (isSeenBetween) Finger(TouchPhase::Moved, {50, 60});
        Finger(TouchPhase::Ended, {50, 120});
        EXPECT_NEAR(Scrolled(), 45, 5) << "all but the drag threshold, and it rolls on";
    }
}

TEST_F(ScrollViewTest, AFlungListRollsOnAndStopsWhereItEnds) {
    Drag({50, 20}, {50, 100}, 3);
    const float released = Scrolled();
    RunFrame();
    EXPECT_GT(Scrolled(), released + 1);
    m_list.SetVelocity({0, 3000});
    RunSeconds(0.2);
    EXPECT_GT(Scrolled(), 200) << "it goes a little too far";
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Scrolled(), 200);

    m_list.SetLimits(ScrollLimits::Clamped);
    m_list.SetVelocity({0, -9000});
    for (int i = 0; i < 20; ++i) {
        RunFrame();
        EXPECT_GE(Scrolled(), -0.01f);
    }
}

TEST_F(ScrollViewTest, WhatWasStoppedIsLeftToOthers) {
    for (const bool byVelocity : {false, true}) {
        const float size = byVelocity ? 300 : 310;
        m_list.SetVelocity({0, 1000});
        RunFrame();
        byVelocity ? m_list.SetVelocity({}) : m_list.StopMovement();
        m_content.SetAnchoredPosition({0, 250});  // beyond the end
        RunSeconds(0.2);
        EXPECT_EQ(Scrolled(), 250);
        m_content.SetSizeDelta({100, size});
        RunSeconds(1);
        EXPECT_FLOAT_EQ(Scrolled(), size - 100) << "a list that changed shows no emptiness";
    }
}

// --- Text fields

class TextInputTest : public CanvasEventsTest {
protected:
    TextInputTest() {
        RectTransform& place = NewRect("field", *m_canvas, {0, 0, 200, 50});
        SceneObject& text = SceneObject::New("text", &place.sceneObject());
        text.AddComponent<RectTransform>().SetSizeDelta({200, 50});
        m_label = &text.AddComponent<TextLabel>();
        m_field = &place.sceneObject().AddComponent<TextInput>();
        m_field->SetLabel(*m_label);
        m_field->OnEndEdit().Add([this](const std::string& text) { m_ended.push_back(text); });
    }
    void Type(std::string_view text) {
        InputSource::Type(text);
        RunFrame();
    }
    static void Press(Key key) {
        InputSource::Press(key);
        RunFrame();
        InputSource::Release(key);
        RunFrame();
    }

    TextInput* m_field;
    TextLabel* m_label;
    Journal m_ended;
};

TEST_F(TextInputTest, AcceptsWhatItsKindAllows) {
    const struct {
        ContentType type;
        std::string_view written, accepted;
    } cases[] = {
        {ContentType::Standard, "Zoë\n<b>日本", "Zoë<b>日本"},
        {ContentType::Integer, "1-2,5", "125"},
        {ContentType::Integer, "-7-", "-7"},
        {ContentType::Decimal, "-1.2.5", "-1.25"},
        {ContentType::Alphanumeric, "a_1 é", "a1"},
        {ContentType::Name, " Ann  O'Né 2", "Ann O'Né "},
        {ContentType::Email, "a b@c@d.e", "ab@cd.e"},
    };
    for (const auto& test : cases) {
        m_field->SetContentType(test.type);
        m_field->SetText(std::string(test.written));
        EXPECT_EQ(m_field->Text(), test.accepted);
    }
    m_field->SetContentType(ContentType::Standard);
    m_field->SetText("日本語日本語");
    m_field->SetCharacterLimit(4);
    EXPECT_EQ(m_field->Text(), "日本語日");
    EXPECT_EQ(m_label->Text(), "日本語日");
    m_field->SetValidation([](const std::string&, int, char32_t c) { return c == 'a' ? U'b' : c == 'x' ? 0 : c; });
    m_field->SetText("axa");
    EXPECT_EQ(m_field->Text(), "bb");
}

TEST_F(TextInputTest, IsEditedByKeysUntilItIsLeft) {
    Tap({100, 50});
    ASSERT_TRUE(m_field->IsEditing());
    Type("Bxb");
    Press(Key::Left);
    Press(Key::Backspace);
    Type("ö");
    EXPECT_EQ(m_field->Text(), "Böb");
    Press(Key::Enter);
    EXPECT_EQ(m_ended, (Journal{"Böb"}));
    EXPECT_EQ(m_field->LastEnd(), EditEnd::Submitted);

    Press(Key::Enter);
    RunSeconds(1);
    EXPECT_TRUE(m_field->IsEditing()) << "the key that starts the editing does not end it";
    Type("!");
    Press(Key::Escape);
    EXPECT_EQ(m_field->Text(), "Böb");
    EXPECT_EQ(m_field->LastEnd(), EditEnd::Cancelled);

    Tap({100, 50});
    InputSource::Press(Key::Backspace);
    RunSeconds(1);
    EXPECT_EQ(m_field->Text(), "") << "a held key repeats";
    Tap({600, 400});
    EXPECT_FALSE(m_field->IsEditing());
    EXPECT_EQ(m_field->LastEnd(), EditEnd::Left);
    EXPECT_EQ(m_ended, (Journal{"Böb", "Böb", ""}));
}

TEST_F(TextInputTest, ShowsTheTextAsWrittenWithACaret) {
    m_field->Activate();
    Type("<b>i");
    EXPECT_EQ(m_label->CharacterCount(), 4) << "markup of players is plain text";
    const RectTransform& caret = *RectTransform::Of(*m_label->sceneObject().FindChild("Caret"));
    const float behindText = caret.LocalPosition().x;
    Press(Key::Left);
    EXPECT_LT(caret.LocalPosition().x, behindText);
    Type("a text that is far longer than its field");
    EXPECT_LE(caret.LocalPosition().x, 100);
    EXPECT_TRUE(m_label->Text().ends_with("its fieldi"));

    m_field->SetText("é1");
    m_field->SetContentType(ContentType::Password);
    EXPECT_EQ(m_label->Text(), "**");
}

TEST_F(TextInputTest, ShowsWhatAnInputMethodComposesUntilItIsAccepted) {
    const auto compose = [](std::string text, int caret) {
        InputSource::Compose({std::move(text), caret});
        RunFrame();
    };
    const auto caretOnScreen = [] { return InputSource::AskedForText().value_or(Rect{}).x; };
    m_field->SetCharacterLimit(4);
    m_field->SetText("ab");
    m_field->Activate();
    Press(Key::Left);
    const float before = caretOnScreen();
    compose("nihon", 5);
    EXPECT_EQ(m_label->Text(), "anihonb");
    EXPECT_EQ(m_field->Text(), "ab") << "neither in the text nor held to its limit";
    const VertexStream& mesh = m_label->Mesh();
    const CanvasVertex &lineBegin = mesh.Vertex(mesh.VertexCount() - 4), &lineEnd = mesh.Vertex(mesh.VertexCount() - 2);
    EXPECT_FLOAT_EQ(lineBegin.position.x, m_label->PenAt(1).x);
    EXPECT_FLOAT_EQ(lineEnd.position.x, m_label->PenAt(6).x);
    EXPECT_LT(lineEnd.position.y, m_label->PenAt(1).y);

    const float behind = caretOnScreen();
    compose("nihon", 2);
    EXPECT_GT(caretOnScreen(), before);
    EXPECT_LT(caretOnScreen(), behind) << "the player went back in it";
    for (const Key key : {Key::Enter, Key::Escape, Key::Backspace, Key::Left}) Press(key);
    EXPECT_TRUE(m_field->IsEditing());
    EXPECT_EQ(m_label->Text(), "anihonb") << "the keys are the input method's";
    InputSource::Press(Key::Escape);  // some input methods hand on the key that ends it
    InputSource::Type("日");
    compose("", 0);
    InputSource::Release(Key::Escape);
    EXPECT_EQ(m_field->Text(), "a日b");
    EXPECT_EQ(m_label->Text(), "a日b");
    Press(Key::Backspace);
    EXPECT_EQ(m_field->Text(), "ab");

    compose("xyz", 3);
    Tap({600, 400});
    EXPECT_EQ(m_ended, (Journal{"axyb"})) << "what was composed is kept as far as there is room";
    EXPECT_EQ(Input::Composed(), Composition{});
}

TEST_F(TextInputTest, FollowsTheKeyboardOnTheScreen) {
    OnScreenKeyboard::SetSupported(true);
    m_field->SetCharacterLimit(3);
    m_field->SetContentType(ContentType::Password);
    m_field->Activate();
    const std::shared_ptr<OnScreenKeyboard> keyboard = OnScreenKeyboard::Shown();
    ASSERT_TRUE(keyboard);
    EXPECT_TRUE(keyboard->Options().secure);
    keyboard->SetText("abcd");
    RunFrame();
    EXPECT_EQ(m_field->Text(), "abc");
    EXPECT_EQ(keyboard->Text(), "abc");
    keyboard->Close(OnScreenKeyboard::Status::Done);
    RunFrame();
    EXPECT_EQ(m_ended, (Journal{"abc"}));
    EXPECT_EQ(m_field->LastEnd(), EditEnd::Submitted);
}

TEST_F(CanvasEventsTest, APagedViewSettlesOnAPage) {
    RectTransform& view = NewRect("view", *m_canvas, {0, 0, 500, 250});
    RectTransform& content = NewRect("content", view, {0, 0, 1500, 250});
    for (const float x : {0, 500, 1000}) NewRect("page", content, {x, 0, 500, 250});
    PagedView& pages = view.sceneObject().AddComponent<PagedView>();
    pages.SetContent(content);
    Journal ended;
    pages.OnMovementEnded().Add([&](int page) { ended.push_back(std::to_string(page)); });

    pages.GoToPage(2, true);
    EXPECT_EQ(pages.PagePosition(), 2);
    pages.GoToPage(0);
    RunSeconds(0.1);
    EXPECT_GT(pages.PagePosition(), 0);
    EXPECT_LT(pages.PagePosition(), 1.5f);
    RunSeconds(0.5);
    EXPECT_EQ(pages.PagePosition(), 0);

    const struct {
        const char* what;
        Vec2 from, to;
        int frames, page;
    } drags[] = {
        {"a quick swipe turns the page", {600, 50}, {500, 50}, 5, 1},
        {"a slow one goes back", {600, 50}, {300, 50}, 30, 1},
        {"unless it comes far enough", {800, 50}, {200, 50}, 30, 2},
        {"there is none behind the last", {800, 50}, {200, 50}, 5, 2},
        {"and back", {200, 50}, {300, 50}, 5, 1},
    };
    for (const auto& drag : drags) {
        SCOPED_TRACE(drag.what);
        Drag(drag.from, drag.to, drag.frames);
        EXPECT_EQ(pages.CurrentPage(), drag.page);
        RunSeconds(0.5);
        EXPECT_EQ(pages.PagePosition(), drag.page);
    }
    EXPECT_EQ(ended, (Journal{"0", "1", "1", "2", "2", "1"}));

    pages.SetAllowDragging(false);
    Drag({200, 50}, {800, 50});
    EXPECT_EQ(pages.PagePosition(), 1);
}

}  // namespace
}  // namespace engine
