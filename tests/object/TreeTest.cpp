/*
 * Builds small trees of scene objects and checks the order of siblings, changes of parents, the
 * greatest depth, searches by name, tag and class, and layers. A test changes the tree through one
 * method and reads the result through another, such as Child after SetSiblingIndex, or the
 * recorded hooks after SetParent. NamesOf and ChildrenOf join a row into one string, so that a
 * single comparison checks both its members and their order. Root lists and searches look at the
 * whole active scene, so the tests expect no objects there but their own.
 */
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "tests/Fuzz.h"
#include "tests/object/HookRecorder.h"

#include <random>
#include <stdexcept>

namespace {

using TreeTest = ObjectTest;

std::string NamesOf(const std::vector<SceneObject*>& objects) {
    std::string names;
    for (const SceneObject* object : objects)
        names += object->Name();
    return names;
}
std::string ChildrenOf(const SceneObject& object) {
    std::string names;
    for (int i = 0; i < object.ChildCount(); ++i)
        names += object.Child(i)->Name();
    return names;
}

}  // namespace

// Random children are added, destroyed and moved. Their order has to match that of a std::vector.
TEST_F(TreeTest, ARowKeepsItsOrderWhateverLeavesIt) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    SceneObject* const top = Make("top");
    std::vector<SceneObject*> expected;
    for (int i = 0; i < FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); ++i) {
        // An empty row gets at = 0, because a remainder by zero is undefined. The first branch
        // then adds a child, so index 0 isn't read.
        const int count = static_cast<int>(expected.size()), at = count ? static_cast<int>(random() % count) : 0;
        const unsigned what = random() % 100;
        // In rounds 0 to 299, numbers below 70 add, 70 to 89 destroy and 90 to 99 move. In the
        // next 300 rounds adding ends at 29, so 60 of 100 numbers destroy.
        if (count == 0 || what < (i / 300 % 2 ? 30u : 70u)) {  // the row grows and shrinks by turns
            expected.push_back(Make(std::to_string(i), top));
        } else if (what < 90) {
            // Both ends are hit often, however long the row is: 72 takes the first child, 73 the
            // last and 74 a random one.
            const int leaving = what % 3 == 0 ? 0 : what % 3 == 1 ? count - 1 : at;
            DestroyNow(expected[leaving]);
            expected.erase(expected.begin() + leaving);
        } else {
            const int to = static_cast<int>(random() % count);
            SceneObject* const moving = expected[at];
            moving->SetSiblingIndex(to);
            // SetSiblingIndex counts places in the row without the moving child. The vector
            // therefore erases first, and to = count - 1 then means its end.
            expected.erase(expected.begin() + at);
            expected.insert(expected.begin() + to, moving);
        }
        ASSERT_EQ(top->ChildCount(), static_cast<int>(expected.size()));
        for (int k = 0; k < top->ChildCount(); ++k)
            ASSERT_EQ(top->Child(k), expected[k]);
        // The loop above goes from index to child. This goes from child to index, for the one in
        // the middle.
        if (!expected.empty())
            ASSERT_EQ(expected[expected.size() / 2]->SiblingIndex(), static_cast<int>(expected.size() / 2));
    }
}

TEST_F(TreeTest, SiblingsMoveByTakingOutAndPuttingIn) {
    SceneObject* top = Make("top");
    for (const char* name : {"a", "b", "c", "d"})
        Make(name, top);
    struct Case {
        int From, To;
        const char* Expected;
    };
    // Each case starts from the row that the one before left. From "abcd", taking a out leaves
    // "bcd", and putting it in at 2 gives "bcad". Indices outside the row are clamped: 99 means
    // the end, -5 the front.
    for (const Case one : {Case{0, 2, "bcad"}, Case{3, 1, "bdca"}, Case{1, 99, "bcad"}, Case{2, -5, "abcd"}}) {
        SceneObject* child = top->Child(one.From);
        child->SetSiblingIndex(one.To);
        EXPECT_EQ(ChildrenOf(*top), one.Expected);
        EXPECT_EQ(top->Child(child->SiblingIndex()), child);
    }
    // "abcd" becomes "bcda", where d has the index 2, and then "dbca".
    top->Child(0)->SetAsLastSibling();
    top->Child(2)->SetAsFirstSibling();
    EXPECT_EQ(ChildrenOf(*top), "dbca");
    EXPECT_EQ(top->Child(4), nullptr);
    EXPECT_EQ(top->Child(-1), nullptr);

    SceneObject* root = Make("root");
    root->SetAsFirstSibling();
    EXPECT_EQ(NamesOf(Scenes::Active()->Roots()), "roottop");
}

