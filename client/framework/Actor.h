#pragma once

#include <memory>
#include <string>

class Actor;
template <class T> class Class;

// What scripts hold instead of an Actor, so that they don't keep it alive.
class LuaActor {
public:
    explicit LuaActor(const std::shared_ptr<Actor>& actor) : m_Actor(actor) {}

    std::shared_ptr<Actor> actor() const { return m_Actor.lock(); }

private:
    static const Class<LuaActor> s_Class;

    std::weak_ptr<Actor> m_Actor;  // the actor owns its handle
};

// The Id and name of a character.
class Actor : public std::enable_shared_from_this<Actor> {
public:
    int Id() const { return m_Id; }
    const std::string& Name() const { return m_Name; }

    // The same one for as long as the character lives.
    const std::shared_ptr<LuaActor>& Handle();

private:
    static const Class<Actor> s_Class;

    std::shared_ptr<LuaActor> m_Handle;
    int m_Id = 0;
    std::string m_Name;
};
