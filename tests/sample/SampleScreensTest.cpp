/*
 * Checks who gets a tap or a key when a message box, a screen that makes the player wait and a
 * script's panel lie over one another. The fixture packs the sample game into a temporary folder,
 * opens it and puts up the panel; the tests feed input and run frames. Callbacks leave a word
 * through See, and Happened hands over the words since it was last asked, so an expectation covers
 * just the steps after the one before.
 */
#include "client/ui/UITools.h"
#include "client/ui/boxes/UI_FadeInOut_Update.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/draw/Camera.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cstdlib>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Uses the sample game's own templates, since their sorting orders decide which screen covers which. Below them all
// lies a panel like those of scripts, which is a single button.
class SampleScreens : public testing::Test {
protected:
    SampleScreens() {
        EXPECT_TRUE(mkdtemp(Folder.data()));
        EXPECT_TRUE(PackSampleGame(Folder));
        EXPECT_TRUE(Resources::Open(Folder));
        SceneObject* const panel = SceneObject::Create("Panel");
        Show(panel);
        RectTransform::OfOrMake(*panel).SetSizeDelta({1334, 750});
        panel->AddComponent<Canvas>()->SetOverridesSorting(true);  // as the panel manager does it for scripts
        panel->AddComponent<CanvasCaster>();
        panel->AddComponent<Image>();
        panel->AddComponent<Button>()->OnClick.Add([] { See("covered"); });
        EventSystem::Current()->Select(panel);
    }
    ~SampleScreens() override { Files::DeleteFolder(Folder); }

    static void Show(SceneObject* panel) { panel->SetParent(&UIManager::GetInst()->GetSceneObject(), false); }
    // The box stays open after an answer, so one call is enough for several answers, and a test
    // has to call CloseUI itself.
    void AskLost() {
        UI_MessageBox_Manager::GetInst()->ShowMessageBox_OKCancel(
            "", "Lost", [] { See("ok"); }, [] { See("cancel"); }, {}, {}, true, "", "", true, true, true);
        Loop.Run(2);
    }
    void Press(KeyCode key) {
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        Loop.Run(2);
    }
    // Touches the screen at the middle of the named object, so whatever lies on top there gets the
    // tap, which need not be that object. The frame between down and up lets the press be handled
    // before the release.
    void Tap(const char* name) {
        const RectTransform& rect = RectTransform::OfOrMake(*SceneObject::Find(name));
        InputFeed::FingerDown(
            1, RectTransform::WorldToScreenPoint(rect.TransformPoint(rect.GetRect().Center()), UIManager::GetInst()->UICamera()));
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run();
    }

    FrameLoop Loop{0.05};
    std::string Folder = "/tmp/omni-screens-XXXXXX";
};

}  // namespace

TEST_F(SampleScreens, AMessageTakesFingersAndKeysFromThePanelsOfScripts) {
    AskLost();
    Press(KeyCode::Return);
    Press(KeyCode::Escape);
    Press(KeyCode::Left);  // leads nowhere
    Press(KeyCode::Return);
    Tap("OK");
    EventSystem::Current()->Select(SceneObject::Find("Panel"));  // as a page does that opens behind the message
    Loop.Run();
    Press(KeyCode::Return);
    // Six inputs give five words, since Left adds none. The last "ok" shows that Return goes to
    // the message even after the panel behind it has been selected.
    EXPECT_THAT(Happened(), ElementsAre("ok", "cancel", "ok", "ok", "ok"));

    UI_MessageBox_Manager::GetInst()->CloseUI();
    Loop.Run();
    Press(KeyCode::Return);
    EXPECT_THAT(Happened(), ElementsAre("covered"));
}

TEST_F(SampleScreens, AMessageIsSeenAndAnsweredWhateverTheScriptsHaveHidden) {
    UITools::HideAllUI(true);
    AskLost();
    UITools::SetEnableUIEvent(false);
    Tap("OK");
    EXPECT_THAT(Happened(), ElementsAre("ok"));
    EXPECT_TRUE(UIManager::GetInst()->UICamera()->IsEnabled());
    UI_MessageBox_Manager::GetInst()->CloseUI();
    Loop.Run();
    EXPECT_FALSE(UIManager::GetInst()->UICamera()->IsEnabled());
    EXPECT_FALSE(EventSystem::Current());
    AskLost();
    // The scripts show their UI again while the message is open, so closing it must not bring back
    // the hidden state, as it did above.
    UITools::HideAllUI(false);
    UI_MessageBox_Manager::GetInst()->CloseUI();
    Loop.Run();
    EXPECT_TRUE(UIManager::GetInst()->UICamera()->IsEnabled());
    EXPECT_TRUE(EventSystem::Current());
}

TEST_F(SampleScreens, WhileThePlayerHasToWaitOnlyMessagesCanBeTouched) {
    Pack* const pack = Pack::Open(Folder + "/Android/screens.vantor3d");
    ASSERT_TRUE(pack);
    for (const char* name : {"UI_NetConnecting_Panel", "UI_FadeInOut_Panel"}) {
        // Proves that the panel can be reached, so that the empty list further down is the
        // screen's doing. In the second round it also shows that the first screen has gone.
        Tap("Panel");
        EXPECT_THAT(Happened(), ElementsAre("covered"));
        SceneObject* const screen = SceneObject::Copy(pack->Load<SceneObject>(name));
        Show(screen);
        if (auto* const fade = screen->GetComponent<UI_FadeInOut_Update>())
            fade->FadeIn(10, {}, {});
        Loop.Run();
        Tap("Panel");
        EXPECT_THAT(Happened(), IsEmpty()) << name;
        AskLost();
        Tap("OK");
        EXPECT_THAT(Happened(), ElementsAre("ok")) << name;
        UI_MessageBox_Manager::GetInst()->CloseUI();
        Destroy(screen);
        Loop.Run(2);
    }
}
