/*
 * Plays 300 rounds of random changes on a small tree of objects whose components check their own
 * state in every hook. A hook of Churner compares the stage and flags with what must have come
 * before, updates them, and then calls Act, which may run more hooks inside the current one. The
 * generator, the object list and the count of actions left are shared by all components, so the
 * picks of a round start from its seed.
 */
#include "tests/object/HookRecorder.h"

#include "engine/object/Class.h"

#include <random>

// Hooks enable, disable, move, copy and destroy random objects and components, also some whose own hook is running. Whatever
// they do, each component gets its hooks in the right order.

namespace {

std::mt19937 s_Random;
// Nested hooks draw on the same count, so it also bounds how deep hooks can run inside one
// another.
int s_ActionsLeft = 0;
std::vector<Ref<SceneObject>> s_Objects;

int Pick(int count) { return static_cast<int>(s_Random() % static_cast<unsigned>(count)); }

class Churner : public Behaviour {
public:
    static int Living;

    Churner() { ++Living; }
    ~Churner() override { --Living; }

    void OnCreated() override {
        Expect(m_Stage == Stage::New);
        // The new state is written before Act, because Act can run another hook of this same
        // component, whose check relies on it.
        m_Stage = Stage::Created;
        Act();
    }
    void OnEnabled() override {
        Expect(m_Stage == Stage::Created && !m_On);
        m_On = true;
        Act();
    }
    void OnStarted() override {
        Expect(m_On && !m_Started);
        m_Started = true;
        Act();
    }
    void OnFrame() override {
        Expect(m_On && m_Started);
        Act();
    }
    void OnDisabled() override {
        Expect(m_Stage == Stage::Created && m_On);
        m_On = false;
        Act();
    }
    void OnDestroyed() override {
        Expect(m_Stage == Stage::Created && !m_On);
        m_Stage = Stage::Destroyed;
        Act();
    }

private:
    enum class Stage { New, Created, Destroyed };
    static const Class<Churner> s_Class;

    void Expect(bool holds) { EXPECT_TRUE(holds) << Name(); }
    static void Act();

    Stage m_Stage = Stage::New;
    bool m_On = false;
    bool m_Started = false;
};
int Churner::Living = 0;
const Class<Churner> Churner::s_Class("Churner", [](Builder<Churner>& c) { c.Base<Behaviour>(); });

void Churner::Act() {
    // The count falls on each call, also when nothing is done, and may go below zero until the
    // test sets it again.
    if (s_ActionsLeft-- <= 0 || s_Objects.empty())
        return;
    SceneObject* const a = s_Objects[Pick(int(s_Objects.size()))].Get();
    SceneObject* const b = s_Objects[Pick(int(s_Objects.size()))].Get();
    // Entries of destroyed objects stay in the list and read as null. Such a pick still uses up an
    // action.
    if (!a || !b)
        return;
    Churner* const churner = a->GetComponent<Churner>();
    switch (Pick(9)) {
    case 0: a->SetActive(!a->IsActive()); break;
    case 1:
        if (churner)
            churner->SetEnabled(!churner->IsEnabled());
        break;
    // One time in three the object becomes a root. Otherwise b may be a itself or lie below it, so
    // impossible parents are asked for too.
    case 2: a->SetParent(Pick(3) ? b : nullptr); break;
    case 3: a->AddComponent<Churner>(); break;
    case 4:
        // A copy brings its children along, so without a limit the copying of copies could grow
        // very fast. Only the top of each copy is listed.
        if (s_Objects.size() < 400)
            s_Objects.emplace_back(SceneObject::Copy(a, &b->GetTransform()));
        break;
    case 5: Destroy(a); break;
    case 6: DestroyNow(a); break;
    case 7:
        if (churner)
            DestroyNow(churner);
        break;
    case 8: a->SetSiblingIndex(Pick(5)); break;
    }
}

using ChurnTest = ObjectTest;

}  // namespace

TEST_F(ChurnTest, EveryLifeIsInOrderWhateverHooksDo) {
    for (unsigned seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(seed);
        s_Random.seed(seed);
        s_Objects.clear();
        // With no actions left, the hooks that run while the tree is built only check and change
        // nothing.
        s_ActionsLeft = 0;
        for (int i = 0; i < 12; ++i) {
            // The first object is a root, and each later one hangs under a random earlier one: for
            // i = 3, one of o0 to o2.
            SceneObject* object = Make("o" + std::to_string(i), i ? s_Objects[Pick(i)].Get() : nullptr);
            object->AddComponent<Churner>();
            s_Objects.emplace_back(object);
        }
        for (int frame = 0; frame < 12; ++frame) {
            s_ActionsLeft = 20;
            Passes::Start();
            Passes::Updates();
            Passes::RemoveDestroyed();
        }
        // Last hooks get actions too, so objects are also made and moved while everything is being
        // destroyed.
        s_ActionsLeft = 20;
        Passes::DestroyEverything();
        // Constructors and destructors keep this count, so zero means that no component is left,
        // even of those made in last hooks.
        ASSERT_EQ(Churner::Living, 0);
        // Expect lets a hook go on after a failure. This ends the test at the first bad seed,
        // which the trace names.
        ASSERT_FALSE(HasFailure());
    }
}
