/*
 * Drives ShowUIModel and ShowCharacterModel, mostly through scripts, and checks the dolls, lights,
 * cameras and pictures they put on a screen. Models load in the background, so a test makes its
 * requests, may change or remove them while they load, and calls FinishLoads and a frame before it
 * looks at the models. Later calls name a doll by the id that its creation returned. What was
 * removed is looked for in the scene and in the pools, and the last test does so after thousands
 * of random calls.
 */
#include "client/actors/dolls/ShowUIModel.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Light.h"
#include "engine/object/Class.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectTransform.h"
#include "tests/Fuzz.h"
#include "tests/actors/dolls/DollTest.h"

#include <random>

namespace {

// A screen that shows models. Scripts have it in variables: `page` is the parent for models, `image` is for a picture of one, and `show`
// and `single` are the ShowUIModel and the ShowCharacterModel.
class ScreenModels : public DollTest {
protected:
    ScreenModels() {
        Screen::SetResolution(1334, 1125);  // 1.5 times as high as the 750 pixels for which the interface was made
        UIManager::GetInst()->OnStarted();
        // The anchors and the size of the page differ from each other and from zero in places, so
        // that a test can see whether a doll takes them over from its parent.
        Run("page = SceneObject.New('Page'):AddComponent(RectTransform)"
            "page:SetParent(SceneObject.FindWithTag('GUIRoot').Transform, false)"
            "page.AnchorMin = Vector2(0, 0) page.AnchorMax = Vector2(0.5, 1) page.SizeDelta = Vector2(-20, 0)"
            "image = SceneObject.New('Image'):AddComponent(RawImage)"
            "show = LuaHelper.GetShowUIModel() single = ShowCharacterModel.GetInst()");
        Loop.Run();
        UIManager::SetUICameraOrthographicSize(5);
    }
    // Gives null for a missing object as well as for one without a DollControl, so tests can use
    // it to check that a doll is gone.
    static DollControl* Find(const std::string& name) {
        SceneObject* const object = SceneObject::Find(name);
        return object ? object->GetComponent<DollControl>() : nullptr;
    }
    static std::vector<Light*> Lights(const std::string& name) {
        std::vector<Light*> lights;
        for (Component* const light : SceneObject::FindComponents(Class<Light>::Info()))
            if (light->Name() == name)
                lights.push_back(static_cast<Light*>(light));
        return lights;
    }
};

}  // namespace

