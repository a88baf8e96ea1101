/*
 * Builds components and assets whose fields hold random and often extreme values, then runs the
 * engine on them for a few frames at a time. OddContent makes assets first, which later references
 * can lead to, then a template of up to eight objects; the tests copy the template, touch the
 * screen, change numbers in fields and now and then read the picture. The second test also lets
 * ScriptStorm call scripts in between. All choices of OddContent come from one seeded generator,
 * so a change in the order of calls changes what follows.
 */
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/log/ScriptError.h"
#include "engine/math/Curve.h"
#include "engine/model/ModelPose.h"
#include "engine/object/Class.h"
#include "engine/object/Fields.h"
#include "engine/object/SceneBuilder.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"
#include "tests/script/ScriptStorm.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <random>
#include <stdexcept>
#include <string>

namespace {

// Makes templates and assets of random classes. Many of their values are such as only an attacker would pack.
class OddContent {
public:
    // Classes without ConstructObject can't be made here, and components marked OnlyOne are left
    // out. Both lists must end up with entries, since OneOf draws from them.
    explicit OddContent(unsigned seed) : m_Random(seed) {
        for (const ClassInfo* type : ClassInfo::All())
            if (type->ConstructObject && type->IsA(Class<Asset>::Info()))
                m_AssetClasses.push_back(type);
            else if (type->ConstructObject && type->IsA(Class<Component>::Info()) && !type->OnlyOne)
                m_ComponentClasses.push_back(type);
    }

    void AddAsset() {
        const ClassInfo& type = *OneOf(m_AssetClasses);
        Object* const asset = type.ConstructObject();
        ObjectTable::Own(*asset);
        Fill(type, *asset);
        // RunAfterRead may refuse the values by throwing. Such an asset is destroyed, while one
        // that passes stays in m_Assets for the rest of the test.
        try {
            Fields::RunAfterRead(type, asset);
            m_Assets.emplace_back(asset);
        } catch (const std::exception&) {
            DestroyNow(asset);
        }
    }

    // Returns null if something in the template was refused.
    SceneObject* MakeTemplate() {
        SceneBuilder builder;
        std::vector<SceneObject*> objects;
        const bool isScreen = Below(2);
        for (std::size_t count = 1 + Below(8); count; --count) {
            // The parent is chosen before the new object joins the list, so each later object
            // hangs below an earlier one: one tree, without cycles.
            SceneObject* const object = objects.emplace_back(builder.AddObject("Text", objects.empty() ? nullptr : OneOf(objects)));
            if (isScreen)
                builder.AddComponent(*object, *ClassInfo::Find("RectTransform"));
            if (isScreen && objects.size() == 1)
                builder.AddComponent(*object, *ClassInfo::Find("Canvas"));
            for (std::size_t more = Below(4); more; --more)
                builder.AddComponent(*object, *OneOf(m_ComponentClasses));
        }
        // The values are filled in only now, when the whole tree exists, so references can also
        // lead to later parts or back to the component itself. The parts of the template before
        // are replaced.
        m_Things.assign(objects.begin(), objects.end());
        for (const SceneObject* object : objects)
            m_Things.insert(m_Things.end(), object->Components().begin(), object->Components().end());
        for (const Ref<Object>& thing : m_Things)
            if (thing->GetClass().IsA(Class<Component>::Info()))
                Fill(thing->GetClass(), *thing);
        try {
            SceneObject* const made = builder.Finish();
            ObjectTable::Own(*made);
            m_Assets.emplace_back(made);
            return made;
        } catch (const std::exception&) {
            return nullptr;
        }
    }

    // Sets numbers in fields as an animation clip does, but in any component.
    void Animate(const SceneObject& object) {
        for (Component* component : object.GetComponentsInChildren(Class<Component>::Info()))
            if (const auto& fields = component->GetClass().Fields; !fields.empty())
                if (const auto field = NumberField::Find(component->GetClass(), OneOf(fields).Name))
                    FieldChange{component, *field, Number()}.Make();
    }

