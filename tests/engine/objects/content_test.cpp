/*
 * Writes small content files into a temporary folder, loads them through the content system and
 * checks the resulting objects, assets and fault reports. The classes at the top describe their
 * fields to the type registry, which lets the JSON name them. A test usually writes its files,
 * calls Check to open the folder and collect the faults, and then looks at the loaded templates.
 * Opening must come after writing, and the types must be registered before either matters. The
 * registry and the opened content are shared by the process, so the fixture resets them after a
 * test.
 */
#include "engine/content/content.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/image.h"
#include "engine/content/asset_bundle.h"
#include "engine/content/developer_files.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "engine/types/fixed_curve_kind.h"

using namespace engine;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

enum class Side { Left = 1, Right = 2 };
// The argument only selects the overload by its type. Members combine as bits, so ["Left",
// "Right"] in a file is read as 1 | 2 = 3. The tables are static because the caller gets a
// reference.
const EnumTable& EnumTableOf(Side) {
    static constexpr EnumMember members[] = {{"Left", 1}, {"Right", 2}};
    static constexpr EnumTable table{"Side", members, true};
    return table;
}

// An asset that can point back at a scene object, which lets the tests build circles between asset
// files and object files.
class Price : public Asset {
public:
    static void Describe(TypeBuilder<Price>& type) {
        type.Class<Asset>("Price");
        ENGINE_FIELDS(m_gold, m_paidBy);
    }
    int m_gold = 0;
    Ref<SceneObject> m_paidBy;
};

struct Offer {
    static void Describe(TypeBuilder<Offer>& type) {
        type.Record("Offer");
        ENGINE_FIELDS(price, amount);
    }
    Ref<Price> price;
    // The type sets the range a file may use, 0 to 255, and the initializer is what an offer
    // without an amount keeps.
    std::uint8_t amount = 1;
};

class Stall : public Component {
public:
    static void Describe(TypeBuilder<Stall>& type) {
        type.Class<Component>("Stall");
        // These names are the keys a file may use. m_count is left out because Count derives it.
        ENGINE_FIELDS(m_offers, m_best, m_openSides, m_neighbour, m_onSold, m_rate, m_demand);
        // Events in a file name their operation by this string, so renaming it breaks their
        // listeners.
        type.Operation("Close", &Stall::Close);
        // Count runs once the fields are filled, so it can rely on m_offers and m_rate.
        type.AfterLoad(&Stall::Count);
    }
    // Zero is no enumerator but the empty set of sides.
    void Close() { m_openSides = Side{}; }
    void Count() {
        // The exception becomes a report for the file being loaded, with the class name in front
        // of this text and no place within the file.
        if (m_rate < 0) throw Error("sells below its price");
        m_count = static_cast<int>(m_offers.size());
    }

    std::vector<Offer> m_offers;
    Offer m_best;
    Side m_openSides{};
    Ref<Stall> m_neighbour;
    Event<> m_onSold;
    Fixed m_rate;
    FixedAnimationCurve m_demand;
    int m_count = 0;
};

// Objects carry several of these, told apart by their text, to show which of two components of one
// class an extending file changes.
class Sign : public Component {
public:
    static void Describe(TypeBuilder<Sign>& type) {
        type.Class<Component>("Sign");
        ENGINE_FIELDS(m_text);
    }
    std::string m_text;
};

// Abstract, so no object can hold a plain Keeper. A file may still name it as an open place, which
// a derived class such as Baker has to take.
class Keeper : public Component {
public:
    static void Describe(TypeBuilder<Keeper>& type) {
        type.Class<Component>("Keeper");
        ENGINE_FIELDS(m_wage, m_partner);
    }
    virtual void Work() = 0;
    int m_wage = 0;
    Ref<Keeper> m_partner;
};

class Baker : public Keeper {
public:
    // Naming Keeper as the base is enough for m_wage and m_partner to be accepted in a Baker's
    // JSON.
    static void Describe(TypeBuilder<Baker>& type) { type.Class<Keeper>("Baker"); }
    void Work() override {}
};

