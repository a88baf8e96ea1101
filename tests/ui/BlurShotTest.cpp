/*
 * Takes blurred pictures of a screen with known colours, mounts them behind a panel and checks
 * what is shown, how large it is and how long it lives. The fixture draws blue with a red panel
 * over the right half, and hands the panel under test to scripts as `panel`. A snapshot has to
 * come before a mount, or nothing is shown. The BlurShotManager instance is reached from all tests
 * here, so the fixture's destructor removes what is still mounted.
 */
#include "client/looks/MirrorReflection.h"
#include "client/ui/BlurShotManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectTransform.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::IsEmpty;

namespace {

// A blue scene, and over its right half a red panel.
class BlurShot : public GameWithPacks {
protected:
    BlurShot()
        : GameWithPacks({{"resources/UIPrefab/UI_BlurBackgroundShot.lua",
                          "return Object 'UI_BlurBackgroundShot' {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}}, RawImage}"}}) {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->SetClearing(ClearMode::Color);
        eye->SetBackground({0, 0, 1, 1});
        eye->SetCullingMask(1);
        Half = AddPanel("Half");
        Half->AddComponent<Image>()->SetColor({1, 0, 0, 1});
        RectTransform::OfOrMake(*Half).SetAnchors({0.5f, 0}, {1, 1});
        Panel = AddPanel("Panel");
        RectTransform::OfOrMake(*Panel).SetAnchors({0, 0}, {1, 1});
        SceneObject::Create("List")->SetParent(Panel, false);
        State->Globals().Set("panel", Panel);
        Loop.Run();
    }
    ~BlurShot() override { BlurShotManager::Instance()->Remove(); }

    static SceneObject* AddPanel(const char* name) {
        SceneObject* const panel = SceneObject::Create(name);
        panel->SetLayer(Layers::UI);
        panel->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
        // With no size of its own, a panel covers just the area between its anchors, such as {0.5,
        // 0} to {1, 1} for the right half.
        RectTransform::OfOrMake(*panel).SetSizeDelta({});
        return panel;
    }
    static SceneObject* Mounted() { return Panel->FindChild("UI_BlurBackgroundShot(Clone)"); }
    static RenderTexture* Shown() { return dynamic_cast<RenderTexture*>(Mounted()->GetComponent<RawImage>()->GetTexture()); }
    // Returns a colour from the middle row of the mounted picture, at `place` hundredths of its width.
    static Color32 ColorAt(int place) {
        // ReadPixels reads from the active render texture, which is reset afterwards because a
        // test checks that none is left active. `place` has to stay below 100: in a picture 333
        // wide, 10 gives column 33, but 100 would give column 333, past the last.
        RenderTexture::SetActive(Shown());
        auto* const read = new Texture2D(Shown()->Width(), Shown()->Height());
        read->ReadPixels({0, 0, static_cast<float>(read->Width()), static_cast<float>(read->Height())}, 0, 0);
        RenderTexture::SetActive(nullptr);
        return read->GetPixel(read->Width() * place / 100, read->Height() / 2);
    }

    static inline SceneObject *Half = nullptr, *Panel = nullptr;
};

}  // namespace

