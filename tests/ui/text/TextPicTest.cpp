/*
 * Checks the readers of link and picture tags against regular expressions on random strings, then
 * drives a whole TextPic through scripts, loads, frames and taps. A shared fixture supplies
 * sprites from small packs with two lookup tables and gives scripts the text as a global. A
 * typical test sets a text, lets loads finish, runs a frame and reads the enabled images or what
 * scripts heard. Sprites arrive through callbacks, so several tests change or destroy something in
 * between.
 */
#include "client/ui/text/TextPic.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/UIConfig.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Pattern.h"
#include "engine/base/Utf16.h"
#include "engine/controls/InputField.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"
#include "engine/text/PictureTag.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>
#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(TextPic, FindsTheSameTagsAsThePatternsOfItsContentMakers) {
    const Pattern link("<a href=([^>\\n\\s]+)>(.*?)(</a>)", Pattern::DotMatchesLineBreaks);
    const Pattern picture("<quad name=(.+?) size=(\\d*\\.?\\d+%?) width=(\\d*\\.?\\d+%?) />", Pattern::DotMatchesLineBreaks);
    // Some pieces stand here twice to be drawn more often, because a whole tag only arises when
    // several follow each other by chance. The emoji has four bytes but two UTF-16 units, so an
    // index in the wrong unit shows up.
    const std::array<std::string, 23> pieces{
        "<a href=", "<a href=", "shop",   "\"", ">", ">", "</a>",    "</a>",    "<quad name=", "<quad name=",
        "coin",     " size=",   " size=", "20", ".", "%", " width=", " width=", "1 />",        " size=.5 width=10% />",
        " ",        "\n",       "😀"};
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    int links = 0, pictures = 0;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 20'000); round > 0; --round) {
        std::string text;
        for (std::size_t count = random() % 30; count > 0; --count)
            text += pieces[random() % pieces.size()];

        std::vector<HrefInfo> found;
        const std::string shown = HrefInfo::GetOutputText(text, found);
        std::size_t next = 0;
        ASSERT_EQ(shown, link.Replace(text, [](const Pattern::Match& match) { return std::string(match[2].Text); })) << text;
        for (const Pattern::Match& match : link.FindAll(text)) {
            ASSERT_LT(next, found.size()) << text;
            const HrefInfo& info = found[next++];
            ASSERT_EQ(info.name, match[1].Text) << text;
            // Indices count vertices, four for each UTF-16 unit, and endIndex is the last one that
            // belongs to the link. A link over the first four units has 0 and 15: it starts at 0 /
            // 4 = 0 and is (15 + 1 - 0) / 4 = 4 units long.
            ASSERT_EQ(Utf16::Substring(shown, info.startIndex / 4, (info.endIndex + 1 - info.startIndex) / 4), match[2].Text) << text;
        }
        ASSERT_EQ(next, found.size()) << text;
        links += static_cast<int>(next);

        std::vector<std::string> names, expected;
        // Joins the whole tag with its name, so that one comparison covers bounds, names and
        // order.
        for (const PictureTag& tag : FindPictures(text))
            names.push_back(text.substr(tag.Start, tag.End - tag.Start) + std::string(tag.Name));
        for (const Pattern::Match& match : picture.FindAll(text))
            expected.push_back(std::string(match[0].Text) + std::string(match[1].Text));
        ASSERT_EQ(names, expected) << text;
        pictures += static_cast<int>(names.size());
    }
    // Without tags in the random texts, the comparisons above would hold for empty lists and prove
    // nothing. A run with very few rounds can fail here.
    EXPECT_GT(links, 100);
    EXPECT_GT(pictures, 100);
}

