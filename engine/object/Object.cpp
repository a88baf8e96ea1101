/*
 * Gives each object a slot and an Id for its lifetime; MarkDestroyed empties the slot, so
 * references read as null while the memory waits for FreeDestroyed.
 */
#include "engine/object/Object.h"

#include "engine/object/Class.h"
#include "engine/object/Ref.h"
#include "engine/object/SceneObject.h"

#include <stdexcept>

Object::Object() { ObjectTable::Add(*this); }

Object::~Object() {
    // A destroyed object has already given up its slot, which may belong to another object by now.
    if (!m_Destroyed)
        ObjectTable::FreeSlot(m_Slot);
}

const ClassInfo& Object::FindClass() const {
    // Inside a constructor, typeid yields the class under construction, and m_Class would keep it.
    m_Class = ClassInfo::Find(typeid(*this));
    if (!m_Class)
        throw std::logic_error(std::string("An object has a class that is not registered: ") + typeid(*this).name());
    return *m_Class;
}

void Object::MarkDestroyed() {
    if (m_Destroyed)
        return;
    m_Destroyed = true;
    // Runs before the slot is freed, so references still find the object during this call.
    if (m_TellsScripts)
        ObjectTable::DestroyedInScripts(m_Id);
    ObjectTable::FreeSlot(m_Slot);
    ObjectTable::FreeLater(*this);
}

std::string ToText(const Object* object) {
    return object && !object->IsDestroyed() ? object->Name() + " (" + object->GetClass().Name + ")" : std::string();
}

const Class<Object> Object::s_Class("Object", [](Builder<Object>& c) {
    c.Function("Destroy", &Destroy);        // destroys the object later in the frame; until then it still counts, also as a child
    c.Function("DestroyNow", &DestroyNow);  // destroys the object before it returns
    c.Property("Name", &Object::Name, &Object::SetName);
    c.Property("Id", &Object::Id);
    c.Variable("HideFlags", &Object::HideFlags);
});
