/*
 * Packs a layout whose Bell has three stored listeners, loads it, makes two copies and rings the
 * bell of the first. The listeners must act on the "Small" inside the same copy and leave the
 * other copy alone.
 */
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/script/Event.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

namespace {

class Bell : public Behaviour {
public:
    Event<int> OnRung;
    int Sum = 0;
    void Add(int number) { Sum += number; }
    void Remove() { DestroyNow(&GetSceneObject()); }

private:
    static const Class<Bell> s_Class;
};

// The layout in the test finds the class, its event and its methods by these strings, so both
// places must change together.
const Class<Bell> Bell::s_Class("Test.Bell", [](Builder<Bell>& c) {
    c.Base<Behaviour>();
    c.Saved("OnRung", &Bell::OnRung);
    c.Function("Add", &Bell::Add);
    c.Function("Remove", &Bell::Remove);
});

}  // namespace

TEST(StoredListeners, ComeFromLayoutsAndBelongToEachCopy) {
    // The first listener names no argument and gets the number of the event, the second calls its
    // method without one, and the third passes its own 10.
    const PackedContent content({{"houses/Tower.lua", R"(
return Object "Tower" {
    Test.Bell {OnRung = {{Target = "Small", Method = "Add"},
                         {Target = "Small", Method = "Remove", What = "Nothing"},
                         {Target = "Small", Method = "Add", What = "Int", Number = 10}}},
    Object "Small" {Test.Bell},
})"}});
    ASSERT_EQ(content.Messages, "2 of 2 packs written\n");
    const auto* const tower = Pack::Open(content.PackFile("houses.vantor3d"))->Load<SceneObject>("Tower");
    const SceneObject* const first = SceneObject::Copy(tower);
    const SceneObject* const second = SceneObject::Copy(tower);
    // Taken before ringing, because the first "Small" is destroyed by then. Keep still lets the
    // test read the destroyed component.
    const Keep<Bell> ofFirst = first->Child(0)->GetComponent<Bell>(), ofSecond = second->Child(0)->GetComponent<Bell>();
    first->GetComponent<Bell>()->OnRung(5);
    EXPECT_TRUE(ofFirst->IsDestroyed());
    // 5 from the event plus the stored 10: the third listener is called although the second has
    // already destroyed its target.
    EXPECT_EQ(ofFirst->Sum, 15);
    EXPECT_FALSE(ofSecond->IsDestroyed());
}