class ContentTest : public testing::Test {
protected:
    // m_folder is already set here, since members are initialized before the body runs. Removing
    // it clears what an earlier process with the same number may have left.
    ContentTest() {
        RegisterEngineTypes();
        TypeRegistry::Add<Price>();
        TypeRegistry::Add<Stall>();
        TypeRegistry::Add<Sign>();
        TypeRegistry::Add<Keeper>();
        TypeRegistry::Add<Baker>();
        std::filesystem::remove_all(m_folder);
    }
    ~ContentTest() override {
        // The process state is reset before the files go. The parent is removed too, as it belongs
        // to this process alone.
        ResetProcess();
        std::filesystem::remove_all(m_folder.parent_path());
    }

    // Takes the path without its extension, as content refers to it, and replaces an existing file
    // of that name. The temporary stream closes at the end of its statement, so the text is on
    // disk before Check reads it.
    void Write(const std::string& path, std::string_view text, const char* extension = ".json") {
        const auto file = m_folder / (path + extension);
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }
    // Opens the folder anew on each call, so a test can rewrite a file and check again. An empty
    // list means no faults.
    std::vector<std::string> Check() {
        Content::Open(m_folder);
        return Content::Check();
    }
    // The path must load; a loaded asset of another class makes the cast throw std::bad_cast.
    static SceneObject& Template(std::string_view path) { return dynamic_cast<SceneObject&>(*Content::Load(path)); }

    // The process number keeps test programs that run side by side apart. The last part is the
    // prefix the expected reports begin with.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("content_test_" + std::to_string(getpid())) / "content";
};

TEST_F(ContentTest, FieldsOfEveryShapeAndReferencesInCircles) {
    Write("prices/apple", R"({"asset": "Price", "m_gold": 7, "m_paidBy": "market"})");
    // "./" stands for the root of the file, not for the object that holds the reference: the inner
    // stall's "./" leads to the market's own Stall. A reference to an object is accepted where a
    // component is wanted. The comment and the trailing comma are accepted as well.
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
    // Stops the test on a fault, since the lines below dereference what should have been loaded.
    ASSERT_THAT(Check(), ElementsAre());

    SceneObject& market = Template("market");
    Stall& stall = *market.GetComponent<Stall>();
    Stall& other = *market.FindChild("Far end/Stall")->GetComponent<Stall>();
    EXPECT_EQ(market.transform().LocalPosition(), (Vec3{1, 2, 3}));
    EXPECT_FALSE(market.FindChild("Far end")->IsActive());
    EXPECT_EQ(stall.m_count, 2);
    EXPECT_EQ(stall.m_offers[0].price->m_gold, 7);
    EXPECT_EQ(stall.m_offers[0].price->m_paidBy, &market);
    EXPECT_EQ(stall.m_offers[0].amount, 3);
    EXPECT_FALSE(stall.m_offers[1].price);
    EXPECT_EQ(static_cast<int>(stall.m_openSides), 3);
    // Fixed counts in steps of 1/4096, and 0.25 * 4096 = 1024.
    EXPECT_EQ(stall.m_rate, Fixed::CreateRaw(1024));
    EXPECT_EQ(stall.m_neighbour, &other);
    EXPECT_EQ(other.m_neighbour, &stall);

    // Opens a side first, so that the empty set below can only come from the event calling Close.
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
    // An entry changes the first inherited component of its class that is still unclaimed, here
    // "first" into "fruit", unless it says "add". Records merge field by field, so m_best keeps
    // its price while the amount goes from 9 to 2. Children are matched by name: Table is changed
    // in place and Fruit, being new, goes to the end.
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

    // Both ways of extending must give the same object: a file of its own and a child inside
    // another file.
    for (SceneObject* object : {&Template("fruit stall"), &Template("street").Child(0)}) {
        std::vector<std::string> components, children;
        for (Component* component : object->Components()) {
            // Signs are listed by their text and other components by class. Transform comes first
            // although no file mentions it.
            const auto* const sign = dynamic_cast<Sign*>(component);
            components.push_back(sign ? sign->m_text : component->Type().FullName());
        }
        for (int i = 0; i < object->ChildCount(); ++i) children.push_back(object->Child(i).Name());
        EXPECT_THAT(components, ElementsAre("Transform", "fruit", "Stall", "second", "added"));
        EXPECT_THAT(children, ElementsAre("Table", "Roof", "Fruit"));

        const Stall& stall = *object->GetComponent<Stall>();
        EXPECT_EQ(stall.m_best.amount, 2);
        EXPECT_EQ(stall.m_best.price->m_gold, 7);
        // "./Table" was written in the base file but leads to this object's own Table, not to the
        // one in the base template.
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

    // Pear now names itself as its base. Check has to report the circle instead of following it
    // forever.
    Write("prices/pear", R"({"asset": "Price", "extends": "prices/pear"})");
    EXPECT_THAT(Check(), ElementsAre("content/prices/pear.json: /extends: \"prices/pear\" extends itself"));
}

TEST_F(ContentTest, AnAssetMayBeWrittenWhereItIsUsed) {
    Write("prices/apple", R"({"asset": "Price", "m_gold": 7})");
    // Inside an asset written in place, "./" is still the root of the surrounding file.
    Write("market", R"({"components": [{"class": "Stall",
        "m_best": {"price": {"asset": "Price", "extends": "prices/apple", "m_paidBy": "./"}}}]})");
    ASSERT_THAT(Check(), ElementsAre());
    // The copied stall's price still refers to the template and not to the new instance, as the
    // check of m_paidBy shows.
    const Price& price = *Instantiate(Template("market")).GetComponent<Stall>()->m_best.price;
    EXPECT_EQ(price.m_gold, 7);
    EXPECT_EQ(price.m_paidBy, &Template("market"));

    // One value with two faults: the Price has an unknown field, and a Price doesn't fit a
    // reference to a Stall. Both are reported.
    Write("market", R"({"components": [{"class": "Stall", "m_neighbour": {"asset": "Price", "m_silver": 1}}]})");
    EXPECT_THAT(Check(), ElementsAre("content/market.json: /components/0/m_neighbour: Price has no field \"m_silver\"",
                                     "content/market.json: /components/0/m_neighbour: this is no Stall"));
}