namespace {

std::string Dot() { return Picture::EncodePng(1, 1, std::array{Color32{255, 0, 0, 255}}); }

// Offers Coin both as an icon and as a head, Mole only as a head, and an icon Gone whose pack does
// not exist. This lets tests try the order of lookup and a load that fails. Scripts ask for icons
// by the id in the table: 2 is Coin.
class TextWithPictures : public GameWithPacks {
protected:
    TextWithPictures()
        : GameWithPacks({{"icons/Coin.png", Dot()},
                         {"icons/Egg.png", Dot()},
                         {"heads/Mole.png", Dot()},
                         {"heads/Coin.png", Dot()},
                         {"lua/Config/client/ABFileConfigHead.json",
                          R"({"id": [1, 2], "ab_name": ["heads", "heads"], "asset_name": ["Mole", "Coin"]})"},
                         {"lua/Config/client/ABFileConfigIcon.json",
                          R"({"id": [1, 2, 3], "ab_name": ["icons", "icons", "gone"], "asset_name": ["Egg", "Coin", "Gone"]})"}}) {
        SceneObject* const object = SceneObject::Create("Notice");
        object->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
        RectTransform::OfOrMake(*object).SetSizeDelta({400, 200});
        Notice = object->AddComponent<TextPic>();
        Notice->SetFontSize(20);
        State->Globals().Set("notice", Notice.Get());
        // Each call of hear ends with a semicolon, so one string keeps both the number and the
        // order of the calls.
        Run("Heard = '' function hear(...) Heard = Heard .. table.concat({...}, ' ') .. ';' end");
    }

    void Show(const std::string& text) {
        Notice->SetText(text);
        FinishLoads();
        Loop.Run();
    }
    // Returns the sprite and the width of each enabled image.
    std::vector<std::string> Images() {
        std::vector<std::string> images;
        for (Component* component : Notice->GetSceneObject().GetComponentsInChildren(Class<Image>::Info())) {
            const auto& image = static_cast<Image&>(*component);
            // Images that the present text does not need may stay as children for later texts, so
            // only enabled ones count as shown.
            if (image.IsEnabled())
                images.push_back(
                    (image.GetSprite() ? image.GetSprite()->Name() : "none") + " " + ToText(image.GetRectTransform().Size().x));
        }
        return images;
    }
    // Returns the left edge of this UTF-16 code unit, halfway up its line.
    Vector2 PlaceOf(int unit) {
        // Unit 9, for example, begins at vertex 36. The division turns pixels into the units of
        // the RectTransform, and 8 units down leads into a line of font size 20.
        const Vertex corner = Notice->Generator().Vertices()[4 * unit];
        return Vector2(corner.Position) / Notice->PixelsPerUnit() - Vector2(0, 8);
    }
    // Taps at this place, and returns what scripts heard.
    std::string Tap(Vector2 place) {
        // Fingers are given in screen pixels, so the place goes from the text's own space to the
        // world and then to the screen. Press and release get a frame each.
        const Vector3 pixel = UIManager::GetInst()->UICamera()->WorldToScreenPoint(Notice->GetRectTransform().TransformPoint(place));
        InputFeed::FingerDown(1, {pixel.x, pixel.y});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run();
        return Run("local heard = Heard Heard = '' return heard");
    }

    Ref<TextPic> Notice;
};

}  // namespace

