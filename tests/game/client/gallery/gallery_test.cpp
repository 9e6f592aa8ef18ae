#include <gmock/gmock.h>

#include <fstream>
#include <set>
#include <sstream>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/paged_view.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text_input.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/client/gallery/dialogs.h"
#include "game/client/gallery/lists.h"
#include "game/client/gallery/screens.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/input/buttons/slide_toggle.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/skin/button_motion.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tooltips/layout.h"
#include "game/ui/tweens/tweener.h"

namespace {

using engine::SceneObject;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* c_galleryDialogs[] = {"General",      "Info",   "Guidance",          "FTUE",
                                            "AuthConflict", "Server", "ServerMaintenance", "UpdateRequired"};

class GalleryTest : public testing::Test {
protected:
    GalleryTest() {
        m_sink = engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) ADD_FAILURE() << line;
        });
    }
    ~GalleryTest() override {
        engine::ResetProcess();
        engine::SetLogSink(m_sink);
    }

    static void Begin(const std::string& name, QM::Language language = QM::Language::en_GB) {
        engine::ResetProcess();
        StartClientProcess();
        engine::InputSource::SetTouchSupported(true);
        UIStage::Open(language, 1920, 1080);
        UIStage::Show(name);
    }

    static void ExpectSoundLabelsAtEveryAspect() {
        for (const int width : {1440, 2400, 1920}) {
            engine::Device::Current().screenWidth = width;
            for (int frame = 0; frame < 2; ++frame) engine::Loop::RunFrame(0.02);  // a paged view follows the layout
            EXPECT_THAT(LabelFaults(), IsEmpty()) << "at a width of " << width;
        }
    }

    // The first active object of that name, and a path from there.
    static SceneObject& At(const std::string& name, const std::string& path = "") {
        SceneObject* const object = engine::Scenes::FindObject(name);
        SceneObject* const found = object && !path.empty() ? object->FindChild(path) : object;
        if (!found) throw engine::Error("nothing at " + name + "/" + path);
        return *found;
    }

    static engine::Vec2 OnScreen(const SceneObject& object) {
        const auto corners = engine::RectTransform::Of(object)->WorldCorners();
        const engine::Vec3 point = UICamera::GetMainUICamera()->WorldToScreen((corners[0] + corners[2]) / 2);
        return {point.x, point.y};
    }

    static void Finger(engine::TouchPhase phase, engine::Vec2 position) {
        engine::InputSource::Finger({.phase = phase, .position = position});
        engine::Loop::RunFrame(0.02);
    }

    static void Drag(engine::Vec2 from, engine::Vec2 to) {
        Finger(engine::TouchPhase::Began, from);
        for (int step = 1; step <= 10 && from != to; ++step) {
            Finger(engine::TouchPhase::Moved, from + (to - from) * (static_cast<float>(step) / 10));
        }
        Finger(engine::TouchPhase::Ended, to);
        UIStage::Settle();
        EXPECT_EQ(PointerInputModule_QM::BlockedBy(), "");
    }

    static void Tap(const SceneObject& object) { Drag(OnScreen(object), OnScreen(object)); }

    static void Hold(const SceneObject& object) {
        Finger(engine::TouchPhase::Began, OnScreen(object));
        for (int frame = 0; frame < 45; ++frame) Finger(engine::TouchPhase::Stationary, OnScreen(object));
        Finger(engine::TouchPhase::Ended, OnScreen(object));
    }

    // Of an object that may be inactive, or on a page that is out of sight.
    template <class T>
    static T& Exhibit(const std::string& name) {
        for (T* found : At("Pager").GetComponentsBelow<T>(engine::Inactive::Include)) {
            if (found->Name() == name) return *found;
        }
        throw engine::Error("no exhibit " + name);
    }

private:
    engine::LogSink m_sink;
};

// One test for each language, as together they take a minute.
class GalleryInEachLanguage : public GalleryTest, public testing::WithParamInterface<QM::Language> {};

constexpr QM::Language c_languages[] = {QM::Language::en_GB, QM::Language::de_DE, QM::Language::ja_JP,
                                        QM::Language::ru_RU};
