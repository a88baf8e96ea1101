#include "client/ui/text/BubbleInfo.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Text.h"
#include "tests/scenes/hub/HubTest.h"

// With what the sample game has for names and words, and a camera that sees everybody.
class SpeakingTest : public HubTest {
protected:
    SpeakingTest()
        : HubTest(FilesOfTheGame({"bubbles/UI_BubbleInfo_Item.lua", "bubbles/UI_BubblePlayerName_Item.lua", "bubbles/UI_BubbleWord_Item.lua",
                                  "bubbles/UI_BubbleDWorldTitle_Item.lua", "bubbles/UI_BubbleDrawEquip_Item.lua", "parts/Bubble.lua",
                                  "parts/Controls.lua", "resources/Shapes/Disc.png", "resources/Shapes/Round.lua",
                                  "resources/Material/MatOverlay.lua", "resources/Shapes/Nothing.png"})) {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->GetTransform().SetPosition({0, 2, -15});
    }

    // What hangs over somebody and can be seen, with its height above his feet.
    static std::string Over(PlayerMoveController* who) {
        std::string seen;
        for (const BubbleInfo* const bubble : {who->BubblePlayerName(), who->BubbleHeadWord()})
            if (const SceneObject* const root = bubble ? bubble->UIRootObj() : nullptr; root && root->IsActiveInHierarchy())
                seen += root->GetComponentInChildren<Text>()->GetText() + " " +
                        std::to_string(std::lround((root->GetTransform().Position().y - Place(who).y) * 10)) + ", ";
        return seen;
    }
};

TEST_F(SpeakingTest, NamesAndWordsHangOverPeople) {
    PlayerMoveController* const who = Add("Ada");
    who->PlayerDoll()->HPOffsetY = 150;
    who->SetPlayerName("Ada", true, 50, 1);
    RunUntil([&] { return who->BubblePlayerName()->UIRootObj(); });
    who->SetPlayerHeadWord("Hello", 2, true, true, 50, 1);
    Loop.Run(2);
    EXPECT_EQ(Over(who), "Ada 35, Hello 25, ");
    Loop.Run(18);
    who->SetPlayerName("Ida", true, 50, 1);
    who->SetPlayerHeadWord("there", 5, true, false, 50, 1);
    Loop.Run(95);
    EXPECT_EQ(Over(who), "Ida 35, there 25, ") << "for 5 seconds from then on";
    Loop.Run(10);
    EXPECT_EQ(Over(who), "Ida 35, ");

    who->SetPlayerHeadWord("Well", 1, true, false, 50, 1);
    Loop.Run(2);
    who->SetPlayerHeadWord("then", 0, true, false, 50, 1);
    Loop.Run(10);
    EXPECT_EQ(Over(who), "Ida 35, then 35, ");
    Loop.Run(15);
    EXPECT_EQ(Over(who), "Ida 35, ");

    who->SetShowState(false);
    who->SetPlayerHeadWord("Boo", 0, true, false, 50, 1);
    Loop.Run(3);
    EXPECT_EQ(Over(who), "");
    who->SetShowState(true);
    Loop.Run(2);
    EXPECT_EQ(Over(who), "Ida 35, Boo 35, ");

    const Ref<SceneObject> name = who->BubblePlayerName()->UIRootObj();
    who->Release(true);
    Loop.Run(10);
    EXPECT_TRUE(name);
    Loop.Run(15);
    EXPECT_FALSE(name) << "a second later";
    EXPECT_THAT(Errors(), IsEmpty());
}
