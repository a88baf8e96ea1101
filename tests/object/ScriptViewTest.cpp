/*
 * Checks what Lua scripts can do with engine objects: build trees, switch, copy and destroy, keep
 * lists and send messages. Run executes a script and gives its result as text, so most checks
 * compare a single string. Receiver is the component the scripts work with, and its Got gathers
 * what messages have brought.
 */
#include "engine/object/Class.h"
#include "tests/object/HookRecorder.h"
#include "tests/script/ScriptFixture.h"

#include <stdexcept>

namespace {

class Receiver : public Behaviour {
public:
    std::string Got;
    // Appends instead of assigning, so that the order and number of messages can be read from Got.
    void TakeText(const std::string& text) { Got += text; }
    void TakeNothing() { Got += "!"; }
    void Fail() { throw std::runtime_error("no"); }

private:
    static const Class<Receiver> s_Class;
};
// Scripts and SendMessage find members by the names given here.
const Class<Receiver> Receiver::s_Class("Receiver", [](Builder<Receiver>& c) {
    c.Base<Behaviour>();
    c.Variable("Got", &Receiver::Got);
    c.Function("TakeText", &Receiver::TakeText);
    c.Function("TakeNothing", &Receiver::TakeNothing);
    c.Function("Fail", &Receiver::Fail);
});

using ScriptViewTest = ScriptFixture;

}  // namespace

TEST_F(ScriptViewTest, ScriptsBuildAndChangeTrees) {
    // The final numbers are one child, the door's position (1, 2, 3) + (0, 0, 1) = (1, 2, 4), and
    // two Receivers. The second comes from GetOrAddComponent on hall, which had none. Table
    // entries are evaluated in order, so the list counts it, while GetComponentInChildren ran
    // before it existed.
    EXPECT_EQ(Run(R"(
        local hall = SceneObject.New('hall')
        local door = SceneObject.New('door')
        door.Transform:SetParent(hall.Transform)
        hall.Transform.Position = Vector3(1, 2, 3)
        door.Transform.LocalPosition = Vector3(0, 0, 1)
        door.Tag = 'Door'
        local receiver = door:AddComponent(Receiver)
        local p = door.Transform.Position
        return table.concat({
            tostring(SceneObject.Find('hall/door') == door),
            tostring(SceneObject.FindWithTag('Door') == door),
            tostring(receiver.SceneObject == door and receiver.Transform == door.Transform),
            tostring(hall:GetComponentInChildren(Behaviour) == receiver),
            tostring(door:GetOrAddComponent(Receiver) == receiver and hall:GetOrAddComponent(Receiver) ~= receiver),
            tostring(door.Transform:GetComponentInParent(Receiver) == receiver),
            tostring(hall.Transform:Find('door') == door.Transform),
            hall.Transform:Child(0).Name, hall.Transform.ChildCount, p.x, p.y, p.z,
            #SceneObject.FindComponents(Receiver)}, ' ')
    )"),
              "true true true true true true true door 1 1 2 4 2");
}

TEST_F(ScriptViewTest, ScriptsSwitchCopyAndDestroy) {
    // The copy takes over both switches: inactive object, disabled component. Reading the name of
    // the destroyed lamp raises an error, so pcall returns false and a message, of which tostring
    // uses just the first.
    EXPECT_EQ(Run(R"(
        local lamp = SceneObject.New('lamp')
        local receiver = lamp:AddComponent('Receiver')
        receiver.Enabled = false
        lamp:SetActive(false)
        local copy = SceneObject.Copy(lamp)
        local result = copy.Name .. tostring(copy.IsActive) .. tostring(copy:GetComponent(Receiver).Enabled)
        Object.DestroyNow(lamp)
        return result .. tostring(SceneObject.Find('lamp')) .. tostring(pcall(function() return lamp.Name end))
    )"),
              "lamp(Clone)falsefalsenilfalse");
}

TEST_F(ScriptViewTest, AListThatIsKeptNoticesWhatIsGone) {
    // The variable list is global on purpose: a local one would not outlast this Run, and the
    // later ones read it. Its elements count from 0.
    Run("SceneObject.New('gone'):AddComponent(Receiver) list = SceneObject.Find('gone'):GetComponents(Receiver)");
    EXPECT_EQ(Run("return list[0].SceneObject.Name"), "gone");
    DestroyNow(SceneObject::Find("gone"));
    // The entry has to read as nil even after the pass that removes destroyed objects.
    Passes::RemoveDestroyed();
    EXPECT_EQ(Run("return tostring(list[0])"), "nil");
}

TEST_F(ScriptViewTest, MessagesReachEveryComponentThatKnowsThem) {
    SceneObject* object = SceneObject::Create("a");
    Receiver* first = object->AddComponent<Receiver>();
    // Stands between the two Receivers and knows none of the messages, so it must be passed over
    // without ending the search.
    object->AddComponent<HookRecorder>();
    Receiver* second = object->AddComponent<Receiver>();
    object->SendMessage("TakeText", "hello");
    object->SendMessage("TakeNothing");
    // A message that no component knows is no error, but an exception from a method that was found
    // reaches the sender.
    object->SendMessage("Unknown", 5);
    EXPECT_EQ(first->Got, "hello!");
    EXPECT_EQ(second->Got, "hello!");
    EXPECT_THROW(object->SendMessage("Fail"), std::runtime_error);
    EXPECT_EQ(Run("SceneObject.Find('a'):SendMessage('TakeText', '?') return SceneObject.Find('a'):GetComponent(Receiver).Got"), "hello!?");
}