INSTANTIATE_TEST_SUITE_P(Spoken, GalleryInEachLanguage, testing::ValuesIn(c_languages),
                         [](const auto& language) { return QM::Languages::GetLanguageID(language.param); });

TEST_F(GalleryTest, EveryLanguageOnOfferIsTested) {
    StartClientProcess();
    EXPECT_THAT(QM::LocalisationSettings::Instance().SupportedLanguages,
                testing::UnorderedElementsAreArray(c_languages));
}

// Those that can be shown by themselves: scenes with a screen, and templates that are a screen or a dialog.
std::vector<std::string> AllScreensAndDialogs() {
    std::vector<std::string> names;
    for (const std::string& path : engine::Content::Paths("")) {
        if (path.starts_with("scenes/")) {
            const std::string scene = path.substr(path.find('/') + 1);
            const auto hasScreen = [](const SceneObject* root) {
                return root->GetComponentBelow<BaseScreen>(engine::Inactive::Include) != nullptr;
            };
            if (std::ranges::any_of(engine::Content::LoadScene(scene), hasScreen)) names.push_back(scene);
        } else if (const auto* const root = dynamic_cast<SceneObject*>(engine::Content::Load(path))) {
            if (root->GetComponent<BaseScreen>() || root->GetComponent<UIDialog>()) names.push_back(path);
        }
    }
    return names;
}

TEST_P(GalleryInEachLanguage, NoLabelOfAnyScreenOrDialogOverflowsOrLacksItsText) {
    StartClientProcess();
    const std::vector<std::string> names = AllScreensAndDialogs();
    ASSERT_THAT(names, testing::IsSupersetOf({"Gallery", "gallery/controls", "ui/dialog"}));
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        Begin(name, GetParam());
        ExpectSoundLabelsAtEveryAspect();
    }
}

TEST_F(GalleryTest, ALabelThatIsTooLongOrHasNoTextIsFound) {
    Begin("gallery/controls");
    At("Battle").GetComponentBelow<UIText>()->SetText(QM::Text::Get("STR_NOWHERE"));
    std::string sermon;
    for (int i = 0; i < 60; ++i) sermon += "and so on ";
    At("Heading").GetComponent<UIText>()->SetText(sermon);
    EXPECT_THAT(LabelFaults(), ElementsAre(HasSubstr("Heading overflows"), HasSubstr("Label has no text")));
}

TEST_F(GalleryTest, ALabelBeyondTheEdgeIsFoundUnlessItsWholePageWaitsThere) {
    Begin("gallery/controls");
    engine::RectTransform& page = *engine::RectTransform::Of(At("Page"));
    page.SetAnchoredPosition({1000, 0});
    EXPECT_THAT(LabelFaults(), testing::Contains(HasSubstr("Heading lies off the screen")));
    page.SetAnchoredPosition({1920, 0});
    EXPECT_THAT(LabelFaults(), IsEmpty());
}

TEST_F(GalleryTest, ANewLanguageReachesShownAndHiddenLabelsWithItsFonts) {
    Begin("Gallery");
    Tap(At("Controls", "Open"));
    const UIText& shown = *At("Battle").GetComponentBelow<UIText>();
    const UIText& filledByCode = *At("Gold", "Amount").GetComponent<UIText>();
    const std::string amount = filledByCode.Text();

    QM::Languages::SetCurrentLanguage(QM::Language::ja_JP);
    EXPECT_EQ(shown.Text(), QM::Text::Get("STR_GALLERY_BATTLE"));
    EXPECT_THAT(filledByCode.Font()->Name(), testing::EndsWith("_Japanese"));
    EXPECT_EQ(filledByCode.Text(), amount);
    EXPECT_THAT(LabelFaults(), IsEmpty());

    Tap(At("Back"));
    const UIText& hidden = *At("Title").GetComponent<UIText>();
    EXPECT_EQ(hidden.Text(), QM::Text::Get("STR_GALLERY"));
    EXPECT_THAT(hidden.Font()->Name(), testing::EndsWith("_Japanese"));
}

