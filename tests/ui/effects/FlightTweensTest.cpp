#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <set>

using testing::ElementsAre;

namespace {

// Scripts know two elements, `card` and `icon`, on a screen with two pixels per unit, and in the scene `monster` and
// the camera `Eye`. A frame lasts an eighth of a second.
class FlightTweens : public ScriptFixture {
protected:
    FlightTweens() {
        Screen::SetResolution(2668, 1500);
        UIManager* const root = UIManager::GetInst();
        for (const char* name : {"card", "icon"}) {
            SceneObject* const object = Add(name);
            object->SetParent(&root->GetSceneObject(), false);
            RectTransform::OfOrMake(*object);
        }
        Add("monster")->GetTransform().SetPosition({2, 0, 5});
        Add("Eye")->AddComponent<Camera>()->SetMain(true);
        Run(R"(
            function vector(v) return (('%.4g %.4g %.4g'):format(v.x, v.y, v.z):gsub('%-0 ', '0 ')) end
            function place(object) return vector(object.Transform.LocalPosition) end
        )");
        Loop.Run(2);
    }
    SceneObject* Add(const char* name) {
        SceneObject* const object = SceneObject::Create(name);
        State->Globals().Set(name, object);
        return object;
    }
    Transform& Place(const char* name) { return SceneObject::Find(name)->GetTransform(); }
    // Returns where the player sees the origin of an element, in pixels.
    Vector2 Pixel(const char* name) {
        return static_cast<Vector2>(UIManager::GetInst()->UICamera()->WorldToScreenPoint(Place(name).Position()));
    }

    FrameLoop Loop{0.125};
};

}  // namespace

