/*
 * Checks how bubbles over scene objects load, follow, hide and go away, in a small game whose
 * packs are made from a map of files. A test adds a BubbleInfo to an object, runs the loop until
 * the template is there, changes the bubble or the camera, runs more frames, and then looks at
 * texts, places and visibility. The frames matter: UIRootObj stays null until the template has
 * loaded, and a move shows only after Loop.Run. The room kept free at the edges and the switch for
 * the canvas are static, so they outlast a single bubble.
 */
#include "client/actors/BubbleInfo.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/pools/PoolModule.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <random>

using enum BubbleInfo::BubbbleTypeEnum;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The sample game's templates of bubbles, a model "Hero" with the mark for its name two units up, a template "Mark", and texts.
std::map<std::string, std::string> Files() {
    std::map<std::string, std::string> files = FilesOfTheGame(
        {"bubbles/UI_BubbleInfo_Item.lua", "bubbles/UI_BubblePlayerName_Item.lua", "bubbles/UI_BubbleWord_Item.lua",
         "bubbles/UI_BubbleDWorldTitle_Item.lua", "bubbles/UI_BubbleDrawEquip_Item.lua", "parts/Bubble.lua", "parts/Controls.lua",
         "resources/Shapes/Disc.png", "resources/Shapes/Round.lua", "resources/Material/MatOverlay.lua",
         "resources/Material/UI_NoAlpha.lua", "resources/Shapes/Nothing.png"});
    files["people/Hero.lua"] = "return Object 'Hero' {Object 'Body', Object 'RootBuff' {LocalPosition = {0, 2, 0}}}";
    files["marks/Mark.lua"] = "return Object 'Mark' {RectTransform, Text {Text = '!'}}";
    // Each table holds two parallel columns, so number 7 stands for "Hint 7" in the first of them.
    for (const char* const kind : {"Hint", "Dialogue", "Task", "Item", "Unit", "Skill", "Activity", "Name"})
        files["lua/Config/string.en/StringConfig_" + std::string(kind) + ".json"] =
            R"({"id": [7], "string": [")" + std::string(kind) + R"( 7"]})";
    // The numbers that SaysWhatItIsTold passes to SetTextID are looked up here: 7 gives "Well" and
    // 8 gives "Deep".
    files["lua/Config/string.en/StringConfig_Interface.json"] = R"({"id": [7, 8], "string": ["Well", "Deep"]})";
    return files;
}

class BubbleTest : public GameWithPacks {
protected:
    BubbleTest() : GameWithPacks(Files()) {
        Eye->SetMain(true);
        // The camera looks along +z, so a doll at z = 10 is 20 units away, and one at z = 0 is 10
        // units away.
        Eye->GetTransform().SetPosition({0, 1, -10});
    }

    // The default argument is evaluated at each call, so a bubble without a given object gets a
    // new "Place" of its own. The template isn't loaded yet on return: UIRootObj may be null.
    static BubbleInfo* Add(BubbleInfo::BubbbleTypeEnum kind, SceneObject* over = SceneObject::Create("Place")) {
        auto* const bubble = over->AddComponent<BubbleInfo>();
        bubble->EBubbleType = kind;
        return bubble;
    }
    // Runs whole frames until the template has loaded, so callers can use UIRootObj and its parts
    // at once. Other objects in the scene go on during these frames, too.
    BubbleInfo* AddReady(BubbleInfo::BubbbleTypeEnum kind) {
        BubbleInfo* const bubble = Add(kind);
        RunUntil([bubble] { return bubble->UIRootObj(); });
        return bubble;
    }
    // Begins a new game in the same process. Scene objects aren't destroyed here: bubbles that
    // were added before are still used afterwards, and must cope with pools and packs that are
    // gone.
    void Restart() {
        PoolModule::Instance().Clear(true);
        Packs().AssetBundleModuleReset();
        ResourceManager::Reset();
        Start();
    }
    // Returns before the model is there. Wait for ModelObj() or call FinishLoads() before relying
    // on the model or its mark.
    static DollControl* AddHero(const Vector3& position) {
        return DollControl::CreateDollAsync(
            "Hero", 100, "Doll", nullptr, position, {}, DollTypeEnum::Npc, false, false, false, nullptr, false, 0, 0);
    }
    // Gives the texts in the order of the template's hierarchy, which needn't be title first: a
    // BUBBLE_DWORLDTITLE yields "Level 9" before "Moor". Without a UIRootObj the list is empty.
    static std::vector<std::string> Said(const BubbleInfo& bubble) {
        std::vector<std::string> texts;
        if (const SceneObject* const root = bubble.UIRootObj())
            for (Component* const text : root->GetComponentsInChildren(Class<Text>::Info()))
                texts.push_back(static_cast<Text*>(text)->GetText());
        return texts;
    }
    // Like IsSeen, this needs a bubble whose UIRootObj exists.
    static Vector3 PlaceOf(const BubbleInfo& bubble) { return bubble.UIRootObj()->GetTransform().Position(); }
    // Asks for the whole hierarchy, so a bubble whose parent is inactive counts as unseen, too.
    static bool IsSeen(const BubbleInfo& bubble) { return bubble.UIRootObj()->IsActiveInHierarchy(); }