TEST_F(GalleryTest, ItHasEveryComponentThatOnlyScenesPlace) {
    // What code makes, what needs a subclass or scenes of its own, and what would wipe the backdrop.
    const std::set<std::string_view> elsewhere = {"ButtonHandler",
                                                  "CallToActionElement_QM",
                                                  "DataBindingManager",
                                                  "ScreenFade",
                                                  "ScreenGround",
                                                  "TweenPreviewer",
                                                  "UICameraDependentClearFlags",
                                                  "UIDialogManager",
                                                  "UIInfoElement_Base",
                                                  "UIInfoElement_Button",
                                                  "UIInfoElement_DesiredHeight",
                                                  "UIInfoElement_Image",
                                                  "UIInfoElement_Static",
                                                  "UIInfoElement_Text",
                                                  "UIInfoPanel_QM",
                                                  "RevealableUIElement",
                                                  "UIPanelLoader",
                                                  "UIPanelManager",
                                                  "UIPanelRegister",
                                                  "UIToolTipLayout_Spotlight"};
    Begin("Gallery");
    std::vector<const SceneObject*> roots;
    for (const auto& scene : engine::Scenes::All()) {
        for (const auto& root : scene->Roots()) roots.push_back(root.Get());
    }
    for (const char* folder : {"gallery", "resources/Dialogs", "resources/Prefabs"}) {
        for (const std::string& path : engine::Content::Paths(folder)) {
            if (const auto* root = dynamic_cast<SceneObject*>(engine::Content::Load(path))) roots.push_back(root);
        }
    }
    std::set<const engine::TypeInfo*> shown;
    for (const SceneObject* root : roots) {
        for (const auto* component : root->GetComponentsBelow<engine::Component>(engine::Inactive::Include)) {
            for (const engine::TypeInfo* type = &component->Type(); type; type = type->Base()) shown.insert(type);
        }
    }

    // The interface shares its module with others: these are the first and the last class that it names.
    int looked = 0;
    for (const engine::TypeRegistry::Module& module : engine::TypeRegistry::Modules()) {
        const auto first = std::ranges::find(module.types, &engine::TypeInfo::Of<Tweenable_Base>());
        const auto last = std::find(first, module.types.end(), &engine::TypeInfo::Of<ButtonMotion>());
        for (const engine::TypeInfo* type : std::ranges::subrange(first, last)) {
            if (type->IsAbstract() || !type->IsA(engine::TypeInfo::Of<engine::Component>())) continue;
            EXPECT_TRUE(shown.contains(type) || elsewhere.contains(type->ShortName())) << type->ShortName();
            ++looked;
        }
    }
    EXPECT_GT(looked, 100);
}

TEST_F(GalleryTest, ANewerButtonHasRunningScanlinesUntilItIsSwitchedOff) {
    Begin("gallery/controls");
    auto& button = *engine::Scenes::FindFirst<UIButton_Cor_New>();
    const auto& face = *button.sceneObject().FindChild("AppearanceRoot/Face")->GetComponent<engine::Image>();
    const auto scroll = [&] { return face.GetMaterial()->GetVector("_ScanlineControl").y; };
    const float before = scroll();
    engine::Loop::RunFrame(0.1);
    EXPECT_NEAR(scroll() - before, 0.01, 1e-4);

    button.SetInteractable(false);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(scroll(), 0);
}

TEST_F(GalleryTest, OnlyThePaletteStatesColourValues) {
    StartClientProcess();
    for (const char* folder : {"ui", "gallery", "resources/Buttons", "resources/TextStyles", "resources/Dialogs"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(engine::Content::Folder() / folder)) {
            const bool isModel = file.path().generic_string().find("/ui/gacha_boxes/") != std::string::npos;
            if (file.path().extension() != ".json" || isModel) continue;
            std::ostringstream text;
            text << std::ifstream(file.path()).rdbuf();
            EXPECT_EQ(text.str().find("\"#") != std::string::npos, file.path().stem() == "palette") << file.path();
        }
    }
}

