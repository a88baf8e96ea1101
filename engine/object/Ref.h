#pragma once

#include "engine/object/Object.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

// Pointers to all living objects, by slot number. References hold a slot and an Id, so that checking one never touches
// the memory of a destroyed object.
struct ObjectTable {
    struct Slot {
        Object* Target = nullptr;
        int Id = 0;    // 0: free
        int Uses = 0;  // how many `Use<T>` refer to the object, and 1 more while scripts hold it; in a free slot: the next free slot
    };
    static Slot* Slots;  // slot 0 is always null: unset references have it
    static std::uint32_t SlotCount;
    static int LastId;

    static Object* Find(std::uint32_t slot, int id) { return Slots[slot].Id == id ? Slots[slot].Target : nullptr; }
    // Returns the living object with this Id, or null. Slow: searches all slots.
    static Object* FindById(int id);

    static std::uint32_t SlotOf(const Object& object) { return object.m_Slot; }
    // Returns how many `Use<T>` refer to the object, and 1 more while scripts hold it. 0 when it is destroyed.
    static int UsesOf(const Object& object) { return object.m_Destroyed ? 0 : Slots[object.m_Slot].Uses; }
    static void Own(Object& object) { object.m_Owned = true; }
    static bool IsOwned(const Object& object) { return object.m_Owned; }
    static void Keep(Object& object) { ++object.m_Keeps; }
    // To be called when scripts get the object: then DestroyedInScripts is called when it is destroyed.
    static void TellScripts(Object& object) { object.m_TellsScripts = true; }
    static void (*DestroyedInScripts)(int id);
    static void LetGo(Object& object);

    // Destroys objects without an owner that have lost their last `Keep` and then their last `Use`, but not helper objects
    // (see Object::HideFlags). Then frees the memory of destroyed objects that no `Keep` holds. Must not be called inside a
    // hook, where code may still have pointers to them.
    static void FreeDestroyed();
    // Returns the classes of destroyed objects that a `Keep` still holds in memory, to find leaks: an object that stays
    // there for good is usually part of a reference cycle.
    static std::vector<std::string> KeptDestroyed();
    // Gives the Id of `old`, and all references to it, to `successor`. `old` counts as destroyed then.
    static void TakeOver(Object& old, Object& successor);

private:
    friend class Object;
    static int NextId();
    static void Add(Object& object);
    static void FreeSlot(std::uint32_t slot);
    static void FreeLater(Object& object);
};

[[noreturn]] void ThrowMissingReference();

// What all references have in common, whatever they refer to.
class RefBase {
public:
    // Returns the Id of the object that the reference was set to, also after that object was destroyed. 0 when it was
    // never set, or set to null.
    int Id() const { return m_Id; }
    Object* GetObject() const { return ObjectTable::Find(m_Slot, m_Id); }
    void SetObject(const Object* object) {
        m_Slot = object ? ObjectTable::SlotOf(*object) : 0;
        m_Id = object ? object->Id() : 0;
    }

    // Whether both were set to the same object, destroyed or not. For `==`, all missing references are equal.
    bool IsSame(const RefBase& other) const { return m_Id == other.m_Id; }
    struct ByIdentity {
        bool operator()(const RefBase& a, const RefBase& b) const { return a.m_Id == b.m_Id; }
        std::size_t operator()(const RefBase& a) const { return std::hash<int>()(a.m_Id); }
    };

    // Adds to the object's use count. For `Use<T>`, and for code that sets a `Use` field without knowing its T.
    void CountUse(int step) const {
        if (ObjectTable::Slots[m_Slot].Id == m_Id)
            ObjectTable::Slots[m_Slot].Uses += step;
    }

protected:
    std::uint32_t m_Slot = 0;
    int m_Id = 0;
};

inline std::string ToText(const RefBase& reference) { return ToText(reference.GetObject()); }

// A checked handle to an object, which it doesn't own. The reference is missing (reads as null) when it was never set,
// or once its object is destroyed; `->` and `*` then throw MissingReference.
template <class T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { SetObject(object); }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) {
        SetObject(other.Get());
    }

    // Null when missing.
    T* Get() const { return static_cast<T*>(GetObject()); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        Object* object = GetObject();
        if (!object) [[unlikely]]
            ThrowMissingReference();
        return *static_cast<T*>(object);
    }
    explicit operator bool() const { return GetObject() != nullptr; }

    // Two missing references are equal.
    friend bool operator==(const Ref& a, const Ref& b) { return a.GetObject() == b.GetObject(); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
};

// A reference to an asset that counts as a use: the asset isn't destroyed when unused assets are unloaded, unless only
// unused assets refer to it.
template <class T>
class Use : public Ref<T> {
public:
    Use() = default;
    Use(std::nullptr_t) {}
    Use(T* asset) : Ref<T>(asset) { this->CountUse(+1); }
    Use(const Ref<T>& asset) : Ref<T>(asset) { this->CountUse(+1); }
    Use(const Use& other) : Ref<T>(other) { this->CountUse(+1); }
    Use(Use&& other) noexcept : Ref<T>(other) { static_cast<Ref<T>&>(other) = {}; }
    Use& operator=(Use other) noexcept {
        std::swap(static_cast<Ref<T>&>(*this), static_cast<Ref<T>&>(other));
        return *this;
    }
    ~Use() { this->CountUse(-1); }
};

// Keeps an object in memory: its own fields and methods stay usable after it was destroyed. For code that may still run
// then, such as a component's listener to another object's event, or its routines. A `Keep` doesn't prevent Destroy.
// But an object without an owner (see Object::m_Owned) is destroyed once its last `Keep` and its last `Use` are gone.
template <class T>
class Keep {
public:
    Keep() = default;
    Keep(std::nullptr_t) {}
    Keep(T* object) : m_Object(object) {
        if (object)
            ObjectTable::Keep(*object);
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Keep(const Keep<U>& other) : Keep(other.Get()) {}
    Keep(const Keep& other) : Keep(other.m_Object) {}
    Keep(Keep&& other) noexcept : m_Object(std::exchange(other.m_Object, nullptr)) {}
    Keep& operator=(Keep other) noexcept {
        std::swap(m_Object, other.m_Object);
        return *this;
    }
    ~Keep() {
        if (m_Object)
            ObjectTable::LetGo(*m_Object);
    }

    T* Get() const { return m_Object; }
    T* operator->() const { return m_Object; }
    T& operator*() const { return *m_Object; }
    explicit operator bool() const { return m_Object != nullptr; }

private:
    T* m_Object = nullptr;
};