TEST_F(ContentTest, ASimulatedCurveRunsStraightBetweenItsValues) {
    Write("market", R"({"components": [{"class": "Stall", "m_demand": [0, 31, 0]}]})");
    ASSERT_THAT(Check(), ElementsAre());
    const auto& samples = Template("market").GetComponent<Stall>()->m_demand.InterpolationPointValues;
    // The three values are spread over 32 samples, so the peak of 31 lies at 15.5, between two of
    // them. Samples 15 and 16 both get 30: 2 * 15 and 2 * (31 - 16).
    for (int i = 0; i < 32; ++i) EXPECT_EQ(samples[i], Fixed(2 * std::min(i, 31 - i))) << i;

    Write("market", R"({"components": [{"class": "Stall", "m_demand": [1]}]})");
    EXPECT_THAT(Check(), ElementsAre(testing::HasSubstr("2 to 32 values")));
}

TEST_F(ContentTest, EveryFaultIsReportedWithFileAndPlace) {
    struct Fault {
        // The report is only the ending. It starts with ":" if the component itself is at fault,
        // or with "/" and the place inside it.
        std::string_view component, report;
    };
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
        // The faulty components share one file, which shows that a fault doesn't hide the ones
        // after it. A row's index is also its place in the array and so part of its report.
        components += (i ? "," : "") + std::string(faults[i].component);
        reports.push_back("content/broken.json: /components/" + std::to_string(i) + std::string(faults[i].report));
    }
    // broken and heir extend each other, so the circle is reported once for each file.
    Write("broken", "{\"components\": [" + components + "], \"colour\": 1, \"extends\": \"heir\"}");
    Write("heir", R"({"extends": "broken"})");
    // The second line has 14 characters, so the error is placed at column 15, just past the end.
    Write("scenes/cut off", "{\n  \"objects\": [");
    // The second line ends at column 12 with the closing brace; the repeated key is reported only
    // after it, at column 13.
    Write("twice", "{\"tag\": \"a\",\n \"tag\": \"b\"}");
    Write("cheap", R"({"components": [{"class": "Stall", "m_rate": -1}]})");
    reports.push_back("content/cheap.json: Stall: sells below its price");
    reports.push_back(R"(content/broken.json: SceneObject has no field "colour")");
    reports.push_back(R"(content/broken.json: /extends: "heir" extends itself)");
    reports.push_back(R"(content/heir.json: /extends: "broken" extends itself)");
    reports.push_back("content/scenes/cut off.json: line 2, column 15: Invalid value.");
    reports.push_back("content/twice.json: line 2, column 13: \"tag\" is there twice");

    // The order of the reports is left open, so files may be checked in any sequence.
    EXPECT_THAT(Check(), testing::UnorderedElementsAreArray(reports));
}