    void Meddle() {
        const Vector2 at(static_cast<float>(Below(160)), static_cast<float>(Below(90)));
        InputFeed::FingerDown(1, at);
        InputFeed::FingerMove(1, at * 0.5f);
        // In half the cases the finger stays down, and the next call puts the same finger down
        // again.
        if (Below(2))
            InputFeed::FingerUp(1, at);
        InputFeed::Text("a");
    }

private:
    // Gives 0 to end - 1. With end = 0 the subtraction would wrap round to the largest size_t, so
    // lists given to OneOf mustn't be empty. As a condition, Below(4) holds three times in four.
    std::size_t Below(std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(m_Random); }
    template <class T> const T& OneOf(const std::vector<T>& list) { return list[Below(list.size())]; }

    float Number() {
        constexpr float infinity = std::numeric_limits<float>::infinity();
        static const std::vector<float> odd{infinity, -infinity, NAN, 3e38f, -3e38f, 1e-40f, 1e9f, -1e9f, 2147483648.0f, 0};
        // Two in three results are ordinary, from 0 / 100 - 5 = -5 to 1999 / 100 - 5 = 14.99; the
        // others come from the list above.
        return Below(3) ? static_cast<float>(Below(2000)) / 100 - 5 : OneOf(odd);
    }
    int Integer() {
        static const std::vector<int> odd{INT_MAX, INT_MIN, -1, -2, 255, 65536, 1 << 30, -(1 << 30)};
        return Below(3) ? static_cast<int>(Below(12)) : OneOf(odd);
    }

    void Fill(const ClassInfo& type, Object& object) {
        for (const StoredField& field : type.Fields)
            if (Below(4))
                Fill(*field.Type, field.In(object), 0);
    }

    void Fill(const FieldType& type, void* value, int depth) {
        switch (type.Kind) {
        case FieldKind::Bool: *static_cast<bool*>(value) = Below(2); break;
        case FieldKind::Int: *static_cast<int*>(value) = Integer(); break;
        // Shifts by 0 to 32 bits reach the lower end of the range without leaving it: INT_MIN <<
        // 32 is -2^63, the smallest 64-bit value.
        case FieldKind::Int64: *static_cast<std::int64_t*>(value) = std::int64_t(Integer()) << Below(33); break;
        case FieldKind::Double: *static_cast<double*>(value) = Number(); break;
        case FieldKind::Text: {
            static const std::vector<std::string> texts{
                "",
                "Text",
                std::string(5000, 'w'),
                "{0}{99}",
                "\xff\x80",
                "<size=9999>a</size>",
                "<quad name=a size=1e30 width=9 />",
                "..",
                "สวัสดี 你好",
                "2147483648",
                "1,-1|2",
                "[[1,2],{}]"};
            *static_cast<std::string*>(value) = OneOf(texts);
            break;
        }
        case FieldKind::Enum: {
            // One time in four the number comes from Integer and may belong to no member.
            const auto& members = type.GetClass().Values;
            *static_cast<int*>(value) = Below(4) ? static_cast<int>(OneOf(members).second) : Integer();
            break;
        }
        case FieldKind::Curve: {
            std::vector<CurveKey> keys(Below(5));
            for (CurveKey& key : keys)
                key = {Number(), Number(), Number(), Number()};
            static_cast<Curve*>(value)->SetKeys(std::move(keys));
            static_cast<Curve*>(value)->After = static_cast<WrapMode>(Integer());
            break;
        }
        case FieldKind::Reference: {
            // Null is always among the choices, so OneOf has something to draw from even when no
            // object has a fitting class.
            std::vector<Object*> fitting{nullptr};
            for (const auto* list : {&m_Assets, &m_Things})
                for (const Ref<Object>& one : *list)
                    if (one && one->GetClass().IsA(type.GetClass()))
                        fitting.push_back(one.Get());
            Fields::SetReference(type, value, OneOf(fitting));
            break;
        }
        case FieldKind::List: {
            // A record can hold its own type only through a list, so empty lists deeper than 4 end
            // the recursion. Otherwise about 19 lists in 20 get 0 to 6 elements, and the remaining
            // ones get 300.
            const std::size_t count = depth > 4 ? 0 : Below(20) ? Below(7) : 300;
            char* element = static_cast<char*>(type.Resize(value, count));
            for (std::size_t i = 0; i < count; ++i, element += type.Element->Size)
                Fill(*type.Element, element, depth + 1);
            break;
        }
        case FieldKind::Record:
            for (const StoredField& field : type.GetClass().Fields)
                Fill(*field.Type, field.In(value), depth + 1);
            break;
        default:
            // Kinds without a case are taken as rows of floats, so 16 bytes get four numbers. A
            // kind made of anything else needs a case of its own.
            for (std::size_t i = 0; i < type.Size / sizeof(float); ++i)
                static_cast<float*>(value)[i] = Number();
        }
    }