TEST_F(GalleryTest, NoStandardDialogsFileStatesAFontOrATween) {
    StartClientProcess();
    for (const std::string kind : c_galleryDialogs) {
        std::ostringstream text;
        text << std::ifstream(engine::Content::Folder() / ("resources/Dialogs/DLG_" + kind + ".json")).rdbuf();
        EXPECT_THAT(text.str(), HasSubstr("UIDialog_" + kind));
        EXPECT_THAT(text.str(), testing::Not(testing::ContainsRegex("\"(UIPanel)?Tween|[fF]ont|m_textStyle"))) << kind;
    }
}

TEST_F(GalleryTest, AButtonShinesUnderTheMouseAndSinksWhileItIsPressed) {
    Begin("gallery/controls");
    engine::InputSource::SetMousePresent(true);
    const auto& shine = *At("Battle", "AppearanceRoot/Shine").GetComponent<engine::Graphic>();
    const auto height = [] { return OnScreen(At("Battle", "AppearanceRoot")).y; };
    const float atRest = height();
    EXPECT_EQ(shine.GetColor().a, 0);

    engine::InputSource::MoveMouse(OnScreen(At("Battle")));
    UIStage::Settle();
    EXPECT_GT(shine.GetColor().a, 0);
    engine::InputSource::Press(engine::MouseButton::Left);
    engine::Loop::RunFrame(0.08);
    EXPECT_NEAR(height(), atRest - 6, 0.1);
    engine::InputSource::Release(engine::MouseButton::Left);
    UIStage::Settle();
    EXPECT_NEAR(height(), atRest, 0.1);
}

TEST_F(GalleryTest, AFingerWalksThroughTheScreens) {
    Begin("Gallery");
    ScreenManager& screens = *ScreenManager::Instance();
    Tap(At("Lists", "Open"));
    ASSERT_TRUE(screens.IsScreenActive<GalleryListsScreen>());

    const SceneObject& rival = At("Rivals", "Viewport/Items").Child(2);
    const UIText& trophies = *rival.FindChild("Trophies")->GetComponent<UIText>();
    Tap(*rival.FindChild("Cheer"));
    EXPECT_EQ(trophies.Text(), "4,295");
    const engine::Vec2 button = OnScreen(*rival.FindChild("Cheer"));
    Drag(button, button + engine::Vec2{0, 200});
    EXPECT_GT(OnScreen(rival).y, button.y + 150);
    EXPECT_EQ(trophies.Text(), "4,295");  // a drag is no click

    const SceneObject& card = At("First", "Card");
    Drag(OnScreen(card), OnScreen(At("Last")));
    EXPECT_EQ(card.Parent(), &At("Last"));
    Drag(OnScreen(card), OnScreen(At("Rivals")));
    EXPECT_EQ(card.Parent(), &At("Last"));

    Tap(At("Back"));
    Tap(At("Controls", "Open"));
    ASSERT_TRUE(screens.IsScreenActive<GalleryControlsScreen>());
    Tap(At("Name"));
    engine::InputSource::Type("Maren");
    engine::Loop::RunFrame(0.02);
    EXPECT_EQ(At("Name").GetComponent<engine::TextInput>()->Text(), "Maren");
    Tap(At("Music"));
    EXPECT_GT(OnScreen(At("Music", "Knob")).x, OnScreen(At("Music")).x);
    Tap(At("Help"));
    const auto* const tooltip = At("Help").GetComponentBelow<UIToolTipLayout>();
    EXPECT_TRUE(tooltip && tooltip->IsCurrentlyShown());
    Tap(At("Mail"));
    EXPECT_TRUE(engine::Scenes::FindFirst<GalleryToast>()->ToastSeen());
    EXPECT_THAT(LabelFaults(), IsEmpty());
    Tap(At("Back"));
    EXPECT_TRUE(screens.IsScreenActive<GalleryHomeScreen>());
}