TEST_F(ContentTest, ObjectsOfASceneReferToEachOther) {
    // In a scene file there is no single root, so the first name after "./" picks one of the
    // listed objects.
    Write("scenes/fair", R"({"objects": [
        {"name": "Left", "components": [{"class": "Stall", "m_neighbour": "./Right/Stall"}]},
        {"name": "Right", "children": [{"name": "Stall", "components": [{"class": "Stall", "m_neighbour": "./Left"}]}]}
    ]})");
    ASSERT_THAT(Check(), ElementsAre());

    Scenes::Load("fair");
    Loop::RunFrame(0.1);
    const std::vector<Stall*> stalls = Scenes::FindAll<Stall>();
    ASSERT_EQ(stalls.size(), 2u);
    // Comparing in both directions works whichever stall FindAll returns first.
    EXPECT_EQ(stalls[0]->m_neighbour, stalls[1]);
    EXPECT_EQ(stalls[1]->m_neighbour, stalls[0]);
}

TEST_F(ContentTest, ResourcesAreFoundByPathAndClass) {
    Write("resources/prices/apple", R"({"asset": "Price", "m_gold": 7})");
    Write("resources/prices/exotic/fig", R"({"asset": "Price", "m_gold": 9})");
    Write("resources/prices/stall", R"({"components": [{"class": "Stall"}]})");
    // Its folder merely begins with the same letters, so LoadAll("prices") must leave it out.
    Write("resources/prices2/pear", R"({"asset": "Price"})");
    Content::Open(m_folder);

    // FindLoaded takes the bare file name and sees only what has been loaded, so the same call
    // succeeds after Load.
    EXPECT_EQ(Resources::FindLoaded<Price>("apple"), nullptr);
    // Backslashes in a path count as slashes.
    Price* const apple = Resources::Load<Price>("prices\\apple");
    ASSERT_NE(apple, nullptr);
    EXPECT_EQ(Resources::FindLoaded<Price>("apple"), apple);
    // A path that exists but holds another class gives null, just like a missing one. For an
    // object file, a component class such as Stall is looked up on the object.
    EXPECT_EQ(Resources::Load<Stall>("prices/apple"), nullptr);
    EXPECT_EQ(Resources::Load<Price>("prices/plum"), nullptr);
    EXPECT_NE(Resources::Load<Stall>("prices/stall"), nullptr);
    const auto later = Resources::LoadAsync("prices/stall");
    // Even a small file isn't done at once: the request completes when a frame runs, so callers
    // must wait for it.
    EXPECT_FALSE(later->IsDone());
    Loop::RunFrame(0.1);
    EXPECT_TRUE(later->IsDone());
    EXPECT_EQ(later->Asset(), Resources::Load<SceneObject>("prices/stall"));
    // Includes subfolders, and skips prices/stall because it holds no Price.
    EXPECT_THAT(Resources::LoadAll<Price>("prices"), ElementsAre(apple, Resources::Load<Price>("prices/exotic/fig")));
}

