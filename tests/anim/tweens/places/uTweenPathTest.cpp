/*
 * Drives path tweens from Lua and compares the places they reach, as text, with expected numbers.
 * The fixture's script defines helpers that print points and put a tween on a new object. The
 * first test calls the spline functions directly; the second lets frames pass, then sets the
 * tween's members itself. Both use the Lua globals o, a and b, the corners of a right angle.
 */
#include "client/anim/tweens/places/uTweenPath.h"

#include "engine/object/FieldJson.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

namespace {

class PathTween : public ScriptFixture {
protected:
    PathTween() {
        // A missing point prints as 'none', so that nil can be compared too. The lists that places
        // reads begin at index 0, unlike Lua's own tables.
        Run(R"(function place(v) return v and ('%.4g %.4g %.4g'):format(v.x, v.y, v.z) or 'none' end
               function places(list)
                   local texts = {}
                   for i = 0, #list - 1 do texts[#texts + 1] = place(list[i]) end
                   return table.concat(texts, ', ')
               end
               function path(...)
                   object = SceneObject.New('snail')
                   local tween = object:AddComponent(Motiva.uTweenPath)
                   tween.path = {...}
                   return tween
               end
               o, a, b = Vector3(0, 0, 0), Vector3(10, 0, 0), Vector3(10, 10, 0))");
        Loop.Run();
    }

    FrameLoop Loop{0.25};
};

}  // namespace

TEST_F(PathTween, LeadsThroughEveryPoint) {
    // A spline needs one more point beyond each end. An open path mirrors its neighbour, 0 - (10 -
    // 0) = -10, and a closed one takes the next point round the loop. The fourth case is 0.5 *
    // (-20 * 0.25^3 + 30 * 0.25^2 + 10 * 0.25) = 2.031.
    const std::pair<const char*, const char*> cases[] = {
        {"places(Motiva.uTweenPath.BuildCRSplinePath({o, a}))", "-10 0 0, 0 0 0, 10 0 0, 20 0 0"},
        {"places(Motiva.uTweenPath.BuildCRSplinePath({o, a, b, o}))", "10 10 0, 0 0 0, 10 0 0, 10 10 0, 0 0 0, 10 0 0"},
        {"places(Motiva.uTweenPath.BuildCRSplinePath({o}))", ""},
        {"place(Motiva.uTweenPath.CRSpline(0.25, {o, o, a, a}))", "2.031 0 0"},
        {"place(Motiva.uTweenPath.CRSpline(1.2, {Vector3(-10, 0, 0), o, a, Vector3(20, 0, 0)}))", "12 0 0"},
        {"place(Motiva.uTweenPath.CRSpline(-0.2, {Vector3(-10, 0, 0), o, a, Vector3(20, 0, 0)}))", "-2 0 0"},
        {"place(Motiva.uTweenPath.CRSpline(0.5, {o, a, b}))", "none"},
    };
    for (const auto& [code, expected] : cases)
        EXPECT_EQ(Run(std::string("return ") + code), expected) << code;
    // 0/0 is NaN. Some text has to come back, no matter which.
    EXPECT_NE(Run("return place(Motiva.uTweenPath.CRSpline(0/0, {o, o, a, a}))"), "");
}

TEST_F(PathTween, MovesItsTargetFromPointToPoint) {
    Run("tween = path(o, a, b) object.Transform.Parent = SceneObject.New('leaf').Transform object.Transform.Parent.Position = Vector3(0, 0, 5)");
    std::string way;
    for (int frame = 0; frame < 6; ++frame) {
        Loop.Run();
        way += Run("return place(object.Transform.LocalPosition)") + (frame < 5 ? ", " : "");
    }
    // A quarter of a second a frame, and the first step in the first frame.
    EXPECT_EQ(way, "5.625 -0.625 0, 10 0 0, 10.63 4.375 0, 10 10 0, 10 10 0, 10 10 0");
    EXPECT_EQ(Run("return place(tween:GetCRSPoint(1)) .. ' ' .. tween.value"), "10 10 0 1");

    // Setting value moves the target at once. Halfway is a, now in world space, so under a parent
    // at z = 5 the local z is -5.
    Run("tween.isWorld = true tween.value = 0.5");
    EXPECT_EQ(Run("return place(object.Transform.LocalPosition)"), "10 0 -5");
    Run("tween.method = Motiva.EaseType.easeOutBack tween:Sample(0.6, false)");
    EXPECT_EQ(Run("return place(object.Transform.Position)"), "10 10 0") << "easings don't carry it beyond its end";
    // Setting value must still work when the target has been destroyed.
    Run("tween.target = SceneObject.New('other').Transform tween.value = 0 Object.DestroyNow(tween.target.SceneObject) tween.value = 1");
    EXPECT_EQ(Run("return place(object.Transform.Position) .. ' ' .. tween.value"), "10 10 0 1");

    // With less than two points, a tween doesn't move its target.
    Run("tween = path(a) object.Transform.Position = b");
    Loop.Run(5);
    EXPECT_EQ(Run("return place(object.Transform.Position) .. ' ' .. place(tween:GetCRSPoint(0.5))"), "10 10 0 none");
    for (const Log::Entry& entry : Logged)
        EXPECT_LT(entry.Kind, Log::Level::Error) << entry.Text;
}
