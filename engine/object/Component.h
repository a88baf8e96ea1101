#pragma once

#include "engine/object/Ref.h"

#include <string>

class SceneObject;
class Transform;
template <class T> class Class;

// Part of a scene object: what it looks like, does or knows.
class Component : public Object {
public:
    // The object it is part of. Throws MissingReference for one that was made without an object: such an instance
    // holds values, but belongs to no scene.
    SceneObject& GetSceneObject() const;
    Transform& GetTransform() const;
    bool HasSceneObject() const { return m_SceneObject != nullptr; }

    // Those of its object.
    const std::string& Name() const override;
    void SetName(std::string name) override;

    // Runs once, when the object is first active, inside the call that made it so. Stored fields are filled by then.
    virtual void OnCreated() {}
    // Runs once, if OnCreated ran. References to the component still hold.
    virtual void OnDestroyed() {}

private:
    friend class SceneObject;
    friend class Lifecycle;

    SceneObject* m_SceneObject = nullptr;
    bool m_Created = false;
    bool m_DestroyAsked = false;
};
