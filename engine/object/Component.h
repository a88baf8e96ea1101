#pragma once

#include "engine/object/Ref.h"

#include <string>

class SceneObject;
class Transform;
template <class T> class Class;

// Part of a scene object: what it looks like, does or knows. Scripts can call GetComponent and the other searches of
// SceneObject on a component, too: they begin at its object.
class Component : public Object {
public:
    // The object that the component is part of. Throws MissingReference when the component was made without an object
    // (it then holds values, but belongs to no scene) or was destroyed.
    SceneObject& GetSceneObject() const;
    Transform& GetTransform() const;
    bool HasSceneObject() const { return m_SceneObject != nullptr; }

    // The name of its scene object.
    const std::string& Name() const override;
    void SetName(std::string name) override;

    // Runs once, as soon as the component is part of an active object, inside the call that causes this, such as
    // AddComponent or SetActive. Fields that content sets have their values by then.
    virtual void OnCreated() {}
    // Runs once, if OnCreated ran. References to the component still hold.
    virtual void OnDestroyed() {}

private:
    friend class Behaviour;
    friend class SceneObject;
    friend class Lifecycle;

    static const Class<Component> s_Class;

    SceneObject* m_SceneObject = nullptr;
    bool m_IsBehaviour = false;
    bool m_Created = false;         // the creation hook ran, or is running
    bool m_AwaitsEnabled = false;   // OnEnabled waits until OnCreated has run in the whole tree
    bool m_DestroyAsked = false;
    bool m_IsEnding = false;        // its last hooks run, or have run
    bool m_DestroyHookRan = false;
};