TEST_F(BlurShot, LiesBehindWhatThePanelShows) {
    Run("BlurShotManager.Lua_Mount(panel, 0)");
    EXPECT_FALSE(Mounted()) << "there is no picture yet";
    SceneObject::Create("Lake")->AddComponent<MirrorReflection>();
    // The second mount on the same panel changes nothing: there is still one picture beside the
    // list, at the depth 3 of the first call.
    Run("BlurShotManager.Lua_Snapshot() BlurShotManager.Lua_Mount(panel, 3) BlurShotManager.Lua_Mount(panel, 0)");
    ASSERT_EQ(Panel->ChildCount(), 2);
    EXPECT_EQ(Panel->Child(0), Mounted());
    EXPECT_EQ(Mounted()->GetTransform().LocalPosition(), Vector3(0, 0, 3));
    EXPECT_EQ(Shown()->Width(), Screen::Width() / 4);
    EXPECT_EQ(Shown()->Height(), Screen::Height() / 4);
    EXPECT_EQ(ColorAt(10), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(ColorAt(90), (Color32{255, 0, 0, 255}));
    // Blue and red meet here, and the blur must have mixed them.
    const Color32 edge = ColorAt(50);
    EXPECT_GT(edge.r, 30);
    EXPECT_GT(edge.b, 30);
    EXPECT_FALSE(RenderTexture::Active());
    EXPECT_EQ(SceneObject::Find("LakeReflectionEye")->GetComponent<Camera>()->Target()->Width(), Screen::Width() / 2)
        << "the lake isn't blurred, too";

    // A picture that is still shown outlives the next snapshot.
    const Ref<RenderTexture> first = Shown();
    Run("BlurShotManager.Lua_Snapshot(0, 1.5, 3.7)");
    ASSERT_TRUE(first);
    Run("BlurShotManager.Lua_Remove() BlurShotManager.Lua_Remove()");
    Loop.Run();
    EXPECT_FALSE(Mounted());
    EXPECT_FALSE(first) << "nobody shows it any more";
    Run("BlurShotManager.Lua_Snapshot(40, 0, -1) BlurShotManager.Lua_Mount(panel, 0)");  // 40 counts as 8
    // The first argument halves the size that many times: 1334 >> 8 is 5. A screen narrower than
    // 256 would give 0, hence the lower limit of 1.
    EXPECT_EQ(Shown()->Width(), std::max(Screen::Width() >> 8, 1));
    // Of two mounted pictures, Lua_Remove only removes the later one. Their texture lives on while the first panel still shows it.
    const Ref<RenderTexture> last = Shown();
    SceneObject* const second = AddPanel("Second");
    State->Globals().Set("second", second);
    Run("BlurShotManager.Lua_Mount(second, 0) BlurShotManager.Lua_Remove()");
    Loop.Run();
    EXPECT_EQ(second->ChildCount(), 0);
    EXPECT_EQ(Shown(), last.Get());
    // The picture is destroyed without a call to Lua_Remove, and its texture still has to be
    // released.
    DestroyNow(Mounted());
    Loop.Run();
    EXPECT_FALSE(last);
    Run("BlurShotManager.Lua_Snapshot(31, 1, 1) BlurShotManager.Lua_Snapshot(2, 0, 2e9)");  // more than 100 iterations count as 100
    // One argument is refused, while none and three are accepted. pcall returns false and the
    // message, of which select picks the message.
    EXPECT_THAT(Run("return select(2, pcall(BlurShotManager.Lua_Snapshot, 1))"),
                testing::HasSubstr("invalid arguments to method: BlurShotManager.Lua_Snapshot"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BlurShot, ReachesTheEdgesOfWideScreens) {
    // In a UI 750 units high, 2400 x 1080 pixels are 1666.67 units wide. The numbers fit panels
    // that end at 1500 units, the width for 2160: the 166.67 left over are split into 83.33 on
    // each side.
    const struct {
        int Width;
        float Beyond;
    } cases[] = {{1920, 0}, {2160, 0}, {2400, 83.333f}};
    for (const auto& [width, beyond] : cases) {
        Screen::SetResolution(width, 1080);
        Loop.Run(2);
        BlurShotManager::Instance()->Snapshot();
        BlurShotManager::Instance()->Mount(Panel, 0);
        const RectTransform& rect = RectTransform::OfOrMake(*Mounted());
        EXPECT_NEAR(rect.OffsetMin().x, -beyond, 0.01f) << width;
        EXPECT_NEAR(rect.OffsetMax().x, beyond, 0.01f) << width;
        // A panel that already has a picture keeps it when mounted again, so each round has to
        // clear the last one.
        BlurShotManager::Instance()->Remove();
        Loop.Run();
    }
}

TEST_F(BlurShot, IsNotPulledOutOfShapeWhenThePhoneIsUnfolded) {
    BlurShotManager::Instance()->Snapshot();
    BlurShotManager::Instance()->Mount(Panel, 0);
    const auto* const image = Mounted()->GetComponent<RawImage>();
    // The picture keeps the shape 1334 : 750 of the screen it was taken on, and a part with the
    // shape of the new screen is shown. A square takes 750 / 1334 = 0.56 of the width; 2 : 1 takes
    // the full width, but 0.89 of the height. The last case brings back the whole picture.
    const struct {
        int Width, Height;
        Vector2 Part;
    } cases[] = {{1000, 1000, {750 / 1334.0f, 1}}, {2000, 1000, {1, 0.5f * 1334 / 750}}, {1334, 750, {1, 1}}};
    for (const auto& [width, height, part] : cases) {
        Screen::Resize(width, height);
        Loop.Run(3);
        EXPECT_NEAR(image->UvRect().width, part.x, 0.01f) << width;
        EXPECT_NEAR(image->UvRect().height, part.y, 0.01f) << width;
    }
}