TEST_F(GalleryTest, AModelsCameraKeepsToItsWindowAndPicturesAnswerTheirButtons) {
    Begin("Gallery");
    Tap(At("Pictures", "Open"));
    const engine::Camera& camera = *UICamera::GetCameraForLayer(UICamera::Layer::UI3D2);
    for (const int width : {1440, 1920}) {
        engine::Device::Current().screenWidth = width;
        UIStage::Settle();
        EXPECT_NEAR((camera.viewport.x + camera.viewport.width / 2) * static_cast<float>(width),
                    OnScreen(At("Window")).x, 1);
    }
    Tap(At("Choose"));
    EXPECT_EQ(At("Chosen").GetComponent<engine::Image>()->GetSprite(), engine::Content::Load("ui/icons/gem"));
    Tap(At("Redden"));
    const engine::Color banner = At("Banner").GetComponent<engine::Image>()->GetColor();
    EXPECT_GT(banner.r, 2 * banner.b);
    Tap(At("Back"));
    EXPECT_FALSE(camera.IsActiveAndEnabled());
}

TEST_P(GalleryInEachLanguage, AFingerTurnsThePagesOfMotionByTabsAndSwipes) {
    Begin("Gallery", GetParam());
    Tap(At("Motion", "Open"));
    const auto& pager = *At("Pager").GetComponent<engine::PagedView>();
    for (int page = 0; page < pager.PageCount(); ++page) {
        Tap(At("Index").Child(page));
        EXPECT_NEAR(pager.PagePosition(), page, 0.01);
        ExpectSoundLabelsAtEveryAspect();
    }
    Drag({200, 860}, {1500, 860});
    EXPECT_EQ(pager.CurrentPage(), pager.PageCount() - 2);
}

TEST_F(GalleryTest, AFingerTriesTheOtherWaysToPress) {
    Begin("Gallery");
    Tap(At("Motion", "Open"));
    Tap(At("ToInput"));
    for (const std::string name : {"Hold", "Press"}) {
        const Tweener& prize = Exhibit<Tweener>(name + "Prize");
        Tap(At(name));
        EXPECT_EQ(prize.GetTweenValue(), 0) << name;
        Hold(At(name));
        EXPECT_GT(prize.GetTweenValue(), 0) << name;
    }
    Tap(At("Around"));
    EXPECT_TRUE(Exhibit<UISlideToggle>("Switch").IsOn());
    Tap(At("Motto"));
    engine::InputSource::Type("Onward");
    engine::Loop::RunFrame(0.02);
    EXPECT_EQ(Exhibit<UIText>("Length").Text(), "6 / 16");
    Tap(At("ToEnd"));
    EXPECT_NEAR(Exhibit<engine::ScrollView>("Hoard").NormalizedPosition(engine::Axis::Vertical), 0, 0.01);
    Tap(At("Bounce"));
    EXPECT_TRUE(At("Bounce").GetComponentBelow<UIToolTipLayout>());
}

TEST_F(GalleryTest, ALockHidesWhatItCovers) {
    Begin("Gallery");
    Tap(At("Screens", "home").GetComponentsBelow<StyledButton>().back()->sceneObject());
    const SceneObject& lock = At("Lock");  // its notice has a picture of that name
    for (const bool isLocked : {true, false}) {
        Tap(lock);
        EXPECT_EQ(!engine::Scenes::FindObject("Kinds"), isLocked);
    }
}

TEST_P(GalleryInEachLanguage, AFingerOpensEachDialogAndGetsOutOfIt) {
    Begin("Gallery", GetParam());
    Tap(At("Screens", "home").GetComponentsBelow<StyledButton>().back()->sceneObject());
    for (const char* kind : c_galleryDialogs) {
        SCOPED_TRACE(kind);
        Tap(*At("Kinds", "Buttons").FindChild(kind));
        const engine::Ref<UIDialog> dialog = engine::Scenes::FindFirst<UIDialog>();
        ASSERT_TRUE(dialog);
        ExpectSoundLabelsAtEveryAspect();
        for (int taps = 0; dialog && taps < 5; ++taps) {
            const auto* const button = dialog->sceneObject().GetComponentBelow<ButtonHandler>();
            Tap(button ? button->sceneObject() : dialog->sceneObject());
        }
        ASSERT_FALSE(dialog);
    }
}

}  // namespace