TEST_F(TreeTest, NothingGetsBelowItself) {
    SceneObject* a = Make("a");
    SceneObject* b = Make("b", a);
    // Either call would close a ring, and a walk up to the root would never end. Both are ignored
    // without an exception, so a stays a root.
    a->SetParent(b);
    a->SetParent(a);
    EXPECT_EQ(a->Parent(), nullptr);
    EXPECT_EQ(b->Root(), a);
}

TEST_F(TreeTest, ObjectsStandInOneAnotherAsDeepAsWalksOverTheTreeCanGo) {
    // Adding children, adding parents and copying all throw once the tree would be too deep. A tree of the greatest depth can still be
    // copied and destroyed.
    SceneObject* const top = Make("top");
    SceneObject* low = top;
    // The loop ends only by the exception. The assignment is skipped when Make throws, so low
    // still names the deepest object.
    EXPECT_THROW(for (;;) low = Make("x", low), std::length_error);
    SceneObject* high = Make("bottom");
    // Here the tree grows at its upper end. The new parent has no parent itself, so the check has
    // to count the levels below high as well.
    const auto putBelowNew = [&] {
        SceneObject* const above = Make("x");
        high->SetParent(above);
        high = above;
    };
    EXPECT_THROW(for (;;) putBelowNew(), std::length_error);
    EXPECT_THROW(SceneObject::Copy(top, &low->GetTransform()), std::length_error);
    DestroyNow(SceneObject::Copy(top));
    DestroyNow(top);
    DestroyNow(high);
    // A row whose copies are put into the row itself, as when a list lies in the template of its own rows.
    SceneObject* const row = Make("row");
    // Each copy contains the earlier copies, so the objects double: 1, 2, 4, 8. Forty rounds would
    // need 2^40 objects, so the error has to come long before.
    EXPECT_THROW(for (int i = 0; i < 40; ++i) SceneObject::Copy(row, &row->GetTransform()), std::length_error);
    DestroyNow(row);
    // Two objects that are put into each other by turns never get deeper.
    SceneObject* a = Make("a");
    SceneObject* b = Make("b");
    // A depth that is counted up on joining but not down on parting would reach the limit in these
    // rounds.
    for (int i = 0; i < 3000; ++i) {
        a->SetParent(b);
        a->SetParent(nullptr);
        std::swap(a, b);
    }
}

TEST_F(TreeTest, ObjectsAreFoundByNameAndPath) {
    SceneObject* hall = Make("hall");
    SceneObject* table = Make("table", hall);
    SceneObject* emptyTable = Make("table", Make("first"));
    // Puts the table without a cup before the one in the hall, so that "table" and "table/cup"
    // have different answers.
    emptyTable->Root()->SetAsFirstSibling();
    SceneObject* cup = Make("cup", table);
    SceneObject* hidden = Make("hidden", hall);
    hidden->SetActive(false);
    SceneObject* inside = Make("inside", hidden);
    SceneObject* kept = Make("kept");
    kept->KeepAcrossLoads();
    SceneObject* secondCup = Make("cup", kept);

    EXPECT_EQ(SceneObject::Find("cup"), secondCup) << "kept objects first";
    EXPECT_EQ(SceneObject::Find("table"), emptyTable);
    EXPECT_EQ(SceneObject::Find("table/cup"), cup) << "the first that has the whole path";
    EXPECT_EQ(SceneObject::Find("/hall/table"), table);
    EXPECT_EQ(SceneObject::Find("/table"), nullptr) << "no root";
    EXPECT_EQ(SceneObject::Find("hall/cup"), nullptr) << "no direct child";
    EXPECT_EQ(SceneObject::Find("Hall"), nullptr);
    // The object is active itself, but its parent isn't, and that hides it from a plain search.
    EXPECT_EQ(SceneObject::Find("inside"), nullptr);
    EXPECT_EQ(SceneObject::Find("inside", true), inside);
    EXPECT_EQ(SceneObject::Find("hall/hidden/inside", true), inside);
    emptyTable->SetActive(false);
    EXPECT_EQ(SceneObject::Find("table", true), table) << "active ones first";
    EXPECT_EQ(hall->FindChild("hidden/inside"), inside) << "below an object, inactive ones too";
    EXPECT_EQ(hall->FindChild("cup"), nullptr);

    cup->SetTag("Drink");
    inside->SetTag("Drink");
    secondCup->SetTag("Drink");
    EXPECT_EQ(SceneObject::FindAllWithTag("Drink"), (std::vector{secondCup, cup}));
    EXPECT_EQ(SceneObject::FindWithTag("Food"), nullptr);
}

