/*
 * Tests how messages find their receivers and how managers are made, found by name and removed.
 * Messages go through the facade to a registered command or else to views, which record them with
 * See. Managers come from AddManager or from StartUp, and those that already exist are adopted
 * instead of made twice. The facade and the Controller are single instances shared by the tests.
 */
#include "client/framework/AppFacade.h"
#include "client/framework/messages/AppView.h"
#include "client/framework/messages/Manager.h"
#include "client/framework/MyComponentCtrl.h"
#include "client/boot/Main.h"
#include "client/scripting/LuaManager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Listener final : public View {
public:
    void OnMessage(const IMessage& message) override { See(message.ToString()); }
    static const Class<Listener> s_Class;
};
const Class<Listener> Listener::s_Class("Listener", [](Builder<Listener>& c) { c.Base<View>(); });

// Removes itself when it runs, so that a second message of the same name finds no command and goes
// to the views.
struct Command final : ControllerCommand {
    void Execute(const IMessage& message) override {
        See("command " + message.Name());
        AppFacade::Instance().RemoveCommand(message.Name());  // would never return if the Controller still held its lock
    }
};

class PanelKeeper final : public Manager {
    static const Class<PanelKeeper> s_Class;
};
const Class<PanelKeeper> PanelKeeper::s_Class("PanelKeeper", [](Builder<PanelKeeper>& c) { c.Base<Manager>(); });

TEST(AppFacade, ACommandTakesTheMessagesOfItsNameFromTheViews) {
    const FrameLoop loop;
    AppFacade& facade = AppFacade::Instance();
    auto* const view = SceneObject::Create("View")->AddComponent<Listener>();
    auto* const other = SceneObject::Create("Other")->AddComponent<Listener>();
    Controller::Instance().RegisterViewCommand(*view, {"A", "A"});
    Controller::Instance().RegisterViewCommand(*view, {"A", "B"});
    Controller::Instance().RegisterViewCommand(*other, {"B"});

    facade.RegisterCommand("A", CommandOf<Command>);
    // The view is registered for "A", too, but gets nothing as long as a command has that name.
    facade.SendMessageCommand("A");
    EXPECT_THAT(Seen(), ElementsAre(testing::EndsWith("command A")));
    facade.SendMessageCommand("A", ScriptValue(7));  // the command removed itself
    // One entry only, although the view named "A" more than once: a message reaches a view a
    // single time.
    EXPECT_THAT(Seen(), ElementsAre(testing::EndsWith("Notification Name: A\nBody:7\nType:null")));

    Controller::Instance().RemoveViewCommand(*view, {"A"});  // removes one of its two "A"
    DestroyNow(other);
    facade.SendMessageCommand("A");
    facade.SendMessageCommand("B");
    facade.SendMessageCommand("C");
    // "A" still reaches the view through its remaining entry. "B" reaches it alone, as the other
    // view is destroyed, and "C" has no receiver.
    EXPECT_EQ(Seen().size(), 2u);
}

TEST(AppFacade, StartUpMakesEachManagerOnceAndAdoptsThoseThatAreThere) {
    const FrameLoop loop;
    AppFacade& facade = AppFacade::Instance();
    // Managers need the object "GameManager" to live on or under, which doesn't exist yet.
    EXPECT_THROW(facade.AddManager<PanelKeeper>("Panels"), MissingReference);
    SceneObject* const home = SceneObject::Create("GameManager");
    // Made before the facade knows of it. AddManager then returns this same component, under
    // whatever name it is asked for, and moves its object below the home object.
    auto* const panels = MyComponentCtrl::Attach<PanelKeeper>("_Panels", false);
    SceneObject::Create("GlobalGenerator");

    EXPECT_EQ(facade.AddManager<PanelKeeper>("Panels"), panels);
    EXPECT_EQ(panels->GetSceneObject().Parent(), home);
    EXPECT_EQ(facade.AddManager<PanelKeeper>("Again"), panels);

    facade.StartUp();
    auto* const scripts = facade.GetManager<LuaManager>("LuaManager");
    ASSERT_TRUE(scripts);
    EXPECT_EQ(&scripts->GetSceneObject(), home);
    EXPECT_TRUE(facade.GetManager<PanelManager>("PanelManager"));
    // An unknown name gives null, while a known name with the wrong type throws.
    EXPECT_EQ(facade.GetManager<LuaManager>("Lua"), nullptr);
    EXPECT_THROW(facade.GetManager<PanelKeeper>("LuaManager"), TypeError);

    facade.SendMessageCommand("UpdateDownload", ScriptValue(12));
    // A message without a body leaves the text of the one before, so "12" is still drawn in the
    // next frame.
    facade.SendMessageCommand("UpdateDownload");
    MainLoop::RunFrame();
    EXPECT_EQ(ImmediateGui::Texts().front(), "12");
    facade.StartUp();  // StartUpCommand runs only in the first call
    EXPECT_EQ(SceneObject::FindComponents(Class<AppView>::Info()).size(), 1u);

    facade.RemoveManager("LuaManager");
    EXPECT_EQ(facade.GetManager<LuaManager>("LuaManager"), nullptr);

    facade.AddManager("Panels", home);  // the first one keeps its name until it is destroyed
    EXPECT_EQ(facade.GetManager<PanelKeeper>("Panels"), panels);
    // Frees the name, so the same AddManager call that had no effect above now registers the home
    // object.
    DestroyNow(panels);
    facade.AddManager("Panels", home);
    EXPECT_EQ(facade.GetManager<SceneObject>("Panels"), home);
}

TEST(AppFacade, StartsOnceHoweverItIsAsked) {
    FrameLoop loop;
    Main::CreateGameManagerObj();
    loop.Run();
    auto* const scripts = AppFacade::Instance().GetManager<LuaManager>("LuaManager");
    ASSERT_TRUE(scripts);
    // Asked again after a frame has run, when the first start is complete: neither Main nor
    // LuaManager may be there twice.
    Main::CreateGameManagerObj();
    EXPECT_EQ(SceneObject::FindComponents(Class<Main>::Info()).size(), 1u);
    EXPECT_EQ(SceneObject::FindComponents(Class<LuaManager>::Info()).size(), 1u);
}

}  // namespace
