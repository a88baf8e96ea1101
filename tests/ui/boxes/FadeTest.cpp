#include "client/framework/Client.h"
#include "client/ui/boxes/UI_FadeInOut_Manager.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::string Template(const std::string& name) {
    return "return Object '" + name + "' {RectTransform, UI_FadeInOut_Update {m_Image_Black = 'Black'}," +
           "Object 'Black' {Image {Color = '#00000000', RaycastTarget = false}}}";
}

class Fades : public GameWithPacks {
protected:
    Fades()
        : GameWithPacks({{"screens/Usual.lua", Template("UI_FadeInOut_Panel")},
                         {"screens/OfReviewers.lua", Template("UI_Review_FadeInOut_Panel_")}}) {
        Run(R"(
            Heard = {}
            function hear(what) return function() Heard[#Heard + 1] = what end end
            fade = UI_FadeInOut_Manager.GetInst()
        )");
    }

    // "0.5 blocks": half black, and nothing below can be touched; "none" when there is no panel.
    std::string Seen(int frames = 0) {
        Loop.Run(frames);
        const SceneObject* const black = SceneObject::Find("Black");
        if (!black)
            return "none";
        const auto* const image = black->GetComponent<Image>();
        return ToText(image->GetColor().a) + (image->IsRaycastTarget() ? " blocks" : "");
    }
    std::string Heard() { return Run("local heard = table.concat(Heard, ' ') Heard = {} return heard"); }
};

}  // namespace

TEST_F(Fades, CoverTheScreenAndSayWhenTheyHave) {
    FinishLoads();
    EXPECT_EQ(Seen(), "0");
    EXPECT_EQ(Run("fade:FadeIn(2, hear 'script', hear 'callback')"), "");
    EXPECT_EQ(Seen(), "0 blocks");
    EXPECT_EQ(Seen(1), "0.5 blocks");  // a new tween makes two steps in its first frame
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(Seen(4), "1");
    EXPECT_EQ(Heard(), "script callback");

    // A second fade takes over the black image, but the functions of both are called when their time is over.
    Run("fade:FadeIn(1, hear 'first', nil) fade:FadeOut(2, nil, hear 'second')");
    EXPECT_EQ(Seen(), "1 blocks");
    EXPECT_EQ(Seen(3), "0.25 blocks");
    EXPECT_EQ(Heard(), "first");
    EXPECT_EQ(Seen(2), "0");
    EXPECT_EQ(Heard(), "second");

    Run("fade:FadeIn(0, nil, hear 'at once')");
    EXPECT_EQ(Seen(), "1");
    Loop.Run();
    EXPECT_EQ(Heard(), "at once");

    // A fade that is closed doesn't call back.
    Run("fade:FadeOut(1, hear 'closed', nil) fade:CloseUI()");
    EXPECT_EQ(Seen(5), "none");
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(Run("return UI_FadeInOut_Manager.IsExist()"), "False");
    EXPECT_THAT(Run("fade:FadeIn(1)"), HasSubstr("no overload for method"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Fades, BeginWhenTheirPanelIsThere) {
    const struct {
        const char *Asked, *Seen, *Heard;
    } cases[] = {
        {"", "0", ""},
        {"fade:FadeIn(1, hear 'a', hear 'b')", "1", "a b"},
        {"fade:FadeOut(1, hear 'a', hear 'b')", "0", "a b"},
        {"fade:FadeIn(0, hear 'a', nil)", "1", "a"},
        {"fade:FadeIn(-1, hear 'a', nil)", "0", ""},
        {"fade:FadeIn(1, hear 'a', nil) fade:FadeIn(1, nil, hear 'b')", "1", "b"},
        {"fade:FadeIn(1, hear 'a', hear 'b') fade:FadeOut(2, hear 'c', hear 'd')", "1", "c d"},
        // The panel of the closed fade is still loading, and mustn't stay once it is there.
        {"fade:FadeIn(1, hear 'a', nil) fade:CloseUI() fade = UI_FadeInOut_Manager.GetInst() fade:FadeOut(1, hear 'b', nil)", "0", "b"},
    };
    for (const auto& [asked, seen, heard] : cases) {
        Run("old = fade fade:CloseUI()");
        ChangeScenesForLong();  // so that the panel's pack has to be loaded again
        Run("fade = UI_FadeInOut_Manager.GetInst() old:CloseUI()");  // closing the old instance again doesn't close the new one
        EXPECT_TRUE(UI_FadeInOut_Manager::IsExist());
        Run(asked);
        EXPECT_EQ(Seen(), "none");
        FinishLoads();
        EXPECT_EQ(Seen(8), seen) << asked;
        EXPECT_EQ(Heard(), heard) << asked;
    }
    Run("fade:CloseUI()");
    ChangeScenesForLong();
    Run("fade = UI_FadeInOut_Manager.GetInst() fade:FadeIn(1, hear 'a', nil) fade:CloseUI()");
    FinishLoads();
    EXPECT_EQ(Seen(5), "none");
    EXPECT_EQ(Heard(), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

// Scripts may close a fade in the function that is called at its end.
TEST_F(Fades, MayBeClosedByTheirOwnEnd) {
    FinishLoads();
    for (const char* form : {"function() fade:CloseUI() end, hear 'callback'", "hear 'script', function() fade:CloseUI() end"}) {
        Run(std::string("fade = UI_FadeInOut_Manager.GetInst() fade:FadeOut(1, ") + form + ")");
        FinishLoads();
        EXPECT_EQ(Seen(5), "none");
        EXPECT_NE(Heard(), "");
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Fades, ReviewersHaveTheirOwn) {
    EXPECT_EQ(Run("return fade.PrefabName"), "UI_FadeInOut_Panel");
    Client::IsIOSSPMode = true;
    EXPECT_EQ(Run("return fade.PrefabName"), "UI_FadeInOut_Panel");
    EXPECT_EQ(Run("return UI_FadeInOut_Manager.New().PrefabName"), "UI_Review_FadeInOut_Panel_");
    Run("fade:CloseUI() UI_FadeInOut_Manager.GetInst():FadeIn(1, nil, nil)");
    FinishLoads();
    EXPECT_EQ(Seen(5), "1");
    EXPECT_THAT(Errors(), IsEmpty());
}