TEST_F(ContentTest, ParametersPassThroughTwoExtensionsAndKeepTheirOwnFilesReferences) {
    // "$rate" passes a value on with its type, "$!neighbour" is true when the parameter is null,
    // and a child whose "if" is false isn't created at all.
    Write("stall", R"({"parameters": {"text": "Closed", "neighbour": null, "rate": 1, "flag": false},
        "components": [{"class": "Stall", "m_neighbour": "$neighbour", "m_rate": "$rate"}],
        "children": [{"name": "Sign", "components": [{"class": "Sign", "m_text": "$text"}]},
                     {"name": "Flag", "if": "$flag"}, {"name": "Lonely", "active": "$!neighbour"}]})");
    // A text built from a null parameter counts as not given: without a fruit, the sign falls back
    // to "Closed" from the base instead of reading "Fresh !".
    Write("fruit",
          R"({"extends": "stall", "parameters": {"fruit": null}, "with": {"text": "Fresh ${fruit}!", "rate": 2}})");
    Write("market", R"({"children": [
        {"name": "A", "extends": "fruit", "with": {"fruit": "figs", "neighbour": "*/B", "flag": true}},
        {"name": "B", "extends": "fruit", "with": {"rate": 3}}]})");
    ASSERT_THAT(Check(), ElementsAre());

    SceneObject &a = Template("market").Child(0), &b = Template("market").Child(1);
    EXPECT_EQ(a.GetComponentBelow<Sign>()->m_text, "Fresh figs!");
    EXPECT_EQ(b.GetComponentBelow<Sign>()->m_text, "Closed");
    EXPECT_EQ(a.GetComponent<Stall>()->m_neighbour.Get(), b.GetComponent<Stall>());
    EXPECT_EQ(a.GetComponent<Stall>()->m_rate, Fixed::CreateFromDouble(2));
    // The nearest file wins: 3 from the market over 2 from fruit over 1 from stall.
    EXPECT_EQ(b.GetComponent<Stall>()->m_rate, Fixed::CreateFromDouble(3));
    EXPECT_FALSE(a.FindChild("Lonely")->IsActive());
    EXPECT_TRUE(b.FindChild("Lonely")->IsActive());
    EXPECT_TRUE(a.FindChild("Flag"));
    EXPECT_FALSE(b.FindChild("Flag"));
}

TEST_F(ContentTest, AWrongParameterIsReportedWhereItWasWritten) {
    Write("stall", R"({"parameters": {"rate": 1}, "components": [{"class": "Stall", "m_rate": "$rate"}]})");
    // The misspelt "$tga" is reported once for this file, although market uses the file too.
    Write("fruit", R"({"extends": "stall", "parameters": {"price": 1}, "with": {"rate": "$price"}, "tag": "$tga"})");
    // "high" travels through price and rate into m_rate, but the report names this file, where the
    // text has to be corrected.
    Write("market", R"({"children": [{"extends": "fruit", "with": {"price": "high", "prize": 1}}]})");
    EXPECT_THAT(Check(), UnorderedElementsAre(R"(content/fruit.json: /tag: no parameter "tga")",
                                              "content/market.json: /children/0/with/price: expected a number",
                                              R"(content/market.json: /children/0/with/prize: no parameter "prize")"));
}

