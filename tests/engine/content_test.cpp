/*
 * Writes small JSON files into a temporary folder, opens it as content and checks the objects and
 * assets that come out, or the reports on faulty files. Price, Offer, Stall and Sign are made up
 * for this and between them cover numbers, enums, records, lists, references and events. A test
 * calls Write first, then Check, which must return no reports before the loaded values are worth
 * looking at. After that it loads by path and compares addresses, since loading a path again
 * yields the same object.
 */
#include "engine/content/content.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The values are single bits, so a list of names can be combined: Left and Right together make 3.
enum class Side { Left = 1, Right = 2 };
// The parameter has no name, as only its type matters for choosing the overload. The tables are
// static because a reference to one of them is returned.
const EnumTable& EnumTableOf(Side) {
    static constexpr EnumMember members[] = {{"Left", 1}, {"Right", 2}};
    static constexpr EnumTable table{"Side", members, true};
    return table;
}

// An asset that refers to a scene object. Together with a Stall that refers to a Price this allows
// a circle across two files.
class Price : public Asset {
public:
    static void Describe(TypeBuilder<Price>& type) {
        type.Class<Asset>("Price");
        type.Field("m_gold", &Price::m_gold);
        type.Field("m_paidBy", &Price::m_paidBy);
    }
    int m_gold = 0;
    Ref<SceneObject> m_paidBy;
};

// A record is held by value inside its owner, so an extending file can change one of its fields
// and keep the other. The amount is one byte, which limits it to 0 to 255, and stays 1 where the
// file leaves it out.
struct Offer {
    static void Describe(TypeBuilder<Offer>& type) {
        type.Record("Offer");
        type.Field("price", &Offer::price);
        type.Field("amount", &Offer::amount);
    }
    Ref<Price> price;
    std::uint8_t amount = 1;
};

class Stall : public Component {
public:
    static void Describe(TypeBuilder<Stall>& type) {
        type.Class<Component>("Stall");
        type.Field("m_offers", &Stall::m_offers);
        type.Field("m_best", &Stall::m_best);
        type.Field("m_openSides", &Stall::m_openSides);
        type.Field("m_neighbour", &Stall::m_neighbour);
        type.Field("m_onSold", &Stall::m_onSold);
        type.Field("m_rate", &Stall::m_rate);
        type.Operation("Close", &Stall::Close);
        type.AfterLoad(&Stall::Count);
    }
    void Close() { m_openSides = Side{}; }
    // Runs after the fields are filled, so it can count the offers. The count is not a described
    // field and can come from nowhere else. An error thrown here ends up among the reports of
    // Check.
    void Count() {
        if (m_rate < 0) throw Error("sells below its price");
        m_count = static_cast<int>(m_offers.size());
    }

    std::vector<Offer> m_offers;
    Offer m_best;
    Side m_openSides{};
    Ref<Stall> m_neighbour;
    Event<> m_onSold;
    Fixed m_rate;
    int m_count = 0;
};

// Several of these sit on one object in the tests, and their texts tell which of them an extending
// file has changed.
class Sign : public Component {
public:
    static void Describe(TypeBuilder<Sign>& type) {
        type.Class<Component>("Sign");
        type.Field("m_text", &Sign::m_text);
    }
    std::string m_text;
};

