#pragma once

#include <string>

class FGTapRecognizer;
class SceneObject;
class ScriptFunction;
template <class T> class Class;

// Tells scripts which things of the scene the player taps.
class FingridForLua {
public:
    // The function gets the object that was tapped. Taps on the user interface and on nothing don't count. The name is for
    // RemoveClick, and can be used once at a time. While no screen can be touched, a tap counts when the last one before did.
    static void AddClick(const std::string& name, const ScriptFunction& fun);
    static void RemoveClick(const std::string& name);

    // The object with the camera through which the player sees the things. Without one, it is the main camera.
    static void SetMainCamera(SceneObject& object);

private:
    static const Class<FingridForLua> s_Class;

    static void OnTap(const FGTapRecognizer& tap, const ScriptFunction& fun);
};
