/*
 * Checks what class descriptions are used for: FieldJson writes a component as JSON and reads it
 * back, and ClassList lists the classes with their field types. Shop has a field of many kinds,
 * and its description sets the order in which they appear, so the expected texts and the field
 * indices depend on that order. Size, Prices and Coin add an enum, a record with hooks and an
 * asset made from files. The fixture has all classes described before a test makes its first
 * component.
 */
#include "engine/math/Curve.h"
#include "engine/object/Asset.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/ClassList.h"
#include "engine/object/FieldJson.h"
#include "engine/object/SceneObject.h"

#include <gmock/gmock.h>

namespace {

// Large is 5 although it is the second value, so a mix-up of number and position would show in the
// JSON.
enum class Size : int { Small, Large = 5 };

// Saves a map as two lists, which are filled from it before writing. After reading, the map is filled from them.
struct Prices {
    std::vector<std::pair<std::string, int>> Map;

    // The lists are emptied first, since the same record can be written several times and its
    // entries would otherwise pile up.
    void Split() {
        m_Names.clear();
        m_Prices.clear();
        for (const auto& [name, price] : Map) {
            m_Names.push_back(name);
            m_Prices.push_back(price);
        }
    }
    void Join() {
        Map.clear();
        // Stops at the end of the shorter list, so three names with two prices give two entries
        // and nothing is read past an end.
        for (std::size_t i = 0; i < std::min(m_Names.size(), m_Prices.size()); ++i)
            Map.emplace_back(m_Names[i], m_Prices[i]);
    }

private:
    static const Class<Prices> s_Class;
    // These two lists only carry the map to and from the JSON. The price at an index belongs to
    // the name at the same index.
    std::vector<std::string> m_Names;
    std::vector<int> m_Prices;
};

// An asset with file endings of its own. It serves the class list and gives Shop a class for its
// Currency.
class Coin : public Asset {
    static const Class<Coin> s_Class;
    std::string m_Picture;
};

// New fields must also be added to the description below, and then to the expected JSON. One put
// in the middle shifts the indices used in the class list test.
class Shop : public Behaviour {
public:
    bool IsOpen = false;
    int Customers = 0;
    std::int64_t Turnover = 0;
    float Discount = 0;
    std::string Title;
    Size Building = Size::Small;
    Vector3 Door;
    Color Sign;
    Curve Demand;
    Prices Menu;
    std::vector<Prices> Seasons;
    std::vector<std::vector<int>> Shelves;
    Ref<SceneObject> Keeper;
    std::vector<Ref<Component>> Parts;
    Use<Coin> Currency;

private:
    static const Class<Shop> s_Class;
};

const Class<Size> s_Size("Size", [](Builder<Size>& c) {
    c.Value("Small", Size::Small);
    c.Value("Large", Size::Large);
});
const Class<Prices> Prices::s_Class("Prices", [](Builder<Prices>& c) {
    c.Saved("names", &Prices::m_Names);
    c.Saved("prices", &Prices::m_Prices);
    c.BeforeWrite<&Prices::Split>();
    c.AfterRead<&Prices::Join>();
});
const Class<Coin> Coin::s_Class("Coin", [](Builder<Coin>& c) {
    c.Base<Asset>();
    c.Saved("Picture", &Coin::m_Picture);
    // The endings appear as "files" in the class list, and the name of the field as "fileField".
    c.MadeFrom(".coin .token", "Picture");
});
const Class<Shop> Shop::s_Class("Shop", [](Builder<Shop>& c) {
    // The base adds "Enabled", which comes before the fields of Shop itself in the JSON and in the
    // class list.
    c.Base<Behaviour>();
    c.Saved("IsOpen", &Shop::IsOpen);
    c.Saved("Customers", &Shop::Customers);
    c.Saved("Turnover", &Shop::Turnover);
    c.Saved("Discount", &Shop::Discount);
    c.Saved("Title", &Shop::Title);
    c.Saved("Building", &Shop::Building);
    c.Saved("Door", &Shop::Door);
    c.Saved("Sign", &Shop::Sign);
    c.Saved("Demand", &Shop::Demand);
    c.Saved("Menu", &Shop::Menu);
    c.Saved("Seasons", &Shop::Seasons);
    c.Saved("Shelves", &Shop::Shelves);
    c.Saved("Keeper", &Shop::Keeper);
    c.Saved("Parts", &Shop::Parts);
    c.Saved("Currency", &Shop::Currency);
});

class FieldTest : public testing::Test {
protected:
    FieldTest() { ClassInfo::DescribeAll(); }
};

}  // namespace

