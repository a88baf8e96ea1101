#include "client/framework/MyComponentCtrl.h"

#include "client/framework/messages/Manager.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gtest/gtest.h>

namespace {

class Keeper final : public Manager {
    static const Class<Keeper> s_Class;
};
const Class<Keeper> Keeper::s_Class("Keeper", [](Builder<Keeper>& c) { c.Base<Manager>(); });

SceneObject* ObjectOf(const Component* component) { return &component->GetSceneObject(); }

}  // namespace

TEST(MyComponentCtrl, FindsOrMakesTheObjectThatASingletonLivesOn) {
    FrameLoop loop;
    SceneObject* const home = SceneObject::Create("Home");
    // The singleton lives on the given parent, on a new object, or on an object that already has the given name. Such an object keeps its
    // parent.
    EXPECT_EQ(ObjectOf(MyComponentCtrl::Attach<Keeper>("_A", false, home)), home);
    const Keeper* const alone = MyComponentCtrl::Attach<Keeper>("_B", false);
    EXPECT_EQ(ObjectOf(alone)->Name(), "_B");
    EXPECT_EQ(MyComponentCtrl::Attach<Keeper>("_B", true, home), alone);
    EXPECT_EQ(ObjectOf(alone)->Parent(), nullptr);
    EXPECT_EQ(ObjectOf(MyComponentCtrl::Attach<Keeper>("_C", true, home))->Parent(), home);
    EXPECT_EQ(ObjectOf(MyComponentCtrl::Attach<Keeper>("_D", true, home, false))->Parent(), nullptr);

    // After a name was used for a second object, DestoryObj still destroys the first one.
    SceneObject* const other = SceneObject::Create("Other");
    MyComponentCtrl::Attach<Keeper>("_B", false, other);
    MyComponentCtrl::DestoryObj("_B");
    MyComponentCtrl::DestoryObj("_B");
    loop.Run();
    EXPECT_EQ(SceneObject::Find("_B"), nullptr);
    EXPECT_EQ(SceneObject::Find("Other"), other);
    MyComponentCtrl::DestoryAllObj();
    MyComponentCtrl::DestoryAllObj();
    loop.Run();
    EXPECT_EQ(SceneObject::Find("Home"), nullptr);
    EXPECT_EQ(SceneObject::Find("_D"), nullptr);
}
