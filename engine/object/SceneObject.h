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
    // Empty and active, last root of the active scene.
    static SceneObject* Create(std::string name);

    // With children, components, stored fields and references among them. Named after the template + "(Clone)", last
    // root of the active scene or last child of the parent. Creation and enabled hooks have run when it returns.
    static SceneObject* Copy(const SceneObject* original);
    static SceneObject* Copy(const SceneObject* original, Transform* parent);
    static SceneObject* Copy(const SceneObject* original, const Vector3& position, const Quaternion& rotation, Transform* parent = nullptr);

    const std::string& Name() const override { return m_Name; }
    void SetName(std::string name) override { m_Name = std::move(name); }

    int Layer() const { return m_Layer; }
    void SetLayer(int layer);            // this object only
    void SetLayerOfTree(int layer);
    const std::string& Tag() const { return m_Tag; }
    void SetTag(std::string tag) { m_Tag = std::move(tag); }

    bool IsActive() const { return m_Active; }              // its own flag
    bool IsActiveInHierarchy() const { return m_ActiveInHierarchy; }
    void SetActive(bool active);

    // Components, in the order in which they were attached. A type also finds derived ones.
    template <class T> T* AddComponent() { return static_cast<T*>(AddComponent(::Class<T>::Info())); }
    Component* AddComponent(const ClassInfo& type);
    Component* AddComponent(std::string_view registeredName);  // none when there is no such class
    template <class T> T* GetComponent() const { return static_cast<T*>(GetComponent(::Class<T>::Info())); }
    Component* GetComponent(const ClassInfo& type) const;
    // What content has to bring along. Throws MissingReference with the name of what is missing and of this object.
    template <class T> T& Need() const { return static_cast<T&>(Need(::Class<T>::Info())); }
    Component& Need(const ClassInfo& type) const;
    SceneObject& NeedChild(std::string_view path) const;  // "a/b", inactive ones too
    template <class T> T* GetOrAddComponent() { return static_cast<T*>(GetOrAddComponent(::Class<T>::Info())); }
    Component* GetOrAddComponent(const ClassInfo& type) {
        Component* const found = GetComponent(type);
        return found ? found : AddComponent(type);
    }
    std::span<Component* const> Components() const { return m_Components; }
    std::vector<Component*> GetComponents(const ClassInfo& type) const;

    // The object itself first, then depth first in sibling order; and upwards, nearest ancestor first.
    Component* GetComponentInChildren(const ClassInfo& type, bool inactiveToo = false) const;
    std::vector<Component*> GetComponentsInChildren(const ClassInfo& type, bool inactiveToo = false) const;
    Component* GetComponentInParent(const ClassInfo& type, bool inactiveToo = false) const;
    template <class T> T* GetComponentInChildren(bool inactiveToo = false) const {
        return static_cast<T*>(GetComponentInChildren(::Class<T>::Info(), inactiveToo));
    }
    template <class T> T* GetComponentInParent(bool inactiveToo = false) const {
        return static_cast<T*>(GetComponentInParent(::Class<T>::Info(), inactiveToo));
    }

    Transform& GetTransform() const {
        if (!m_Transform) [[unlikely]]  // destroyed
            ThrowMissingReference();
        return *m_Transform;
    }

    // The tree. Inactive children count, and so do destroyed ones until the next removal phase.
    SceneObject* Parent() const { return m_Parent; }
    SceneObject* Root() const;
    int ChildCount() const { return m_Children.Count(); }
    SceneObject* Child(int index) const;                  // none when out of range
    SceneObject* FindChild(std::string_view path) const;  // "a/b", inactive ones too
    void SetParent(SceneObject* parent, bool keepWorldPlacement = true);  // none: top level of the active scene
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // The scene it stands in; none for templates and for kept objects.
    Scene* GetScene() const;
    // The whole tree of its root outlives scene loads.
    void KeepAcrossLoads();

    // Calls the method of this name on every component that registered it for scripts, with nothing or with any value
    // that scripts can have. Nobody has it: nothing happens. An error inside comes back to the caller.
    void SendMessage(std::string_view method);
    void SendMessage(std::string_view method, const ScriptValue& argument);

    // Finds objects that are active in the hierarchy; with `inactiveToo`, an inactive one if no active one matches. A
    // path "a/b/c" may start at any depth, "/a/b/c" at a root only.
    static SceneObject* Find(std::string_view nameOrPath, bool inactiveToo = false);
    static SceneObject* FindWithTag(std::string_view tag);
    static std::vector<SceneObject*> FindAllWithTag(std::string_view tag);
    static Component* FindComponent(const ClassInfo& type);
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
    mutable std::size_t m_Place = 0;  // where SiblingRow last found it, to search from there
    int m_Layer = 0;
    mutable int m_Height = 1;  // levels of the tree from here down, itself included; may be too high
    bool m_Active = true;
    bool m_ActiveInHierarchy = false;
    bool m_DestroyAsked = false;
    bool m_IsEnding = false;  // its last hooks run, or have run
};

// Ends an object, a component or an asset. Destroy takes effect at the next removal phase: until then it is found,
// counted and gets its hooks, but its routines and delayed calls go no further. DestroyNow returns when it is gone.
// Both are safe from inside its own hooks, and do nothing when it is missing.
void Destroy(Object* object);
void DestroyNow(Object* object);