TEST_F(ContentTest, ADerivedClassTakesAnOpenComponentsPlaceAndNewChildrenGoIntoTheSlot) {
    // "open" marks a component whose place a derived class takes, and "slot" names the object that
    // receives children added by extending files.
    Write("shop", R"({"components": [{"class": "Keeper", "open": true, "m_wage": 5}], "slot": "*/Shelf",
        "children": [{"name": "Room", "children": [{"name": "Shelf"}, {"name": "Window"},
            {"name": "Help", "components": [{"class": "Baker", "m_partner": "./"}]}]}]})");
    Write("bakery", R"({"extends": "shop", "components": [{"class": "Baker", "m_partner": "*/Help"}],
        "children": [{"name": "Bread"}, {"name": "Cake", "into": "*/Window"}, {"name": "Awning", "into": "./"},
                     {"name": "*/Shelf", "tag": "full"}]})");
    // Uses the shop without filling its open place, which is a fault; for the same reason, shop
    // can't be loaded by itself.
    Write("scenes/street", R"({"objects": [{"extends": "shop"}]})");
    EXPECT_THAT(Check(), testing::Contains(R"(content/scenes/street.json: "shop" needs a class in place of "Keeper")"));
    EXPECT_EQ(Content::Load("shop"), nullptr);

    SceneObject& bakery = Template("bakery");
    ASSERT_EQ(bakery.GetComponents<Keeper>().size(), 1u);
    Baker& baker = *bakery.GetComponent<Baker>();
    EXPECT_EQ(baker.m_wage, 5);
    // Help's partner was written in shop as "./", when a Keeper stood there. It must now lead to
    // the Baker that took the place.
    EXPECT_EQ(baker.m_partner->m_partner.Get(), &baker);
    for (const char* path : {"Room/Shelf/Bread", "Room/Window/Cake", "Awning"})
        EXPECT_TRUE(bakery.FindChild(path)) << path;
    EXPECT_EQ(bakery.FindChild("Room/Shelf")->Tag(), "full");
}

TEST_F(ContentTest, ANameMeansTheFilesOwnObjectBeforeThoseInsideItsPieces) {
    Write("cart", R"({"children": [{"name": "Stall", "components": [{"class": "Stall"}]}]})");
    Write("own", R"({"components": [{"class": "Stall", "m_neighbour": "*/Stall"}],
        "children": [{"extends": "cart"}, {"name": "Stall", "components": [{"class": "Stall"}]}]})");
    // Both matches lie inside extended pieces, so none has precedence and the name is ambiguous.
    Write("two", R"({"components": [{"class": "Stall", "m_neighbour": "*/Stall"}],
        "children": [{"extends": "cart"}, {"extends": "cart"}]})");
    EXPECT_THAT(Check(),
                ElementsAre(R"(content/two.json: /components/0/m_neighbour: several objects are called "Stall")"));
    EXPECT_EQ(&Template("own").GetComponent<Stall>()->m_neighbour->sceneObject(), &Template("own").Child(1));
}

TEST_F(ContentTest, PlaceFillsAnchorsOrAsksTheRowForRoom) {
    // "fill" takes distances in the order left, top, right, bottom. In a row, a child placed with
    // plain "fill" covers the whole row and takes no part in the layout, while a "fill" inside
    // "size" asks for the remaining room.
    Write("page", R"({"place": {"size": [1000, 500]}, "children": [
        {"name": "Inside", "place": {"fill": [10, 20, 30, 40]}},
        {"name": "Corner", "place": {"at": "TopRight", "size": [100, 50], "margin": 8, "offset": [0, -2]}},
        {"name": "Row", "place": {"at": "Bottom", "size": ["fill", 80], "margin": [50, 0]},
         "components": [{"class": "HorizontalLayoutGroup", "forceExpandWidth": false, "padding": 10}], "children": [
            {"name": "Ground", "place": "fill"},
            {"name": "Fixed", "place": {"size": [200, "fill"]}},
            {"name": "Rest", "place": {"size": ["fill", "fill"]}}]}]})");
    ASSERT_THAT(Check(), ElementsAre());
    SceneObject& page = Instantiate(Template("page"));
    // Rectangles are read right afterwards, so the layout has to be brought up to date first.
    CanvasUpdate::UpdateNow();
    // The page is centred, from -500 to 500 and from -250 to 250. Corner starts at 500 - 8 - 100 =
    // 392 and 250 - 8 - 50 - 2 = 190. The row is 1000 - 2 * 50 = 900 wide, which leaves Rest 900 -
    // 2 * 10 - 200 = 680.
    const std::pair<const char*, Rect> rows[] = {{"Inside", {-490, -210, 960, 440}},
                                                 {"Corner", {392, 190, 100, 50}},
                                                 {"Row/Ground", {-450, -250, 900, 80}},
                                                 {"Row/Fixed", {-440, -240, 200, 60}},
                                                 {"Row/Rest", {-240, -240, 680, 60}}};
    for (const auto& [path, rect] : rows)
        EXPECT_EQ(RectTransform::Of(*page.FindChild(path))->WorldRect(), rect) << path;
}