class ContentTest : public testing::Test {
protected:
    // The types have to be registered before any content that names them is opened. The folder is
    // removed first, in case an earlier run with the same process id left files behind.
    ContentTest() {
        RegisterEngineTypes();
        TypeRegistry::Add<Price>();
        TypeRegistry::Add<Stall>();
        TypeRegistry::Add<Sign>();
        std::filesystem::remove_all(m_folder);
    }
    ~ContentTest() override {
        ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    // The path is given without its ending, as in the references between files. Writing to the
    // same path again replaces the file. The stream is a temporary, so the text is on disk when
    // the statement ends.
    void Write(const std::string& path, std::string_view text) {
        const auto file = m_folder / (path + ".json");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }
    // Opens the folder anew each time, so files rewritten since the last call are read again. An
    // empty result means that nothing was reported.
    std::vector<std::string> Check() {
        Content::Open(m_folder);
        return Content::Check();
    }
    // Casting to a reference throws if the path holds something other than an object, which fails
    // the test at once instead of handing on a null.
    static SceneObject& Template(std::string_view path) { return dynamic_cast<SceneObject&>(*Content::Load(path)); }

    // The process id keeps test runs at the same time apart. The last part of the path matters
    // too: the expected reports begin with "content/".
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("content_test_" + std::to_string(getpid())) / "content";
};

TEST_F(ContentTest, FieldsOfEveryShapeAndReferencesInCircles) {
    Write("prices/apple", R"({"asset": "Price", "m_gold": 7, "m_paidBy": "market"})");
    // Paths with "./" start at the root of the template, wherever they are written: the inner
    // stall's "./" means the market, not itself. A field that wants a Stall gets the component of
    // the object found there. The comment and the comma after the last field are part of the test,
    // as both must be accepted.
    Write("market", R"({
        // Two stalls that know each other.
        "position": [1, 2, 3],
        "components": [{
            "class": "Stall",
            "m_offers": [{"price": "prices/apple", "amount": 3}, {"price": null}],
            "m_openSides": ["Left", "Right"],
            "m_neighbour": "./Far end/Stall",
            "m_onSold": [{"target": "./Far end/Stall", "operation": "Close"}],
            "m_rate": 0.25,
        }],
        "children": [{"name": "Far end", "active": false, "children": [
            {"name": "Stall", "components": [{"class": "Stall", "m_neighbour": "./"}]}
        ]}]
    })");
    ASSERT_THAT(Check(), ElementsAre());

    SceneObject& market = Template("market");
    Stall& stall = *market.GetComponent<Stall>();
    Stall& other = *market.FindChild("Far end/Stall")->GetComponent<Stall>();
    EXPECT_EQ(market.transform().LocalPosition(), (Vec3{1, 2, 3}));
    EXPECT_FALSE(market.FindChild("Far end")->IsActive());
    EXPECT_EQ(stall.m_count, 2);
    EXPECT_EQ(stall.m_offers[0].price->m_gold, 7);
    // The price leads back to the very market that led to it, which shows that the circle was
    // closed without loading a second copy.
    EXPECT_EQ(stall.m_offers[0].price->m_paidBy, &market);
    EXPECT_EQ(stall.m_offers[0].amount, 3);
    EXPECT_FALSE(stall.m_offers[1].price);
    EXPECT_EQ(static_cast<int>(stall.m_openSides), 3);
    // A quarter is 1024 raw, so one whole is 4096.
    EXPECT_EQ(stall.m_rate, Fixed::CreateRaw(1024));
    EXPECT_EQ(stall.m_neighbour, &other);
    EXPECT_EQ(other.m_neighbour, &stall);

    // The other stall starts with no side open, so one is opened first. Otherwise the result of
    // Close could not be told from doing nothing.
    other.m_openSides = Side::Left;
    stall.m_onSold.Raise();
    EXPECT_EQ(other.m_openSides, Side{});
}

