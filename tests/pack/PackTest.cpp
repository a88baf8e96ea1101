#include "engine/frame/MainLoop.h"
#include "engine/math/Curve.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/pack/TextAsset.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

namespace {

enum class Wood : int { Oak, Pine = 4 };

struct Plank {
    float Length = 1;
    std::vector<std::string> Marks;
};
const Class<Wood> s_Wood("Wood", [](Builder<Wood>& c) {
    c.Value("Oak", Wood::Oak);
    c.Value("Pine", Wood::Pine);
});
const Class<Plank> s_Plank("Plank", [](Builder<Plank>& c) {
    c.Saved("Length", &Plank::Length);
    c.Saved("Marks", &Plank::Marks);
});

class Door : public Behaviour {
public:
    bool m_Open = false;
    int m_Keys = 1;
    std::int64_t m_Number = 0;
    float m_Width = 2;
    double m_Weight = 0;
    std::string m_Sign = "none";
    Wood m_Wood = Wood::Oak;
    Vector2 m_Window;
    Vector3 m_Handle;
    Quaternion m_Hinge;
    Color m_Paint;
    Rect m_Frame;
    Curve m_Creak;
    Plank m_Threshold;
    std::vector<Plank> m_Planks;
    std::vector<int> m_Nails;
    Ref<SceneObject> m_House;
    Ref<Door> m_Next;
    Ref<Transform> m_Way;
    Ref<SceneObject> m_Guest;
    Use<TextAsset> m_Poem;

    std::string WhenCreated;
    void OnCreated() override { WhenCreated = m_Sign; }

private:
    static const Class<Door> s_Class;
};

const Class<Door> Door::s_Class("Test.Door", [](Builder<Door>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Open", &Door::m_Open);
    c.Saved("m_Keys", &Door::m_Keys);
    c.Saved("m_Number", &Door::m_Number);
    c.Saved("m_Width", &Door::m_Width);
    c.Saved("m_Weight", &Door::m_Weight);
    c.Saved("m_Sign", &Door::m_Sign);
    c.Saved("m_Wood", &Door::m_Wood);
    c.Saved("m_Window", &Door::m_Window);
    c.Saved("m_Handle", &Door::m_Handle);
    c.Saved("m_Hinge", &Door::m_Hinge);
    c.Saved("m_Paint", &Door::m_Paint);
    c.Saved("m_Frame", &Door::m_Frame);
    c.Saved("m_Creak", &Door::m_Creak);
    c.Saved("m_Threshold", &Door::m_Threshold);
    c.Saved("m_Planks", &Door::m_Planks);
    c.Saved("m_Nails", &Door::m_Nails);
    c.Saved("m_House", &Door::m_House);
    c.Saved("m_Next", &Door::m_Next);
    c.Saved("m_Way", &Door::m_Way);
    c.Saved("m_Guest", &Door::m_Guest);
    c.Saved("m_Poem", &Door::m_Poem);
});

}  // namespace

TEST(Pack, AllKindsOfFieldsComeFromATemplate) {
    PackedContent content({{"lua/Poem.txt", "Roses"},
                           {"people/Guest.lua", "return Object 'Guest' {}"},
                           {"houses/House.lua", R"(
local Door = Test.Door
return Object "House" {
    Position = {1, 2, 3}, Rotation = {0, 90, 0}, Scale = 2, Tag = "Home", Layer = "Water",
    Door {
        m_Open = true, m_Keys = -3, m_Number = 2^40, m_Width = 0.5, m_Weight = 0.1, m_Sign = "grün\0!",
        m_Wood = "Pine", m_Window = {1, 2}, m_Handle = {z = 3}, m_Hinge = {0, 180, 0}, m_Paint = "#ff000080",
        m_Frame = {1, 2, 3, 4}, m_Creak = {{0, 1}, {2, 5}, After = "Loop"}, m_Threshold = {Marks = {"x"}},
        m_Planks = {{Length = 2}, {}, {Marks = {"a", "b"}}}, m_Nails = {5, 6, 7},
        m_House = "House", m_Next = "Back", m_Way = "Back", m_Guest = "people/Guest", m_Poem = "lua/Poem",
    },
    Object "Back" { Active = false, Door },
})"}});
    ASSERT_EQ(content.Messages, "4 of 4 packs written\n");
    Pack::Open(content.PackFile("lua_64.vantor3d"));
    Pack::Open(content.PackFile("people.vantor3d"));
    Pack* pack = Pack::Open(content.PackFile("houses.vantor3d"));
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->Name(), "houses.vantor3d");
    SceneObject* house = pack->Load<SceneObject>("HOUSE");
    ASSERT_TRUE(house);
    EXPECT_EQ(pack->Load("houses/house.lua"), house);

    const SceneObject* copy = SceneObject::Copy(house);
    EXPECT_EQ(copy->Tag(), "Home");
    EXPECT_EQ(copy->Layer(), 4);
    EXPECT_EQ(copy->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(copy->GetTransform().LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(copy->GetTransform().Forward(), Vector3(1, 0, 0));

    const Door& door = *copy->GetComponent<Door>();
    SceneObject* back = copy->Child(0);
    EXPECT_FALSE(back->IsActive());
    EXPECT_EQ(door.WhenCreated, std::string("grün\0!", 7));
    EXPECT_TRUE(door.m_Open);
    EXPECT_EQ(door.m_Keys, -3);
    EXPECT_EQ(door.m_Number, 1ll << 40);
    EXPECT_EQ(door.m_Width, 0.5f);
    EXPECT_EQ(door.m_Weight, 0.1);
    EXPECT_EQ(door.m_Wood, Wood::Pine);
    EXPECT_EQ(door.m_Window.y, 2);
    EXPECT_EQ(door.m_Handle, Vector3(0, 0, 3));
    EXPECT_EQ(door.m_Hinge, Quaternion::Euler(0, 180, 0));
    EXPECT_EQ(door.m_Paint.r, 1);
    EXPECT_EQ(door.m_Paint.a, 128 / 255.0f);
    EXPECT_EQ(door.m_Frame.height, 4);
    EXPECT_EQ(door.m_Creak.Evaluate(1), 3);
    EXPECT_EQ(door.m_Creak.After, WrapMode::Loop);
    EXPECT_EQ(door.m_Threshold.Length, 1);
    EXPECT_THAT(door.m_Threshold.Marks, testing::ElementsAre("x"));
    ASSERT_EQ(door.m_Planks.size(), 3u);
    EXPECT_EQ(door.m_Planks[0].Length, 2);
    EXPECT_THAT(door.m_Planks[2].Marks, testing::ElementsAre("a", "b"));
    EXPECT_THAT(door.m_Nails, testing::ElementsAre(5, 6, 7));
    EXPECT_EQ(door.m_House.Get(), copy);
    EXPECT_EQ(door.m_Next.Get(), back->GetComponent<Door>());
    EXPECT_EQ(door.m_Way.Get(), &back->GetTransform());
    EXPECT_EQ(door.m_Guest->Name(), "Guest");
    EXPECT_EQ(door.m_Poem->Text(), "Roses");
    EXPECT_EQ(back->GetComponent<Door>()->m_Sign, "none");
}
