#include "client/actors/dolls/RTCameraCtrl.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/battle/VantorBattleEngine.h"
#include "engine/draw/Camera.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/ui/RawImage.h"
#include "tests/Fuzz.h"
#include "tests/actors/dolls/DollTest.h"

#include <random>

TEST_F(DollTest, AModelComesLaterAndGoesBackAsItWas) {
    DollControl* const first = Add("Hero", DollTypeEnum::UIShow, true);
    EXPECT_EQ(first->GetSceneObject().Layer(), Layers::UI);
    FinishLoads();
    // Now the model is loaded, but the callback still waits for the next frame: by then, the caller has the doll.
    const Ref<DollControl> second = Add("Hero", DollTypeEnum::UIShow, true);
    ASSERT_THAT(Told, ElementsAre(first));
    Loop.Run();
    ASSERT_THAT(Told, ElementsAre(first, second));

    const Ref<SceneObject> model = second->ModelObj();
    EXPECT_EQ(model->FindChild("Shadow")->Layer(), Layers::UI);
    EXPECT_EQ(model->GetTransform().Position(), Vector3(1, 2, 3));
    EXPECT_EQ(model->GetTransform().LocalScale(), Vector3(2, 2, 2));
    EXPECT_GT(model->GetTransform().Forward().x, 0.99f);
    EXPECT_EQ(second->AniCtrl(), model->GetComponent<Animation>());
    EXPECT_EQ(InUse("Hero"), 2);

    second->Release();
    EXPECT_EQ(InUse("Hero"), 1);
    EXPECT_EQ(second->DollType, DollTypeEnum::None);
    EXPECT_EQ(second->ModelName, "");
    EXPECT_EQ(model->FindChild("Body")->Layer(), Layers::Number("Character"));
    EXPECT_TRUE(model->FindChild("Shadow")->IsActive());
    EXPECT_TRUE(model->FindChild("Body/Box")->IsActive());
    Loop.Run();
    EXPECT_FALSE(second);
    EXPECT_TRUE(model) << "others show the same model";

    Destroy(first->DollObj());
    Loop.Run();
    EXPECT_FALSE(Pools.CheckPoolExist("Hero"));
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(DollTest, OneThatIsReleasedWhileItLoadsNeverGetsItsModel) {
    DollControl* const doll = Add("Hero", DollTypeEnum::UIShowRt);
    RTCameraCtrl::DeleteRTCameraObj(doll->Id());  // the doll's Release mustn't make a new camera to delete it
    doll->Release();
    EXPECT_EQ(Count("RTCamera"), 1) << "which goes at the end of the frame";
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(Count("RTCamera"), 0) << "nobody has made another one";

    DollControl* const other = Add("Egg", DollTypeEnum::Npc);
    other->Release();
    FinishLoads();
    EXPECT_EQ(other->ModelName, "Egg");
    EXPECT_TRUE(other->DollObj());
    EXPECT_EQ(InUse("Egg"), 0);
    // The doll has been released: a model that is asked for now goes back to its pool at once.
    other->TryReCreateDoll("Hero", 100, [](DollControl*) { ADD_FAILURE(); });
    FinishLoads();
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("Doll"));
    EXPECT_THAT(Told, IsEmpty());
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(DollTest, AnotherModelTakesThePlaceOfTheFirst) {
    int count = 0;
    DollControl* const doll = Add("Hero");
    const auto change = [&](const char* model) { doll->TryReCreateDoll(model, 100, [&](DollControl*) { ++count; }); };
    change("Egg");
    FinishLoads();
    EXPECT_EQ(InUse("Hero"), 0);
    EXPECT_EQ(InUse("Egg"), 1);
    change("Hero");
    change("Nobody");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("no this prefab:nobody")));
    EXPECT_EQ(InUse("Egg"), 0);
    change("Hero");
    FinishLoads();
    Loop.Run();
    EXPECT_EQ(InUse("Hero"), 1);
    EXPECT_FALSE(Pools.CheckPoolExist("Egg"));
    EXPECT_EQ(count, 2);
    EXPECT_THAT(Told, IsEmpty());
    doll->Release();
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

