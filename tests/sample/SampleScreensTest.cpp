#include "client/scripting/UIManager.h"
#include "client/ui/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cstdlib>

using testing::ElementsAre;

// With the game's own template: it decides what lies over what.
TEST(SampleScreens, AMessageTakesFingersAndKeysFromThePanelsOfScripts) {
    std::string folder = "/tmp/omni-screens-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    ASSERT_TRUE(PackSampleGame(folder));
    FrameLoop loop(0.05);
    ASSERT_TRUE(Resources::Open(folder));

    SceneObject* const panel = SceneObject::Create("Panel");
    panel->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
    RectTransform::OfOrMake(*panel).SetSizeDelta({1334, 750});
    panel->AddComponent<Canvas>()->SetOverridesSorting(true);  // as the panel manager does it for scripts
    panel->AddComponent<CanvasCaster>();
    panel->AddComponent<Image>();
    panel->AddComponent<Button>()->OnClick.Add([] { See("covered"); });
    EventSystem::Current()->Select(panel);

    const auto box = UI_MessageBox_Manager::GetInst();
    box->ShowMessageBox_OKCancel("", "Lost", [] { See("ok"); }, [] { See("cancel"); }, {}, {}, true, "", "", true, true, true);
    loop.Run(2);
    const auto press = [&](KeyCode key) {
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        loop.Run(2);
    };
    press(KeyCode::Return);
    press(KeyCode::Escape);
    press(KeyCode::Left);  // leads nowhere
    press(KeyCode::Return);
    const RectTransform& ok = RectTransform::OfOrMake(*SceneObject::Find("OK"));
    InputFeed::FingerDown(1, RectTransform::WorldToScreenPoint(ok.TransformPoint(ok.GetRect().Center()), UIManager::GetInst()->UICamera()));
    loop.Run();
    InputFeed::FingerUp(1);
    loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("ok", "cancel", "ok", "ok"));

    box->CloseUI();
    press(KeyCode::Return);
    EXPECT_THAT(Happened(), ElementsAre("covered"));
    Files::DeleteFolder(folder);
}
