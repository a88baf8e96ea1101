/*
 * Gives each named script function a tap recognizer of its own and, on a tap, casts a ray from the
 * camera to find the object to call it with. The map s_Clicks keeps the recognizers alive, since
 * Fingrid holds them weakly. A name therefore works from AddClick until its entry is erased.
 */
#include "client/ui/gestures/FingridForLua.h"

#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Errors.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

#include <map>
#include <memory>

namespace {

struct ClickBinding {
    std::shared_ptr<FGTapRecognizer> Recognizer;
    ScriptFunction Fun;
};

std::map<std::string, ClickBinding> s_Clicks;
Ref<Camera> s_MainCamera;

}  // namespace

void FingridForLua::AddClick(const std::string& name, const ScriptFunction& fun) {
    if (!fun)
        throw TypeError("A click needs a function.");
    // Frees the names that were used before scripts were restarted: the new scripts use them again.
    std::erase_if(s_Clicks, [](const auto& click) { return !click.second.Fun; });
    if (s_Clicks.contains(name))
        throw KeyError("There is a click named " + name + " already.");
    // Made after both checks, so a refused call leaves no recognizer behind.
    const auto recognizer = std::make_shared<FGTapRecognizer>();
    recognizer->gestureRecognizedEvent.Add({nullptr, [fun](FGTapRecognizer* tap) { OnTap(*tap, fun); }});
    s_Clicks[name] = {recognizer, fun};
    Fingrid::addGestureRecognizer(recognizer);
}

void FingridForLua::RemoveClick(const std::string& name) {
    const auto found = s_Clicks.find(name);
    // An unknown name is passed on as null, which Fingrid logs as an error if it has an instance.
    // Erasing the name afterwards then does nothing.
    Fingrid::removeGestureRecognizer(found == s_Clicks.end() ? nullptr : found->second.Recognizer);
    s_Clicks.erase(name);
}

void FingridForLua::SetMainCamera(SceneObject& object) { s_MainCamera = object.GetComponent<Camera>(); }

void FingridForLua::OnTap(const FGTapRecognizer& tap, const ScriptFunction& fun) {
    const Camera* const camera = s_MainCamera ? s_MainCamera.Get() : Camera::Main();
    if (tap.isOnVGUI || !camera)
        return;
    // A ray that hits nothing ends the tap without a call.
    if (const auto hit = Physics::Raycast(camera->ScreenPointToRay(tap.touchLocation())))
        fun(hit->Object);
}

const Class<FingridForLua> FingridForLua::s_Class("FingridForLua", [](Builder<FingridForLua>& c) {
    c.New<>();
    c.Function("AddClick", &FingridForLua::AddClick);
    c.Function("RemoveClick", &FingridForLua::RemoveClick);
    c.Function("SetMainCamera", &FingridForLua::SetMainCamera);
});
