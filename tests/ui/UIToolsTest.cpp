/*
 * Runs the UITools functions mostly as game scripts do, through Lua, and checks the engine objects
 * they change. The fixture packs a few one-pixel pictures with a table that gives them ids, and
 * puts one object with an image and a button into the scene. A typical test orders a picture in
 * Lua, lets the loads finish and compares the sprite's name. Messages gather in Errors(), which
 * forgets them once read, so a check sees only those since the last one.
 */
#include "client/ui/UITools.h"

#include "client/ui/language/LanguageImage.h"
#include "client/ui/panels/UIExport.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/device/Folders.h"
#include "engine/draw/Camera.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiUpdate.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The pictures look alike: the tests tell them apart by the sprite's name, not by pixels.
std::string Dot() { return Picture::EncodePng(1, 1, std::array{Color32{255, 0, 0, 255}}); }

// The scene owns the object and its components. Once a test has destroyed Object_, the image and
// button pointers mustn't be used either.
class GameWithPictures : public GameWithPacks {
protected:
    // The table is read by column: id 2 stands second, so it is Blue in the pack "cold". Id 4
    // names an asset that its pack doesn't have, which makes a load fail, and id 9 is left out to
    // serve as an unknown one.
    GameWithPictures()
        : GameWithPacks({{"warm/Red.png", Dot()},
                         {"warm/Orange.png", Dot()},
                         {"cold/Blue.png", Dot()},
                         {"shops/Shop.lua", R"(return Object 'Shop' {
                             UIExport {exportPath = 'ui/shop', exportGameobject = {{obj = 'Buy', name = 'buy', type = 'Button'}}},
                             Object 'Buy'})"},
                         {"resources/Material/DefaultGray.lua", "return Material {Shader = 'UI/Gray'}"},
                         {"lua/Config/client/ABFileConfigUI.json",
                          R"({"id": [1, 2, 3, 4], "ab_name": ["warm", "cold", "warm", "warm"],
                              "asset_name": ["Red", "Blue", "Orange", "None"]})"}}) {
        Object_ = SceneObject::Create("Object");
        Picture_ = Object_->AddComponent<Image>();
        Button_ = Object_->AddComponent<Button>();
        State->Globals().Set("object", Object_);
        // heard(what) makes a callback that appends its word to Heard, so the order and number of
        // calls can be read back later.
        Run("image = object:GetComponent(Image) Heard = {} function heard(what) return function() Heard[#Heard + 1] = what end end");
    }

    // Finishes the loads first, so it can't tell what is shown while a picture is still on its
    // way.
    std::string Shown() {
        FinishLoads();
        return Picture_->GetSprite() ? Picture_->GetSprite()->Name() : "";
    }

    SceneObject* Object_;
    Image* Picture_;
    Button* Button_;
};

}  // namespace

TEST_F(GameWithPictures, ImagesShowWhatWasAskedForLast) {
    // Pairs from two packs and from one: 1 and 2 lie in "warm" and "cold", 1 and 3 both in "warm".
    for (const char* order : {"1, 2", "2, 1", "3, 1", "1, 3"}) {
        ChangeScenesForLong();  // so that the packs have to be loaded again
        Run(std::string("for _, id in ipairs {") + order + "} do UITools.SetImageSpriteWithCallback(image, 3, id, heard(id)) end");
        // The last id is the fourth character: "2, 1" gives 1. This needs ids of one digit.
        const std::string last(1, order[3]);
        EXPECT_EQ(Shown(), last == "1" ? "Red" : last == "2" ? "Blue" : "Orange");
        // Only the last order calls back. Reading empties Heard for the next round.
        EXPECT_EQ(Run("local heard = table.concat(Heard, ' ') Heard = {} return heard"), last);
    }
    EXPECT_THAT(Errors(), IsEmpty());

    // Id 4 fails while loading, id 9 isn't in the table, and nil is no image. None of them takes
    // away the Orange that the last round left.
    Run("UITools.SetImageSprite(image, 3, 4) UITools.SetImageSprite(image, 3, 9, 0) UITools.SetImageSprite(nil, 3, 1)");
    EXPECT_EQ(Shown(), "Orange") << "since there is nothing else";
    EXPECT_THAT(
        Errors(), testing::IsSupersetOf({HasSubstr("dic not ContainsKey"), HasSubstr("image is null"), HasSubstr("sprite load error")}));

    // The image is destroyed before its picture comes.
    ChangeScenesForLong();
    Run("UITools.SetImageSpriteWithCallback(image, 3, 2, heard('late'))");
    DestroyNow(Object_);
    FinishLoads();
    // The late picture must neither call back nor report an error.
    EXPECT_EQ(Run("return #Heard"), "0");
    EXPECT_THAT(Errors(), IsEmpty());
}