TEST_F(FieldTest, JsonHoldsEveryKindOfFieldAndGivesItBack) {
    Shop& shop = *SceneObject::Create("shop")->AddComponent<Shop>();
    shop.IsOpen = true;
    shop.Customers = -3;
    // Too large for 32 bits, so a step through int on the way would lose part of it.
    shop.Turnover = 1'234'567'890'123;
    // A float holds only a value near 0.1. The text must still say 0.1, without the further digits
    // that a conversion to double would bring.
    shop.Discount = 0.1f;
    shop.Title = "Säge \"&\" Beil\n";
    shop.Building = Size::Large;
    shop.Door = {1, 2.5f, -3};
    shop.Sign = {0.5f, 0, 0, 1};
    shop.Demand = Curve({{0, 1, 0, 2}, {1, 3, 2, 0}});
    shop.Menu.Map = {{"bread", 2}, {"ale", 3}};
    shop.Seasons.resize(1);
    shop.Seasons[0].Map = {{"plum", 1}};
    shop.Shelves = {{1, 2}, {}, {3}};
    shop.Keeper = &shop.GetSceneObject();

    const Json json = FieldJson::Write(shop);
    // The enum is written as its number, the reference in Keeper as the id of the object, and the
    // unset Currency as 0. The map itself doesn't appear, only the two lists that Split fills from
    // it.
    EXPECT_EQ(json.Write(),
              R"({"Enabled":true,"IsOpen":true,"Customers":-3,"Turnover":1234567890123,"Discount":0.1,)"
              R"("Title":"Säge \"&\" Beil\n","Building":5,"Door":{"x":1.0,"y":2.5,"z":-3.0},)"
              R"("Sign":{"r":0.5,"g":0.0,"b":0.0,"a":1.0},"Demand":{"keys":[)"
              R"({"time":0.0,"value":1.0,"inTangent":0.0,"outTangent":2.0},)"
              R"({"time":1.0,"value":3.0,"inTangent":2.0,"outTangent":0.0}],"before":0,"after":0},)"
              R"("Menu":{"names":["bread","ale"],"prices":[2,3]},"Seasons":[{"names":["plum"],"prices":[1]}],)"
              R"("Shelves":[[1,2],[],[3]],"Keeper":)" +
                  std::to_string(shop.GetSceneObject().Id()) + R"(,"Parts":[],"Currency":0})");

    Shop& twin = *SceneObject::Create("twin")->AddComponent<Shop>();
    // The twin gets the same id for Keeper and so refers to the first shop's object, which lets
    // the two texts be equal.
    FieldJson::Read(json, twin);
    EXPECT_EQ(FieldJson::Write(twin), FieldJson::Write(shop));
    EXPECT_THAT(twin.Menu.Map, testing::ElementsAre(testing::Pair("bread", 2), testing::Pair("ale", 3)));

    // A step has an infinite tangent. JSON has no number for infinity, so the tangent is written as a text.
    shop.Demand = Curve({{0, 1, 0, std::numeric_limits<float>::infinity()}, {1, 3, 0, 0}});
    // Goes through text and Parse, unlike the read above, because infinity is a matter of how
    // numbers are written.
    FieldJson::Read(Json::Parse(FieldJson::Write(shop).Write()), twin);
    // A step keeps the value 1 until the next key at time 1. Had the tangent come back as 0, a
    // cubic between the keys would give about 2.94 here.
    EXPECT_EQ(twin.Demand.Evaluate(0.9f), 1);
}

