/*
 * Makes an actor's LuaActor when Handle is first called, keeps it for later calls, and registers
 * both classes for scripts.
 */
#include "client/framework/Actor.h"

#include "engine/object/Class.h"

const std::shared_ptr<LuaActor>& Actor::Handle() {
    // shared_from_this throws std::bad_weak_ptr unless a shared_ptr owns the actor.
    if (!m_Handle)
        m_Handle = std::make_shared<LuaActor>(shared_from_this());
    return m_Handle;
}

const Class<Actor> Actor::s_Class("Actor", [](Builder<Actor>& c) {
    c.Property("Id", &Actor::Id);
    c.Property("Name", &Actor::Name);
});

const Class<LuaActor> LuaActor::s_Class("LuaActor", [](Builder<LuaActor>& c) {
    c.New<const std::shared_ptr<Actor>&>();
    c.Property("actor", &LuaActor::actor);
});
