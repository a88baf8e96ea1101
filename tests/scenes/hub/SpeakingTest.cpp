/*
 * Tests the names and words that hang over characters: when they appear, how high, for how long,
 * and which of them give way to others. Over reduces what can be seen of a character to a short
 * text, which the first tests compare after a counted number of frames, at 0.05 seconds each. The
 * last test instead performs thousands of random actions on a crowd, destroys the scene, and
 * checks that nothing of anyone is left.
 */
#include "client/actors/BubbleInfo.h"
#include "client/audio/AudioManager.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavMeshSurface.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/scenes/hub/HubTest.h"

#include <random>

// Uses the sample game's templates for names and speech bubbles, and a main camera at z = -15 that looks along z.
class SpeakingTest : public HubTest {
protected:
    SpeakingTest() : HubTest(FilesOfBubbles()) {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->GetTransform().SetPosition({0, 2, -15});
    }

    // Returns the character's name and words if they can be seen, each with its height above the feet in tenths of a unit.
    static std::string Over(PlayerMoveController* who) {
        // Gives, for example, "Ada 35, Hello 35, ": the name first, then the words, each 3.5 units
        // up. A bubble that doesn't exist yet, has no object or is hidden adds nothing, so ""
        // means that nothing can be seen.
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
    // The label's object is created with a delay, so its height can't be checked at once.
    RunUntil([&] { return who->BubblePlayerName()->UIRootObj(); });
    who->SetPlayerHeadWord("Hello", 2, true, true, 50, 1);
    Loop.Run(2);
    EXPECT_EQ(Over(who), "Ada 35, Hello 35, ") << "not over the name";
    Loop.Run(18);
    who->SetPlayerName("Ida", true, 50, 1);
    // The first words had 2 seconds, of which one is over. If the old time still counted, "there"
    // would vanish after 20 frames; it must last through 95 and be gone after 105, past its own 5
    // seconds.
    who->SetPlayerHeadWord("there", 5, true, false, 50, 1);
    Loop.Run(95);
    EXPECT_EQ(Over(who), "Ida 35, there 35, ") << "for 5 seconds from then on";
    Loop.Run(10);
    EXPECT_EQ(Over(who), "Ida 35, ");

    who->SetPlayerHeadWord("Well", 1, true, false, 50, 1);
    Loop.Run(2);
    // A time of 0 keeps the running second of "Well": the new words are still there after 0.6
    // seconds in all and gone after 1.35.
    who->SetPlayerHeadWord("then", 0, true, false, 50, 1);
    Loop.Run(10);
    EXPECT_EQ(Over(who), "Ida 35, then 35, ");
    Loop.Run(15);
    EXPECT_EQ(Over(who), "Ida 35, ");

    who->SetShowState(false);
    // Words spoken while the character is hidden are kept and appear when it is shown again.
    who->SetPlayerHeadWord("Boo", 0, true, false, 50, 1);
    Loop.Run(3);
    EXPECT_EQ(Over(who), "");
    who->SetShowState(true);
    Loop.Run(2);
    EXPECT_EQ(Over(who), "Ida 35, Boo 35, ");

    const Ref<SceneObject> name = who->BubblePlayerName()->UIRootObj();
    // The label outlives the release for a while: it is still there after 10 frames, half a
    // second, and gone after 25.
    who->Release(true);
    Loop.Run(10);
    EXPECT_TRUE(name);
    Loop.Run(15);
    EXPECT_FALSE(name) << "a second later";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SpeakingTest, ANameWaitsForItsModelAndNotAtItsFeet) {
    // Ben comes first so that the label's template is loaded before Ada is added; from then on a
    // missing name is due to the missing model.
    PlayerMoveController* const ben = Add("Ben");
    ben->SetPlayerName("Ben", true, 0, 0);
    RunUntil([&] { return ben->BubblePlayerName()->UIRootObj(); });
    const auto add = [&](const char* name, const char* model) {
        auto* const who = Scene->Add(name, model, {5, 0, 0})->GetSceneObject().AddComponent<PlayerMoveController>();
        who->SetPlayerName(name, true, 0, 0);
        Loop.Run();
        return who;
    };
    // Her model is still loading, so the height of her head isn't known, and a name shown now
    // would hang in the wrong place.
    PlayerMoveController* const ada = add("Ada", "Egg");
    ASSERT_FALSE(ada->PlayerDoll()->ModelObj());
    EXPECT_EQ(Over(ada), "");
    FinishLoads();
    Loop.Run(2);
    EXPECT_EQ(Over(ada), "Ada 10, ");
    // Checked before the next line, which asks for a model that doesn't exist.
    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_EQ(Over(add("Ida", "Nobody")), "Ida 10, ") << "there is nothing to wait for";
}

TEST_F(SpeakingTest, OfNamesThatWouldLieOverOneAnotherTheNearestIsSeen) {
    PlayerMoveController *const ada = Add("Ada", {0, 0, 2}), *const ben = Add("Ben");
    // Moves Ben, gives the labels three frames to settle, and returns what is seen of both, Ada
    // first.
    const auto seen = [&](const Vector3& place) {
        ben->GetTransform().SetPosition(place);
        Loop.Run(3);
        return Over(ada) + Over(ben);
    };
    for (PlayerMoveController* const who : {ada, ben})
        who->SetPlayerName(who->Name(), true, 0, 0);
    RunUntil([&] { return ben->BubblePlayerName()->UIRootObj(); });
    // The camera is at z = -15: Ben is 15 away and Ada 17, so his name wins. At z = 9 he is 24
    // away, and hers does.
    EXPECT_EQ(seen({0.3f, 0, 0}), "Ben_doll 30, ");
    EXPECT_EQ(seen({0.3f, 0, 9}), "Ada_doll 30, ");
    EXPECT_EQ(seen({8, 0, 5}), "Ada_doll 30, Ben_doll 30, ");
    EXPECT_EQ(seen({0, 0, -30}), "Ada_doll 30, Ben_doll 30, ") << "behind the camera, nobody is in the way";
    // Ada is now 7 from the camera and Ben 17. Their names hang about 1 above the camera's height,
    // which looks much higher at 7 than at 17, so the two no longer overlap.
    ada->GetTransform().SetPosition({0, 0, -8});
    EXPECT_EQ(seen({0, 0, 2}), "Ada_doll 30, Ben_doll 30, ");
    // Whoever speaks goes first: Ada is nearer, but her name gives way until Ben's words are gone.
    ben->SetPlayerHeadWord("Hello", 1, true, false, 0, 0);
    EXPECT_EQ(seen({0, 0, 2}), "Ben_doll 30, Hello 30, ");
    Loop.Run(25);
    EXPECT_EQ(seen({0, 0, 2}), "Ada_doll 30, Ben_doll 30, ");
    EXPECT_THAT(Errors(), IsEmpty());
}

// Characters come, go, walk and speak at random. Once the scene is destroyed, no character is left, and no name, words or steps of one.
TEST_F(SpeakingTest, NobodyOutlivesTheScene) {
    // The same seed repeats the same choices, so a failing run can be played again; the
    // environment can set another seed and more rounds.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 3));
    // Returns a number from 0 to count - 1, so one(2) serves as a coin toss; count must not be 0.
    const auto one = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto place = [&] {
        return Vector3(static_cast<float>(one(50) - 25), static_cast<float>(one(3)), static_cast<float>(one(50) - 25));
    };
    auto* const ground = SceneObject::FindComponent<NavMeshSurface>();
    // Many steps destroy characters behind this list's back, and the Refs then become null instead
    // of dangling.
    std::vector<Ref<PlayerMoveController>> people;
    const auto any = [&] {
        return people.empty() ? nullptr : people[static_cast<std::size_t>(one(static_cast<int>(people.size())))].Get();
    };
    const auto remove = [&](PlayerMoveController* who) {
        // Copied first, because the name is still needed after Release to find the doll by its
        // object's name.
        const std::string name = who->Name();
        who->Release(one(2));
        Scene->RemoveDoll(name, false, true);
    };
    const auto add = [&] {
        // With 12 ids, Add often returns a doll that is already there, which is why the controller
        // is fetched or added below.
        const std::string id = std::to_string(one(12));
        DollControl* const doll = Scene->Add(id, one(3) ? "Hero" : "Egg", place());
        auto* const who = doll->GetSceneObject().GetOrAddComponent<PlayerMoveController>();
        who->Init();
        who->SetIsOwePlayer(one(3) == 0);
        who->IsJoyStickMode = one(2);
        who->IsCanJoyStickUntilAutoGoto = one(2);
        // Half of the calls do something, and some remove or destroy the very character whose
        // callback is running. The controller must stand that, so nothing here touches it
        // afterwards.
        who->StartMoveFunc = who->StopMoveFunc = {who, [&, who](PlayerMoveController*, Vector3, SceneObject*) {
                                                      switch (one(8)) {
                                                      case 0: return remove(who);
                                                      case 1: who->GotoTarget(place(), true); break;
                                                      case 2: DestroyNow(&who->GetSceneObject()); break;
                                                      case 3: who->SetPlayerHeadWord("There", 1, true, false, 0, 0); break;
                                                      }
                                                  }};
        // One entry in nine removes the character from within its own callback; the others show or
        // hide it.
        who->EnterAreaFunc = {who, [&, who](Collider*) { one(9) ? who->SetShowState(one(2)) : remove(who); }};
        people.emplace_back(who);
    };
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 5000); step; --step) {
        // Clears out those who were destroyed in the last step, so that any() returns a living
        // character, or null when nobody is left.
        std::erase(people, nullptr);
        PlayerMoveController* const who = any();
        // With nobody there, the step adds someone. Of the 18 numbers, 16 and 17 fall to the
        // default, which lets up to 9 frames pass; many steps thus follow one another within a
        // single frame.
        switch (who ? one(18) : 0) {
        case 0:
        case 1: add(); break;
        case 2: remove(who); break;
        case 3:
        case 4: who->GotoTarget(place(), one(2)); break;
        case 5:
            Input::SetAxis("Horizontal", static_cast<float>(one(3) - 1));
            Input::SetAxis("Vertical", static_cast<float>(one(3) - 1));
            break;
        // May pick the character itself, or one that soon disappears while it is being followed.
        case 6: who->PetTarget = one(3) ? &any()->GetTransform() : nullptr; break;
        case 7: who->SetPlayerName("Ada", one(2), 0, 0); break;
        case 8: who->SetPlayerHeadWord("Hello", static_cast<float>(one(3)), one(2), one(2), 0, 0); break;
        case 9: who->SetShowState(one(2)); break;
        case 10: who->SetEnabled(one(4)); break;
        // Destroys the object either later or at once; both must work at any point of a walk, a
        // load or a speech.
        case 11: one(2) ? Destroy(&who->GetSceneObject()) : DestroyNow(&who->GetSceneObject()); break;
        case 12:
            if (DollControl* const doll = who->PlayerDoll())
                doll->TryReCreateDoll(one(2) ? "Hero" : "Egg", 100, nullptr);
            break;
        case 13:
            // Clears the whole scene in about one step of 90, so that a crowd can gather in
            // between.
            if (!one(5))
                Scene->ReleaseAll();
            break;
        // Takes the ground for walking away in one case of four, also while characters are on
        // their way.
        case 14: ground->SetEnabled(one(4)); break;
        case 15: FinishLoads(); break;
        default: Loop.Run(one(10));
        }
    }
    // Loads, walks and words may still be pending when the scene goes, and the checks below look
    // for what each could leave behind.
    Destroy(&Scene->GetSceneObject());
    Loop.Run(30);  // until the last words have gone
    EXPECT_FALSE(SceneObject::Find("Hero(Clone)"));
    EXPECT_FALSE(SceneObject::FindComponent<PlayerMoveController>());
    EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().GetTransform().ChildCount(), 0);
    EXPECT_FALSE(IsStepHeard());
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