TEST_F(TreeTest, ComponentsAreFoundNearestFirst) {
    SceneObject* top = Make("top");
    HookRecorder* hidden = Record("hidden", top);
    hidden->GetSceneObject().SetActive(false);
    SceneObject* middle = Make("middle", top);
    HookRecorder* deep = Record("deep", middle);
    HookRecorder* last = Record("last", top);
    last->SetEnabled(false);

    EXPECT_EQ(top->GetComponent<HookRecorder>(), nullptr);
    // The inactive object is skipped, although it comes first. The walk goes down into middle
    // before it reaches last.
    EXPECT_EQ(top->GetComponentInChildren<HookRecorder>(), deep);
    EXPECT_EQ(top->GetComponentInChildren<HookRecorder>(true), hidden);
    EXPECT_EQ(top->GetComponentsInChildren(Class<Behaviour>::Info()), (std::vector<Component*>{deep, last}))
        << "a type finds derived ones, disabled ones count";
    HookRecorder* own = top->GetOrAddComponent<HookRecorder>();
    EXPECT_EQ(top->GetOrAddComponent<HookRecorder>(), own);
    EXPECT_EQ(middle->GetComponentInParent<HookRecorder>(), own);
    EXPECT_EQ(SceneObject::FindComponent<HookRecorder>(), own);
    // These are own, deep and last. The one on the inactive object isn't counted.
    EXPECT_EQ(SceneObject::FindComponents(Class<HookRecorder>::Info()).size(), 3u);

    // Unlike GetOrAddComponent, this adds a second one beside the first.
    EXPECT_EQ(top->AddComponent("HookRecorder")->GetClass().Name, "HookRecorder");
    EXPECT_EQ(top->GetComponents(Class<HookRecorder>::Info()).size(), 2u);
    EXPECT_EQ(top->AddComponent("NoSuchClass"), nullptr);
    EXPECT_EQ(top->AddComponent("SceneObject"), nullptr);
}

TEST_F(TreeTest, ActivityFollowsTheParents) {
    SceneObject* off = Make("off");
    off->SetActive(false);
    HookRecorder* recorder = Record("a");
    SceneObject& a = recorder->GetSceneObject();
    // Throws away what was recorded while the objects were made.
    HookRecorder::Take();
    a.SetParent(off);
    EXPECT_EQ(HookRecorder::Take(), "a disabled");
    EXPECT_TRUE(a.IsActive());
    EXPECT_FALSE(a.IsActiveInHierarchy());
    EXPECT_FALSE(recorder->IsActiveAndEnabled());
    a.SetParent(nullptr);
    EXPECT_EQ(HookRecorder::Take(), "a enabled");
}

TEST_F(TreeTest, LayersHaveNumbersNamesAndTwoKindsOfMasks) {
    EXPECT_EQ(Layers::Number("UI"), 5);
    EXPECT_EQ(Layers::Number("UI2"), 8);
    EXPECT_EQ(Layers::Number("Water"), 4);
    EXPECT_EQ(Layers::Number("nothing"), -1);
    EXPECT_EQ(Layers::Number(""), -1);
    EXPECT_EQ(Layers::Name(5), "UI");
    EXPECT_EQ(Layers::Name(40), "");
    for (const char* name : {"UIRT", "Character", "ShadowCaster", "ShadowReceive", "EffectSkill", "Bubble3DUI", "SceneObstacle"})
        EXPECT_TRUE(Layers::Number(name) > 8 && Layers::Number(name) < 31) << name;
    // Bits 5 and 8 give 0x20 + 0x100. The unknown name adds nothing here, but BitOf turns its -1
    // into bit 31, which the layers named above stay below.
    EXPECT_EQ(Layers::MaskOfNames({"UI", "nothing", "UI2"}), 0x120u);
    EXPECT_EQ(Layers::BitOf(Layers::Number("nothing")), 0x80000000u);

    SceneObject* top = Make("top");
    SceneObject* child = Make("child", top);
    top->SetLayer(5);
    EXPECT_EQ(child->Layer(), 0);
    top->SetLayerOfTree(8);
    EXPECT_EQ(child->Layer(), 8);
}