TEST_F(FlightTweens, AShakeFadesOutWhereItBegan) {
    const Transform& monster = Place("monster");
    Run("shake = Motiva.uTweenShake.Begin(monster, Vector3(0.5, 0, 0), 1, 0)");
    std::set<float> places;
    for (int frame = 0; frame < 6; ++frame) {
        Loop.Run();
        const Vector3 now = monster.LocalPosition();
        EXPECT_LE(std::abs(now.x - 2), 0.5f * static_cast<float>(6 - frame) / 8 + 1e-5f);  // the first frame makes two steps
        EXPECT_EQ(now.y, 0);
        places.insert(now.x);
    }
    EXPECT_EQ(places.size(), 6u);
    Loop.Run(3);
    EXPECT_EQ(Run("return place(monster) .. ' ' .. tostring(shake.Enabled)"), "2 0 5 false");

    // Position, scale and rotation are shaken about the values that the first shake found, whatever they are by now.
    EXPECT_EQ(Run(R"(
        local seen, parent = {}, SceneObject.New('parent').Transform
        parent.Position = Vector3(0, 0, 100)
        monster.Transform:SetParent(parent)
        monster.Transform.LocalPosition, monster.Transform.LocalEulerAngles = Vector3(9, 9, 9), Vector3(0, 50, 0)
        for type = 0, 3 do
            for space = 0, 1 do
                shake:SetShakeType(type)
                shake.space = space
                shake.value = Vector3(0, 10, 0)
            end
            local value = type == 0 and 'LocalPosition' or type == 2 and 'LocalScale' or 'LocalEulerAngles'
            seen[#seen + 1] = vector(monster.Transform[value])
        end
        Motiva.uTweenShake.Begin(monster, Vector3(1, 1, 1), 0, 0)
        return table.concat(seen, ' | ') .. ' | ' .. vector(monster.Transform.EulerAngles) .. tostring(shake.target == monster.Transform)
    )"),
              "2 10 5 | 0 10 0 | 1 11 1 | 0 10 0 | 0 0 0true");

    // An element gets its shaken local position as its anchored position. So it jumps, unless its anchors lie on its parent's pivot.
    EXPECT_EQ(Run(R"(
        local card = card.Transform
        card.AnchorMin, card.AnchorMax, card.AnchoredPosition = Vector2(0, 0.5), Vector2(0, 0.5), Vector2(667, 7)
        shake = Motiva.uTweenShake.Begin(card.SceneObject, Vector3(1, 1, 1), 1, 0)
        shake.value = Vector3(1, 2, 3)
        return vector(card.AnchoredPosition3D)
    )"),
              "1 9 0");
}

TEST_F(FlightTweens, ACurveLeadsThroughItsEnds) {
    const auto along = [this](const std::string& seen) {
        return Run("local seen = {} for _, part in ipairs {0, 0.5, 1} do tween:Sample(part, false) seen[#seen + 1] = " + seen +
                   " end return table.concat(seen, ' | ')");
    };
    // Nothing moves before there is a path. Four points make a cubic curve, three a quadratic one. Of five, only the first three count.
    EXPECT_EQ(Run("tween = Motiva.uTweenBezier.Begin(monster, false) return place(monster) .. tween.duration .. tween.delay"), "2 0 510");
    Run("tween:SetPath(Vector3(0, 0, 0), Vector3(4, 4, 0), Vector3(8, 0, 0))");
    EXPECT_EQ(along("place(monster)"), "0 0 0 | 4 2 0 | 8 0 0");
    Run("tween:SetPath(Vector3(0, 0, 0), Vector3(0, 8, 0), Vector3(8, 8, 0), Vector3(8, 0, 0))");
    EXPECT_EQ(along("place(monster)"), "0 0 0 | 4 6 0 | 8 0 0");
    Run("tween.path = {Vector3(0, 0, 0), Vector3(4, 4, 0), Vector3(8, 0, 0), Vector3(9, 9, 9), Vector3(9, 9, 9)}");
    EXPECT_EQ(along("place(monster)"), "0 0 0 | 4 2 0 | 8 0 0");
    // An easing that goes beyond the end stays at the end of the path. GetBezierPoint also gives points beyond it.
    EXPECT_EQ(
        Run("tween.method = Motiva.EaseType.easeOutBack tween:Sample(0.7, false) return place(monster) .. ' ' .. tween.value"), "8 0 0 1");
    EXPECT_EQ(Run("local a, b, c = Vector3(0, 0, 0), Vector3(4, 4, 0), Vector3(8, 0, 0) return vector(tween:GetBezierPoint(2)) .. ' | ' .. "
                  "vector(Motiva.uTweenBezier.GetBezierPoint(0.5, a, b, c)) .. ' | ' .. vector(tween:GetBezierPoint(0.5, a, a, a, c))"),
              "16 -16 0 | 4 2 0 | 1 0 0");
    EXPECT_EQ(
        Run("local parent = SceneObject.New('parent').Transform parent.Position = Vector3(0, 0, 9) monster.Transform:SetParent(parent) "
            "tween.isWorld = true tween.value = 1 return place(monster)"),
        "8 0 -9");

    // With isUIRT, SetPath takes points in screen pixels, and moves the element to the first one at once. The tween
    // moves its own element, and not `target`.
    Run("tween = Motiva.uTweenBezier.Begin(card, true, 1, 0) tween.isWorld = true tween.target = icon.Transform "
        "tween:SetPath(Vector3(20, 40, 60), Vector3(100, 100, 0), Vector3(200, 0, 0))");
    EXPECT_EQ(Run("return vector(card.Transform.AnchoredPosition3D) .. ' | ' .. vector(tween.path[0])"), "10 20 0 | 10 20 30");
    EXPECT_EQ(along("place(card) .. place(icon)"), "10 20 00 0 0 | 52.5 30 00 0 0 | 100 0 00 0 0");
    EXPECT_EQ(Run("tween.target = nil tween.value = 0 return place(card) .. tween.value"), "100 0 00");
    // Begin with a duration of 0 moves the element to the end of the path that the tween still has.
    EXPECT_EQ(Run("tween.value = 0 return tostring(Motiva.uTweenBezier.Begin(card, true, 0).Enabled) .. place(card)"), "false100 0 0");
    Run("tween:DrawPath()");
    EXPECT_EQ(EditorOverlay::Spheres().size(), 3u);

    for (const std::string call : {"Begin(card)", "SetPath(tween, Vector3())", "GetBezierPoint(1)", "GetBezierPoint(tween)"})
        EXPECT_EQ(Run("Motiva.uTweenBezier." + call), "invalid arguments to method: Motiva.uTweenBezier." + call.substr(0, call.find('(')));
}

TEST_F(FlightTweens, FollowWhatTheyFlyTo) {
    // Moves `Eye` from the place that `monster` had at the beginning to the place that `card` has now.
    Run("tween = Motiva.uTweenGameObjectTranslate.Begin(Eye, monster, card, 1) tween.Enabled = false");
    EXPECT_EQ(Run("return place(Eye) .. vector(tween.value) .. tostring(tween.from == monster)"), "2 0 52 0 5true");
    const Vector3 start{2, 0, 5};
    Place("monster").SetPosition({50, 50, 50});
    Place("card").SetLocalPosition({300, 0, 0});
    Run("tween:Sample(0.5, false)");
    EXPECT_EQ(Place("Eye").Position(), (start + Place("card").Position()) / 2);
    Run("tween:Sample(1, false)");
    EXPECT_EQ(Place("Eye").Position(), Place("card").Position());
    Place("Eye").SetPosition({0, 0, 0});

    // Moves `icon` from `card` to where the player sees the point one unit above `monster`, also when `monster` has moved.
    Place("monster").SetPosition({0, -1, 5});
    Run("tween = Motiva.uTweenGameObjectTranslatePosToScreen.Begin(icon, card, monster) tween.Enabled = false");
    EXPECT_EQ(Pixel("icon"), Pixel("card"));
    Run("tween:Sample(1, false)");
    EXPECT_EQ(Pixel("icon"), (Vector2{1334, 750}));
    Place("monster").SetPosition({1, 0, 5});
    const Camera& eye = *Camera::Main();
    const Vector2 seen = static_cast<Vector2>(eye.WorldToScreenPoint({1, 1, 5}));
    for (const char* tween : {"tween", "icon:AddComponent(Motiva.uTweenGameObject)"}) {
        Run(std::string("local tween = ") + tween + " tween.from, tween.to = card, monster tween:Sample(0.5, false)");
        const Vector2 halfWay = (Pixel("card") + seen) / 2;
        EXPECT_NEAR(Pixel("icon").x, halfWay.x, 0.1f);
        EXPECT_NEAR(Pixel("icon").y, halfWay.y, 0.1f);
        Run("icon.Transform.LocalPosition = Vector3(0, 0, 0)");
    }

    // Without the monster, or without a camera for the scene, the icon stays where it is.
    for (const char* gone : {"monster", "Eye"}) {
        DestroyNow(SceneObject::Find(gone));
        EXPECT_EQ(Run("tween:Sample(1, false) return place(icon)"), "0 0 0");
    }
    for (const std::string name : {"uTweenGameObjectTranslate", "uTweenGameObjectTranslatePosToScreen"})
        EXPECT_EQ(Run("Motiva." + name + ".Begin(icon, card)"), "invalid arguments to method: Motiva." + name + ".Begin");
}

// Begins tweens of random objects, and hides and destroys random ones meanwhile. Listeners at the end of a tween destroy some, too.
TEST_F(FlightTweens, SurviveAnybodysEnd) {
    Run(R"(
        local things = {}
        local function make(i)
            things[i] = SceneObject.New('thing')
            if i % 2 == 0 then
                things[i].Transform:SetParent(card.Transform.Parent)
                things[i]:AddComponent(RectTransform)
            end
        end
        for i = 1, 8 do make(i) end
        local function any()
            local i = math.random(8)
            if things[i]:__eq(nil) then make(i) end
            return things[i]
        end
        local function place() return Vector3(math.random(9), math.random(9), 0) end
        local function time() return math.random(0, 4) / 8 end
        local begin = {
            function() return Motiva.uTweenGameObjectTranslate.Begin(any(), any(), any(), time()) end,
            function() return Motiva.uTweenGameObjectTranslatePosToScreen.Begin(any(), any(), any(), time()) end,
            function() return Motiva.uTweenShake.Begin(any(), place(), time(), time()) end,
            function() return Motiva.uTweenPosition.Begin(any(), place(), place(), time()) end,
            function()
                local tween = Motiva.uTweenBezier.Begin(any(), math.random(2) == 1, time())
                tween.target = any().Transform
                tween:SetPath(place(), place(), place())
                return tween
            end,
        }
        local function destroy() any():DestroyNow() end
        function step()
            local chance = math.random(10)
            if chance == 1 then destroy()
            elseif chance == 2 then any():Destroy()
            elseif chance == 3 then local thing = any() thing:SetActive(not thing.IsActive)
            else begin[math.random(#begin)]():SetActionOnFinished(math.random(4) == 1 and destroy or nil) end
        end
    )");
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 1000); ++round) {
        ASSERT_EQ(Run("step()"), "");
        if (round % 2)
            Loop.Run();
    }
    for (const Log::Entry& entry : Logged)
        EXPECT_THAT(entry.Text, testing::HasSubstr("has no RectTransform"));
    Loop.Run();
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
