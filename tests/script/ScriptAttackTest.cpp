/*
 * Checks that errors and extreme input from Lua chunks cost at most a part of a frame, and that
 * the loop and the Lua state still answer afterwards. The tests build objects on a panel, hand
 * chunks to Run, which returns an empty text if a chunk neither fails nor returns anything, and
 * then run frames, as some consequences only show there. Lua globals such as `label`, `page` and
 * `latest` carry state from one chunk to later ones, so the order of the chunks matters.
 */
#include "engine/object/Class.h"
#include "engine/ui/Text.h"
#include "tests/ui/panels/ScriptPanel.h"

#include <sys/resource.h>

namespace {

// Throws while a touch looks for its target, where no caller expects errors.
class Mine : public Behaviour, public RaycastFilter {
public:
    // The error leaves through the engine's search for a target, which Press sets off in the first
    // test.
    bool IsRaycastLocationValid(Vector2, Camera*) override { throw std::runtime_error("boom"); }

private:
    static const Class<Mine> s_Class;
};
const Class<Mine> Mine::s_Class("Test.Mine", [](Builder<Mine>& c) { c.Base<Behaviour>(); });

class ScriptAttack : public ScriptPanel {};

}  // namespace

TEST_F(ScriptAttack, AnErrorThatNobodyTakesEndsNoMoreThanAPhaseOfAFrame) {
    AddControl<Mine>("mine");
    // The witness stands for the rest of the game: its updates show that the phases after the
    // failed one still run.
    Witness::Create("Witness")->SetLoud();
    Loop.Run();
    // Empties the list, so that the check below sees only what follows the press.
    Happened();
    Press("mine");
    EXPECT_THAT(Happened(), testing::ElementsAre("Witness updates", "Witness updates late"));
    EXPECT_THAT(Logged().back().Text, testing::HasSubstr("boom"));
}

// Whatever a hostile script does to things that native code is using, the game goes on.
TEST_F(ScriptAttack, TheGameGoesOn) {
    // This pointer is used again after the last chunk, so no chunk may destroy the label itself.
    auto* const label = Add<Text>("label", {}, {400, 100});
    label->SetText("abc");
    Set("label", label);
    Loop.Run(2);

    // Later entries build on earlier ones: the field uses `page` and `deep` from the entry before
    // it, and the last one samples after NavMeshSurface components were added. Among the depths,
    // every third is NaN (i = 3), which compares as false with everything and so breaks the order
    // that sorting relies on; the others are i % 7, from 0 to 6. Counting `open`, the deep text
    // sits on the 1000th rect of its chain. In the second Hydra, each destroyed component adds
    // two, so the rounds would grow as 1, 2, 4, 8.
    const std::pair<const char*, const char*> attacks[] = {
        {"a font's picture has no room for anything", "label.MainTexture:Resize(1, 4096) label.Text = 'defg'"},
        {"a font's picture is gone", "label.MainTexture:DestroyNow() label.Text = 'hijk'"},
        {"depths that no order can hold",
         "for i = 1, 100 do SceneObject.New('eye'):AddComponent(Camera).Depth = i % 3 == 0 and 0/0 or i % 7 end"},
        {"a name that would take minutes to compare with all that there are", "pcall(function() return SceneObject[('x'):rep(3e7)] end)"},
        {"a log on the screen, and a line as long as a library", "SceneObject.New('log'):AddComponent(LogViewer) print(('x'):rep(3e7))"},
        {"pictures of a text that stands too deep for them",
         R"(local function Add(parent)
                local rect = SceneObject.New('rect'):AddComponent(RectTransform)
                rect:SetParent(parent, false)
                rect.AnchorMin, rect.AnchorMax = Vector2.New(0, 0), Vector2.New(1, 1)
                return rect
            end
            local open, closed = Add(), Add()
            closed.SizeDelta = Vector2.New(300, 300)
            closed.SceneObject:SetActive(false)
            page = Add(open)
            local place = page
            for i = 1, 998 do place = Add(place) end
            deep = place.SceneObject:AddComponent(TextPic)
            deep.Text = '<quad name=x size=9 width=1 />'
            page:SetParent(closed, false)
            assert(not page.SceneObject.IsActiveInHierarchy, 'half of the way')
            page:SetParent(open, false))"},
        {"and a field with that text",
         "local field = page.SceneObject:AddComponent(InputField) field.TextComponent = deep pcall(field.OnPointerDown, field, PointerEvent.New())"},
        {"what is destroyed comes back for ever",
         R"(local body = SceneObject.New('Hydra')
            Hydra = {OnDestroy = function()
                body:AddComponent('NavMeshSurface')
                body:AddComponent(VantorFramework.LuaBehaviour)
            end}
            body:AddComponent(VantorFramework.LuaBehaviour)
            body:DestroyNow())"},
        {"twice as much of it comes back each time",
         R"(local body = SceneObject.New('Hydra')
            Hydra = {OnDestroy = function()
                body:AddComponent(VantorFramework.LuaBehaviour)
                body:AddComponent(VantorFramework.LuaBehaviour)
            end}
            body:AddComponent(VantorFramework.LuaBehaviour)
            body:DestroyNow())"},
        {"and is asked for its ground", "NavMesh.Sample(Vector3.New(0, 0, 0), 5)"},
    };
    for (const auto& [what, attack] : attacks) {
        EXPECT_EQ(Run(attack), "") << what;
        Loop.Run(3);
        // The chunk itself may have passed and the frames may have run, yet only an answer shows
        // that the Lua state still works.
        EXPECT_EQ(Run("return 'on'"), "on") << what;
    }
    // The first chunk made the picture 1 wide and the second destroyed it, so a greater width
    // means that the label has a usable one again.
    EXPECT_GT(label->MainTexture()->Width(), 1);
}

// Each link of a chain holds the one before. When the last one is freed, all others follow: recursion would overflow the stack.
TEST_F(ScriptAttack, ChainsMayBeLongerThanTheStackIsDeep) {
    rlimit usual;
    getrlimit(RLIMIT_STACK, &usual);
    // Only the soft limit shrinks, as an ordinary process couldn't raise a lowered hard limit
    // again. 4 << 20 is 4194304 bytes, which leaves about 41 bytes for each of the 100000 links:
    // too few for a nested call per link.
    const rlimit small{4 << 20, usual.rlim_max};
    setrlimit(RLIMIT_STACK, &small);
    // Each chunk replaces `latest` by a link that holds the former one. The routine clears its
    // upvalue `before`, so that what it hands back is all that holds the former link.
    const std::pair<const char*, const char*> links[] = {
        {"a routine that waits for the last one",
         R"(local before = latest
            latest = RoutineBridge.Wrap(function()
                local other = before
                before = nil
                return true, '', other
            end)
            latest:Advance())"},
        {"a list with the last one in it", "latest = VantorFramework.Util.CallMethod('_G', 'Latest')"},
    };
    for (const auto& [what, link] : links) {
        // Makes a chain in which each link is only held by the next one, and the last link by `latest`.
        Run("function Latest() return latest end for i = 1, 1e5 do " + std::string(link) + " end collectgarbage()");
        Loop.Run(2);
        // The assert makes sure that there is a chain to free, as freeing nothing would pass as
        // well.
        EXPECT_EQ(Run("assert(latest) latest = nil collectgarbage()"), "") << what;
        Loop.Run(2);
    }
    // The limit belongs to the whole process, so later tests would otherwise run with the small
    // one.
    setrlimit(RLIMIT_STACK, &usual);
}