    // Initialised after GameWithPacks is constructed and before the body of the constructor, which
    // already uses it.
    Camera* const Eye = SceneObject::Create("Eye")->AddComponent<Camera>();
};

}  // namespace

TEST_F(BubbleTest, FollowsTheHeadOfWhoeverTheDollIsNow) {
    const Ref<DollControl> doll = AddHero({3, 0, 0});
    BubbleInfo* const name = Add(BUBBLE_PLAYERNAME, &doll->GetSceneObject());
    name->RotateSameCamera = true;
    name->UIOffset = {0, 0.5f, 0};
    name->SetTransToHeadMarkPos(true);
    name->SetText("Ada", "");
    RunUntil([&] { return name->UIRootObj() && doll->ModelObj(); });
    // One more frame, so that the name is placed with both its own template and the doll's model
    // present.
    Loop.Run();
    EXPECT_EQ(name->UIRootObj()->Name(), "Doll_BubblePlayerName");
    EXPECT_THAT(Said(*name), ElementsAre("Ada"));
    // The mark is 2 units above the doll, and UIOffset adds 0.5: (3, 0, 0) becomes (3, 2.5, 0).
    EXPECT_EQ(PlaceOf(*name), Vector3(3, 2.5f, 0));

    // The name moves in the same frame as the doll, keeps its size on the screen at any distance, and turns with the camera.
    doll->GetTransform().SetPosition({0, 0, 10});
    Eye->GetTransform().SetEulerAngles({0, 0, 20});
    Loop.Run();
    // The offset stays upright in the world although the camera is rolled by 20 degrees: only the
    // name's rotation follows that.
    EXPECT_EQ(PlaceOf(*name), Vector3(0, 2.5f, 10));
    EXPECT_NEAR(name->UIRootObj()->GetTransform().LocalScale().x, 1, 1e-4) << "20 units away";
    EXPECT_LT(Angle(name->UIRootObj()->GetTransform().Rotation(), Quaternion::Euler(0, 0, 20)), 0.1f);

    // The doll loses its model, and another doll gets that: the name stays with the first doll.
    doll->DeleteModel();
    const DollControl* const other = AddHero({7, 7, 7});
    FinishLoads();
    Loop.Run();
    ASSERT_TRUE(other->ModelObj());
    // Without a model there is no mark, so the name falls back to the doll's own position plus
    // UIOffset: y is 0 + 0.5.
    EXPECT_EQ(PlaceOf(*name), Vector3(0, 0.5f, 10));

    name->SetCustomTrans(&other->GetTransform());
    Loop.Run();
    // A custom transform is followed directly, not by way of a mark above it: y is 7 + 0.5, not 7
    // + 2 + 0.5.
    EXPECT_EQ(PlaceOf(*name), Vector3(7, 7.5f, 7));
    // Passing false also ends the following of the custom transform, so the name returns to its
    // own object.
    name->SetTransToHeadMarkPos(false);
    Loop.Run();
    EXPECT_EQ(PlaceOf(*name), Vector3(0, 0.5f, 10));
    EXPECT_THAT(Errors(), IsEmpty());
}