TEST_F(TextWithPictures, ShowsThemInTheirPlaces) {
    Show("10 <quad name=Coin size=32 width=1 /><quad name= Egg  size=50% width=1 /><quad name=Lost size=8.5 width=1 />");
    // The spaces around Egg don't count as part of its name. Lost is in neither table, so no image
    // is enabled for it.
    EXPECT_THAT(Images(), ElementsAre("Coin 32", "Egg 20")) << "and no white square for what no table has";
    const auto* const coin = Notice->GetSceneObject().GetComponentInChildren<Image>();
    // Three units stand before the tag, so it starts at unit 3, and 4 * 3 + 3 = 15 is the last of
    // the four vertices of that unit. The image is expected 20 to the right of this corner and 10
    // above it.
    const Vector2 place = Vector2(Notice->Generator().Vertices()[4 * 3 + 3].Position) / Notice->PixelsPerUnit();
    EXPECT_EQ(coin->GetRectTransform().AnchoredPosition(), place + Vector2(20, 10));

    // Pictures of heads are found, too, unless an icon has the same name.
    Show("<quad name=Mole size=10 width=1 /><quad name=Coin size=20 width=1 />");
    EXPECT_THAT(Images(), ElementsAre("Mole 10", "Coin 20"));
    EXPECT_EQ(UIConfig::GetUIConfig("Coin")->ABName(), "icons");

    // The next text takes the same images.
    Show("<quad name=Egg size=10 width=1 />");
    EXPECT_THAT(Images(), ElementsAre("Egg 10"));
    Show("nothing");
    EXPECT_THAT(Images(), IsEmpty());
    // The next picture can't take this image again and needs a new one. The pointer must not be
    // used from here on.
    Destroy(&coin->GetSceneObject());
    Loop.Run();
    Show("<quad name=Coin size=10 width=1 />");
    EXPECT_THAT(Images(), ElementsAre("Coin 10"));

    // A picture behind the last line that there is room for has no place. It is hidden: otherwise, it would stand somewhere in the text.
    Notice->GetRectTransform().SetSizeDelta({100, 30});
    Show("A text that is too long for <quad name=Coin size=10 width=1 />");
    EXPECT_THAT(Images(), IsEmpty());
    // Only the size changes, not the text, so the new layout alone has to bring the hidden picture
    // back.
    Notice->GetRectTransform().SetSizeDelta({400, 200});
    Loop.Run();
    EXPECT_THAT(Images(), ElementsAre("Coin 10"));

    // The image of a picture is destroyed in the frame in which the text changes.
    Notice->SetText("<quad name=Egg size=10 width=1 />");
    Destroy(&Notice->GetSceneObject().GetComponentInChildren<Image>()->GetSceneObject());
    FinishLoads();
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TextWithPictures, LinksCanBeTapped) {
    Run(R"(
        listener = function(name) hear('event', name) end
        notice.onHrefClick:Add(listener)
        notice.luaFunction = function(name, place, world, middle) hear(name, place.x > -200 and 'there', middle.x) end
    )");
    Show("To the <a href=shop>shop</a>, or\n<a href=\"home\">back home</a>.");
    // Units count in the text without its tags: 1 lies in "To", 9 in "shop" and 21 in "home". The
    // event is called before luaFunction, and quotation marks stay part of the name.
    EXPECT_EQ(Tap(PlaceOf(1)), "");
    EXPECT_EQ(Tap(PlaceOf(9)), "event shop;shop there 0;");
    EXPECT_EQ(Tap(PlaceOf(21)), "event \"home\";\"home\" there 0;");
    // Assigning a function replaces the listener that was added before, so "event" is no longer
    // heard.
    Run("notice.onHrefClick = function(name) hear('other', name) end notice.luaFunction = nil");
    EXPECT_EQ(Tap(PlaceOf(9)), "other shop;");
    Run("notice.onHrefClick = nil");
    EXPECT_EQ(Tap(PlaceOf(9)), "");

    // A link that begins at the left edge and wraps has one box over both lines. A tap on the next link, which lies in
    // this box, only counts for the next link.
    Run("notice.luaFunction = function(name) hear(name) end");
    Show("<a href=long>a link that goes on in the next line from its very start</a> and <a href=next>another</a>");
    // The first link has 56 units and the words behind it 5, so the second link begins at unit 61,
    // and 64 lies in it.
    EXPECT_EQ(Tap(PlaceOf(64)), "next;");
    EXPECT_EQ(Tap(PlaceOf(5)), "long;");

    // The function of a link may replace the text, and with it all links. One tap still calls the function only once.
    Run("notice.luaFunction = function(name) hear(name) notice.Text = 'Thank you' end");
    Show("A long way to go until the end of the line: <a href=on>here it goes on and on</a>");
    // The link begins at unit 44. Its function changes the text during the tap, and the new text
    // has no link to answer the next one.
    EXPECT_EQ(Tap(PlaceOf(50)), "on;");
    EXPECT_EQ(Tap({0, 0}), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

// The field is empty, so it has to enable the notice, its placeholder. This must work although the
// field's own text sits on a child image of the notice, among those that show its pictures.
TEST_F(TextWithPictures, IsShownByAFieldWhoseTextStandsOnOneOfItsPictures) {
    SceneObject* const picture = SceneObject::Create("Picture");
    picture->SetParent(&Notice->GetSceneObject(), false);
    picture->AddComponent<Image>();
    auto* const field = SceneObject::Create("Field")->AddComponent<InputField>();
    field->SetTextComponent(picture->AddComponent<Text>());
    field->SetPlaceholder(Notice.Get());
    Notice->SetEnabled(false);
    Show("<quad name=Coin size=24 width=1 />, then <quad name=Egg size=30 width=1 />");
    EXPECT_TRUE(Notice->IsEnabled());
    EXPECT_THAT(Images(), ElementsAre("Coin 24", "Egg 30"));
}

// A text that changes asks for its pictures again. In the middle of this, no callback of a script that waits for the same picture may run.
// Here, the picture's pack is closed while the picture loads, and then opened again by another request.
TEST_F(TextWithPictures, AskForThemWithoutCallingOthersWhoDo) {
    auto* const field = SceneObject::Create("Field")->AddComponent<InputField>();
    // Without any height, a switch to Truncate leaves no room for the line, so cut really changes
    // the layout.
    Notice->GetRectTransform().SetSizeDelta({4000, 0});
    field->SetTextComponent(Notice.Get());
    field->SetText("<quad name=Coin size=9 width=1 />");
    Run(R"(
        function cut() notice.Downwards = VerticalOverflow.Truncate end
        UITools.LoadSpriteAsync(UIConfigTypeEnum.Icon, 2, function() hear('comes') cut() end)
    )");
    Loop.Run();
    Packs().RemoveAssetBundle("icons.vantor3d");
    // The request for icon 1 opens the pack again. Icon 3 has no pack, so its callback comes first
    // and cuts the text while Coin is still awaited. If this ran the waiting callback at once,
    // "comes" would stand between "cut" and "is cut".
    Run(R"(
        UITools.LoadSpriteAsync(UIConfigTypeEnum.Icon, 1, function() end)
        UITools.LoadSpriteAsync(UIConfigTypeEnum.Icon, 3, function() hear('cut') cut() hear('is cut') end)
    )");
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(Run("return Heard"), "cut;is cut;comes;");
}

// The notice is used after each step, so it must outlive scene changes, inactive phases and the
// loss of its images, and still show a normal text at the end.
TEST_F(TextWithPictures, BearsWhateverHappensToItsImages) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    Run("notice.luaFunction = function(name) notice.Text = name end");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 1000); round > 0; --round) {
        const auto images = Notice->GetSceneObject().GetComponentsInChildren(Class<Image>::Info(), true);
        switch (below(8)) {
        case 0: Notice->GetSceneObject().SetActive(!Notice->GetSceneObject().IsActive()); break;
        case 1: ChangeScene(); break;
        case 2: Loop.Run(); break;
        case 3:
            if (!images.empty())
                Destroy(&images[below(static_cast<int>(images.size()))]->GetSceneObject());
            break;
        case 4: {
            // Calls the handler without the event system, so a tap may also arrive while the
            // notice is inactive. The positions cover 400 by 200 pixels.
            auto tap = std::make_shared<PointerEvent>();
            tap->Position = {static_cast<float>(467 + below(400)), static_cast<float>(275 + below(200))};
            tap->PressCamera = UIManager::GetInst()->UICamera();
            Notice->OnPointerClick(*tap);
            break;
        }
        default: {
            static const std::array<std::string, 6> pieces{
                "<quad name=Coin size=20 width=1 />",
                "<quad name=Egg size=20 width=1 />",
                "<quad name=Lost size=20 width=1 />",
                "<a href=gone>a link that may go on in the next line</a>",
                "words ",
                "\n"};
            std::string text;
            for (int count = below(12); count > 0; --count)
                text += pieces[below(pieces.size())];
            Notice->SetText(text);
        }
        }
    }
    Notice->GetSceneObject().SetActive(true);
    Loop.Run();
    // Far more pictures than anybody can see.
    std::string crowd;
    // The next text replaces this one before a frame runs, and no picture of the crowd may remain
    // enabled.
    for (int count = 0; count < 50'000; ++count)
        crowd += "<quad name=Egg size=1 width=1 />";
    Notice->SetText(crowd);
    Show("<quad name=Egg size=20 width=1 />");
    EXPECT_THAT(Images(), ElementsAre("Egg 20"));
    EXPECT_THAT(Errors(), IsEmpty());
}