TEST_F(ScreenModels, StandAmongTheControlsInTheLightOfTheirSide) {
    ASSERT_EQ(Run("hero = show:CreateUIModel(1, 'Hero', 4, 30, 40, page)"
                  "egg = show:CreateUIModel(2, 'Egg', 4, 0, 0, page)"
                  "third = show:CreateUIModel(3, 'Egg', 4, 0, 0, page, Vector3(0, 7, 0), 9) return hero ~= egg"),
              "True");
    DollControl* const hero = Find("Hero_1_uidoll");
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->ModelScale, 13);
    EXPECT_NEAR(hero->GetTransform().LocalScale().x, 0.13333f, 1e-5);
    // Side 1 turns its models to 133 degrees and side 2 to the mirror image, 360 - 133 = 227. A
    // rotation in the call, such as the 7 of the third doll, goes before that.
    EXPECT_NEAR(hero->GetTransform().LocalEulerAngles().y, 133, 1e-3);
    const auto& place = static_cast<const RectTransform&>(hero->GetTransform());
    // Scripts count y downward, so their 40 becomes -40 here. Anchors and size are those of the
    // page.
    EXPECT_EQ(place.AnchoredPosition3D(), Vector3(30, -40, 0));
    EXPECT_EQ(place.AnchorMax(), Vector2(0.5f, 1));
    EXPECT_EQ(place.SizeDelta(), Vector2(-20, 0));
    EXPECT_NEAR(Find("Egg_2_uidoll")->GetTransform().LocalEulerAngles().y, 360 - 133, 1e-3);
    EXPECT_NEAR(Find("Egg_3_uidoll")->GetTransform().LocalEulerAngles().y, 7, 1e-3);
    FinishLoads();
    Loop.Run();
    // The layer has to reach the children of the model as well, because the lights below pick what
    // they shine on by layer.
    EXPECT_EQ(hero->ModelObj()->FindChild("Body")->Layer(), Layers::UI);
    EXPECT_EQ(Find("Egg_2_uidoll")->ModelObj()->Layer(), Layers::UI2);

    const auto lights = Lights("UILight_1");
    ASSERT_EQ(lights.size(), 1u) << "for both that aren't on side 2";
    EXPECT_EQ(lights[0]->CullingMask(), Layers::BitOf(Layers::UI));
    EXPECT_EQ(lights[0]->BounceIntensity(), 0);
    EXPECT_EQ(Lights("UILight_2").at(0)->CullingMask(), Layers::BitOf(Layers::UI2));
    // The last call names a light that doesn't exist and must do nothing. A turn of 90 degrees
    // about y takes the light's forward direction from z to x.
    Run("show:ModifyLight(1, 3, 2) show:ModifyLightRotation(1, Vector3(0, 90, 0)) show:ModifyLight(7, 3, 2)");
    EXPECT_EQ(lights[0]->Intensity(), 3);
    EXPECT_GT(lights[0]->GetTransform().Forward().x, 0.99f);
    Run("show:SetLightOn(1, false)");
    // A light that is switched off isn't found any more, so an empty list means off or gone. The
    // next model on this side switches it on again.
    EXPECT_THAT(Lights("UILight_1"), IsEmpty());
    Run("fourth = show:CreateUIModel(1, 'Egg', 4, 500, 0, page, 5)");
    // Egg has been loaded before, so this doll has its model without any FinishLoads or frame in
    // between.
    const DollControl* const fourth = Find("Egg_1_uidoll");
    EXPECT_EQ(fourth->ModelObj()->GetTransform().Position(), fourth->GetTransform().Position()) << "it is seen at once";
    EXPECT_EQ(Lights("UILight_1").size(), 1u);
    // The light belongs to hero, third and fourth together. Three removals come here, but one is a
    // repeat: if it counted, the light would go out while fourth still stands in it.
    Run("show:RemoveModelDoll(hero) show:RemoveModelDoll(third) show:RemoveModelDoll(third)");
    Loop.Run();
    EXPECT_EQ(Lights("UILight_1").size(), 1u);
    Run("show:RemoveModelDoll(fourth)");
    Loop.Run();
    EXPECT_THAT(Lights("UILight_1"), IsEmpty());

    Run("show:ClearAllModeDoll() again = show:CreateUIModel(1, 'Hero', 4, 0, 0, page) show:RemoveModelDoll(again)");
    Loop.Run();
    EXPECT_EQ(InUse("Hero") + InUse("Egg"), 0);
    EXPECT_EQ(Run("return page.ChildCount"), "0") << "the one that was still loading leaves nothing, either";
    EXPECT_THAT(Errors(), IsEmpty());
    // Run returns the message of a failed script as its result, so a call with missing or surplus
    // arguments can be compared as text.
    EXPECT_EQ(Run("return show:CreateUIModel(1, 'Hero', 4, 0, 0)"), "invalid arguments to method: ShowUIModel.CreateUIModel");
    EXPECT_EQ(Run("return ShowUIModel.New(1)"), "invalid arguments to ctor method: ShowUIModel.New");
}

TEST_F(ScreenModels, ThatNobodyKnowsLeaveNothing) {
    Run("for i = 1, 3 do show:CreateUIModelRT(i, 'Nobody', true, 50, Vector3(), Vector3(), nil, 64, 64, image, true, function() end) end");
    Loop.Run(2);
    // Neither count can be negative, so a sum of 0 means that both are 0.
    EXPECT_EQ(Count("RTCamera") + Count("UIModelRTLight"), 0);
    // Dolls shown by texture carry their side plus 100 in their names: side 1 gives 101.
    EXPECT_FALSE(Find("Nobody_101_uidoll_rt"));
}