// While a speaker is in view, the words stay on the screen, and below the part at its top that SetRoomAbove keeps free. When the speaker
// leaves the screen, the words leave it, too, or at the top a little later.
TEST_F(BubbleTest, WordsStayInThePictureWithWhoSaysThem) {
    BubbleInfo* const words = AddReady(BUBBLE_WORD);
    words->RotateSameCamera = true;
    BubbleInfo::SetRoomAbove(0.2f);
    words->SetText("What a fine day.", "");
    // Puts the speaker 10 units in front of the camera at a place in the picture, and returns the
    // lower left and upper right corners of the frame, also as fractions of the picture.
    const auto frameAt = [&](float x, float y) {
        words->GetTransform().SetPosition(Eye->ViewportToWorldPoint({x, y, 10}));
        Loop.Run(2);
        const auto corners = words->ImageBG()->GetRectTransform().WorldCorners();
        return std::pair(Eye->WorldToViewportPoint(corners[0]), Eye->WorldToViewportPoint(corners[2]));
    };
    // Low in the picture nothing holds the words back, so this measures how far the top of the
    // frame is above the speaker.
    const float high = frameAt(0.5f, 0.3f).second.y - 0.3f;
    EXPECT_GT(high, 0.02f);
    EXPECT_LT(high, 0.4f);
    // With 0.2 kept free, the top edge stops at 1 - 0.2 = 0.8, even while the speaker is up to 0.2
    // above the screen.
    for (const float height : {0.8f, 1.0f, 1.2f})
        EXPECT_NEAR(frameAt(0.5f, height).second.y, 0.8f, 1e-3f) << height;
    // Beyond 1.2 the words move along with the speaker: 1.3 is 0.1 further, so the top edge is at
    // 0.8 + 0.1 = 0.9.
    EXPECT_NEAR(frameAt(0.5f, 1.3f).second.y, 0.9f, 1e-3f);

    const auto tip = [&] {
        return Eye->WorldToViewportPoint(words->ImageBG()->GetSceneObject().NeedChild("Tip").GetTransform().Position()).x;
    };
    // The words keep a margin of 0.01 at the sides. The frame is shifted as a whole, while its tip
    // stays with the speaker.
    EXPECT_NEAR(frameAt(0.05f, 0.5f).first.x, 0.01f, 1e-3f);
    EXPECT_NEAR(tip(), 0.05f, 1e-3f) << "it still points to who speaks";
    EXPECT_NEAR(frameAt(0.95f, 0.5f).second.x, 0.99f, 1e-3f);
    EXPECT_NEAR(tip(), 0.95f, 1e-3f);
    // Outside the picture the shift stops growing: the speaker is 0.2 beyond the edge, and so the
    // frame's edge is at 0.01 - 0.2 = -0.19. At the right, 0.99 + 0.2 = 1.19.
    EXPECT_NEAR(frameAt(-0.2f, 0.5f).first.x, -0.19f, 1e-3f);
    EXPECT_NEAR(frameAt(1.2f, 0.5f).second.x, 1.19f, 1e-3f);
    // The room at the left takes the place of the small margin: the left edge now stops at 0.15.
    BubbleInfo::SetRoomAtLeft(0.15f);
    EXPECT_NEAR(frameAt(0.05f, 0.5f).first.x, 0.15f, 1e-3f);
    // Back in the middle, the tip must be centred again, with nothing left of the earlier shifts.
    frameAt(0.5f, 0.5f);
    EXPECT_NEAR(tip(), 0.5f, 1e-3f);
}

