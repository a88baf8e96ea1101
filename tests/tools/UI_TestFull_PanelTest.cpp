#include "client/tools/UI_TestFull_Panel.h"

#include "client/ui/panels/UIManager.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gtest/gtest.h>

TEST(UI_TestFull_Panel, ShowsWhereItsButtonIs) {
    const PackedContent content({{"resources/Place.lua", R"(return Object "Place" {
        RectTransform {SizeDelta = {200, 100}}, UI_TestFull_Panel {Text_Desc = "Words", Button_Close = "Close"},
        Object "Words" {Text},
        Object "Close" {RectTransform {AnchorMin = {1, 1}, AnchorMax = {1, 1}, AnchoredPosition = {-30, -20.5}}, Image, Button},
    })"}});
    Resources::Open(content.Out());
    FrameLoop loop;
    SceneObject* const panel = SceneObject::Copy(Resources::Load<SceneObject>("Place"));
    ASSERT_TRUE(panel) << content.Messages;
    panel->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
    loop.Run(2);
    auto* const words = panel->FindChild("Words")->GetComponent<Text>();
    EXPECT_EQ(words->GetText(), "name[Close]\np[0.7,0.295,0]\nlp[70,29.5,0]\nap[-30,-20.5]\nsize[3.75]");
    panel->FindChild("Close")->GetTransform().SetLocalPosition({0, 0, 5});
    loop.Run();
    EXPECT_EQ(words->GetText(), "name[Close]\np[0,0,0.05]\nlp[0,0,5]\nap[-100,-50]\nsize[3.75]");
}