TEST_F(ContentTest, ADrawingIsASpriteAndATextureInThePalettesColoursWithoutADarkFringe) {
    Write("ui/palette", R"({"asset": "Palette", "colors": {"Gold": "#ffc000"}})");
    Write("icons/coin", R"(<svg viewBox="0 0 16 8" data-border="1 2 3 4" data-readable="true">
        <rect width="4" height="4" fill="Gold"/></svg>)",
          ".svg");
    Write("atlas", R"({"asset": "SpriteAtlas", "folder": "icons"})");
    Write("purse", R"({"layer": "UI", "place": "fill",
        "components": [{"class": "RawImage", "texture": "icons/coin", "color": "Gold-50/20"}]})");
    ASSERT_THAT(Check(), ElementsAre());

    const Sprite& coin = *dynamic_cast<SpriteAtlas&>(*Content::Load("atlas")).Find("coin");
    const RawImage& image = *Template("purse").GetComponent<RawImage>();
    EXPECT_EQ(coin.Rect(), (Rect{0, 0, 16, 8}));
    // The file gives the border as 1 2 3 4, while Edges holds the second and fourth in swapped
    // places.
    EXPECT_EQ(coin.Border(), (Edges{1, 4, 3, 2}));
    EXPECT_EQ(image.GetTexture(), coin.GetTexture());
    // Gold is 255, 192, 0. "-50" halves it to 128, 96, 0 and "/20" sets the alpha to 20 percent,
    // 0.2 * 255 = 51.
    EXPECT_EQ(ToColor32(image.GetColor()), (Color32{128, 96, 0, 51}));
    // Pixel rows start at the bottom, so the last of the 8 rows begins at 7 * 16.
    EXPECT_EQ(coin.GetTexture()->Pixels().at(7 * 16), (Color32{255, 192, 0, 255}));  // top left
    // Nothing is drawn here, yet the pixel holds gold with zero alpha. With black instead,
    // blending across the edge would darken it.
    EXPECT_EQ(coin.GetTexture()->Pixels().at(15), (Color32{255, 192, 0, 0}));
    EXPECT_GE(coin.GetTexture()->DrawnPixels().width, 32);
}