TEST_F(BubbleTest, ATitleIsAtItsPlaceOrNowhere) {
    BubbleInfo* const title = Add(BUBBLE_WORD);
    SceneObject& place = title->GetSceneObject();
    title->RotateSameCamera = title->IsTitle = true;
    title->SetText("Harbour", "");
    BubbleInfo::SetRoomAbove(0.2f);
    const auto moveTo = [&](float x, float y) {
        place.GetTransform().SetPosition(Eye->ViewportToWorldPoint({x, y, 10}));
        Loop.Run(2);
    };
    // Touches the middle of the title, halfway between two opposite corners, and returns the
    // object that the title belongs to, or null if the touch finds none.
    const auto touched = [&] {
        const auto corners = title->ImageBG()->GetRectTransform().WorldCorners();
        const auto hit = BubbleInfo::TitledPlaceAt(Vector2(Eye->WorldToScreenPoint((corners[0] + corners[2]) / 2)), *Eye);
        return hit ? hit->Object.Get() : nullptr;
    };
    // Moved before the template is there, so that the title's first frame already falls into the
    // free strip above 0.8.
    moveTo(0.5f, 0.9f);
    RunUntil([&] { return title->UIRootObj(); });
    EXPECT_FALSE(IsSeen(*title)) << "not even once";
    EXPECT_FALSE(touched());
    moveTo(0.5f, 0.5f);
    EXPECT_TRUE(IsSeen(*title));
    EXPECT_FALSE(touched()) << "there is nothing to be touched at its place";
    // The title itself catches no touch: TitledPlaceAt reports a place only if the object there
    // has a collider.
    place.AddComponent<BoxCollider>();
    EXPECT_EQ(touched(), &place);

    // Near the edges, a title is moved by a little. Where that isn't enough, it is hidden.
    moveTo(0.5f, 0.79f);
    EXPECT_TRUE(IsSeen(*title));
    EXPECT_EQ(touched(), &place);
    // The limit is at 0.8: a place at 0.79 still has its title, and one at 0.81 has none, though
    // words would be moved down there.
    moveTo(0.5f, 0.81f);
    EXPECT_FALSE(IsSeen(*title)) << "it would point to something else";
    moveTo(0, 0.5f);
    EXPECT_FALSE(IsSeen(*title));

    // What a character says hides a title at the same place.
    moveTo(0.5f, 0.5f);
    BubbleInfo* const words = AddReady(BUBBLE_WORD);
    words->RotateSameCamera = true;
    words->SetText("Apples!", "");
    // The words are 12 units away and the title 10, so the words win although they are farther
    // from the camera.
    words->GetTransform().SetPosition(Eye->ViewportToWorldPoint({0.5f, 0.5f, 12}));
    Loop.Run(2);
    EXPECT_FALSE(IsSeen(*title));
    EXPECT_TRUE(IsSeen(*words));
    // Empty words have no frame, so they no longer cover the title, even though their bubble still
    // exists.
    words->SetText("", "");
    Loop.Run(3);
    EXPECT_TRUE(IsSeen(*title)) << "nobody says anything any more";
}

TEST_F(BubbleTest, IsSeenOnlyWhereItMatters) {
    BubbleInfo* const bubble = AddReady(BUBBLE_WORD);
    Eye->GetTransform().SetPosition({});
    Eye->SetFieldOfView(90);
    // With 90 degrees and a square picture, the view at a depth of 5 reaches 5 units to each side.
    // At -5.05 a part of the bubble still reaches in; at -5.2 none does.
    Eye->SetAspect(1);
    const struct {
        const char* What;
        Vector3 Place;
        float Length;
        bool IsSeen;
    } cases[] = {
        {"no limit", {0, 0, -50}, 0, true},     {"just near enough", {0, 0, 20}, 20, true},     {"too far", {0, 0, 20.01f}, 20, false},
        {"behind", {0, 0, -1}, 20, false},      {"half out of view", {-5.05f, 0, 5}, 20, true}, {"out of view", {-5.2f, 0, 5}, 20, false},
        {"where the camera is", {}, 20, false},
    };
    // A length of 0 turns the check off, so even a bubble behind the camera stays active.
    // Otherwise the limit itself still counts as near enough: 20 is seen, 20.01 isn't.
    for (const auto& [what, place, length, isSeen] : cases) {
        bubble->GetTransform().SetPosition(place);
        bubble->CheckCameraCanViewLength = length;
        Loop.Run();
        EXPECT_EQ(IsSeen(*bubble), isSeen) << what;
    }
    // The last case left the bubble at the camera, where a limit would hide it. Without one, just
    // the two switches below decide: one for this bubble, one for the whole canvas, and either is
    // enough to hide it.
    bubble->CheckCameraCanViewLength = 0;
    bubble->Set3DUIShowState(false);
    Loop.Run();
    EXPECT_FALSE(IsSeen(*bubble));
    bubble->Set3DUIShowState(true);
    BubbleInfo::SetUICanvas3DObjShow(false);
    Loop.Run();
    EXPECT_FALSE(IsSeen(*bubble));
    BubbleInfo::SetUICanvas3DObjShow(true);
    Loop.Run();
    EXPECT_TRUE(IsSeen(*bubble));
}

