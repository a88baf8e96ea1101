#pragma once

#include <cstdint>
#include <string>

class ClassInfo;
template <class T> class Class;

// Base of everything the engine can destroy: scene objects, components and assets.
//
// Nobody owns one through a pointer. `Ref<T>` remembers it and reads as missing once it is destroyed; `Keep<T>`
// keeps its memory, not its life. A raw pointer lives no longer than the call that received it.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Never 0, never used twice in a run, and a multiple of 8: callers add small numbers to it.
    int Id() const { return m_Id; }

    virtual const std::string& Name() const = 0;
    virtual void SetName(std::string name) = 0;

    // The registered class of the whole object, not of the base it is seen through.
    const ClassInfo& GetClass() const { return m_Class ? *m_Class : FindClass(); }

    // True once its destroy hooks have run. Until then references to it hold.
    bool IsDestroyed() const { return m_Destroyed; }

    // 0, or HelperFlags for what is never saved and stays when unused assets go.
    static constexpr int HelperFlags = 61;
    int HideFlags = 0;

protected:
    Object();
    virtual ~Object();

    // From now on all references to it are missing. Its memory goes in the next removal phase, or when the last
    // `Keep` lets go.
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
    // Owned by a scene, by an object above it or by a pack, which destroys it. An object without an owner is destroyed
    // when the last `Keep` has let go and no `Use` is left.
    bool m_Owned = false;
    bool m_TellsScripts = false;
    mutable const ClassInfo* m_Class = nullptr;
};

// "Name (Class)" in texts and logs; empty when it is missing.
std::string ToText(const Object* object);