    std::mt19937 m_Random;
    std::vector<const ClassInfo*> m_ComponentClasses, m_AssetClasses;
    std::vector<Ref<Object>> m_Assets, m_Things;  // what references lead to: all assets, and the parts of the latest template
};

// The sample game's built-in resources, on a small screen.
struct OpenedGame {
    std::string Folder = "/tmp/omni-odd-XXXXXX";

    OpenedGame() {
        MainLoop::Start();
        if (!mkdtemp(Folder.data()) || !PackSampleGame(Folder) || !Resources::Open(Folder))
            throw std::runtime_error("There is no sample game.");
        Screen::SetResolution(160, 90);
        Clock::SetFixedFrameTime(0.05);  // frames don't wait for real time
    }
    ~OpenedGame() { Files::DeleteFolder(Folder); }
};

void RunFrame(OddContent& content) {
    // Input comes before the frame that handles it; numbers changed by Animate are first met by
    // the next frame.
    content.Meddle();
    MainLoop::RunFrame();
    for (const Ref<SceneObject> root : Scenes::Active()->Roots())
        if (root)
            content.Animate(*root);
}

void LookAtScreen() {
    const Keep<Texture2D> picture = new Texture2D(Screen::Width(), Screen::Height());
    picture->ReadPixels({0, 0, 1000, 1000}, 0, 0);
}

}  // namespace

// Whatever values a pack has for components and assets, nothing worse than lines in the log may come of them. OMNI_FUZZ_ROUNDS sets how
// many templates are tried, and OMNI_FUZZ_SEED chooses other ones.
TEST(OddValues, NeitherEndNorStopTheGame) {
    // The game is declared first and so destroyed last: content lets go of its objects before the
    // folder is deleted.
    const OpenedGame game;
    OddContent content(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 60); round; --round) {
        // What the odd values bring to the log is caught and dropped round by round. GoogleTest
        // allows one capture of stdout at a time, so GetCapturedStdout must end each round.
        testing::internal::CaptureStdout();
        for (int i = 0; i < 3; ++i)
            content.AddAsset();
        if (const SceneObject* const made = content.MakeTemplate())
            Attempt([made] { SceneObject::Copy(made); });
        for (int frame = 0; frame < 4; ++frame)
            RunFrame(content);
        if (round % 4 == 0)
            LookAtScreen();
        for (SceneObject* root : Scenes::Active()->Roots())
            DestroyNow(root);
        MainLoop::RunFrame();
        testing::internal::GetCapturedStdout();
    }
}

// An update can also bring hostile scripts. Here, they run among the templates of OddContent.
class HostileUpdate : public ScriptFixture {};

TEST_F(HostileUpdate, TheProgramGoesOn) {
    const OpenedGame game;
    OddContent content(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const ScriptStorm storm(*State, {}, 20, {"Text"});
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 60); round; --round) {
        for (int i = 0; i < 3; ++i)
            content.AddAsset();
        for (int i = 0; i < 2; ++i)
            if (const SceneObject* const made = content.MakeTemplate())
                Attempt([made] { SceneObject::Copy(made); });
        for (int frame = 0; frame < 4; ++frame) {
            ASSERT_NO_THROW(storm.Call(10)) << Run("return last");
            RunFrame(content);
        }
        if (round % 4 == 0)
            LookAtScreen();
        // Copies from three rounds, up to six templates, stand together before the scene is
        // emptied, so scripts meet objects of different ages.
        if (round % 3 == 0)
            for (SceneObject* root : Scenes::Active()->Roots())
                DestroyNow(root);
        Logged.clear();
    }
}