TEST_F(BubbleTest, SaysWhatItIsTold) {
    BubbleInfo* const info = AddReady(BUBBLE_INFO);
    // Until SetText is called, the template's own texts are shown.
    EXPECT_THAT(Said(*info), ElementsAre("Title", "Message"));
    info->SetText("Well", "");
    EXPECT_THAT(Said(*info), ElementsAre("Well"));
    info->SetText("", "Deep");
    EXPECT_THAT(Said(*info), IsEmpty()) << "no frame without a title";
    info->SetText("Pond", "Deep");
    EXPECT_THAT(Said(*info), ElementsAre("Pond", "Deep"));
    // A number of 0 means no number: the title becomes text 7, and the message keeps "Deep" from
    // SetText.
    info->SetTextID(7, 0);
    EXPECT_THAT(Said(*info), ElementsAre("Well", "Deep"));
    info->SetTextID(7, 8);
    // Once both numbers are set, texts given by SetText are no longer shown.
    info->SetText("Pond", "Blue");
    EXPECT_THAT(Said(*info), ElementsAre("Well", "Deep")) << "the numbers count";

    // A title that was set to gray before its UIRootObj was made appears gray, and so it does after it was disabled and enabled.
    BubbleInfo* const title = Add(BUBBLE_DWORLDTITLE);
    title->SetTitleGray(true);
    title->SetText("Moor", "Level 9");
    const auto grayFrame = [title] { return title->ImageBGGray()->GetSceneObject().IsActiveInHierarchy(); };
    // The first round checks the state set before loading, the second a new UIRootObj after
    // disabling and enabling. Text and gray aren't set again in between, so the bubble itself has
    // to remember them.
    for (int i = 0; i < 2; ++i) {
        RunUntil([title] { return title->UIRootObj(); });
        EXPECT_THAT(Said(*title), ElementsAre("Level 9", "Moor"));
        EXPECT_TRUE(grayFrame());
        title->SetEnabled(false);
        Loop.Run();
        EXPECT_FALSE(title->UIRootObj());
        title->SetEnabled(true);
    }
    Loop.Run();
    title->SetTitleGray(false);
    EXPECT_THAT(Said(*title), ElementsAre("Level 9", "Moor"));
    EXPECT_FALSE(grayFrame());
    // A title that is no longer gray must get the outline of its text back.
    EXPECT_TRUE(title->TextTitle()->GetSceneObject().GetComponent<Outline>()->IsEnabled());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BubbleTest, LeavesNothingToTheNextOneInItsPlace) {
    const auto faceCamera = [](BubbleInfo* name, const char* text) {
        name->RotateSameCamera = true;
        name->SetText(text, "");
        return name;
    };
    BubbleInfo* const near = faceCamera(AddReady(BUBBLE_PLAYERNAME), "Ada");
    BubbleInfo* const far = faceCamera(AddReady(BUBBLE_PLAYERNAME), "Ben");
    // Both names began at the origin. One unit further along the view, this one is behind the
    // other and gets hidden.
    far->GetTransform().SetPosition({0, 0, 1});
    Loop.Run(3);
    ASSERT_FALSE(IsSeen(*far));
    far->Release3DUI(false);
    // The same component now shows another template. That its name was hidden mustn't carry over
    // to the mark.
    far->Create3DUIByCustomPrefab("Quest", "Mark", false, nullptr);
    FinishLoads();
    Loop.Run();
    EXPECT_TRUE(IsSeen(*far));

    // A name hides names behind it, but an empty one hides nothing.
    BubbleInfo* const farther = faceCamera(AddReady(BUBBLE_PLAYERNAME), "Mia");
    farther->GetTransform().SetPosition({0, 0, 1});
    Loop.Run(3);
    EXPECT_FALSE(IsSeen(*farther));
    // Several frames are allowed below for the hidden name to come back.
    near->SetText("", "");
    Loop.Run(3);
    EXPECT_TRUE(IsSeen(*farther));

    // Bubbles are released and made again: one without a text still has no frame, and a gray title is still gray.
    BubbleInfo* const words = AddReady(BUBBLE_WORD);
    const Material* const look = words->ImageBG()->GetMaterial();
    words->SetTitleGray(true);
    words->SetTitleGray(false);
    // Compares pointers: turning gray off must bring back the very material from before, not just
    // a similar one.
    EXPECT_EQ(words->ImageBG()->GetMaterial(), look) << "or houses would cover it";
    words->SetText("", "");
    BubbleInfo* const title = AddReady(BUBBLE_DWORLDTITLE);
    title->SetTitleGray(true);
    for (BubbleInfo* const bubble : {words, title}) {
        // Several objects are called "Place", so this one gets a unique name for the script's
        // search, and its old name back afterwards.
        bubble->GetSceneObject().SetName("Again");
        // Clearing IsLoadOk after the release makes the component load its template again, without
        // any new call of SetText or SetTitleGray.
        Run("local again = SceneObject.Find('Again'):GetComponent(BubbleInfo) again:Release3DUI(false) again.IsLoadOk = false");
        bubble->GetSceneObject().SetName("Place");
        RunUntil([bubble] { return bubble->UIRootObj(); });
    }
    Loop.Run(2);
    EXPECT_FALSE(words->UIRootObj()->GetComponentInChildren<Image>());
    EXPECT_TRUE(title->ImageBGGray()->GetSceneObject().IsActiveInHierarchy());
    EXPECT_THAT(Errors(), IsEmpty());
}

