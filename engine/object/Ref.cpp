#include "engine/object/Ref.h"

#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <unordered_set>
#include <vector>

namespace {

constinit ObjectTable::Slot s_FirstSlot;
constinit std::uint32_t s_FirstFreeSlot = 0;
constinit std::uint32_t s_UsedSlots = 1;
constinit std::uint32_t s_FirstSlotOfRound = 1;  // a round ends when all 32-bit Ids have been used

// The vector is never destroyed: `Keep` references with static storage release their objects at the end of the process.
std::vector<Object*>& WaitingToBeFreed() {
    static auto& list = *new std::vector<Object*>;
    return list;
}

// Destroyed objects that a Keep still holds in memory.
std::unordered_set<const Object*>& KeptOnes() {
    static auto& set = *new std::unordered_set<const Object*>;
    return set;
}

// Ids of the objects that were alive when the present round began: it doesn't use them again.
std::unordered_set<int>& TakenIds() {
    static auto& set = *new std::unordered_set<int>;
    return set;
}

// Objects without an owner or a Keep that a Use still refers to, such as a picture that a script made and gave to an image.
std::vector<Ref<Object>>& Abandoned() {
    static auto& list = *new std::vector<Ref<Object>>;
    return list;
}

}  // namespace

constinit ObjectTable::Slot* ObjectTable::Slots = &s_FirstSlot;
constinit std::uint32_t ObjectTable::SlotCount = 1;
constinit int ObjectTable::LastId = 0;
constinit void (*ObjectTable::DestroyedInScripts)(int id) = nullptr;

// After the positive numbers come the negative ones, then a new round begins with the same Ids. It doesn't use the
// slots of earlier rounds: so an old reference to a destroyed object never finds a new one that has the same Id.
int ObjectTable::NextId() {
    do {
        LastId = static_cast<int>(static_cast<unsigned>(LastId) + 8);
        if (LastId == 0) {
            TakenIds().clear();
            for (std::uint32_t slot = 1; slot < s_UsedSlots; ++slot)
                TakenIds().insert(Slots[slot].Id);
            s_FirstSlotOfRound = s_UsedSlots;
            s_FirstFreeSlot = 0;
        }
    } while (LastId == 0 || TakenIds().contains(LastId));
    return LastId;
}

void ObjectTable::Add(Object& object) {
    const int id = NextId();
    std::uint32_t slot = s_FirstFreeSlot;
    if (slot) {
        s_FirstFreeSlot = static_cast<std::uint32_t>(Slots[slot].Uses);
    } else {
        if (s_UsedSlots == SlotCount) {
            const std::uint32_t count = std::max(1024u, SlotCount * 2);
            Slot* const slots = new Slot[count];
            std::copy_n(Slots, SlotCount, slots);
            if (Slots != &s_FirstSlot)
                delete[] Slots;
            Slots = slots;
            SlotCount = count;
        }
        slot = s_UsedSlots++;
    }
    Slots[slot] = {&object, id, 0};
    object.m_Slot = slot;
    object.m_Id = id;
}

void ObjectTable::FreeSlot(std::uint32_t slot) {
    Slots[slot] = {};
    if (slot < s_FirstSlotOfRound)
        return;
    Slots[slot].Uses = static_cast<int>(s_FirstFreeSlot);
    s_FirstFreeSlot = slot;
}

Object* ObjectTable::FindById(int id) {
    if (id != 0)
        for (std::uint32_t slot = 1; slot < s_UsedSlots; ++slot)
            if (Slots[slot].Id == id)
                return Slots[slot].Target;
    return nullptr;
}

void ObjectTable::LetGo(Object& object) {
    if (--object.m_Keeps > 0)
        return;
    if (object.m_Destroyed)
        FreeLater(object);
    else if (!object.m_Owned && UsesOf(object) == 0)
        DestroyNow(&object);
    else if (!object.m_Owned && object.HideFlags == 0 &&  // not helpers: the code that made them may still have a Ref to them
             std::ranges::find(Abandoned(), Ref(&object)) == Abandoned().end())
        Abandoned().emplace_back(&object);
}

void ObjectTable::FreeLater(Object& object) {
    if (!object.m_WaitsToBeFreed) {
        object.m_WaitsToBeFreed = true;
        WaitingToBeFreed().push_back(&object);
    }
}

void ObjectTable::FreeDestroyed() {
    std::vector<Ref<Object>>& abandoned = Abandoned();
    for (std::size_t i = 0; i < abandoned.size();) {
        Object* const object = abandoned[i].Get();
        if (object && object->m_Keeps == 0 && UsesOf(*object) > 0) {
            ++i;
            continue;
        }
        abandoned[i] = abandoned.back();
        abandoned.pop_back();
        if (object && object->m_Keeps == 0)
            DestroyNow(object);
    }
    // Destructors may release further objects.
    while (!WaitingToBeFreed().empty()) {
        const std::vector<Object*> list = std::move(WaitingToBeFreed());
        WaitingToBeFreed().clear();
        for (Object* object : list) {
            object->m_WaitsToBeFreed = false;
            if (object->m_Keeps > 0) {
                KeptOnes().insert(object);
                continue;
            }
            if (!KeptOnes().empty())
                KeptOnes().erase(object);
            delete object;
        }
    }
}

std::vector<std::string> ObjectTable::KeptDestroyed() {
    std::vector<std::string> classes;
    for (const Object* object : KeptOnes())
        classes.push_back(object->GetClass().Name);
    std::ranges::sort(classes);
    return classes;
}

void ObjectTable::TakeOver(Object& old, Object& successor) {
    FreeSlot(successor.m_Slot);
    successor.m_Slot = old.m_Slot;
    successor.m_Id = old.m_Id;
    successor.m_TellsScripts = old.m_TellsScripts;
    Slots[old.m_Slot].Target = &successor;
    old.m_Destroyed = true;
    FreeLater(old);
}

void ThrowMissingReference() {
    throw UnnamedReference("The object you are trying to access does not exist: it was never set, or it was destroyed.");
}