// An image without a sprite is a plain area, which would flash up before each picture.
TEST_F(GameWithPictures, NothingIsSeenUntilThePictureComes) {
    Object_->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
    const auto isSeen = [this] {
        UiUpdate::Run();
        return Picture_->Drawn() && !Picture_->Drawn()->Vertices().empty();
    };
    EXPECT_TRUE(isSeen());
    for (const char* picture : {"9", "4", "2"}) {  // in no table, in no pack, and a real one
        Run(std::string("UITools.SetImageSprite(image, 3, ") + picture + ")");
        // An unknown id starts no load, so the image stays visible. Ids 4 and 2 hide it until
        // their load ends, and it is shown again even if that load has failed.
        EXPECT_EQ(isSeen(), *picture == '9') << picture;
        FinishLoads();
        EXPECT_TRUE(isSeen()) << picture;
    }
    // Takes away the errors that ids 9 and 4 were bound to cause.
    Errors();
}

TEST_F(GameWithPictures, ImagesOfScreensHaveTheirs) {
    Object_->AddComponent<LanguageImage>();
    SceneObject* const child = SceneObject::Create("Child");
    child->SetParent(Object_);
    child->AddComponent<Image>();
    // The id is set after the component is added, so it can't be read before the frame that runs
    // below.
    child->AddComponent<LanguageImage>()->ImageId = 2;
    Loop.Run();
    // Without an id, LanguageImage sets no sprite. Shown() also finishes the child's load, which
    // the next line needs.
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(child->GetComponent<Image>()->GetSprite()->Name(), "Blue");
    // The first order is for the object's own image, the second for that of the child it names.
    Run("UITools.SetImageSpriteGo(object, 3, 1, 0, nil) UITools.SetImageSpriteGo(object, 3, 3, 1, 'Child')");
    EXPECT_EQ(Shown(), "Red");
    EXPECT_EQ(child->GetComponent<Image>()->GetSprite()->Name(), "Orange");
    EXPECT_THAT(Run("UITools.SetImageSpriteGo(object, 3, 3, 1, 'Nobody')"), HasSubstr("has nothing called \"Nobody\""));
}

TEST_F(GameWithPictures, DevelopersLearnWhichOnesAreUsed) {
    Folders::SetWorkingDirectory(Content.Folder);
    const std::string report = Content.Folder + "/usedSprites.html";
    UITools::OutputUsedSprites();
    EXPECT_FALSE(Files::Exists(report)) << "only who has one wants it";
    // The report is only continued, so a file must be there before it is written.
    Files::Write(report, "Blue<br>");
    for (const char* id : {"1", "2"}) {
        Run(std::string("UITools.SetImageSprite(image, 3, ") + id + ")");
        FinishLoads();
    }
    UITools::OutputUsedSprites();
    // Blue is used again but stands there already, so only Red is added.
    EXPECT_EQ(Files::ReadText(report), "Blue<br>Red<br>");
}

TEST_F(GameWithPictures, ScreensListWhatTheirMakersWant) {
    Run("VantorFramework.ResourceManager.LoadPrefabAsync('Shop', function(shop) SceneObject.Copy(shop) end)");
    FinishLoads();
    const auto* const list = SceneObject::Find("Shop(Clone)")->GetComponent<UIExport>();
    EXPECT_EQ(list->exportPath, "ui/shop");
    // Stops here on a wrong size, as the next lines read the first element.
    ASSERT_EQ(list->exportGameobject.size(), 1u);
    // The template gives obj as the name "Buy"; in the copy it refers to the object itself.
    EXPECT_EQ(list->exportGameobject[0].obj.Get(), SceneObject::Find("Buy"));
    EXPECT_EQ(list->exportGameobject[0].type, "Button");
}

TEST_F(GameWithPictures, ScriptsFindAndChangeObjectsOfScreens) {
    SceneObject* const child = SceneObject::Create("Child");
    child->SetParent(Object_);
    auto* const image = child->AddComponent<Image>();
    Run("node = object.Transform");
    // The false at the end switches the child off, which the next checks rely on.
    EXPECT_EQ(Run("return UITools.GetObjByFindChild(node, 'Child', false).Name"), "Child");
    EXPECT_FALSE(child->IsActive());
    EXPECT_EQ(Run("return UITools.GetObjByFindChild(nil, 'Child') == nil"), "True") << "it isn't active";
    // The object's own image is coloured too, but that of the inactive child is left as it was.
    Run("UITools.SetImagesColorInChildren(object, 1, 0, 0, 1)");
    EXPECT_EQ(Picture_->GetColor(), Color(1, 0, 0, 1));
    EXPECT_NE(image->GetColor(), Color(1, 0, 0, 1));
    // Below a given node, an inactive child is found as well.
    EXPECT_EQ(
        Run("return UITools.GetComponentByFindChild(node, 'Child', 'Image') == UITools.GetObjByFindChild(node, 'Child'):GetComponent(Image)"),
        "True");
    // An unknown type name and a missing object both give nil rather than an error.
    EXPECT_EQ(
        Run("return UITools.GetComponentByFindChild(node, 'Child', 'Imago') == nil and UITools.GetComponentInChildren(nil, Image) == nil"),
        "True");
    EXPECT_EQ(Run("return UITools.GetComponentInChildren(object, Image) == image"), "True");
    Run("UITools.SetRectSize(object, 30, 20)");
    EXPECT_EQ(RectTransform::Of(&Object_->GetTransform())->GetRect().Size(), Vector2(30, 20));

    Run("UITools.HideAllUI(true)");
    EXPECT_FALSE(UIManager::GetInst()->UICamera()->IsEnabled());
    EXPECT_FALSE(UIManager::UIEventSystem()->IsEnabled());
    // EnableUIEvent switches only the events: the camera that HideAllUI(false) has brought back
    // stays on.
    Run("UITools.HideAllUI(false) UITools.EnableUIEvent = false");
    EXPECT_TRUE(UIManager::GetInst()->UICamera()->IsEnabled());
    EXPECT_FALSE(UIManager::UIEventSystem()->IsEnabled());
    // Lua's tostring writes booleans in small letters, whereas Run returns them as "True" or
    // "False".
    EXPECT_EQ(
        Run("local before = UITools.IsPassedEvent UITools.IsPassedEvent = true return tostring(before) .. tostring(UITools.IsPassedEvent)"),
        "falsetrue");
}