// Names and words are drawn with a shader that shows them even behind houses, a BUBBLE_INFO with the usual one.
TEST_F(BubbleTest, HasTheLookOfItsKind) {
    const auto materialOf = [](const BubbleInfo& bubble) { return bubble.TextTitle()->GetMaterial()->GetShader()->Name(); };
    const BubbleInfo* const name = AddReady(BUBBLE_PLAYERNAME);
    BubbleInfo* const words = AddReady(BUBBLE_WORD);
    Loop.Run();
    EXPECT_EQ(materialOf(*name), "UI/Overlay");
    EXPECT_EQ(materialOf(*words), "UI/Overlay");
    EXPECT_EQ(materialOf(*AddReady(BUBBLE_INFO)), "UI/Default");
    EXPECT_TRUE(name->IsAutoSize && words->IsAutoSize);

    // The frame of the words fits their text.
    const auto frame = [words] { return RectTransform::Of(words->TextTitle()->GetTransform().Parent())->Size(); };
    // The text's parent is the frame, whose size follows the text.
    std::vector<Vector2> sizes;
    for (const char* const text :
         {"Hi!", "What a fine day.", "What a fine day. I could sit here for hours and hours, and look at the clouds."}) {
        words->SetText(text, "");
        Loop.Run();
        sizes.push_back(frame());
    }
    // The first two texts fit on one line, so only the width grows. The third wraps: it gets
    // higher, but stays narrower than 450.
    EXPECT_LT(sizes[0].x, sizes[1].x);
    EXPECT_EQ(sizes[0].y, sizes[1].y);
    EXPECT_LT(sizes[1].y, sizes[2].y);
    EXPECT_LT(sizes[2].x, 450);
    words->SetText("", "");
    EXPECT_FALSE(words->UIRootObj()->GetComponentInChildren<Image>()) << "nobody has an empty one over his head";
}