TEST_F(ContentTest, AnExtendingTemplateChangesComponentsInTheirPlace) {
    Write("price", R"({"asset": "Price", "m_gold": 7})");
    Write("stall", R"({
        "tag": "shop",
        "components": [
            {"class": "Sign", "m_text": "first"},
            {"class": "Stall", "m_best": {"price": "price", "amount": 9}, "m_neighbour": "./Table"},
            {"class": "Sign", "m_text": "second"}
        ],
        "children": [{"name": "Table", "components": [{"class": "Stall"}]}, {"name": "Roof"}]
    })");
    // Components are matched by class and children by name. The first Sign is changed, whereas
    // "add" puts a new one at the end, and Fruit, which the base does not have, becomes a new
    // child. The order in this file does not matter for what is matched: Stall stands before Sign
    // here but stays behind it in the result.
    Write("fruit stall", R"({
        "extends": "stall",
        "components": [
            {"class": "Stall", "m_best": {"amount": 2}},
            {"class": "Sign", "m_text": "fruit"},
            {"class": "Sign", "add": true, "m_text": "added"}
        ],
        "children": [{"name": "Fruit"}, {"name": "Table", "layer": 4}]
    })");
    Write("street", R"({"children": [{"name": "Corner", "extends": "fruit stall", "tag": "corner"}]})");
    ASSERT_THAT(Check(), ElementsAre());

    // The same outcome is expected from the template itself and from a child that extends it
    // inside another file.
    for (SceneObject* object : {&Template("fruit stall"), &Template("street").Child(0)}) {
        std::vector<std::string> components, children;
        for (Component* component : object->Components()) {
            const auto* const sign = dynamic_cast<Sign*>(component);
            // Signs appear by their text, other components by their class name, so one list shows
            // both order and content.
            components.push_back(sign ? sign->m_text : component->Type().FullName());
        }
        for (int i = 0; i < object->ChildCount(); ++i) children.push_back(object->Child(i).Name());
        EXPECT_THAT(components, ElementsAre("Transform", "fruit", "Stall", "second", "added"));
        EXPECT_THAT(children, ElementsAre("Table", "Roof", "Fruit"));

        const Stall& stall = *object->GetComponent<Stall>();
        EXPECT_EQ(stall.m_best.amount, 2);
        EXPECT_EQ(stall.m_best.price->m_gold, 7);
        // The reference written in the base must lead to the Table of this object, not to the one
        // in the base template.
        EXPECT_EQ(stall.m_neighbour, object->FindChild("Table")->GetComponent<Stall>());
        EXPECT_EQ(object->FindChild("Table")->Layer(), 4);
    }
    EXPECT_EQ(Template("fruit stall").Tag(), "shop");
    EXPECT_EQ(Template("street").Child(0).Tag(), "corner");
}

TEST_F(ContentTest, AnExtendingAssetKeepsWhatItDoesNotName) {
    Write("prices/apple", R"({"asset": "Price", "m_gold": 7, "m_paidBy": "market"})");
    Write("prices/pear", R"({"asset": "Price", "extends": "prices/apple", "m_gold": 9})");
    Write("market", "{}");
    ASSERT_THAT(Check(), ElementsAre());
    const auto& pear = dynamic_cast<Price&>(*Content::Load("prices/pear"));
    EXPECT_EQ(pear.m_gold, 9);
    EXPECT_EQ(pear.m_paidBy, &Template("market"));

    // Now the file names itself as its base. That has to end in a report instead of running in
    // circles.
    Write("prices/pear", R"({"asset": "Price", "extends": "prices/pear"})");
    EXPECT_THAT(Check(), ElementsAre("content/prices/pear.json: /extends: \"prices/pear\" extends itself"));
}

TEST_F(ContentTest, EveryFaultIsReportedWithFileAndPlace) {
    struct Fault {
        std::string_view component, report;
    };
    // Each entry holds one mistake, and its report starts with the place inside that component.
    // Empty places mean the component as a whole is at fault. Price is a known class but no
    // component, and 256 is one more than the amount can hold.
    const Fault faults[] = {
        {R"({"class": "Stahl"})", R"(: no class "Stahl")"},
        {R"({"class": "Price"})", R"(: an object can't have a "Price")"},
        {R"({"class": "Stall", "m_ofers": []})", R"(: Stall has no field "m_ofers")"},
        {R"({"class": "Stall", "m_offers": [{}, {"price": "./"}]})", R"(/m_offers/1/price: no Price at "./")"},
        {R"({"class": "Stall", "m_best": {"amount": 256}})", "/m_best/amount: expected a whole number from 0 to 255"},
        {R"({"class": "Stall", "m_openSides": ["Left", "Up"]})", R"(/m_openSides: Side has no "Up")"},
        {R"({"class": "Stall", "m_neighbour": "stalls/none"})", R"(/m_neighbour: no "stalls/none")"},
        {R"({"class": "Stall", "m_onSold": [{"target": "./", "operation": "Shut"}]})",
         R"(/m_onSold/0: no operation "Shut" at "./")"},
        {R"({"class": "Stall", "m_rate": "much"})", "/m_rate: expected a number"},
    };
    std::string components;
    std::vector<std::string> reports;
    for (std::size_t i = 0; i < std::size(faults); ++i) {
        components += (i ? "," : "") + std::string(faults[i].component);
        // The index in the place equals the position in the list, so a new fault can be added to
        // the table without counting.
        reports.push_back("content/broken.json: /components/" + std::to_string(i) + std::string(faults[i].report));
    }
    // On top of the faulty components come an unknown field and a circle over two files. Every one
    // must be reported from a single check, so no fault may hide another.
    Write("broken", "{\"components\": [" + components + "], \"colour\": 1, \"extends\": \"heir\"}");
    Write("heir", R"({"extends": "broken"})");
    // Breaks off after the bracket, the 14th character of the second line, so the error is at
    // column 15.
    Write("scenes/cut off", "{\n  \"objects\": [");
    Write("twice", "{\"tag\": \"a\",\n \"tag\": \"b\"}");
    // A valid number, so reading the field succeeds. Count refuses it afterwards, which is why the
    // report names the class and no place.
    Write("cheap", R"({"components": [{"class": "Stall", "m_rate": -1}]})");
    reports.push_back("content/cheap.json: Stall: sells below its price");
    reports.push_back(R"(content/broken.json: SceneObject has no field "colour")");
    reports.push_back(R"(content/broken.json: /extends: "heir" extends itself)");
    reports.push_back(R"(content/heir.json: /extends: "broken" extends itself)");
    reports.push_back("content/scenes/cut off.json: line 2, column 15: Invalid value.");
    reports.push_back("content/twice.json: line 2, column 13: \"tag\" is there twice");

    // The order of the reports is left open, so the table need not follow the order in which files
    // are read.
    EXPECT_THAT(Check(), testing::UnorderedElementsAreArray(reports));
}