TEST_F(GameWithPictures, ScriptsTakePicturesOfTheScreen) {
    const std::string file = Folders::Persistent() + "/ScreenShot.png";
    auto* const camera = SceneObject::Create("Eye")->AddComponent<Camera>();
    camera->SetClearing(ClearMode::Color);
    camera->SetBackground({0, 0, 1, 1});
    // With no layer to draw, the picture is nothing but the blue background.
    camera->SetCullingMask(0);
    State->Globals().Set("eye", camera);
    State->Globals().Set("tools", Object_->AddComponent<UITools>());
    // Sizes are cut to whole pixels, not rounded: 20.9 becomes 20.
    EXPECT_EQ(
        Run("local picture = tools:CaptureScreen(eye, Rect(0, 0, 20.9, 10.2)) return picture.Width .. 'x' .. picture.Height"), "20x10");
    const Picture shot = Picture::Decode(Files::ReadBytes(file));
    EXPECT_EQ(shot.Width, 20);
    EXPECT_EQ(shot.Pixels[0], (Color32{0, 0, 255, 255}));
    // The capture mustn't leave its own target on the camera.
    EXPECT_FALSE(camera->Target());
    // This form needs neither an object nor a camera, and it replaces the file of the capture
    // before, which was 20 wide.
    EXPECT_EQ(Run("return UITools.CaptureScreen(Rect(0, 0, 8, 8)).Width"), "8");
    EXPECT_EQ(Picture::Decode(Files::ReadBytes(file)).Width, 8);
    // Too large a picture is refused with an error, which Run returns as text.
    EXPECT_THAT(Run("return UITools.CaptureScreen(Rect(0, 0, 1e9, 1e9))"), HasSubstr("8192"));
}

TEST_F(GameWithPictures, GrayOnesBecomeColouredAgain) {
    // The result says whether the image is gray now, so nil gives False.
    EXPECT_EQ(Run("return UITools.SetGrayImageType(image, true)"), "True");
    EXPECT_EQ(Picture_->GetMaterial()->Name(), "DefaultGray");
    EXPECT_EQ(Run("return UITools.SetGrayImageType(image, false)"), "False");
    EXPECT_NE(Picture_->GetMaterial()->Name(), "DefaultGray");
    EXPECT_EQ(Run("return UITools.SetGrayImageType(nil, true)"), "False");

    // Sprites for states need a button that swaps sprites. Until then the order is refused and
    // sets nothing, which is why the disabled sprite is still missing further down.
    Run("UITools.SetButtonSpriteState(object, 3, 2, 2)");
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("transition error")));
    Button_->SetTransition(Transition::SpriteSwap);
    Run("UITools.SetButtonGray(object, true)");
    EXPECT_THAT(Errors(), ElementsAre("Please Set Source Image for Object"));
    Run("UITools.SetImageSprite(image, 3, 1)");
    FinishLoads();
    Run("UITools.SetButtonGray(object, true)");
    EXPECT_THAT(Errors(), ElementsAre("Please Set Disabled Sprite for Object"));
    EXPECT_EQ(Shown(), "Red");
    // The last number picks the state: 2 is the disabled sprite, here Blue, and 1 the pressed one,
    // Orange.
    Run("UITools.SetButtonSpriteState(object, 3, 2, 2) UITools.SetButtonSpriteState(object, 3, 3, 1)");
    FinishLoads();
    EXPECT_EQ(Button_->Sprites().Pressed->Name(), "Orange");
    // Graying twice must not take Blue for the original picture, or Red couldn't come back.
    Run("UITools.SetButtonGray(object, true) UITools.SetButtonGray(object, true)");
    EXPECT_EQ(Shown(), "Blue");
    Run("UITools.SetButtonGray(object, false)");
    EXPECT_EQ(Shown(), "Red");
    EXPECT_THAT(Errors(), IsEmpty());
}
