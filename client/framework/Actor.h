#pragma once

#include <memory>
#include <string>

class Actor;
template <class T> class Class;

// A weak reference to an Actor: scripts that keep it don't keep the actor alive.
class LuaActor {
public:
    explicit LuaActor(const std::shared_ptr<Actor>& actor) : m_Actor(actor) {}

    std::shared_ptr<Actor> actor() const { return m_Actor.lock(); }  // nothing once the actor is destroyed

private:
    static const Class<LuaActor> s_Class;

    std::weak_ptr<Actor> m_Actor;  // weak to avoid a reference cycle: the actor owns the LuaActor that Handle returns
};

// The Id and name of a character. The client creates no Actors, and scripts can't create any.
class Actor : public std::enable_shared_from_this<Actor> {
public:
    int Id() const { return m_Id; }
    const std::string& Name() const { return m_Name; }

    // Returns this actor's own LuaActor, always the same one, for native code to pass to scripts. LuaActor.New makes others.
    const std::shared_ptr<LuaActor>& Handle();

private:
    static const Class<Actor> s_Class;

    std::shared_ptr<LuaActor> m_Handle;
    int m_Id = 0;
    std::string m_Name;
};