TEST_F(FieldTest, JsonLeavesOutWhatItDoesNotNameAndSaysWhatDoesNotFit) {
    Shop& shop = *SceneObject::Create("shop")->AddComponent<Shop>();
    shop.Title = "old";
    // Shop has no field "Owner". The name is passed over without an error, and fields that the
    // JSON doesn't name keep their values.
    FieldJson::Read(Json::Parse(R"({"Customers": 4, "Owner": "nobody"})"), shop);
    EXPECT_EQ(shop.Customers, 4);
    EXPECT_EQ(shop.Title, "old");

    shop.Shelves = {{1}};
    // A message begins with the path of names to the field, as in "Menu: prices: " for a bad
    // element there. 4000000000 is refused because an int ends at 2147483647.
    const struct {
        const char *Json, *Fault;
    } cases[] = {
        {R"({"Menu": {"prices": ["dear"]}})", "Menu: prices: "},
        {R"({"Customers": 4000000000})", "Customers: "},
        {R"({"Shelves": 5})", "Shelves: it is no list"},
        {R"({"Menu": []})", "Menu: it is no object"},
        {R"({"Door": 3})", "Door: it is no object"},
        {R"({"Demand": {"keys": {}}})", "Demand: it is no list"},
        {"[]", "it is no object"},
    };
    for (const auto& one : cases) {
        try {
            FieldJson::Read(Json::Parse(one.Json), shop);
            // Reached only if Read accepts the value. It notes the failure and lets the remaining
            // cases run.
            ADD_FAILURE() << one.Json;
        } catch (const std::exception& error) {
            EXPECT_THAT(error.what(), testing::StartsWith(one.Fault));
        }
    }
    // Refused values leave the old ones in place: Shelves still has its one list after the 5, and
    // Demand still has two keys although its value was refused.
    EXPECT_EQ(shop.Shelves.size(), 1u);
    EXPECT_EQ(shop.Demand.Keys().size(), 2u);
    // Null is accepted where a wrong kind of value is refused, and it empties the list.
    FieldJson::Read(Json::Parse(R"({"Shelves": null, "Menu": null, "Door": null})"), shop);
    EXPECT_TRUE(shop.Shelves.empty());
    // A reference to an object of a wrong class is refused: code would use the object as one of the field's class.
    Json wrong = Json::Object();
    // The id is that of the component, while Keeper refers to a SceneObject.
    wrong.Set("Keeper", shop.Id());
    EXPECT_ANY_THROW(FieldJson::Read(wrong, shop));
}

TEST_F(FieldTest, ClassListNamesFieldsWithTheirTypes) {
    const Json list = Json::Parse(ClassList::Write());
    // The return type is written out because the lambda would otherwise return a copy and not the
    // element in the list. A name that isn't found leads to an entry that doesn't exist, so the
    // comparison fails there.
    const auto find = [&](std::string_view name) -> const Json& {
        for (const Json& one : list["classes"].Elements())
            if (one["name"].Text() == name)
                return one;
        return list["none"];
    };
    EXPECT_EQ(find("Size").Write(), R"({"name":"Size","values":[["Small",0],["Large",5]]})");
    EXPECT_EQ(find("Coin").Write(), R"({"name":"Coin","base":"Asset","isMade":true,"files":".coin .token","fileField":"Picture",)"
                                    R"("fields":[{"name":"Picture","type":"text"}]})");
    // Index 0 is the inherited "Enabled", so the fields of Shop start at 1: Building is its sixth
    // and has index 6.
    const Json& fields = find("Shop")["fields"];
    EXPECT_EQ(fields[0].Write(), R"({"name":"Enabled","type":"bool"})");
    EXPECT_EQ(fields[6].Write(), R"({"name":"Building","type":"enum","class":"Size"})");
    // Each level of nesting adds one "list" before the type of the innermost element.
    EXPECT_EQ(fields[12].Write(), R"({"name":"Shelves","type":"list list int"})");
    // The class belongs to the elements, since the list itself has none.
    EXPECT_EQ(fields[14].Write(), R"({"name":"Parts","type":"list reference","class":"Component"})");
}