TEST_F(ContentTest, ObjectsOfASceneReferToEachOther) {
    // A scene has several objects at the top and no single root, so a path begins with the name of
    // one of them.
    Write("scenes/fair", R"({"objects": [
        {"name": "Left", "components": [{"class": "Stall", "m_neighbour": "./Right/Stall"}]},
        {"name": "Right", "children": [{"name": "Stall", "components": [{"class": "Stall", "m_neighbour": "./Left"}]}]}
    ]})");
    ASSERT_THAT(Check(), ElementsAre());

    Scenes::Load("fair");
    Loop::RunFrame(0.1);
    const std::vector<Stall*> stalls = Scenes::FindAll<Stall>();
    // Stops the test here if a stall is missing, as the lines below index both.
    ASSERT_EQ(stalls.size(), 2u);
    EXPECT_EQ(stalls[0]->m_neighbour, stalls[1]);
    EXPECT_EQ(stalls[1]->m_neighbour, stalls[0]);
}

TEST_F(ContentTest, ResourcesAreFoundByPathAndClass) {
    Write("resources/prices/apple", R"({"asset": "Price", "m_gold": 7})");
    Write("resources/prices/exotic/fig", R"({"asset": "Price", "m_gold": 9})");
    Write("resources/prices/stall", R"({"components": [{"class": "Stall"}]})");
    Write("resources/prices2/pear", R"({"asset": "Price"})");
    // Opened without a check. The first expectation relies on nothing having been loaded so far.
    Content::Open(m_folder);

    EXPECT_EQ(Resources::FindLoaded<Price>("apple"), nullptr);
    // Paths start below the resources folder and may use backslashes. FindLoaded, by contrast,
    // goes by the bare name and finds the price only after this call.
    Price* const apple = Resources::Load<Price>("prices\\apple");
    ASSERT_NE(apple, nullptr);
    EXPECT_EQ(Resources::FindLoaded<Price>("apple"), apple);
    // The file exists but holds a Price, so asking for another class gives null, just as a missing
    // file does below.
    EXPECT_EQ(Resources::Load<Stall>("prices/apple"), nullptr);
    EXPECT_EQ(Resources::Load<Price>("prices/plum"), nullptr);
    EXPECT_NE(Resources::Load<Stall>("prices/stall"), nullptr);
    const auto later = Resources::LoadAsync("prices/stall");
    // Even though the stall is already loaded, the request is finished only by the next frame.
    EXPECT_FALSE(later->IsDone());
    Loop::RunFrame(0.1);
    EXPECT_TRUE(later->IsDone());
    EXPECT_EQ(later->Asset(), Resources::Load<SceneObject>("prices/stall"));
    // Includes the fig from the folder further down but leaves out the stall, which has no Price,
    // and the pear: its folder prices2 only begins with the same letters.
    EXPECT_THAT(Resources::LoadAll<Price>("prices"), ElementsAre(apple, Resources::Load<Price>("prices/exotic/fig")));
}

}  // namespace
