#pragma once

#include <string>

class FGTapRecognizer;
class SceneObject;
class ScriptFunction;
template <class T> class Class;

// Tells scripts which things of the scene the player taps.
class FingridForLua {
public:
    // Calls the function with each object of the scene that the player taps, if it has a collider. Taps on the user interface don't
    // count. While the user interface is visible but can't be touched, a tap counts if the last touch before that time wasn't on the user
    // interface. The name is for RemoveClick, and mustn't be in use already.
    static void AddClick(const std::string& name, const ScriptFunction& fun);
    static void RemoveClick(const std::string& name);  // ends the calls of the function that AddClick was given under this name

    // Sets the object whose camera shows what the player taps. Without this, the main camera does.
    static void SetMainCamera(SceneObject& object);

private:
    static const Class<FingridForLua> s_Class;

    static void OnTap(const FGTapRecognizer& tap, const ScriptFunction& fun);
};
