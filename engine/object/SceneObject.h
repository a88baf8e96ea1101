#pragma once

#include "engine/object/Component.h"
#include "engine/object/SiblingRow.h"
#include "engine/object/Transform.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

class Behaviour;
class Scene;
class ScriptValue;
namespace Fields {
class CopyMap;
}

// One thing in a scene: a name, a place in the tree, and the components that make it something. A template is the
// same thing outside of any scene, to be copied.
class SceneObject final : public Object {
public:
    // Creates an active object with only a Transform, as the last root of the active scene.
    static SceneObject* Create(std::string name);

    // Copies an object with its children, components and stored fields. References between them then refer to the
    // copies. The copy's name is that of the original + "(Clone)", and it becomes the last child of the parent or,
    // without one, the last root of the active scene. Position and rotation are in world space; without them, the copy is
    // placed in its parent as the original is in its own. If the copy is active, its OnCreated and OnEnabled hooks have run
    // when the function returns.
    static SceneObject* Copy(const SceneObject* original);
    static SceneObject* Copy(const SceneObject* original, Transform* parent);
    static SceneObject* Copy(const SceneObject* original, const Vector3& position, const Quaternion& rotation, Transform* parent = nullptr);

    const std::string& Name() const override { return m_Name; }
    void SetName(std::string name) override { m_Name = std::move(name); }

    int Layer() const { return m_Layer; }
    void SetLayer(int layer);                         // from 0 to 31. Objects below keep their own layer
    void SetLayerOfTree(int layer);                   // sets the layer of the object and of everything below it
    const std::string& Tag() const { return m_Tag; }  // any word, by which FindWithTag finds the object
    void SetTag(std::string tag) { m_Tag = std::move(tag); }

    bool IsActive() const { return m_Active; }  // what SetActive has set, even if an ancestor is inactive
    // Whether the object and all its ancestors are active. Always false for templates.
    bool IsActiveInHierarchy() const { return m_ActiveInHierarchy; }
    // An inactive object isn't seen, and its components do nothing; neither do those of the objects below it.
    void SetActive(bool active);

    // Components, in the order in which they were attached. Searches for a class also find derived classes.
    template <class T> T* AddComponent() { return static_cast<T*>(AddComponent(::Class<T>::Info())); }
    Component* AddComponent(const ClassInfo& type);
    Component* AddComponent(std::string_view registeredName);  // null when no class of this name can be attached
    template <class T> T* GetComponent() const { return static_cast<T*>(GetComponent(::Class<T>::Info())); }
    Component* GetComponent(const ClassInfo& type) const;
    // Return a component or child that content has to provide. If it is missing, throw MissingReference, with its name
    // and that of this object.
    template <class T> T& Need() const { return static_cast<T&>(Need(::Class<T>::Info())); }
    Component& Need(const ClassInfo& type) const;
    SceneObject& NeedChild(std::string_view path) const;  // "a/b"; inactive children, too
    template <class T> T* GetOrAddComponent() { return static_cast<T*>(GetOrAddComponent(::Class<T>::Info())); }
    Component* GetOrAddComponent(const ClassInfo& type) {
        Component* const found = GetComponent(type);
        return found ? found : AddComponent(type);
    }
    std::span<Component* const> Components() const { return m_Components; }
    std::vector<Component*> GetComponents(const ClassInfo& type) const;  // returns all of the object's components of this class

    // Searches the object itself, then its descendants, depth first in sibling order.
    Component* GetComponentInChildren(const ClassInfo& type, bool inactiveToo = false) const;
    // Returns all components of this class on the object and below it: with `inactiveToo`, also those on inactive objects.
    std::vector<Component*> GetComponentsInChildren(const ClassInfo& type, bool inactiveToo = false) const;
    // Searches the object itself, then its ancestors, nearest first.
    Component* GetComponentInParent(const ClassInfo& type, bool inactiveToo = false) const;
    template <class T> T* GetComponentInChildren(bool inactiveToo = false) const {
        return static_cast<T*>(GetComponentInChildren(::Class<T>::Info(), inactiveToo));
    }
    template <class T> T* GetComponentInParent(bool inactiveToo = false) const {
        return static_cast<T*>(GetComponentInParent(::Class<T>::Info(), inactiveToo));
    }

    Transform& GetTransform() const {
        if (!m_Transform) [[unlikely]]  // the object is destroyed
            ThrowMissingReference();
        return *m_Transform;
    }

