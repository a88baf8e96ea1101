#pragma once

#include <cstdint>
#include <string>

class ClassInfo;
template <class T> class Class;

// Base of everything the engine can destroy: scene objects, components, assets and packs.
//
// To remember an object, store a `Ref<T>`, which reads as null once the object is destroyed, or a `Keep<T>`, which keeps
// its memory valid after that. Don't store a raw pointer beyond the call that received it: the object may be deleted.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Never 0, and not used again for the next 500 million objects. A multiple of 8, so that adding 1 to 7 gives
    // further numbers that no other object has as its Id.
    int Id() const { return m_Id; }

    virtual const std::string& Name() const = 0;
    virtual void SetName(std::string name) = 0;

    // Returns the registered class of the object itself, also when called through a pointer to a base class.
    const ClassInfo& GetClass() const { return m_Class ? *m_Class : FindClass(); }

    // True once the destroy hooks have run. Until then, references to the object are valid.
    bool IsDestroyed() const { return m_Destroyed; }

    // For HideFlags.
    static constexpr int HelperFlags = 61;
    int HideFlags = 0;  // 61 for helper objects of native code and for assets that are never unloaded as unused, else 0

protected:
    Object();
    virtual ~Object();

    // Makes all references to the object read as null. Its memory is freed in the next removal phase
    // (Passes::RemoveDestroyed) in which no `Keep` holds it.
    void MarkDestroyed();

private:
    friend struct ObjectTable;
    friend class Lifecycle;

    static const Class<Object> s_Class;

    const ClassInfo& FindClass() const;

    std::uint32_t m_Slot;
    int m_Id;
    int m_Keeps = 0;
    bool m_Destroyed = false;
    bool m_WaitsToBeFreed = false;
    // Owned by a scene, a scene object or a pack, which destroys it, or by the program, like built-in assets. An object
    // without an owner is destroyed when the last `Keep` has let go and no `Use` is left. A helper object (see
    // HideFlags) stays if it loses its last `Use` after its last `Keep`.
    bool m_Owned = false;
    bool m_TellsScripts = false;
    mutable const ClassInfo* m_Class = nullptr;
};

// Returns "Name (Class)", for texts and logs; empty when the object is null or destroyed.
std::string ToText(const Object* object);
