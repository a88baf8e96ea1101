#include "tests/object/HookRecorder.h"
#include "tests/script/ScriptFixture.h"

#include <stdexcept>

namespace {

class Receiver : public Behaviour {
public:
    std::string Got;
    void TakeText(const std::string& text) { Got += text; }
    void TakeNothing() { Got += "!"; }
    void Fail() { throw std::runtime_error("no"); }

private:
    static const Class<Receiver> s_Class;
};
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
    EXPECT_EQ(Run(R"(
        local hall = SceneObject.New('hall')
        local door = SceneObject.New('door')
        door.transform:SetParent(hall.transform)
        hall.transform.position = Vector3(1, 2, 3)
        door.transform.localPosition = Vector3(0, 0, 1)
        door.tag = 'Door'
        local receiver = door:AddComponent(Receiver)
        local p = door.transform.position
        return table.concat({
            tostring(SceneObject.Find('hall/door') == door),
            tostring(SceneObject.FindWithTag('Door') == door),
            tostring(receiver.sceneObject == door and receiver.transform == door.transform),
            tostring(hall:GetComponentInChildren(Behaviour) == receiver),
            tostring(door:GetOrAddComponent(Receiver) == receiver and hall:GetOrAddComponent(Receiver) ~= receiver),
            tostring(door.transform:GetComponentInParent(Receiver) == receiver),
            tostring(hall.transform:Find('door') == door.transform),
            hall.transform:GetChild(0).name, hall.transform.childCount, p.x, p.y, p.z,
            #SceneObject.FindComponents(Receiver)}, ' ')
    )"), "true true true true true true true door 1 1 2 4 2");
}

TEST_F(ScriptViewTest, ScriptsSwitchCopyAndDestroy) {
    EXPECT_EQ(Run(R"(
        local lamp = SceneObject.New('lamp')
        local receiver = lamp:AddComponent('Receiver')
        receiver.enabled = false
        lamp:SetActive(false)
        local copy = SceneObject.Copy(lamp)
        local result = copy.name .. tostring(copy.activeSelf) .. tostring(copy:GetComponent(Receiver).enabled)
        Object.DestroyNow(lamp)
        return result .. tostring(SceneObject.Find('lamp')) .. tostring(pcall(function() return lamp.name end))
    )"), "lamp(Clone)falsefalsenilfalse");
}

TEST_F(ScriptViewTest, AListThatIsKeptNoticesWhatIsGone) {
    Run("SceneObject.New('gone'):AddComponent(Receiver) list = SceneObject.Find('gone'):GetComponents(Receiver)");
    EXPECT_EQ(Run("return list[0].sceneObject.name"), "gone");
    DestroyNow(SceneObject::Find("gone"));
    Passes::RemoveDestroyed();
    EXPECT_EQ(Run("return tostring(list[0])"), "nil");
}

TEST_F(ScriptViewTest, MessagesReachEveryComponentThatKnowsThem) {
    SceneObject* object = SceneObject::Create("a");
    Receiver* first = object->AddComponent<Receiver>();
    object->AddComponent<HookRecorder>();
    Receiver* second = object->AddComponent<Receiver>();
    object->SendMessage("TakeText", "hello");
    object->SendMessage("TakeNothing");
    object->SendMessage("Unknown", 5);
    EXPECT_EQ(first->Got, "hello!");
    EXPECT_EQ(second->Got, "hello!");
    EXPECT_THROW(object->SendMessage("Fail"), std::runtime_error);
    EXPECT_EQ(Run("SceneObject.Find('a'):SendMessage('TakeText', '?') return SceneObject.Find('a'):GetComponent(Receiver).Got"),
              "hello!?");
}