    // The tree. Inactive children count, too, and those that Destroy was called for, until they are removed.
    SceneObject* Parent() const { return m_Parent; }
    SceneObject* Root() const;
    int ChildCount() const { return m_Children.Count(); }
    SceneObject* Child(int index) const;                  // null when out of range
    SceneObject* FindChild(std::string_view path) const;  // "a/b"; inactive children, too
    void SetParent(SceneObject* parent, bool keepWorldPlacement = true);  // null: becomes a root of the active scene, if it has a parent
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // Returns the scene that the object is in; null for templates and for objects that are kept across scene loads.
    Scene* GetScene() const;
    // Keeps the object when scenes are unloaded, and with it the whole tree that it is in, from the root down.
    void KeepAcrossLoads();

    // Calls the method of this name on each component of the object that has registered it for scripts, without or with
    // an argument. Does nothing when no component has the method. An error in the method reaches the caller.
    void SendMessage(std::string_view method);
    void SendMessage(std::string_view method, const ScriptValue& argument);

    // Returns the first object with this name or path that is active in the hierarchy, or nothing. With `inactiveToo`, returns an
    // inactive object if no active one matches. A path "a/b/c" may start at any depth, "/a/b/c" at a root only.
    static SceneObject* Find(std::string_view nameOrPath, bool inactiveToo = false);
    // Returns the first object with this tag that is active in the hierarchy, or nothing.
    static SceneObject* FindWithTag(std::string_view tag);
    // Returns all objects with this tag that are active in the hierarchy.
    static std::vector<SceneObject*> FindAllWithTag(std::string_view tag);
    // Returns the first component of this class on an object that is active in the hierarchy, or nothing.
    static Component* FindComponent(const ClassInfo& type);
    // Returns all components of this class in all scenes: with `inactiveToo`, also those on inactive objects.
    static std::vector<Component*> FindComponents(const ClassInfo& type, bool inactiveToo = false);
    template <class T> static T* FindComponent() { return static_cast<T*>(FindComponent(::Class<T>::Info())); }

private:
    friend class Lifecycle;
    friend class SceneBuilder;
    friend class Scenes;
    friend class SiblingRow;
    friend class Transform;

    static const Class<SceneObject> s_Class;

    // The new object is in no scene yet and has no components.
    explicit SceneObject(std::string name);

    // An object's place is among the children of its parent or the roots of a scene. The root of a template has none.
    void EnterPlace(SceneObject* parent, Scene* scene);
    void LeavePlace();
    bool IsInActivePlace() const;
    // Throws when the tree would get so deep that recursive functions could overflow the stack.
    static void CheckDepth(const SceneObject& top, const SceneObject* parent);
    int MeasureHeight() const;
    SiblingRow* Siblings() const;

    void AddComponentsInChildren(const ClassInfo& type, bool inactiveToo, std::vector<Component*>& found) const;

    static SceneObject* CopyTree(const SceneObject& original);
    static SceneObject* CopyObjects(const SceneObject& original, Fields::CopyMap& copies);
    static void CopyFields(const SceneObject& original, SceneObject& copy, const Fields::CopyMap& copies);

    // Adds a component without running its hooks. Null, and an error in the log, when the class can't be attached.
    Component* Attach(const ClassInfo& type);
    Component* AttachOnlyOne(const ClassInfo& type);

    std::string m_Name;
    std::string m_Tag;
    SceneObject* m_Parent = nullptr;
    Transform* m_Transform = nullptr;
    Scene* m_Scene = nullptr;  // only set in roots: other objects ask their root
    SiblingRow m_Children;
    std::vector<Component*> m_Components;
    mutable std::size_t m_Place = 0;  // the index at which SiblingRow last found this object, to search from there
    int m_Layer = 0;
    mutable int m_Height = 1;  // levels of the tree from this object down, itself included; may be too high after children have left
    bool m_Active = true;
    bool m_ActiveInHierarchy = false;
    bool m_DestroyAsked = false;
    bool m_IsEnding = false;  // its last hooks run, or have run
};

// Destroy an object, a component (but no Transform) or an asset; null is ignored. Destroy waits until the next removal
// phase (Passes::RemoveDestroyed): until then, the object is still found, counted and gets its hooks, but its routines
// and delayed calls stop at once. DestroyNow has destroyed the object when it returns, unless the object is being
// destroyed already, as when one of its last hooks calls DestroyNow: then the object is destroyed after these hooks. The
// object's other hooks can call both, too: its memory stays valid until they have returned.
void Destroy(Object* object);
void DestroyNow(Object* object);