TEST_F(ScreenModels, AreShownByTexture) {
    // The callbacks read id and second, which are set when the calls return, so they must not run
    // before that. The first doll is to be removed while it loads, the second removes itself in
    // its own callback, and the third shares side 2 with the second.
    ASSERT_EQ(Run("id = show:CreateUIModelRT(1, 'Hero', true, 50, Vector3(0, 0, 3), Vector3(0, 180, 0), nil, 64, 64, image, true,"
                  "    function(doll) told = doll.Name .. ' ' .. tostring(show:GetModelObj(id) ~= nil) end)"
                  "second = show:CreateUIModelRT(2, 'Egg', true, 50, Vector3(), Vector3(), nil, 64, 64, nil, true,"
                  "    function() show:RemoveModelDoll(second) end)"
                  "third = show:CreateUIModelRT(2, 'Hero', true, 50, Vector3(), Vector3(), nil, 64, 64, nil, true, function() end)"
                  "show:RemoveModelDoll(id) return show:GetModelObj(id)"),
              "");
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(Run("return told"), "Hero_101_uidoll_rt true") << "it was not known yet when it was to be removed";
    EXPECT_EQ(InUse("Egg"), 0);
    EXPECT_EQ(Run("return show:GetTextureRTObj(id).Name .. image.Texture.Width"), "Image64");
    // Side 1 puts pictured models on layer 9 and side 2 on layer 8, and the Ids still lead to the
    // right ones.
    EXPECT_EQ(Run("return show:GetModelObj(id).Layer .. ' ' .. show:GetModelObj(third).Layer"), "9 8");
    // Unlike the lights of CreateUIModel, this kind isn't shared until its last user goes: third
    // stays on side 2 without one.
    EXPECT_EQ(Lights("UIModelRTLight").size(), 1u) << "that of side 2 has gone with the doll that brought it";
    // Lights for pictures are numbered like the dolls, with 100 added: 101 is that of side 1.
    Run("show:ModifyLight(101, 0.5, 0)");
    EXPECT_EQ(Lights("UIModelRTLight").at(0)->Intensity(), 0.5f);
    Run("show:ClearAllModeDoll()");
    Loop.Run();
    EXPECT_THAT(Lights("UIModelRTLight"), IsEmpty());
    EXPECT_EQ(Count("RTCamera"), 0);
    EXPECT_EQ(InUse("Hero"), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ScreenModels, ComeAlthoughAnothersScriptFails) {
    // Each callback notes its number before it fails. Only if all three run does told end at 3,
    // with three errors and three copies in use.
    Run("for i = 1, 3 do"
        "    show:CreateUIModelRT(2, 'Hero', false, 50, Vector3(), Vector3(), nil, 8, 8, nil, true, function() told = i error('oops ' .. i) end)"
        "end");
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(Run("return told"), "3");
    EXPECT_EQ(Errors().size(), 3u);
    EXPECT_EQ(InUse("Hero"), 3);
    Run("show:ClearAllModeDoll()");
    Loop.Run();
    EXPECT_EQ(InUse("Hero"), 0);
    // Gives unused packs the time to close, which shows that no failed callback keeps one open.
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
}

TEST_F(ScreenModels, DoWhatScriptsWant) {
    Run("id = show:CreateUIModel(1, 'Hero', 4, 0, 0, page)");
    // A length of -1 means that the model hasn't come yet. Playing a clip at that time, or with an
    // id that no doll has, does nothing bad.
    EXPECT_EQ(Run("return show:GetModelAnimationLength(id, AnimType.DIE)"), "-1");
    Run("show:ModelPlayAnimation(id, AnimType.DIE) show:ModelPlayAnimation(0, AnimType.DIE)");
    FinishLoads();
    Loop.Run();
    Run("actor = show:GetModelObj(id):GetComponent(VantorActorCtrl)");
    EXPECT_EQ(Run("return show:GetModelAnimationLength(id, AnimType.DIE)"), "2");
    const auto plays = [this](const char* kind) { return Run(std::string("return actor:IsPlayingAnim(AnimType.") + kind + ")") == "True"; };
    Run("show:DollControlPlayAnimation(SceneObject.Find('Hero_1_uidoll'), AnimType.DIE) show:DollControlPlayAnimation(nil, AnimType.DIE)");
    // 15 frames are 1.875 s, just short of the 2 s of the clip. Five more make 2.5 s, and the idle
    // clip has followed.
    Loop.Run(15);
    EXPECT_TRUE(plays("DIE"));
    Loop.Run(5);
    EXPECT_TRUE(plays("IDLE"));
    EXPECT_FALSE(plays("DIE")) << "it would go on lying there";
    Run("show:ModelPlayAnimation(id, AnimType.DIE)");
    Loop.Run(10);
    // The clip starts over after 1.25 s. At 2.5 s the first run would have ended, and its change
    // to idle must not cut off the second, which lasts until 3.25 s.
    Run("show:ModelPlayAnimation(id, AnimType.DIE)");
    Loop.Run(10);
    EXPECT_TRUE(plays("DIE")) << "the second time has only begun";
    Loop.Run(10);
    EXPECT_FALSE(plays("DIE"));
    Run("show:ModelPlayAnimation(id, AnimType.DRAWCARD_JUMP1)");
    Loop.Run(5);
    // A jump doesn't start over, unlike dying: after 10 frames, or 1.25 s, the first jump of 1 s
    // is done, though the second call was only 0.625 s ago.
    Run("show:ModelPlayAnimation(id, AnimType.DRAWCARD_JUMP1)");
    Loop.Run(5);
    EXPECT_FALSE(plays("DRAWCARD_JUMP1")) << "it jumps on, and doesn't hang in the air after that";
    Run("show:ModelPlayAnimation(id, AnimType.SPE_IDLE)");
    Loop.Run(3);
    EXPECT_TRUE(plays("SPE_IDLE"));

    const Transform& model = Find("Hero_1_uidoll")->ModelObj()->GetTransform();
    Run("show:SetPosAndRot(id, Vector3(1, 2, 3), Quaternion.Euler(0, 90, 0), Vector3(2, 2, 2))");
    EXPECT_EQ(model.Position(), Vector3(1, 2, 3));
    EXPECT_GT(model.Forward().x, 0.99f);
    // The id -1 belongs to no doll, and yet the switch works for this one: the later turn to 0 is
    // ignored and the model still faces backward.
    Run("show:SetRot(id, 180) show:IsSetCustomCtrlModel(-1, true) show:SetRot(id, 0)");
    EXPECT_LT(model.Forward().z, -0.99f) << "scripts move it themselves now";
    // A model is seen while its page is, and until a script hides it.
    const auto isSeen = [&](const char* change) { return Run(change).empty() && model.GetSceneObject().IsActive(); };
    EXPECT_FALSE(isSeen("page.SceneObject:SetActive(false)"));
    EXPECT_TRUE(isSeen("page.SceneObject:SetActive(true)"));
    EXPECT_FALSE(isSeen("show:SetModelActive(id, false)"));
    // Showing the page again must not undo what the script has hidden itself.
    EXPECT_FALSE(isSeen("page.SceneObject:SetActive(false) page.SceneObject:SetActive(true)"));
    Run("other = show:CreateUIModel(1, 'Egg', 4, 0, 0, page) show:SetModelActive(other, false)");
    FinishLoads();
    EXPECT_EQ(Run("return show:GetModelObj(other).IsActive"), "False") << "hidden before it had come";
    // The scale belongs to one ShowUIModel: a new one starts with 4, whatever was set on show.
    EXPECT_EQ(Run("show.ModelScaleSize = 5 return show.ModelScaleSize .. ' ' .. ShowUIModel.New().ModelScaleSize"), "5 4");

    // The model is removed while a clip plays: the idle clip that was to follow does nothing.
    Run("show:SetModelActive(id, true) show:ModelPlayAnimation(id, AnimType.DIE) show:RemoveModelDoll(id)");
    // 20 frames are 2.5 s, so the end of the 2 s clip falls within them.
    Loop.Run(20);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ScreenModels, OneCharacterAtATime) {
    // The second call asks for the model already shown, so its other size, name and parent are all
    // ignored.
    Run("single:ShowPlayerModel('Hero', 300, 'First', page) single:ShowPlayerModel('Hero', 1, 'Nothing new', image.Transform)");
    DollControl* const doll = Find("First");
    ASSERT_TRUE(doll);
    EXPECT_FALSE(Find("Nothing new"));
    EXPECT_EQ(doll->ModelScale, 300);
    EXPECT_EQ(static_cast<const RectTransform&>(doll->GetTransform()).AnchoredPosition3D(), Vector3(0, -230, -200));
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(doll->ModelObj()->GetTransform().LocalScale(), Vector3(2.6f, 2.6f, 2.6f));
    EXPECT_LT(doll->ModelObj()->GetTransform().Forward().z, -0.99f);

    // Each ShowCharacterModel has a character of its own: what single shows and hides next must
    // leave the Hero of other in place.
    Run("other = ShowCharacterModel.New() other:ShowPlayerModel('Hero', 100, 'Other', page)");
    // The Egg is hidden while it still loads and must not appear afterwards. Hiding twice does no
    // harm.
    Run("single:ShowPlayerModel('Egg', 100, 'Second', page) single:HidePlayerModel() single:HidePlayerModel()");
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(InUse("Egg"), 0);
    EXPECT_EQ(InUse("Hero"), 1);
    EXPECT_EQ(Run("return page.ChildCount"), "1");

    // The screen is destroyed with its character, a "Hero". ShowCharacterModel still takes this hero for shown, so it only shows a
    // "Hero" again after another model.
    Run("page.SceneObject:Destroy()");
    Loop.Run();
    Run("root = SceneObject.FindWithTag('GUIRoot').Transform other:HidePlayerModel() other:ShowPlayerModel('Hero', 100, 'Third', root)");
    EXPECT_FALSE(Find("Third"));
    Run("other:ShowPlayerModel('Egg', 100, 'Fourth', root)");
    EXPECT_TRUE(Find("Fourth"));
    EXPECT_THAT(Errors(), IsEmpty());
    // Without a parent the call fails, but the old character has been given up by then, so neither
    // is left after the next frame.
    EXPECT_NE(Run("other:ShowPlayerModel('Hero', 100, 'Fifth', nil)"), "");
    Loop.Run();
    EXPECT_FALSE(Find("Fourth"));
    EXPECT_FALSE(Find("Fifth"));
}

// Random calls in any order: once nothing loads any more, ClearAllModeDoll removes everything.
TEST_F(ScreenModels, LeaveNothingBehind) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 5));
    // Gives a number from 0 to count - 1, so one(3) is true two times out of three.
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto show = ShowUIModel::GetInst();
    // The 0 makes sure there is an id to pick from the start. Ids stay in the list after their
    // dolls are gone, so calls with outdated ones are tried as well.
    std::vector<int> ids{0};
    Ref<RectTransform> page;
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 5000); step; --step) {
        // The page may have been destroyed by case 7 or by a change of scene. The Ref is empty
        // then, and a new page is made before any case uses it.
        if (!page)
            page = &RectTransform::OfOrMake(*SceneObject::Create("Page"));
        const int id = ids[static_cast<std::size_t>(one(static_cast<int>(ids.size())))];
        const char* const model = one(2) ? "Hero" : "Egg";
        switch (one(16)) {
        case 0: ids.push_back(show->CreateUIModel(one(4), model, 4, 0, 0, page.Get())); break;
        case 1: {
            RawImage* const image = one(2) ? SceneObject::Create("Image")->AddComponent<RawImage>() : nullptr;
            // The callback refers to locals of this test, so it must not run after the test
            // returns. The FinishLoads after the loop brings in what is still loading.
            ids.push_back(show->CreateUIModelRT(
                one(4), model, one(2), 50, {}, {}, one(3) ? nullptr : page.Get(), 8, 8, image, one(2), [&](SceneObject* doll) {
                    if (!one(3))
                        show->RemoveModelDoll(doll->GetComponent<DollControl>()->Id());
                }));
            break;
        }
        case 2:
        case 3: show->RemoveModelDoll(id); break;
        case 4: show->ModelPlayAnimation(id, one(2) ? AnimType::DIE : AnimType::SPE_IDLE); break;
        case 5: one(9) ? FinishLoads() : ChangeScene(); break;
        case 6: one(20) ? show->IsSetCustomCtrlModel(id, one(2)) : show->ClearAllModeDoll(); break;
        case 7: one(9) ? show->SetLightOn(one(4), one(2)) : Destroy(&page->GetSceneObject()); break;
        case 8: page->GetSceneObject().SetActive(one(3)); break;
        case 9: show->SetModelActive(id, one(3)); break;
        // Six of the sixteen numbers end here and run no more than two frames, so many calls meet
        // within one frame.
        default: Loop.Run(one(3));
        }
    }
    // Dolls for pictures can't be removed before they have come, as AreShownByTexture shows, so
    // all loads must end before ClearAllModeDoll. The frames after it let the destroyed objects
    // go.
    FinishLoads();
    Loop.Run();
    show->ClearAllModeDoll();
    Loop.Run(2);
    EXPECT_EQ(InUse("Hero") + InUse("Egg"), 0);
    for (const char* const name : {"RTCamera", "UILight_1", "UILight_2", "UIModelRTLight", "Hero_1_uidoll", "Egg_101_uidoll_rt"})
        EXPECT_EQ(Count(name), 0) << name;
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