// Players may have written these texts, so tags in them have no effect; and players tap characters behind a bubble, so it doesn't catch
// touches.
TEST_F(BubbleTest, IsNeitherRichTextNorInTheWay) {
    for (const auto kind : {BUBBLE_INFO, BUBBLE_PLAYERNAME, BUBBLE_WORD, BUBBLE_DWORLDTITLE, BUBBLE_DRAWCARD})
        for (Component* const found : AddReady(kind)->UIRootObj()->GetComponentsInChildren(Class<Graphic>::Info(), true)) {
            EXPECT_FALSE(static_cast<Graphic*>(found)->IsRaycastTarget()) << found->Name();
            // Images are graphics, too, but only a Text can be rich text.
            if (const auto* const text = dynamic_cast<Text*>(found)) {
                EXPECT_FALSE(text->IsRichText()) << found->Name();
            }
        }
}

TEST_F(BubbleTest, ShowsAnyTemplateForScripts) {
    SceneObject* const place = SceneObject::Create("Place");
    Run(R"(
        count = 0
        mark = SceneObject.Find('Place'):AddComponent(BubbleInfo)
        mark:Create3DUIByCustomPrefab('Quest', 'Mark', true, function(root) name, count = root.Name, count + 1 end)
    )");
    auto* const mark = place->GetComponent<BubbleInfo>();
    // Released while it loads, the mark never appears.
    mark->Release3DUI(false);
    // Lets the load come to its end, so that a late result would have its chance to appear.
    FinishLoads();
    Loop.Run(3);
    EXPECT_FALSE(mark->UIRootObj());
    // The callback belongs to the released load and mustn't run either.
    EXPECT_EQ(Run("return count"), "0");

    // The mark is made again when its object becomes inactive and active.
    place->SetActive(false);
    mark->Release3DUI(false);
    place->SetActive(true);
    RunUntil([mark] { return mark->UIRootObj(); });
    // The name is "Quest" and the count 1: the callback has run once, for the mark that was made
    // again, and not for the first load.
    EXPECT_EQ(Run("return name .. count"), "Quest1");

    // Release3DUI(true) removes the old mark a little later, and then mustn't remove the new one.
    const Ref<SceneObject> old = mark->UIRootObj();
    mark->Release3DUI(true);
    Run("mark:Create3DUIByCustomPrefab('Reward', 'Mark', false, nil)");
    RunUntil([&] { return mark->UIRootObj() != old.Get(); });
    // Gives the delayed removal time to happen before the new mark is checked.
    Loop.Run(4);
    EXPECT_FALSE(old);
    ASSERT_TRUE(mark->UIRootObj());
    EXPECT_EQ(mark->UIRootObj()->Name(), "Reward");
    Destroy(place);
    Loop.Run();
    ChangeScenesForLong();
    // A pack that is still open here would mean that a mark, or the load that was given up, never
    // gave it back.
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

// The game removes all bubbles before it begins anew in the same process, for example after the player has logged out.
TEST_F(BubbleTest, AllGoTogetherAndComeAgainInTheNextGame) {
    // Stands in for the game's event manager and notes, at the moment of the event, whether the
    // bubble's object still exists.
    Run("EventManager = {OnGlobalEvent = function(name) heard = name .. tostring(SceneObject.Find('Place_BubbleWord') ~= nil) end}");
    AddReady(BUBBLE_WORD);
    BubbleInfo* const custom = Add(BUBBLE_CUSTOM);
    custom->Create3DUIByCustomPrefab("Quest", "Mark", false, nullptr);
    FinishLoads();
    Loop.Run();
    BubbleInfo* const leaving = AddReady(BUBBLE_INFO);
    // This bubble is still waiting for its delayed removal when all are released.
    leaving->Release3DUI(true);
    BubbleInfo::ReleaseAllSubNode();
    // The "true" at the end shows that scripts hear of the event before the bubbles are removed.
    EXPECT_EQ(Run("return heard"), "OnReleaseAll3DUINodetrue");
    Loop.Run();
    EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().ChildCount(), 0);
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());

    // Two bubbles whose templates still load when the game begins anew.
    custom->Create3DUIByCustomPrefab("Quest", "Mark", false, nullptr);
    const BubbleInfo* const early = Add(BUBBLE_WORD);
    // One frame lets the loads begin, so that the restart interrupts them.
    Loop.Run();
    Restart();
    // One waiting bubble goes away after the restart, while the other must still get its UIRootObj
    // from the new game.
    Destroy(&custom->GetSceneObject());
    RunUntil([early] { return early->UIRootObj(); });
    AddReady(BUBBLE_PLAYERNAME);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BubbleTest, SurviveAnything) {
    // The seed is fixed unless the environment sets another, so a failure can be repeated.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 3));
    // Returns a number from 0 to count - 1. The count must be above 0.
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    BubbleInfo::SetRoomAbove(0.2f);
    // Changes may destroy bubbles, so the list holds Refs, which then become null, and not plain
    // pointers.
    std::vector<Ref<BubbleInfo>> bubbles;
    // A lambda can't name itself, so it gets itself as `again`, which the callback of a custom
    // template uses to make another random change in the middle of that bubble's creation.
    const auto changeAny = [&](BubbleInfo* bubble, const auto& again) -> void {
        SceneObject& object = bubble->GetSceneObject();
        switch (one(14)) {
        case 0: bubble->Release3DUI(one(2)); break;
        case 1: bubble->SetText(one(2) ? "Ada" : "", one(2) ? "Hi" : ""); break;
        case 2: bubble->SetTextID(one(2) * 7, one(2) * 8); break;
        case 3: bubble->SetTitleGray(one(2)); break;
        case 4: bubble->Set3DUIShowState(one(2)); break;
        case 5: object.SetActive(one(2)); break;
        case 6: bubble->SetEnabled(one(2)); break;
        case 7: bubble->SetTransToHeadMarkPos(one(2)); break;
        // After this the bubble may be gone at once, so nothing after the switch may use it.
        case 8: one(2) ? Destroy(&object) : DestroyNow(&object); break;
        // Takes the UIRootObj away without telling the bubble.
        case 9: Destroy(bubble->UIRootObj()); break;
        case 10: bubble->IsTitle = one(2); break;
        case 11: one(9) ? BubbleInfo::SetUICanvas3DObjShow(one(2)) : BubbleInfo::ReleaseAllSubNode(); break;
        // Numbers 12 and 13 both end here, so custom templates come twice as often as any other
        // change.
        default:
            bubble->Create3DUIByCustomPrefab("Custom", "Mark", one(2), {bubble, [&again, bubble](SceneObject*) { again(bubble, again); }});
        }
    };
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 5000); step; --step) {
        // Destroyed bubbles leave the list first, and a new one is added if fewer than 8 remain.
        // So the list is never empty when one is picked below.
        std::erase(bubbles, nullptr);
        if (bubbles.size() < 8)
            bubbles.emplace_back(Add(
                static_cast<BubbleInfo::BubbbleTypeEnum>(one(7)), one(2) ? &AddHero({})->GetSceneObject() : SceneObject::Create("Place")));
        changeAny(bubbles[static_cast<std::size_t>(one(static_cast<int>(bubbles.size())))].Get(), changeAny);
        // Frames run after about one step in three, and then 0 to 2 of them, so several changes
        // often meet in the same frame.
        if (!one(3))
            Loop.Run(one(3));
        // The answer doesn't matter: the search just has to survive whatever state the bubbles are
        // in.
        BubbleInfo::TitledPlaceAt({300, 200}, *Eye);
        // With 5000 rounds, the game begins anew about ten times.
        if (!one(500)) {
            BubbleInfo::ReleaseAllSubNode();
            Restart();
        }
    }
    for (const Ref<BubbleInfo>& bubble : bubbles)
        if (bubble)
            Destroy(&bubble->GetSceneObject());
    // Loads still under way end after their objects are destroyed, and must leave nothing on the
    // canvas.
    FinishLoads();
    Loop.Run(5);
    EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().ChildCount(), 0);
    BubbleInfo::ReleaseAllSubNode();
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