TEST_F(ContentTest, WhatWouldNotBeDrawnAsWrittenIsAFault) {
    const std::pair<std::string, const char*> rows[] = {
        {"<text>Hi</text>", "/svg/text: is not drawn"},
        {R"(<g><rect fill="#ff000080"/></g>)", R"(/svg/g/rect: the alpha of "#ff000080" is not drawn)"},
        {R"(<linearGradient x2="0" y2="1"/>)", R"(y2="1" is misread)"},
        {R"(<rect fill="Glod"/>)", R"(the palette has no "Glod")"},
        {"<g>", "character"}};
    for (const auto& [inside, fault] : rows) {
        // The valid rectangle keeps the picture from being empty, which would be a fault of its
        // own, so only the fault of the row is left.
        Write("a", R"(<svg width="8" height="8"><rect width="4" height="4"/>)" + inside + "</svg>", ".svg");
        EXPECT_THAT(Check(), ElementsAre(testing::HasSubstr(fault)));
    }
    Write("a", R"(<svg width="8" height="8"/>)", ".svg");
    EXPECT_THAT(Check(), ElementsAre("content/a.svg: the picture is empty"));
    // The .svg from the step before is still in the folder, so two files now claim the path "a".
    Write("a", "{}");
    EXPECT_THAT(Check(), ElementsAre("content/a.json: a .svg file has the same path"));
}

TEST_F(ContentTest, DevelopersFilesAreFoundAmongTheOthersOnlyWhenAskedFor) {
    Write("resources/sword", R"({"asset": "Price", "m_gold": 1})");
    Write("devtools/resources/sword", R"({"asset": "Price", "m_gold": 3})");
    Write("devtools/resources/wrench", R"({"asset": "Price", "m_gold": 2, "m_silver": 1})");
    // Until developer files are asked for, devtools is ignored altogether: neither the doubled
    // sword nor the unknown field in wrench is reported.
    EXPECT_THAT(Check(), ElementsAre());
    EXPECT_THAT(Content::Paths(""), ElementsAre("resources/sword"));

    DeveloperFiles::Find();
    EXPECT_THAT(Check(), UnorderedElementsAre("content/resources/sword.json: a .json file has the same path",
                                              testing::HasSubstr("content/devtools/resources/wrench.json")));
    // Found without the devtools prefix, and loaded in spite of its unknown field. For sword the
    // ordinary file wins, with 1 instead of 3.
    EXPECT_EQ(Resources::Load<Price>("wrench")->m_gold, 2);
    EXPECT_EQ(Resources::Load<Price>("sword")->m_gold, 1);
    // The inventory leaves developer files out even after Find.
    EXPECT_THAT(ContentInventory::AllPaths(), ElementsAre("resources/sword"));
}

TEST_F(ContentTest, APngComesBackAsItWasWrittenUnlessItIsDamagedOrHuge) {
    const Picture written{1, 2, {{1, 2, 3, 255}, {200, 100, 50, 128}}};
    std::filesystem::create_directories(m_folder);
    written.SavePng(m_folder / "dot.png");
    ASSERT_THAT(Check(), ElementsAre());
    EXPECT_EQ(dynamic_cast<Sprite&>(*Content::Load("dot")).GetTexture()->CopyReadable().Pixels(), written.pixels);

    std::ifstream file(m_folder / "dot.png", std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    EXPECT_EQ(Texture::FromBytes(bytes)->Pixels(), written.pixels);
    EXPECT_EQ(Texture::FromBytes(bytes.substr(0, 45)), nullptr);
    EXPECT_EQ(Texture::FromBytes(""), nullptr);
    // A PNG stores its width in bytes 16 to 19, highest first. With 0x20 in byte 18 the width of 1
    // becomes 0x2001 = 8193.
    bytes[18] = 0x20;  // 8193 wide
    EXPECT_FALSE(Picture::SizeOf(bytes));

    using namespace std::string_literals;
    // The two bytes of the width go in highest first: "\0\5" is 5 and "\x20\1" is 8193. The s
    // suffix is needed because the text contains zero bytes, at which a plain literal would end.
    const auto jpeg = [](const std::string& width) {
        return "\xff\xd8\xff\xe0\0\4..\xff\xc0\0\x11\x08\0\2"s + width + "\3\xff\xd9";
    };
    const std::string grey =
        "\xff\xd8\xff\xdb\0\x43\0"s + std::string(64, '\1') +
        "\xff\xc0\x00\x0b\x08\x00\x01\x00\x02\x01\x01\x11\x00\xff\xc4\x00\x14\x00\x01\x00\x00\x00\x00\x00\x00\x00"
        "\x00\x00\x00\x00\x00\x00\x00\x00\x00\xff\xc4\x00\x14\x10\x01\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00"
        "\x00\x00\x00\x00\x00\xff\xda\x00\x08\x01\x01\x00\x00\x3f\x00\x3f\xff\xd9"s;
    EXPECT_THAT(Picture::Decode(grey).value().pixels, testing::Each(Color32{128, 128, 128, 255}));
    // Without its last three bytes the picture is incomplete, and Decode returns nothing rather
    // than a partial result.
    EXPECT_FALSE(Picture::Decode(grey.substr(0, grey.size() - 3)));
    // SizeOf needs only the header, so it gives a width even for a file that Decode refuses.
    EXPECT_EQ(Picture::SizeOf(jpeg("\0\5"s))->width, 5);
    EXPECT_FALSE(Picture::Decode(jpeg("\0\5"s)));
    EXPECT_FALSE(Picture::SizeOf(jpeg("\x20\1")));
}
}  // namespace