// A model's pool is removed when its last counted use ends. CreateDoll doesn't count a use, so the release of its doll mustn't end one.
TEST_F(DollTest, OneThatWasMadeAtOnceTakesNothingFromOthers) {
    const Ref<DollControl> other = Add("Hero");
    FinishLoads();
    DollControl* const doll = DollControl::CreateDoll("Hero", 300, "Quick", &other->GetTransform(), DollTypeEnum::Npc, false, false, true);
    ASSERT_TRUE(doll->ModelObj());
    EXPECT_EQ(doll->ModelObj()->GetTransform().LocalScale(), Vector3(1, 1, 1));
    EXPECT_EQ(doll->GetSceneObject().Layer(), Layers::UI);
    EXPECT_EQ(doll->ModelObj()->Layer(), Layers::Number("Character"));
    EXPECT_FALSE(doll->GetSceneObject().GetComponent<CapsuleCollider>()) << "that comes with an agent only";
    doll->Release();
    EXPECT_TRUE(other->ModelObj());
    EXPECT_EQ(InUse("Hero"), 1);
    EXPECT_THAT(Errors(), IsEmpty());
}

// After a logout, the game begins anew in the same process and counts the uses of each model from 0. So a doll from before the logout
// mustn't end a use that was counted after it.
TEST_F(DollTest, OneOfTheLastGameTakesNothingFromTheNext) {
    DollControl* const old = Add("Hero");
    Pools.Clear(true);
    Packs().AssetBundleModuleReset();
    ResourceManager::Reset();
    Start();
    const DollControl* const next = Add("Hero");
    old->End();
    FinishLoads();
    EXPECT_TRUE(next->ModelObj());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(DollTest, TheDeadGoBackByThemselves) {
    for (const bool isTreasure : {true, false}) {
        DollControl* const doll = Add("Hero");
        FinishLoads();
        Loop.Run();
        doll->Die(isTreasure);
        EXPECT_FALSE(doll->ActorCtrl());
        EXPECT_EQ(InUse("BCommon_Box_Gold"), isTreasure);
        Loop.Run(9);  // into the last second of the death clip, which takes two
        EXPECT_FALSE(SceneObject::Find("Doll"));
        EXPECT_EQ(InUse("BCommon_Die_01"), !isTreasure);
        EXPECT_EQ(InUse("Hero"), 1);
        Loop.Run(9);
        EXPECT_EQ(InUse("Hero"), 0);
        EXPECT_EQ(InUse("BCommon_Box_Gold"), 0);
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

// Scripts may release a doll's actor themselves, or let it die. Another doll may get it then, and the first one must leave it alone.
TEST_F(DollTest, AModelThatWasGivenAwayIsLeftToTheNext) {
    DollControl* const first = Add("Hero");
    FinishLoads();
    Loop.Run();
    VantorActorCtrl* const actor = first->ActorCtrl();
    actor->Release();
    DollControl* const second = Add("Hero");
    Loop.Run();
    ASSERT_EQ(second->ActorCtrl(), actor);
    first->SetPosRot({9, 9, 9}, {}, true);
    Loop.Run();
    EXPECT_FALSE(first->ActorCtrl());
    EXPECT_EQ(actor->GetTransform().Position(), second->GetTransform().Position());
    first->End();
    Loop.Run();
    EXPECT_EQ(InUse("Hero"), 1);

    // SetReleaseFunc only changes how the actor goes back: the doll keeps it.
    bool isBack = false;
    actor->SetReleaseFunc({[&isBack](SceneObject*) { return isBack = true; }});
    EXPECT_EQ(second->ActorCtrl(), actor);
    second->Release();
    EXPECT_TRUE(isBack);
    EXPECT_THAT(Errors(), IsEmpty());
}

// A model on a screen is in a layer of the user interface. When it dies there, it has to return to the layer of characters, or the camera
// of the next scene doesn't draw it.
TEST_F(DollTest, WhoDiedOnAScreenIsSeenInTheNextScene) {
    DollControl* const doll = Add("Hero", DollTypeEnum::UIShow, true);
    FinishLoads();
    Loop.Run();
    const Ref<SceneObject> model = doll->ModelObj();
    doll->ActorCtrl()->Die("");
    Loop.Run(18);
    ASSERT_EQ(InUse("Hero"), 0);
    DollControl* const next = Add("Hero");
    Loop.Run();
    ASSERT_EQ(next->ModelObj(), model);
    EXPECT_EQ(model->Layer(), Layers::Number("Character"));
    EXPECT_EQ(model->FindChild("Body")->Layer(), Layers::Number("Character"));
    next->Release();
    doll->End();
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(DollTest, TheModelFollowsItsDoll) {
    DollControl* const doll = Add("Hero", DollTypeEnum::Player, false, nullptr, true);
    NavMeshAgent& agent = *doll->NavAgent();
    EXPECT_EQ(agent.Radius(), 0.1f);
    EXPECT_EQ(doll->GetSceneObject().GetComponent<CapsuleCollider>()->Center(), Vector3(0, 0.85f, 0));
    FinishLoads();
    Loop.Run();
    const Transform& model = doll->ModelObj()->GetTransform();
    const Quaternion back = Quaternion::Euler(0, 180, 0);

    doll->SetBornPos({5, 0, 0}, 180);
    EXPECT_LT(doll->GetTransform().Forward().z, -0.99f);
    EXPECT_EQ(model.Position(), Vector3(1, 2, 3));
    Loop.Run();
    EXPECT_EQ(model.Position(), Vector3(5, 0, 0));

    doll->SetPosRot({6, 0, 0}, {}, true);
    EXPECT_EQ(model.Position(), Vector3(6, 0, 0));
    EXPECT_FALSE(agent.IsEnabled());
    doll->SetPosRotScale({7, 0, 0}, back, {3, 3, 3});
    EXPECT_EQ(model.LocalScale(), Vector3(3, 3, 3));
    EXPECT_FALSE(agent.IsEnabled());
    doll->SetPosRot({8, 0, 0}, {}, false);
    EXPECT_TRUE(agent.IsEnabled());
    doll->SetPosOffset({1, 0, 0});
    EXPECT_EQ(model.Position(), Vector3(8, 0, 0));

    // SetCustomCtrlModel(true, true) leaves the model to scripts. SetCustomCtrlModel(false, true) moves the doll to where the model
    // is, and from then on, the model follows the doll again.
    doll->SetCustomCtrlModel(true, true);
    EXPECT_EQ(model.Position(), Vector3(9, 0, 0));
    doll->SetRot({0, 180, 0});
    doll->ModelObj()->GetTransform().SetPosition({0, 0, 4});
    Loop.Run();
    EXPECT_EQ(model.Position(), Vector3(0, 0, 4));
    EXPECT_GT(model.Forward().z, 0.99f);
    doll->SetCustomCtrlModel(false, true);
    EXPECT_EQ(doll->GetTransform().Position(), Vector3(0, 0, 4));
    EXPECT_GT(doll->GetTransform().Forward().z, 0.99f);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(DollTest, ACameraOfItsOwnDrawsItsPicture) {
    auto* const image = SceneObject::Create("Image")->AddComponent<RawImage>();
    DollControl* const doll = Add("Hero", DollTypeEnum::UIShowRt);
    doll->SetImageRT(image, false);
    const Ref<Camera> camera = RTCameraCtrl::GetRTCamrea(doll->Id());
    EXPECT_EQ(doll->GetTransform().Parent(), &camera->GetTransform());
    EXPECT_FALSE(image->GetSceneObject().IsActive());
    FinishLoads();
    Loop.Run();
    const Ref<RenderTexture> picture = camera->Target();
    ASSERT_TRUE(picture);
    EXPECT_EQ(image->GetTexture(), picture.Get());
    EXPECT_EQ(picture->Width(), 64);
    EXPECT_EQ(picture->Height(), 32);
    EXPECT_EQ(doll->TextureRTObj(), &image->GetSceneObject());
    EXPECT_TRUE(image->GetSceneObject().IsActive());
    EXPECT_EQ(image->GetMaterial()->GetFloat("_EnableMask"), 0);
    doll->SetLayerID("UI2");
    Loop.Run();
    EXPECT_EQ(camera->CullingMask(), Layers::BitOf(Layers::UI2));
    doll->SetLayerID(1);  // a layer without a name
    Loop.Run();
    EXPECT_EQ(camera->CullingMask(), 0u);

    doll->SetRTWidthAndHeight(16, 16);
    doll->TryReCreateDoll("Egg", 100, {});
    FinishLoads();
    Loop.Run();
    EXPECT_FALSE(picture);
    const Ref<RenderTexture> next = camera->Target();
    EXPECT_EQ(next->Width(), 16);
    EXPECT_EQ(image->GetTexture(), next.Get());

    doll->Release();
    EXPECT_EQ(image->GetTexture(), nullptr);
    EXPECT_TRUE(image->GetSceneObject().IsActive());
    Loop.Run();
    EXPECT_FALSE(camera);
    EXPECT_FALSE(next);
    EXPECT_THAT(Errors(), IsEmpty());
}

// Random calls in any order: in the end, all models are back in their pools, and nothing is left of any doll.
TEST_F(DollTest, SurviveAnything) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 11));
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    std::vector<Ref<SceneObject>> objects;
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 20000); step; --step) {
        std::erase(objects, nullptr);
        const char* const model = one(2) ? "Hero" : "Egg";
        DollControl* const doll =
            objects.empty() ? nullptr
                            : objects[static_cast<std::size_t>(one(static_cast<int>(objects.size())))]->GetComponent<DollControl>();
        const int what = doll ? one(15) : 0;
        if (what < 3 && objects.size() < 12) {
            const auto type = one(2) ? DollTypeEnum::UIShowRt : DollTypeEnum::Npc;
            DollControl* const made = Add(model, type, one(2), one(3) || !doll ? nullptr : &doll->GetTransform(), one(2));
            if (one(2))
                made->SetImageRT(SceneObject::Create("Image")->AddComponent<RawImage>(), one(2));
            objects.emplace_back(&made->GetSceneObject());
            continue;
        }
        switch (what) {
        case 3: doll->Release(); break;
        case 4: doll->End(); break;
        case 5: doll->Die(one(2)); break;
        case 6: doll->DeleteModel(); break;
        case 7: doll->TryReCreateDoll(model, 100, [&](DollControl* loaded) { one(3) ? loaded->SetRot({}) : loaded->Release(); }); break;
        case 8: one(2) ? Destroy(&doll->GetSceneObject()) : DestroyNow(&doll->GetSceneObject()); break;
        case 9: RTCameraCtrl::DeleteRTCameraObj(doll->Id()); break;
        case 10: doll->SetCustomCtrlModel(one(2), one(2)); break;
        case 11: one(9) ? FinishLoads() : ChangeScene(); break;
        case 12: one(9) ? Loop.Run() : Pools.Clear(one(2), model); break;
        default: Loop.Run(one(4));
        }
    }
    for (const Ref<SceneObject>& object : objects)
        if (object)
            Destroy(object.Get());
    Loop.Run(30);  // until the last death clip has ended
    EXPECT_EQ(InUse("Hero") + InUse("Egg"), 0);
    EXPECT_EQ(Count("Doll") + Count("RTCamera"), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}
